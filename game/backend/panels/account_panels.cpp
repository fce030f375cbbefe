/*
 * Runs the account panels: signing in by e-mail, going back to the device's own account, adding an
 * address, and the message that tells how it went. A button hands its task to AccountForm::Send,
 * which locks the form, waits, and turns an error into a ResultPanel message. Success is shown by
 * the task itself, so a task that fails must throw or show its own refusal. The forms and the menu
 * share the signed-in user's data: AddEmailPanel writes the new address there, and AccountPanel
 * reads it on each update.
 */
#include "game/backend/panels/account_panels.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/ui/form.h"
#include "engine/ui/input_field.h"
#include "game/backend/saved_game.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_scene.h"
#include "game/records/game_events.h"
#include "game/server/back_end.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <algorithm>

// The result

DESCRIBE(ResultPanel)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(headerText, messageText);
    c.Operation("OnContinueClick", &ResultPanel::OnContinueClick);
}

// There is one callback at a time: a second Display before the player continues replaces the first
// one's message and callback.
void ResultPanel::Display(LocID header, LocStruct message, Callback<void()> newOnDismiss)
{
    headerText->SetAssignedLocID(header);
    messageText->Set(std::move(message));
    onDismiss = std::move(newOnDismiss);
    GetPanelService().Show(PanelId());
}

void ResultPanel::OnContinueClick()
{
    GetPanelService().Hide(PanelId());
    // The callback is taken out before it runs. It may therefore call Display again without losing
    // the new callback, and a second click finds nothing left to run.
    if (auto dismissed = std::exchange(onDismiss, {}))
        dismissed();
}

// The menu

DESCRIBE(AccountPanel)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(nameText, addEmailButton);
}

void AccountPanel::OnUpdate()
{
    // Nobody may be signed in while the panel is open, and the user is read only when there is
    // one.
    if (!IsOpen() || !ServerService::UserLoggedIn())
        return;
    const ServerUser& user = ServerService::User().UserData;
    // An empty address decides both: he sees the introduction and the button for adding one.
    // Otherwise he sees his name and address, and no button.
    nameText->Set(user.Email.empty() ? LocStruct("Account_Intro")
                                     : LocStruct("Account_Named", {user.DisplayName, user.Email}));
    addEmailButton->SetActive(user.Email.empty());
}

// Forms

DESCRIBE(AccountForm)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(emailField, passwordField);
}

// What the back end refuses, by its code.
static LocID TextOf(const BackEndError& error)
{
    // The known codes are tested first. An HTTP code of 0 means that no answer came, and whatever
    // is left gets the general text.
    return error.code == "InvalidEmailOrPassword" ? "Account_WrongPassword"
           : error.code == "NoRoom"               ? "Account_NoRoom"
           : error.httpCode == 0                  ? "Account_NoAnswer"
                                                  : "An unknown error has occurred";
}

// Whatever goes wrong, he reads of it and can go on.
Task<> AccountForm::Send(Task<> answer)
{
    SetInteractable(false);
    LocID refusal;
    try
    {
        co_await answer;
    }
    catch (const BackEndError& error)
    {
        refusal = TextOf(error);
    }
    catch (const FileError& error)
    {
        // The player reads only that there is no room, so the actual cause goes to the log.
        Log::Warning(error.what());
        refusal = "Account_NoRoom";
    }
    // A task that succeeded may have hidden the form by now; only a form that is still open is
    // unlocked here.
    if (IsOpen())
        SetInteractable(true);
    // An empty LocID means that nothing was thrown. Nothing is shown then, as it would replace the
    // message that the task itself has displayed.
    if (refusal != LocID())
        GetPanelService().GetPanel<ResultPanel>().Display("Account_Error", refusal);
}

// Chooses where the cursor goes: to the field that was refused last, else to the first empty one,
// else to the password. With the address filled in and the password empty, it is the password.
void AccountForm::SelectNextField()
{
    const std::vector<InputField*> fields = GetObject().FindAll<InputField>();
    auto empty = std::ranges::find(fields, "", &InputField::Text);
    // Taken out as it is read, so a refusal steers the focus once and the next call goes by the
    // empty fields again.
    const Ref<InputField> refused = std::exchange(refusedField, {});
    Form::Focus(refused ? *refused : empty != fields.end() ? **empty : *passwordField);
}

// Neither the password nor an old refusal outlasts the panel, so it opens next time without them.
void AccountForm::OnHidden()
{
    passwordField->SetText("");
    refusedField = nullptr;
}

DESCRIBE(LoginPanel)
{
    c.Extends<AccountForm>();
    c.Operation("OnLoginClick", &LoginPanel::OnLoginClick);
    c.Operation("OnAppleClick", &LoginPanel::OnAppleClick);
}

void LoginPanel::OnLoginClick()
{
    if (emailField->Text().empty() || passwordField->Text().empty())
        return GetPanelService().GetPanel<ResultPanel>().Display("Account_Error", "Account_FillIn");
    Run(Send(Login()));
}

