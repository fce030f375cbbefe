/*
 * Signs the player in and keeps the server adapter and the user that the rest of the game reaches
 * through static accessors. Login wraps one Attempt and turns its failure into a text to show. An
 * attempt makes a new adapter, signs in as a guest, by e-mail or by device, switches the saved
 * game to that account, sets the user and only then fetches his data. The method and the e-mail
 * secrets are stored on the device, so the account menu merely changes what the next login reads.
 */
#include "game/backend/server_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/device_info.h"
#include "engine/device/preferences.h"
#include "engine/device/secrets.h"
#include "engine/loop/guard.h"
#include "engine/ui/input.h"
#include "game/backend/connection_event_handler_service.h"
#include "game/backend/saved_game.h"
#include "game/framework/services/service.h"
#include "game/server/back_end.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

static constexpr std::string_view PreviousSignInMethod_Key = "PREVIOUS_SIGN_IN_METHOD";
static constexpr std::string_view PreviouslyUsedEmail_Key = "PREVIOUS_EMAIL_ADDRESS";
static constexpr std::string_view PreviouslyUsedEmailPassword_Key = "PREVIOUS_EMAIL_PASSWORD";

DESCRIBE(ServerService)
{
    c.Extends<DunmarrowAsyncServiceBase, ILoadingScreenService>();
    c.Namespace("Dunmarrow.Server");
    c.DependsOn<ConnectionEventHandlerService>();
}

Task<> ServerService::InitEssentials()
{
    instance = this;
    Input::CameBack().Add(this, &ServerService::OnPlayerCameBack);
    co_await DunmarrowAsyncServiceBase::InitEssentials();
}

void ServerService::OnDestroy()
{
    // Another instance may have registered itself since; its entry must stay.
    if (instance == this)
        instance = nullptr;
    DunmarrowAsyncServiceBase::OnDestroy();
}

::User& ServerService::User()
{
    if (!UserLoggedIn())
        throw InvalidOperationError("No user is currently logged in");
    return *instance->user;
}

ServerAdapter& ServerService::Server()
{
    if (!instance || !instance->server)
        throw InvalidOperationError("Server manager instance has not been initialised");
    return *instance->server;
}

void ServerService::OnPlayerCameBack()
{
    // Nobody waits for this look: LookForOtherDevice logs an Error itself, and a save that comes
    // meanwhile waits for it.
    if (user)
        user->LookForOtherDevice().Forget();
}

void ServerService::SetUser(ServerUser signedIn)
{
    user = New<::User>(std::move(signedIn), server);
}

void ServerService::Logout()
{
    server = nullptr;
    user = nullptr;
}

// The login

static LocStruct ProblemOf(const BackEndError& error)
{
    // The order decides: these two codes win over any status, and another error with a status was
    // an answer, so InvalidAnswer with 200 becomes Login_Refused. Only status 0 leads on to the
    // drive and the folder.
    if (error.code == "NoConnection")
        return "Login_NoConnection";
    if (error.code == "NoRoom")
        return "Account_NoRoom";
    if (error.httpCode != 0)
        return "Login_Refused";
    if (error.code == "DriveHangs") // and nobody may look for a folder there
        return "Login_NoAnswer";
    const std::string missing = BackEnd::MissingFolder();
    return missing.empty() ? LocStruct("Login_NoAnswer") : LocStruct("Login_NoFolder", {missing});
}

Task<> ServerService::Login()
{
    try
    {
        co_await Attempt();
        // Cleared only after success, so the last reason stays readable while another attempt
        // runs.
        problem = {};
    }
    catch (const BackEndError& error)
    {
        problem = ProblemOf(error);
        throw;
    }
    catch (...)
    {
        problem = "Login_Refused"; // a file that can't be fetched, say
        throw;
    }
}

Task<> ServerService::Attempt()
{
    Log::Info("ServerService@ logging user in...");
    step = LoginStep::SigningIn;
    server = New<ServerAdapter>();
    try
    {
        co_await server->Initialise(guest);
    }
    catch (...)
    {
        LogUnhandled("the server's initialisation"); // the sign-in below may still work
    }
    Log::Info("ServerService@ user logged in, server initialised...");
    const AuthenticationAdapter& authentication = *server->Authentication;
    // Copied before SignIn logs in through the same adapter. If the initialisation has left nobody
    // logged in, this is an empty user.
    const ServerUser device = authentication.IsLoggedIn() ? authentication.ActiveUser() : ServerUser();
    ServerUser signedIn = co_await SignIn();
    // Has to come before the fetch, whose copies go to the active saved game: they must meet this
    // account's game, not the previous player's.
    ISavedGame::Active->SwitchTo({.account = signedIn.UserMasterId,
                                  .email = EmailOfSignIn(),
                                  .deviceAccount = device.UserMasterId,
                                  .deviceEmail = device.Email});
    SetUser(std::move(signedIn));
    Log::Info(Format("Logged in with {0} using id: {1}", previousSignInMethod, user->UserData.UserMasterId));
    step = LoginStep::FetchingSave;
    co_await FetchAllUserData();
    step = LoginStep::LoggedIn;
}

