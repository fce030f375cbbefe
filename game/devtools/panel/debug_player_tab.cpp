/*
 * Sets up a run of the balance bot from sliders and figures, then shows what the bot is doing. The
 * first refresh fills the rows from the usual profile; every refresh balances the sliders that
 * share a hundred, switches between the rows for setup and those for a run, and rebuilds the
 * captions. UI_RunBalanceBot reads the rows back into settings and asks first if a save would be
 * replaced. During a run OnUpdate keeps the status texts current. The table in Choices ties
 * sliders to settings for showing, reading and captions alike.
 */
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/ui/label.h"
#include "game/devtools/balance_bot/balance_bot_service.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>
#include <cmath>
#include <numeric>

// The automated player: how he shall play, and from then on what he does.
class DebugPlayerTab : public DebugTab
{
public:
    static void Describe(Class<DebugPlayerTab>& c);

    void UI_RunBalanceBot();
    void UI_ToggleBalanceBotState();
    void UI_SaveBalanceBot();
    void UI_ClearBalanceBot(); // what he would go on from

protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    void ShowProfile(const BalaceBotSettingsData& profile);
    void ShowSave(); // he goes on from it, if there is one
    void KeepWholes();
    BalaceBotSettingsData ReadSettings() const;
    void RefreshBalanceBot(); // what he does
    void ShowText(const std::string& name, const std::string& text) const;

    // Rows whose sliders make a hundred together
    struct Whole
    {
        std::vector<std::string> rows;
        std::vector<int> shares; // as they were before he moved one
    };
    // Cases and Shelf are two rows but one whole, so their four sliders add up to a hundred
    // together. Habits is left out, so its two sliders move freely. The shares start empty, which
    // Redistribute treats as if no single slider had moved.
    std::vector<Whole> wholes{{{"Debts"}}, {{"Ledger"}}, {{"Boost"}}, {{"Cases", "Shelf"}}};
    // Keeps later refreshes from putting the usual profile over what was set by hand.
    bool hasShownProfile = false;
};

DESCRIBE(DebugPlayerTab)
{
    using T = DebugPlayerTab;
    c.Extends<DebugTab>();
    c.Operation("UI_RunBalanceBot", &T::UI_RunBalanceBot);
    c.Operation("UI_ToggleBalanceBotState", &T::UI_ToggleBalanceBotState);
    c.Operation("UI_SaveBalanceBot", &T::UI_SaveBalanceBot);
    c.Operation("UI_ClearBalanceBot", &T::UI_ClearBalanceBot);
}

// His choices: a row of sliders for each
struct Weight
{
    const char* of;
    // A pointer to member, so that the same table serves to read a profile and to write one.
    float BalaceBotSettingsData::*value;
};
struct ChoiceRow
{
    const char* row;
    const char* question;
    // In the order of the row's sliders: weight i belongs to field i.
    std::vector<Weight> weights;
};
static const std::vector<ChoiceRow>& Choices()
{
    using Data = BalaceBotSettingsData;
    static const std::vector<ChoiceRow> choices = {
        {"Debts",
         "Debts",
         {{"rounds for a commercial", &Data::InstantShootoutFreeProbability},
          {"rounds for gold", &Data::InstantShootoutPremiumProbability},
          {"fights", &Data::RegularDebtCollectorShootoutProbability}}},
        {"Ledger",
         "Ledger",
         {{"as it is", &Data::OfflineEarningsBoostNoneProbability},
          {"more for a commercial", &Data::OfflineEarningsBoostFreeProbability},
          {"more for gold", &Data::OfflineEarningsBoostPremiumProbability}}},
        {"Boost",
         "More income",
         {{"for a commercial", &Data::CashBonusFreeProbability}, {"for gold", &Data::CashBonusPremiumProbability}}},
        {"Cases",
         "In the store",
         {{"free cases", &Data::BuyBriefcaseFreeProbability},
          {"cases for gold", &Data::BuyBriefcasePremiumProbability}}},
        {"Shelf",
         "and there",
         {{"cards for gold", &Data::BuyCardsProbability}, {"tokens for gold", &Data::BuyTokensProbability}}},
        {"Habits",
         "How often he",
         {{"heals people", &Data::HealCaposProbability}, {"buys gold", &Data::BuyGoldWhenEmptyProbability}}},
    };
    return choices;
}

