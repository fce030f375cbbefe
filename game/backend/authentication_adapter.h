#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enum_names.h"
#include "game/backend/server_session.h"

#include <optional>

// An account of the back end, as its sign-in told.
struct ServerUser
{
    std::string UserMasterId;
    bool NewUser = false;    // this sign-in made it
    std::string DisplayName; // he has given himself one together with his address
    std::string Email;
    DateTime Created;
};

ENUM(UsernamePasswordAddResult, Success, AccountAlreadyHasEmailPassword, EmailNotAvailable, InvalidEmail,
     InvalidPassword, InvalidUsername, UsernameNotAvailable, UnknownError);

// Signs players in: the device by itself, or whoever knows an e-mail address and its password.
class AuthenticationAdapter : public Object
{
public:
    explicit AuthenticationAdapter(Ref<ServerSession> session) : session(std::move(session)) {}

    bool IsLoggedIn() const { return currentUser.has_value(); }
    const ServerUser& ActiveUser() const;

    Task<ServerUser> LoginAnonymous(std::string userId);  // whoever is signed in already stays
    Task<ServerUser> LoginWithDevice(std::string userId); // in place of whoever is signed in
    // What the back end refuses is a BackEndError.
    Task<ServerUser> LoginAsync(std::string email, std::string password);
    Task<UsernamePasswordAddResult> AddUsernamePasswordAsync(std::string email, std::string password,
                                                             std::string username);
    Task<> RegisterPushNotifications(std::string deviceToken);

private:
    Task<ServerUser> CreateUserFromLoginResult(Json signedIn);

    Ref<ServerSession> session;
    std::optional<ServerUser> currentUser;
};
