#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;
class Toggle;
class UI_VolumeSlider;

// "Account/Settings": what this device is told to sound like, whether it reminds him, its language, and the way to the
// account. The choices hold from the start of the game on.
class PNL_Settings : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Settings>& c);

    void UI_ToggleMusic(bool on);
    void UI_ToggleSFX(bool on); // all that is no music
    void UI_ToggleHaptics(bool on);
    void UI_ToggleReminders();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnHideCalled() override; // keeps what he has chosen

private:
    Ref<Toggle> Sound;
    Ref<Toggle> SFX;
    Ref<Toggle> Haptics;
    Ref<Toggle> reminders;
    Ref<UI_VolumeSlider> musicVolume;
    Ref<UI_VolumeSlider> soundVolume;
    Ref<Label> Version;
    Ref<Label> userId;
    Ref<Label> deviceId;
};