// Visible while no run is on, and hidden during one. A name here must be that of a child of
// Rows(), as OnRefresh uses what it finds without a test.
static const std::vector<std::string> rowsBefore = {"Run",   "Visit", "Speed", "Debts", "Ledger",
                                                    "Boost", "Cases", "Shelf", "Habits"};
static const std::vector<std::string> rowsOfRun = {"State",   "Kept",    "Session", "Choices", "Action1",
                                                   "Action2", "Action3", "Action4", "Action5"};

// How he shall play

void DebugPlayerTab::ShowProfile(const BalaceBotSettingsData& profile)
{
    for (const ChoiceRow& choice : Choices())
        for (size_t i = 0; i < choice.weights.size(); ++i)
            Row(choice.row).SetValue(i, ToText(profile.*choice.weights[i].value));
    // The settings hold seconds and the fields show minutes: 900 appears as 15, and ReadSettings
    // multiplies it by 60 again.
    Row("Visit").SetValue(0, ToText(profile.GameSessionLength_Seconds / 60));
    Row("Visit").SetValue(1, ToText(profile.GameSessionTimeSkip_Seconds / 60));
    Row("Visit").SetValue(2, ToText(profile.ActionInterval));
}

void DebugPlayerTab::ShowSave()
{
    if (!SaveGameService::HasSaveGame_BalanceBot())
        return;
    Row("Run").SetOn(0, true);
    // 0 stands for a speed that was not stored, and then the field is left alone.
    if (const float speed = Preferences::GetFloat("BalanceBot_TimeScale", 0); speed > 0)
        Row("Speed").SetValue(0, ToText(speed));
}

// A word, or what he can't wait for, leaves a figure as it was.
static void ReadFigure(float& figure, const DebugValues& values, size_t field, float unit, float least, float most)
{
    // The limits are in the unit of the field and are tested before the conversion. An empty
    // optional is less than any number, so the first comparison also refuses text that can't be
    // read.
    const std::optional<double> written = values.Number(field);
    if (written >= double(least) && written <= double(most))
        figure = float(*written) * unit;
}

BalaceBotSettingsData DebugPlayerTab::ReadSettings() const
{
    // A month is 44640 minutes, the longest visit or absence accepted. The action interval is in
    // seconds, so there minute serves as an upper limit of 60.
    static constexpr float minute = 60, month = 31 * 24 * 60, fastest = 64;
    // Loaded afresh as a base, so a figure that ReadFigure refuses falls back to the usual one and
    // not to zero.
    BalaceBotSettingsData run = BalaceBotSettingsData::Load("usual");
    run.Takes = PresentsToTake::Commercials;
    run.HasPurchaseBoosts = true;
    for (const ChoiceRow& choice : Choices())
        for (size_t i = 0; i < choice.weights.size(); ++i)
            ReadFigure(run.*choice.weights[i].value, Row(choice.row).Values(), i, 1, 0, 100);
    const DebugValues visit = Row("Visit").Values(), speed = Row("Speed").Values(), save = Row("Run").Values();
    ReadFigure(run.GameSessionLength_Seconds, visit, 0, minute, 1, month);
    ReadFigure(run.GameSessionTimeSkip_Seconds, visit, 1, minute, 0, month);
    ReadFigure(run.ActionInterval, visit, 2, 1, 0, minute);
    ReadFigure(run.TimeScale, speed, 0, 1, 1 / fastest, fastest);
    run.DataExportInterval = speed.IsOn(1) ? 1 : 0;
    run.DEBUG_UseExistingSave = save.IsOn(0);
    run.UseAutoSave = save.IsOn(1);
    return run;
}

