#pragma once

#include "engine/core/enum_names.h"
#include "game/backend/dunmarrow_async_service_base.h"
#include "game/backend/user.h"
#include "game/ui/texts/loc_struct.h"

// How a player signs in on this device. The preferences keep the last way that worked.
ENUM(SignInMethod, None, Anonymous, Email, Apple);

// How far the login is, for whoever shows it.
ENUM(LoginStep, SigningIn, FetchingSave, LoggedIn);

// Signs the player in and has his account from then on.
class ServerService : public DunmarrowAsyncServiceBase, public ILoadingScreenService
{
public:
    static void Describe(Class<ServerService>& c);

    static bool Ready() { return instance != nullptr; }
    static bool UserLoggedIn() { return instance && instance->user; }
    static bool IsLookingForOtherDevice() { return UserLoggedIn() && instance->user->IsLooking(); }
    static ::User& User();          // an InvalidOperationError when nobody is signed in,
    static ServerAdapter& Server(); // and when there was no login yet
    // By an address and a password: the account that the device has by itself is another game.
    bool SignedInByEmail() const { return previousSignInMethod == SignInMethod::Email; }
    std::string EmailOfSignIn() const; // also while nobody knows it; empty if he hasn't signed in by one

    // One attempt, from the sign-in to the choice between the saves. It has failed when nobody is signed in after it.
    Task<> Login();
    void SetUser(ServerUser signedIn); // he is signed in from now on
    void Logout();
    LoginStep Step() const { return step; }
    const LocStruct& Problem() const { return problem; } // why the last attempt failed; the empty text while none has

    // With an e-mail address. The game goes on as it is until the next login.
    Task<> SignInWithEmail(std::string email, std::string password);
    void ReturnToDevice(); // the next login takes the account that the device has by itself

    // The logins of this run take another one, which the back end makes at first. Empty: the player's again.
    static void SignInAs(std::string name) { guest = std::move(name); }

    Task<> InitEssentials() override;
    std::string EssentialsLoadingMessage() const override { return "Connecting with Game Server..."; }
    std::string FinalLoadingMessage() const override { return "Logging in..."; }
    std::string LoadingScreenMessage() const override { return FinalLoadingMessage(); }
    float PercentComplete() const override { return 0; }

protected:
    void OnDestroy() override;

private:
    void OnPlayerCameBack();
    Task<> Attempt();
    Task<ServerUser> SignIn();
    Task<std::optional<ServerUser>> AttemptLogin(SignInMethod method);
    Task<std::optional<ServerUser>> Attempt_SignIn_Anonymous();
    Task<std::optional<ServerUser>> Attempt_Signin_Email();
    Task<ServerUser> SignInUnknown();
    void SetPreviousSignInMode(SignInMethod method);
    Task<> FetchAllUserData();

    static inline ServerService* instance = nullptr;
    static inline std::string guest;
    Ref<ServerAdapter> server;
    Ref<::User> user;
    SignInMethod previousSignInMethod = SignInMethod::None;
    LoginStep step = LoginStep::SigningIn;
    LocStruct problem;
};