// A guest leaves no trace: the player's next login is as it was.
Task<ServerUser> ServerService::SignIn()
{
    if (!guest.empty())
    {
        // Calls the adapter itself, since Attempt_SignIn_Anonymous would store its method over the
        // player's.
        ServerUser signedIn = co_await server->Authentication->LoginAnonymous(guest);
        co_return signedIn;
    }
    previousSignInMethod = SignInMethod(Preferences::GetInt(PreviousSignInMethod_Key));
    std::optional<ServerUser> signedIn = co_await AttemptLogin(previousSignInMethod);
    if (signedIn)
        SetPreviousSignInMode(previousSignInMethod); // its second file may be missing
    else
    {
        // Reached for Apple, and for e-mail when a secret was missing; a refused password doesn't
        // come here, as SignInUnknown deals with it.
        Log::Warning("There was a problem signing in");
        signedIn = co_await Attempt_SignIn_Anonymous();
    }
    co_return std::move(*signedIn);
}

Task<std::optional<ServerUser>> ServerService::AttemptLogin(SignInMethod method)
{
    Log::Info(Format("Attempting Sign In With: {0}", method));
    std::optional<ServerUser> signedIn;
    if (method == SignInMethod::Email)
        signedIn = co_await Attempt_Signin_Email();
    else if (method != SignInMethod::Apple) // it has no accounts here
        signedIn = co_await Attempt_SignIn_Anonymous();
    co_return signedIn;
}

Task<std::optional<ServerUser>> ServerService::Attempt_SignIn_Anonymous()
{
    ServerUser signedIn = co_await server->Authentication->LoginAnonymous(DeviceId());
    SetPreviousSignInMode(SignInMethod::Anonymous);
    co_return signedIn;
}

Task<std::optional<ServerUser>> ServerService::Attempt_Signin_Email()
{
    const std::string email = Secrets::Get(PreviouslyUsedEmail_Key);
    const std::string password = Secrets::Get(PreviouslyUsedEmailPassword_Key);
    if (email.empty() || password.empty())
    {
        Log::Warning("There was a problem recovering the previous email used");
        // Switches to the device's account at once, so the next login doesn't look for the lost
        // secrets again.
        ReturnToDevice();
        Service::Get<DunmarrowUIPanelService>().ShowInfoPopup(
            "Account_EmailRefused_Title", "Account_EmailRefused_Body",
            [](const std::string&) { Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Account_Login); });
        co_return std::nullopt;
    }
    try
    {
        ServerUser signedIn = co_await server->Authentication->LoginAsync(email, password);
        co_return signedIn;
    }
    catch (const BackEndError& error)
    {
        // Only a wrong address or password goes on; NoConnection, say, ends the attempt and
        // reaches Login, which picks its text.
        if (error.code != "InvalidEmailOrPassword")
            throw;
    }
    // Stands after the handler because C++ allows no co_await inside a catch block.
    ServerUser unknown = co_await SignInUnknown();
    co_return unknown;
}

// These may be other accounts than his. He plays his game here, too, with one that the device has for his address. The
// next login asks for his own again.
Task<ServerUser> ServerService::SignInUnknown()
{
    Log::Warning("Nobody knows the e-mail address that was used last");
    // The address is part of the device name, which keeps this account apart from that of the
    // plain DeviceId. EmailOfSignIn gives it because SignIn has set the method to Email, and its
    // trimming and lower case keep one address from making two accounts.
    ServerUser signedIn = co_await server->Authentication->LoginWithDevice(DeviceId() + "/" + EmailOfSignIn());
    if (signedIn.NewUser)
        Service::Get<DunmarrowUIPanelService>().ShowInfoPopup("Account_Unknown_Title", "Account_Unknown_Body");
    co_return signedIn;
}

void ServerService::SetPreviousSignInMode(SignInMethod method)
{
    previousSignInMethod = method;
    Preferences::SetInt(PreviousSignInMethod_Key, int(method));
    Preferences::KeepTwice(PreviousSignInMethod_Key);
}

// Without an answer the player goes on with his save, if this device has one.
Task<> ServerService::FetchAllUserData()
{
    try
    {
        co_await user->FetchInventory();
        co_await user->FetchLargeUserDataAsync();
        co_await user->CheckIfDeveloperUser();
    }
    catch (...)
    {
        // A returning player without a save here can't go on, so the user is dropped and the
        // attempt fails. A new one, or one whose save is on this device, plays on without the
        // missing data.
        if (!user->UserData.NewUser && !ISavedGame::Active->IsSaved())
        {
            user = nullptr;
            throw;
        }
        LogUnhandled("the fetching of the player's data");
    }
}

// The account menu

std::string ServerService::EmailOfSignIn() const
{
    return SignedInByEmail() ? ToLower(Trim(Secrets::Get(PreviouslyUsedEmail_Key))) : "";
}

Task<> ServerService::SignInWithEmail(std::string email, std::string password)
{
    auto other = New<ServerAdapter>(); // the game that runs keeps its own
    // Throws on a refusal, before anything below is stored, so the old sign-in stays as it was.
    co_await other->Authentication->LoginAsync(email, password);
    Secrets::ReplaceLostKey();
    Secrets::Set(PreviouslyUsedEmailPassword_Key, password); // first: no kill leaves an address without one
    Secrets::Set(PreviouslyUsedEmail_Key, email);
    SetPreviousSignInMode(SignInMethod::Email);
}

void ServerService::ReturnToDevice()
{
    // The method changes last: if the program ends in between, the next e-mail login finds a
    // secret missing and comes back here.
    Secrets::Forget(PreviouslyUsedEmail_Key);
    Secrets::Forget(PreviouslyUsedEmailPassword_Key);
    SetPreviousSignInMode(SignInMethod::Anonymous);
}