// The slider that he moves stays with his finger, and the others share the rest as they did before.
static void Redistribute(std::vector<int>& shares, const std::vector<int>& before)
{
    // Finds the first slider that differs from before; isOne holds if all after it are equal and
    // the lists are equally long. With no old shares, no change or several changes, nothing is
    // kept and all are scaled to a hundred.
    const auto moved = std::ranges::mismatch(shares, before);
    const bool isOne = moved.in1 != shares.end() && moved.in2 != before.end() &&
                       std::equal(moved.in1 + 1, shares.end(), moved.in2 + 1, before.end());
    const int kept = isOne ? *moved.in1 : 0;
    // Say 50, 30, 20 become 80, 30, 20: 80 is kept and 20 is left for weights of 50 in all. The
    // second gets 20 * 30 / 50 = 12, and the third the remaining 8.
    const int others = std::reduce(shares.begin(), shares.end()) - kept;
    // Others that all stand at 0 have no proportions to keep, so each weighs 1: three sliders at 0
    // become 33, 34 and 33.
    int left = 100 - kept, weights = others > 0 ? others : int(shares.size()) - isOne;
    for (auto share = shares.begin(); share != shares.end(); ++share)
    {
        if (isOne && share == moved.in1)
            continue;
        const int weight = others > 0 ? *share : 1;
        *share = weights > 0 ? int(std::lround(double(left) * weight / weights)) : 0;
        // Share and weight are both taken off as the loop goes, so the last slider with any weight
        // gets exactly what is left and rounding can't spoil the sum. Sliders at 0 behind it then
        // meet a total weight of 0, hence the test before the division.
        left -= *share;
        weights -= weight;
    }
}

void DebugPlayerTab::KeepWholes()
{
    for (Whole& whole : wholes)
    {
        std::vector<int> shares;
        std::vector<std::pair<DebugRow*, size_t>> sliders;
        for (const std::string& name : whole.rows)
            for (size_t i = 0; i < Row(name).Fields().size(); ++i)
            {
                // Sliders from several rows go into one list; row and field are remembered to
                // write each result back to its place.
                sliders.emplace_back(&Row(name), i);
                // A value that isn't a whole number counts as 0.
                shares.push_back(Row(name).Values().Whole(i).value_or(0));
            }
        Redistribute(shares, whole.shares);
        // SetValue is silent, so moving the sliders here doesn't count as a change and start
        // another refresh.
        for (size_t i = 0; i < sliders.size(); ++i)
            sliders[i].first->SetValue(sliders[i].second, ToText(shares[i]));
        // The balanced shares are what the next move is compared with.
        whole.shares = std::move(shares);
    }
}

void DebugPlayerTab::UI_RunBalanceBot()
{
    if (BalanceBot::IsBalanceBotRunning)
        return;
    // Read now and copied into the lambda, so the run gets the settings of this moment even if the
    // answer comes after the method has returned.
    const BalaceBotSettingsData run = ReadSettings();
    auto begin = [run](bool isSure)
    {
        if (isSure)
            Service::Get<BalanceBotService>().RunBalanceBot(run);
    };
    // If he goes on from his save, or has none, there is nothing to replace and so nothing to ask.
    if (run.DEBUG_UseExistingSave || !SaveGameService::HasSaveGame_BalanceBot())
        return begin(true);
    // The saved number counts from 0, so 0 is shown as city 1.
    const int city = SaveGameService::GetSavedCityNumber_BalanceBot() + 1;
    Service::Get<DunmarrowUIPanelService>().ShowConfirmation("Popup_YesNo_Title", {"Debug_ReplaceSave", {ToText(city)}},
                                                             begin);
}

// While he plays

void DebugPlayerTab::UI_ToggleBalanceBotState()
{
    if (BalanceBot::IsBalanceBotRunning)
        FSM_BalanceBot::ToggleState();
}

void DebugPlayerTab::UI_SaveBalanceBot()
{
    if (BalanceBot::IsBalanceBotRunning)
        SaveGameService::SaveGame_BalanceBot();
}

void DebugPlayerTab::UI_ClearBalanceBot()
{
    SaveGameService::DeleteSaveGame_BalanceBot();
}

static std::string SavedCity(const char* format)
{
    return SaveGameService::HasSaveGame_BalanceBot()
               ? Format(format, SaveGameService::GetSavedCityNumber_BalanceBot() + 1)
               : "N/A";
}

