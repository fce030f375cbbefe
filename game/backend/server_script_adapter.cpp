/*
 * Runs code at the back end in two ways that treat failure differently. Scripts go through the
 * shared session, and a refusal or an answer that is no object reaches the caller as an exception.
 * Functions go to the back end directly with the session's ticket, and a BackEndError becomes a
 * warning and an empty text.
 */
#include "game/backend/server_script_adapter.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/outside/back_end.h"

Task<Json> ServerScriptAdapter::ExecuteCloudscriptFunctionAsync(std::string functionName, Json arguments,
                                                                Version version)
{
    // "Standard-PurchaseItem" gives two parts, and only the second is sent as FunctionName; a
    // second hyphen would make three parts and be refused.
    std::vector<std::string_view> parts = Split(functionName, '-');
    if (parts.size() != 2 || (parts[0] != "Standard" && parts[0] != "Entity"))
        throw InvalidOperationError(
            Format("Invalid function name '{0}', must be prefixed with execution type ('Standard' or 'Entity')",
                   functionName));
    // Number 0 stands for no version given; the session's own is there once
    // ServerAdapter::Initialise has read the versions.
    if (version.versionNumber == 0)
        version = session->versions.CloudScriptVersion;
    Json request = Json::NewObject();
    request.Set("FunctionName", parts[1]);
    request.Set("Revision", version.versionNumber);
    request.Set("FunctionParameter", std::move(arguments));
    Json answer = co_await session->Call("RunScript", std::move(request));
    if (!answer.IsObject())
        throw BackEndError(200, "InvalidAnswer",
                           Format("The script {0} returned {1}", functionName, answer.KindName()));
    co_return answer;
}

Task<std::string> ServerScriptAdapter::ExecuteFunctionAsync(std::string functionName, Json parameters)
{
    Json request = Json::NewObject();
    request.Set("FunctionName", functionName);
    request.Set("FunctionParameter", std::move(parameters));
    try
    {
        Json answer = co_await BackEnd::Call("RunFunction", std::move(request), session->ticket);
        const std::string& text = answer.AsText();
        Log::Info(functionName + (text.empty() ? "  Returned Nothing" : " Returned: " + text));
        // Such a text only adds a warning: the caller still gets it, unlike the empty one after a
        // BackEndError.
        if (ToLower(text.substr(0, 5)) == "error")
            Log::Warning(Format("{0} returned an error of its own: {1}", functionName, text));
        co_return text;
    }
    catch (const BackEndError& error)
    {
        Log::Warning(Format("{0} returned {1}", functionName, error.what()));
        co_return "";
    }
}

Task<> ServerScriptAdapter::SendFriendRequest(std::string friendId)
{
    Json arguments = Json::NewObject();
    arguments.Set("friendId", std::move(friendId));
    co_await ExecuteCloudscriptFunctionAsync("Standard-SendFriendRequest", std::move(arguments));
}
