/*
 * Signs the player in and remembers who he is. Each login that reaches the back end ends in
 * CreateUserFromLoginResult, which fetches the account's details and then stores the user and the
 * session's ticket. ActiveUser and AddUsernamePasswordAsync build on what was stored. The logins
 * let errors through to whoever awaits them, while adding an email address turns the back end's
 * refusals into a result.
 */
#include "game/backend/authentication_adapter.h"

#include "game/server/back_end.h"

const ServerUser& AuthenticationAdapter::ActiveUser() const
{
    // With a throw as the other branch the expression stays an lvalue, so the reference is to the
    // stored user and not to a temporary. A later login changes what it shows.
    return currentUser ? *currentUser : throw InvalidOperationError("No user is currently logged in");
}

Task<ServerUser> AuthenticationAdapter::LoginAnonymous(std::string userId)
{
    // Whoever is signed in already is returned without a call, even if userId is another one.
    if (currentUser)
        co_return *currentUser;
    ServerUser user = co_await LoginWithDevice(std::move(userId));
    co_return user;
}

Task<ServerUser> AuthenticationAdapter::LoginWithDevice(std::string userId)
{
    Json request = Json::NewObject();
    // The id abc is sent as Standalone-abc. The account is looked up by this whole text, so a
    // changed prefix would ask for another account, and CreateAccount would have it made.
    request.Set("CustomId", "Standalone-" + userId);
    request.Set("CreateAccount", true);
    Json signedIn = co_await session->Call("SignInWithCustomId", std::move(request));
    ServerUser user = co_await CreateUserFromLoginResult(std::move(signedIn));
    co_return user;
}

Task<ServerUser> AuthenticationAdapter::LoginAsync(std::string email, std::string password)
{
    Json request = Json::NewObject();
    request.Set("Email", std::move(email));
    request.Set("Password", std::move(password));
    Json signedIn = co_await BackEnd::Call("SignInWithEmail", std::move(request));
    ServerUser user = co_await CreateUserFromLoginResult(std::move(signedIn));
    co_return user;
}

// The account is asked with the ticket just received; it takes over only when all is known.
Task<ServerUser> AuthenticationAdapter::CreateUserFromLoginResult(Json signedIn)
{
    const std::string ticket = NeedText(signedIn, "Ticket");
    Json info = co_await BackEnd::Call("AccountInfo", Json::NewObject(), ticket);
    ServerUser user;
    user.UserMasterId = NeedText(signedIn, "AccountId");
    user.NewUser = signedIn["NewlyCreated"].AsBool();
    user.DisplayName = NeedText(info, "DisplayName");
    user.Email = NeedText(info, "Email");
    user.Created = {info["Created"].AsInt()};
    // Nothing is awaited between these two assignments, so no other task on this thread finds the
    // new user with the old ticket. If the account call throws, the earlier user and ticket
    // remain.
    currentUser = user;
    session->ticket = ticket;
    co_return user;
}

static UsernamePasswordAddResult GetUsernamePasswordAddResult(std::string_view code)
{
    using enum UsernamePasswordAddResult;
    // Codes are compared exactly, upper and lower case included. One without a row ends as
    // UnknownError, so a new code needs its row here to be told apart.
    static const std::pair<std::string_view, UsernamePasswordAddResult> results[] = {
        {"InvalidEmailAddress", InvalidEmail},          {"EmailAddressNotAvailable", EmailNotAvailable},
        {"InvalidUsername", InvalidUsername},           {"InvalidPassword", InvalidPassword},
        {"UsernameNotAvailable", UsernameNotAvailable}, {"AccountAlreadyLinked", AccountAlreadyHasEmailPassword},
    };
    for (const auto& [known, result] : results)
        if (known == code)
            return result;
    return UnknownError;
}

Task<UsernamePasswordAddResult> AuthenticationAdapter::AddUsernamePasswordAsync(std::string email, std::string password,
                                                                                std::string username)
{
    Json request = Json::NewObject();
    request.Set("Email", std::move(email));
    request.Set("Password", std::move(password));
    request.Set("Username", std::move(username));
    try
    {
        // Needs the ticket of an earlier login, as the address is added to that account.
        co_await BackEnd::Call("AddEmail", std::move(request), session->ticket);
        co_return UsernamePasswordAddResult::Success;
    }
    catch (const BackEndError& error)
    {
        // Only errors of the back end become results; other exceptions go on to the caller.
        co_return GetUsernamePasswordAddResult(error.code);
    }
}

// The reply isn't used, and a failure reaches whoever awaits this.
Task<> AuthenticationAdapter::RegisterPushNotifications(std::string deviceToken)
{
    Json request = Json::NewObject();
    request.Set("DeviceToken", std::move(deviceToken));
    co_await session->Call("KeepDeviceToken", std::move(request));
}
