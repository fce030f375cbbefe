/*
 * Moves money in the ways that the game does, by earning, spending, falling short, boosting and
 * being away, so that the displays can be watched. The first frame with a boost service in an
 * active city prepares a place that earns, and later frames refresh the line of text. The sums are
 * mostly shares of what is held, so the buttons keep having a visible effect however rich the
 * player gets.
 */
#include "game/devtools/benches/money_bench.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/time_units.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(MoneyBench)
{
    c.Extends<Component>();
    FIELDS(state);
    c.Operation("Earn", &MoneyBench::Earn);
    c.Operation("EarnRow", &MoneyBench::EarnRow);
    c.Operation("Spend", &MoneyBench::Spend);
    c.Operation("FallShort", &MoneyBench::FallShort);
    c.Operation("OpenBriefcase", &MoneyBench::OpenBriefcase);
    c.Operation("BoostIncome", &MoneyBench::BoostIncome);
    c.Operation("BeAway", &MoneyBench::BeAway);
    c.Operation("BeAwayOverMidnight", &MoneyBench::BeAwayOverMidnight);
}

void MoneyBench::OnCreate()
{
    // Keeps the bench when SetCity below brings in another scene.
    World::Current().MakePersistent(GetObject());
}

// Nobody earns in his sleep without people and a business, nor in the first city.
static void SettleInSecondCity()
{
    auto& city = Service::Get<CityOverviewService>();
    // The city is changed first, because the business is taken from the settings of the current
    // one.
    if (city.CityIndex() == 0)
        city.SetCity(1);
    const int business = city.CurrentCitySettings().Buildings.front().Guid;
    // The first business is the key, and the rest builds the entry. A business already in the data
    // stays as it is.
    city.cityData().BuildingData.try_emplace(business, business, 25, BuildingStates::Owned);
    auto& capos = Service::Get<CapoService>();
    // Fills up to three, so with one capo hired two more join, and with three or more nobody does.
    while (capos.NumHiredCapos() < 3)
        capos.HireCapo(capos.MakeCapo(Rarity::Common));
}

void MoneyBench::OnUpdate()
{
    // Tried for and not demanded, since frames may come before the service exists.
    auto boosts = Service::TryGet<BoostService>();
    if (!boosts || !CitySceneState::SceneActive)
        return;
    // The frame that settles does nothing else, so the text first appears on the one after it.
    if (!std::exchange(isSettled, true))
        return SettleInSecondCity();
    GetObject().Need<Canvas>().camera = Service::Get<DunmarrowUIPanelService>().UICamera(); // money flies over it
    const double minutes = boosts->TimeLeft(BoostType::CityIncome).TotalMinutes();
    state->SetText(Format("{0} a minute, boost {1}", UvUtils::AbbreviatedString(CityIncome::CurrencyPerMinute),
                          minutes > 0 ? UvUtils::FormatMinutesToTimeLetters(minutes) : "none"));
}

void MoneyBench::Earn(CurrencyTypes currency)
{
    auto& money = Service::Get<CurrencyService>();
    // Soft money grows with the purse: 1000 brings 470, and an empty purse still brings 100. Other
    // currencies bring a flat 25.
    const double amount = currency == CurrencyTypes::Soft ? 100 + money.SoftCurrency() * 0.37 : 25;
    // The button is found by the written name of the currency. Without such a child the flyout
    // gets no starting point, and the money is still paid.
    const SceneObject* button = GetObject().FindInChildren(ToText(currency));
    const Rect* rect = button ? Rect::Of(*button) : nullptr;
    EventManager::FireGuarded(
        FlyoutService::FlyoutEvent_RequestPlay{.rewardType = GetCurrencyFlyoutTarget(currency),
                                               .amount = 10,
                                               .startPos = rect ? rect->LocalToScreen({0, 0}) : std::nullopt},
        this);
    money.AddCurrencyQuick(currency, amount);
}

void MoneyBench::EarnRow()
{
    Run(EarnInTurn(10));
}

Task<> MoneyBench::EarnInTurn(int times)
{
    for (int i = 0; i < times; ++i)
    {
        // The sum is worked out anew each time, so the steps grow: from 1000 it pays 470 and then
        // 643.9.
        Earn(CurrencyTypes::Soft);
        co_await Delay(0.2);
    }
}

void MoneyBench::Spend(CurrencyTypes currency)
{
    auto& money = Service::Get<CurrencyService>();
    // Two fifths of what is there, so 1000 becomes 600 and the purse is never overdrawn.
    money.RemoveCurrency(currency, money.GetCurrency(currency) * 0.4);
}

void MoneyBench::FallShort(CurrencyTypes currency)
{
    auto& money = Service::Get<CurrencyService>();
    // Asks for more than he has, 2100 against 1000. The extra 100 is for an empty purse, as twice
    // nothing could be afforded. The answer itself is not used.
    money.CanAfford(currency, money.GetCurrency(currency) * 2 + 100, true);
}

void MoneyBench::OpenBriefcase(EBriefcaseType type)
{
    auto& rewards = Service::Get<RewardService>();
    rewards.SendRewardFlyoutRequests(rewards.OpenBriefcase(rewards.GetShootoutReward_BriefCase(type)), false);
}

void MoneyBench::BoostIncome()
{
    Service::Get<BoostService>().AddBoost(*SettingsAssets::Get<MultiTierBoostSettings>());
}

void MoneyBench::BeAway(int minutes)
{
    // One second more than the full minutes, so that a limit of exactly that length has passed: 5
    // minutes become 301 seconds.
    Service::Get<TimeService>().SkipTime(TimeSpan::FromSeconds(minutes * 60 + 1), true);
}

void MoneyBench::BeAwayOverMidnight()
{
    // The cast cuts off up to a minute, and the five added minutes more than make up for it. With
    // 90.7 minutes left it skips 95, which ends a little over four minutes past midnight.
    BeAway(int(Service::Get<TimeService>().TimeUntilMidnight().TotalMinutes()) + 5);
}
