#pragma once

#include "engine/scene/component.h"
#include "game/devtools/balance_bot/balance_bot_settings.h"
#include "game/framework/services/service_kinds.h"

// The automated player: he measures how the game plays, by the buttons that every player has. Whatever would disturb
// him asks the flags of BalanceBot. From his first login on he plays until the program ends.
class BalanceBotService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<BalanceBotService>& c);

    void RunBalanceBot(const BalaceBotSettingsData& settingsData); // in a running game: he signs in anew
    static void SetRun(const BalaceBotSettingsData& settingsData); // or before the game starts
    static const BalaceBotSettingsData& Run() { return run; }

    void InitEssentials() override;
    void InitFinal() override; // whoever prepares the player's data hears of his login before

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void OnUserLoggedIn();
    void OnFocusChanged(bool hasFocus);

    static void Export(const char* action);

    float timeUntilDataExport = 0;
    static inline BalaceBotSettingsData run;
};
