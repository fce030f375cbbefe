/*
 * Gives each button of a scene one operation that makes something come out of a case, a pack or
 * the purse. Most operations put together a reward with fixed contents, or ask a service for one,
 * and pass it to the reveal that shows it. Between clicks OnUpdate keeps the bench drawn by the
 * camera of the panels and, once, leaves the first city. The money, counters and cases go into the
 * real services and the save data, so each click builds on those before it.
 */
#include "game/devtools/benches/case_bench.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "game/city/city_overview_service.h"
#include "game/city/offerwall_gold.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/store/panels/case_popups.h"
#include "game/store/panels/pnl_pack_contents.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(CaseBench)
{
    c.Extends<Component>();
    // The text is the name by which a button calls the method, so a new name here needs the same
    // change in the scene.
    c.Operation("OpenCase", &CaseBench::OpenCase);
    c.Operation("OpenTen", &CaseBench::OpenTen);
    c.Operation("OpenFixedCase", &CaseBench::OpenFixedCase);
    c.Operation("OpenEquipment", &CaseBench::OpenEquipment);
    c.Operation("OpenEquipmentToNextLevel", &CaseBench::OpenEquipmentToNextLevel);
    c.Operation("OpenBundle", &CaseBench::OpenBundle);
    c.Operation("ShowPack", &CaseBench::ShowPack);
    c.Operation("CraftGun", &CaseBench::CraftGun);
    c.Operation("ShowCaseCard", &CaseBench::ShowCaseCard);
    c.Operation("ClaimOfferwallGold", &CaseBench::ClaimOfferwallGold);
    c.Operation("GoToNextCity", &CaseBench::GoToNextCity);
    c.Operation("GiveCases", &CaseBench::GiveCases);
    c.Operation("GiveMoney", &CaseBench::GiveMoney);
}

void CaseBench::OnCreate()
{
    World::Current().MakePersistent(GetObject());
}

void CaseBench::OnUpdate()
{
    // While a city is being left or entered, neither the camera nor the city is touched.
    if (!CitySceneState::SceneActive || CitySceneState::IsCityTransitionInProgress)
        return;
    // Set anew each frame, so the canvas follows whichever camera the panel service has now.
    GetObject().Need<Canvas>().camera = Service::Get<DunmarrowUIPanelService>().UICamera();
    // The flag is spent on the first frame in a city, whichever city that is. Coming back to the
    // first one later does not move the player on again.
    if (!std::exchange(isSettled, true) && CityOverviewService::CityIndex() == 0)
        Service::Get<CityOverviewService>().SetCity(1);
}

void CaseBench::OpenCase(EBriefcaseType type)
{
    CaseReveal::OpenBriefcases({RewardService::GetShootoutReward_BriefCase(type)});
}

void CaseBench::OpenTen(EBriefcaseType type)
{
    CaseReveal::Briefcases ten(10);
    // One call for each place, so these are ten separate cases and not ten copies of one.
    for (auto& briefcase : ten)
        briefcase = RewardService::GetShootoutReward_BriefCase(type);
    CaseReveal::OpenBriefcases(ten);
}

void CaseBench::OpenFixedCase()
{
    BundleRevealData content;
    content.amountCurrencies = {{CurrencyTypes::Hard, 15}};
    content.capoTokens[Rarity::Epic] = 3;
    content.capoCards = {CapoCardReward{{{20}, false}, "CapoData_012"}};
    content.newWeapons = {{"Castanets"}};
    CaseReveal::OpenBriefcases({RewardService::GetFixedReward_BriefCase(content, EBriefcaseType::Diamond)});
}

void CaseBench::OpenEquipment(EBriefcaseTypes type)
{
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
    // The currency goes in before the purchase starts, so each click brings 120 with it.
    Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Mansion, 120);
    CaseReveal::Purchase(type, briefcase->LargeBundlePurchaseData, PNL_EquipmentCaseLevelUp::WhenClaimed(briefcase));
}

void CaseBench::OpenEquipmentToNextLevel(EBriefcaseTypes type)
{
    const auto [level, opened] = BriefcaseService::TryGetBriefcase(type)->CurrentLevel();
    // Brings the count to one short of the next level, so that the case opened next reaches it.
    // With 30 needed and 12 opened, 17 are added. With 30 or more opened the sum is negative, and
    // max keeps the count from going down.
    SaveGameService::SaveData().EquipmentCaseOpenedItems[type] += std::max(0, level->UnlockAmount - opened - 1);
    OpenEquipment(type);
}

void CaseBench::OpenBundle()
{
    BundleRevealData content;
    content.amountCurrencies = {{CurrencyTypes::Soft, 5000}, {CurrencyTypes::Capo, 250}};
    content.capoTokens = {{Rarity::Common, 20}, {Rarity::Legendary, 5}};
    content.newPerks = {{PerkId::Perk_Epic_Headshot}};
    // Pay comes first, and what it returns is shown, so the bundle on the screen is the one that
    // was paid out.
    CaseReveal::ShowBundle(Service::Get<RewardService>().Pay(content, {.name = "Trial"}));
}

void CaseBench::ShowPack(std::string panel)
{
    // A product made by hand with only the fields set below, so no store has to know it.
    auto pack = std::make_shared<IAPProduct>();
    pack->metaData = {.title = "Product_Basket", .priceString = "1.99"};
    RewardBundle& bundle = pack->rewardBundle;
    bundle.goldToAward = 500;
    bundle.capoCurrency.amount = 250;
    bundle.briefcases = {{EBriefcaseType::Diamond, 2}};
    bundle.CapoCards = {CapoCardReward{{{20}, false}, "CapoData_025"}};
    bundle.WeaponCards = {WeaponCardReward{{{5}, true, Rarity::Epic}, ""},
                          WeaponCardReward{{{5}, false}, "dooropener"}};
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // The id must belong to a panel derived from PNL_PackContents. For another the cast to a
    // reference throws.
    dynamic_cast<PNL_PackContents&>(panels.Show(PanelID(panel))).Refresh(pack, {});
}

void CaseBench::CraftGun()
{
    // Needs a card reveal that is active at this moment.
    ICardReveal::Active->RevealWeapon("dooropener").Forget();
}

void CaseBench::ShowCaseCard()
{
    BriefcaseRewardData(EBriefcaseType::Diamond).RevealBriefcase().Forget();
}

void CaseBench::ClaimOfferwallGold()
{
    // The gold must be in the queue before the claim. The leading colons in the next line pick the
    // free function, as the bare name would call this method again without end.
    SaveGameService::SaveData().Offerwall_Rewards_Queue += 50;
    ::ClaimOfferwallGold();
}

void CaseBench::GoToNextCity()
{
    Service::Get<CityOverviewService>().PurchaseNextCity();
}

void CaseBench::GiveCases()
{
    // Gold stands here twice, so three cases arrive and two of them are of the same type.
    for (EBriefcaseType type : {EBriefcaseType::Silver, EBriefcaseType::Gold, EBriefcaseType::Gold})
        Service::Get<InventoryService>().AddBriefcase({RewardService::GetShootoutReward_BriefCase(type)});
}

void CaseBench::GiveMoney()
{
    for (CurrencyTypes currency : {CurrencyTypes::Hard, CurrencyTypes::Mansion})
        Service::Get<CurrencyService>().AddCurrencyQuick(currency, 1000);
}
