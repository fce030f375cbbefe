#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class InputField;
class UILocLabelBase;

// Tells how something about the account ended.
class ResultPanel : public DunmarrowUIPanel
{
public:
    static void Describe(Class<ResultPanel>& c);

    void Display(LocID header, LocStruct message, Callback<void()> newOnDismiss = {});
    void OnContinueClick();

private:
    Ref<UILocLabelBase> headerText;
    Ref<UILocLabelBase> messageText;
    Callback<void()> onDismiss; // called once
};

// "Account/Debug": what the player can do with his account, and its name and address if it has them.
class AccountPanel : public DunmarrowUIPanel
{
public:
    static void Describe(Class<AccountPanel>& c);

protected:
    void OnUpdate() override;

private:
    Ref<UILocLabelBase> nameText;
    Ref<SceneObject> addEmailButton;
};

// A form with a button that sends it. Until the answer is there, or something else closes it, it takes no tap.
class AccountForm : public DunmarrowUIPanel
{
public:
    static void Describe(Class<AccountForm>& c);

protected:
    Task<> Send(Task<> answer); // an error in the answer is told in the result popup
    void OnShown() override { SelectNextField(); }
    void OnAboveClosed() override { SelectNextField(); }
    void OnHidden() override;

    Ref<InputField> emailField;
    Ref<InputField> passwordField;
    Ref<InputField> refusedField; // until he has read why

private:
    void SelectNextField(); // the refused one, else the first empty one, else the password
};

// "Account/Login"
class LoginPanel : public AccountForm
{
public:
    static void Describe(Class<LoginPanel>& c);

    void OnLoginClick();
    void OnAppleClick(); // back to the account of this device, if he is sure

private:
    Task<> Login();
    Task<> ReturnToDevice();
};

// "Account/AddEmail"
class AddEmailPanel : public AccountForm
{
public:
    static void Describe(Class<AddEmailPanel>& c);

    void OnRegisterClick();

private:
    Task<> Register();

    Ref<InputField> userNameField;
};