void DebugPlayerTab::OnRefresh()
{
    if (!std::exchange(hasShownProfile, true))
    {
        ShowProfile(BalaceBotSettingsData::Load("usual"));
        ShowSave();
    }
    // Must come before the captions are built, or they would show the shares as they were before
    // balancing.
    KeepWholes();
    const bool isRunning = BalanceBot::IsBalanceBotRunning;
    for (const std::string& row : rowsBefore)
        Rows().FindChild(row)->SetActive(!isRunning);
    for (const std::string& row : rowsOfRun)
        Rows().FindChild(row)->SetActive(isRunning);
    for (const ChoiceRow& choice : Choices())
    {
        const DebugValues values = Row(choice.row).Values();
        std::vector<std::string> parts;
        for (size_t i = 0; i < choice.weights.size(); ++i)
            parts.push_back(Format("{0} {1}%", choice.weights[i].of, ToText(values.Number(i).value_or(0), "0")));
        Row(choice.row).SetName(Format("{0}: {1}", choice.question, Join(parts, ", ", std::identity())));
    }
    // Stored is in neither list of rows, so the switch between setup and run doesn't touch it.
    Row("Stored").SetName("His save: " + SavedCity("city {0}"));
    Row("Kept").SetName(SavedCity("Saved At City: {0}"));
    RefreshBalanceBot();
}

void DebugPlayerTab::OnUpdate()
{
    DebugTab::OnUpdate();
    // Just the status is renewed here; which rows are visible changes in OnRefresh.
    if (BalanceBot::IsBalanceBotRunning)
        RefreshBalanceBot();
}

void DebugPlayerTab::ShowText(const std::string& name, const std::string& text) const
{
    Rows().FindChild(name)->Need<Label>().SetText(text);
}

struct StatusLook
{
    const char* name;
    glm::vec4 color;
};
static StatusLook LookOf(TaskStatus status)
{
    switch (status)
    {
    case TaskStatus::Pending:
        return {"Pending", {1, 235 / 255.0f, 4 / 255.0f, 1}};
    case TaskStatus::Failed:
        return {"Faulted", {1, 0, 0, 1}};
    case TaskStatus::Cancelled:
        return {"Canceled", {1, 0, 1, 1}};
    // Whatever is not pending, failed or cancelled is shown as a success.
    default:
        return {"Succeeded", {1, 1, 1, 1}};
    }
}

static std::string YesOrNo(const ProbabilityActionSingle& single)
{
    return single.CanPerformAction() ? "True" : "False";
}

void DebugPlayerTab::RefreshBalanceBot()
{
    using Bot = FSM_BalanceBot;
    Row("State").SetName(Bot::isPaused ? "Paused" : "Running");
    ShowText("Session", Format("He leaves in {0}, for {1}", Bot::TimeToVisitsEnd(), Bot::TimeAway()));
    ShowText("Choices", Format("Debts: {0}\nLedger: {1}\nMore income: {2}\nStore: {3}\nHeals: {4}, buys gold: {5}",
                               Bot::debtCollectorProbabilityGroup.CurrentProbabilityActionType,
                               Bot::offlineEarningsBoostProbabilityGroup.CurrentProbabilityActionType,
                               Bot::cashBonusProbabilityGroup.CurrentProbabilityActionType,
                               Bot::goldStoreProbabilityGroup.CurrentProbabilityActionType,
                               YesOrNo(Bot::healCaposProbability), YesOrNo(Bot::buyGoldWhenEmptyProbability)));
    // Entry 0 goes to the row Action1. Each entry needs a row of its own, so a longer history also
    // needs more rows in the panel and in rowsOfRun.
    for (size_t i = 0; i < Bot::AsyncActionHistory.size(); ++i)
    {
        const NamedTask& action = Bot::AsyncActionHistory[i];
        const std::string row = Format("Action{0}", i + 1);
        const StatusLook look = LookOf(action.Status());
        Rows().FindChild(row)->Need<Label>().color = look.color;
        // An entry without a task name shows neither status nor time.
        ShowText(row, action.TaskName.empty() ? "Action: N/A"
                                              : Format("Action: {0}\nStatus: {1}\nTimeStamp: {2}", action.TaskName,
                                                       look.name, ToText(action.Time)));
    }
}