Task<> LoginPanel::Login()
{
    // A refusal throws here, past the lines below, so the form stays open with what he typed.
    co_await Service::Get<ServerService>().SignInWithEmail(emailField->Text(), passwordField->Text());
    GetPanelService().Hide(PanelId());
    // The game goes on until he dismisses the message. Then the event takes him from his play back
    // to the office, where FSM_Login saves, signs him out and signs in anew.
    GetPanelService().GetPanel<ResultPanel>().Display(
        "Account_LoginSuccess", "Account_WelcomeBack",
        [] { EventManager::FireGuarded(BootBackToLoginEvent{}, Service::TryGet<ServerService>()); });
}

// The sign-in is by e-mail, yet the player's data holds no address. It reads User(), so callers
// first make sure that somebody is signed in.
static bool IsUnknownHere()
{
    return Service::Get<ServerService>().SignedInByEmail() && ServerService::User().UserData.Email.empty();
}

void LoginPanel::OnAppleClick()
{
    // Without a player, or without a sign-in by e-mail, there is no account to leave, so he isn't
    // asked.
    if (!ServerService::UserLoggedIn() || !Service::Get<ServerService>().SignedInByEmail())
        return Send(ReturnToDevice()).Forget();
    auto answer = [this](bool isSure)
    {
        if (isSure)
            Send(ReturnToDevice()).Forget();
    };
    const LocID question = IsUnknownHere() ? "Account_ThisDevice_Unknown" : "Account_ThisDevice_Question";
    // Taken from the sign-in and not from the player's data, where the address is empty in just
    // the case that IsUnknownHere finds.
    const std::string email = Service::Get<ServerService>().EmailOfSignIn();
    GetPanelService().ShowConfirmation("Popup_YesNo_Title", {question, {email}}, answer);
}

Task<> LoginPanel::ReturnToDevice()
{
    // Checked again, as OnAppleClick also comes here with nobody signed in.
    if (ServerService::UserLoggedIn() && IsUnknownHere())
        ISavedGame::Active->KeepInFile();
    // Has to finish before ReturnToDevice changes the sign-in, while the game can still be saved
    // under the account it belongs to. If it throws, he stays signed in as he was, and the restart
    // doesn't happen.
    co_await ISavedGame::Active->SaveForOtherDevices();
    Service::Get<ServerService>().ReturnToDevice();
    GameScene::HardRestartGame();
}

DESCRIBE(AddEmailPanel)
{
    c.Extends<AccountForm>();
    FIELDS(userNameField);
    c.Operation("OnRegisterClick", &AddEmailPanel::OnRegisterClick);
}

// Empty fields aren't caught here as they are for the login: the result of the call names the
// field at fault.
void AddEmailPanel::OnRegisterClick()
{
    Run(Send(Register()));
}

// These sentences are LocIDs, so a change of wording is a change of the key. UnknownError falls to
// the default.
static LocID GetResultString(UsernamePasswordAddResult result)
{
    switch (result)
    {
    case UsernamePasswordAddResult::Success:
        return "Your email has been added";
    case UsernamePasswordAddResult::AccountAlreadyHasEmailPassword:
        return "Your account already has an email";
    case UsernamePasswordAddResult::EmailNotAvailable:
        return "Your email is not available";
    case UsernamePasswordAddResult::InvalidEmail:
        return "Your email is invalid";
    case UsernamePasswordAddResult::InvalidPassword:
        return "Your password is invalid";
    case UsernamePasswordAddResult::InvalidUsername:
        return "Your username is invalid";
    case UsernamePasswordAddResult::UsernameNotAvailable:
        return "Your username is not available";
    default:
        return "An unknown error has occurred";
    }
}

Task<> AddEmailPanel::Register()
{
    // Trimmed once, so that the address sent, the one kept in the user's data and the one in the
    // message are the same.
    const std::string email(Trim(emailField->Text()));
    Task<UsernamePasswordAddResult> answer = ServerService::Server().Authentication->AddUsernamePasswordAsync(
        email, passwordField->Text(), userNameField->Text());
    const UsernamePasswordAddResult result = co_await answer;
    const bool isAdded = result == UsernamePasswordAddResult::Success;
    if (isAdded)
    {
        // The call returns only a result, so the signed-in user's data is brought up to date here.
        // Without it AccountPanel would go on offering to add an address.
        ServerService::User().UserData.DisplayName = userNameField->Text();
        ServerService::User().UserData.Email = email;
        GetPanelService().Hide(PanelId());
    }
    using enum UsernamePasswordAddResult;
    // SelectNextField goes to this field next. Results that aren't about a single field, such as
    // AccountAlreadyHasEmailPassword, leave it empty, and the choice falls to the first empty
    // field.
    refusedField = result == InvalidEmail || result == EmailNotAvailable         ? emailField
                   : result == InvalidUsername || result == UsernameNotAvailable ? userNameField
                   : result == InvalidPassword                                   ? passwordField
                                                                                 : Ref<InputField>();
    // Refusals arrive as values and not as exceptions, so Send sees a task that went well, and the
    // message for them has to be shown here.
    GetPanelService().GetPanel<ResultPanel>().Display(isAdded ? "Account_Success" : "Account_Error",
                                                      {GetResultString(result), {email}});
}
