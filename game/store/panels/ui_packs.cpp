/*
 * Fills the store's tiles for packs and favours and keeps them true while they are on screen.
 * SetDisplayForProduct first lets StoreFrontItem take the product, then adds texts, pictures and
 * time; OnUpdate afterwards refreshes the time and hides a tile whose offer has ended. What is on
 * offer, and for how long, is asked of StoreOffers each time instead of being kept here. A tap
 * buys nothing by itself but opens a panel that tells more.
 */
#include "game/store/panels/ui_packs.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/time_away.h"
#include "game/state/time_service.h"
#include "game/store/panels/pnl_pack_contents.h"
#include "game/store/panels/pnl_popup_offer.h"
#include "game/store/store_manager.h"
#include "game/store/store_offers.h"
#include "game/store/store_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"

static DunmarrowUIPanelService& Panels()
{
    return Service::Get<DunmarrowUIPanelService>();
}

// Packs

DESCRIBE(UI_LimitedTimeStoreItem)
{
    c.Extends<StoreFrontItem>();
    FIELDS(hasLargePlace, things, descriptionDisplay, previousPriceText, discountText, timeRemainingText);
    c.Operation("UI_ProductClicked", &UI_LimitedTimeStoreItem::UI_ProductClicked);
    c.Operation("UI_ShowStarterPacks", &UI_LimitedTimeStoreItem::UI_ShowStarterPacks);
}

// A small place shows its product as long as that is on offer. The large place asks for more: the
// product must also be the first of StoreOffers::Packs(), so it is no longer due once another pack
// comes first.
bool UI_LimitedTimeStoreItem::IsDue() const
{
    if (!hasLargePlace)
        return StoreOffers::IsOnOffer(*Product());
    const std::vector<ProductRef> packs = StoreOffers::Packs();
    return !packs.empty() && packs.front()->generalProductId == ProductId();
}

// What is in it, the most precious first
static std::vector<std::string> PicturesOf(const IAPProduct& pack)
{
    // Each picture goes in at the front, which turns the order of the promise round: A, B, C
    // becomes C, B, A. A reward whose picture is the pack's own icon is left out, as the tile
    // shows that one already.
    std::vector<std::string> pictures;
    for (const RewardObject& reward : RewardService::Promise(pack.rewardBundle.Contents()))
        if (const std::string picture = reward.CardDetails->IconAddress(); picture != pack.metaData.icon)
            pictures.insert(pictures.begin(), picture);
    return pictures;
}

void UI_LimitedTimeStoreItem::SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay)
{
    // The argument is moved away here, so everything below reads Product() instead of shown.
    StoreFrontItem::SetDisplayForProduct(std::move(shown), state, canPay);
    // The base may have switched the tile off, and then it stays off. The fields below are filled
    // only for a tile that is seen.
    if (!GetObject().IsActive() || !IsDue())
        return GetObject().SetActive(false);
    const IAPProduct& pack = *Product();
    const ProductMetaData& data = pack.GetOverridableMetaData();
    descriptionDisplay->Set(data.description);
    const std::vector<std::string> pictures = PicturesOf(pack);
    for (size_t i = 0; i < things.size(); ++i)
    {
        // Places without a picture are hidden. When there are more pictures than places, the last
        // ones, which are the least precious, aren't shown.
        things[i]->GetObject().SetActive(i < pictures.size());
        if (i < pictures.size())
            things[i]->SetPicture(pictures[i]);
    }
    previousPriceText->GetObject().SetActive(pack.discount > 0);
    previousPriceText->SetText(StoreService::GetPreviousPriceString(data.priceString, pack.discount));
    // The parent is switched, so that whatever else lies under it goes along with the text.
    discountText->GetObject().Parent()->SetActive(pack.discount > 0);
    // The discount is the fraction taken off: 0.5 gives "-50%". The cast drops any part of a
    // percent.
    discountText->SetText(Format("-{0}%", int(pack.discount * 100)));
    RefreshTime();
}

void UI_LimitedTimeStoreItem::RefreshTime()
{
    const double left = StoreOffers::SecondsLeft(*Product());
    timeRemainingText->GetObject().Parent()->SetActive(left > 0);
    timeRemainingText->Set(DurationText(left));
}

void UI_LimitedTimeStoreItem::OnUpdate()
{
    // Updates can come before the tile has been given a product, and both calls below dereference
    // it.
    if (!Product())
        return;
    RefreshTime();
    if (!IsDue())
        GetObject().SetActive(false);
}

void UI_LimitedTimeStoreItem::UI_ProductClicked()
{
    // The panel gets this tile's BuyItem to call, so the purchase itself still runs through the
    // tile. A cast to a reference throws std::bad_cast if the panel is of another type.
    dynamic_cast<PNL_PackContents&>(Panels().Show(UIPanelIds::PackContents))
        .Refresh(Product(), {this, &UI_LimitedTimeStoreItem::BuyItem});
}

void UI_LimitedTimeStoreItem::UI_ShowStarterPacks()
{
    dynamic_cast<IPopupOffer&>(Panels().Show(UIPanelIds::Offer_StarterPack)).ShowStarterPacks();
}

DESCRIBE(StarterPackPicture)
{
    c.Extends<Component>();
    FIELDS(picture);
}

void StarterPackPicture::OnUpdate()
{
    // When no starter pack is left, the last picture simply stays.
    if (const std::vector<ProductRef> packs = StoreOffers::StarterPacks(); !packs.empty())
        picture->SetPicture(packs.front()->metaData.icon);
}

// Favours

DESCRIBE(UI_StoreItemTimed)
{
    c.Extends<StoreFrontItem>();
    FIELDS(descriptionDisplay, availableContent, purchasedContent, timeRemainingText, potentialIncomeText);
    c.Operation("UI_ProductClicked", &UI_StoreItemTimed::UI_ProductClicked);
}

void UI_StoreItemTimed::SetDisplayForProduct(ProductRef shown, StoreFrontItemState state, bool canPay)
{
    StoreFrontItem::SetDisplayForProduct(std::move(shown), state, canPay);
    if (!GetObject().IsActive())
        return;
    // This text and potentialIncomeText are optional, so a tile may be laid out without them. The
    // other fields are used unchecked.
    if (descriptionDisplay)
        descriptionDisplay->Set(Product()->GetOverridableMetaData().description);
    RefreshState();
    if (!potentialIncomeText)
        return;
    const auto& clock = Service::Get<TimeService>();
    const TimeSpan added = TimeSpan::FromHours(Product()->rewardBundle.OfflineEarningsCapAddedHours);
    const DateTime now = clock.TimeUTC();
    // What the added hours would bring: with 2 hours of watched time and 2 added, the income is
    // that of 4. A favour that adds none gives the income of the watched time alone.
    const double income = EarnedInTime(now, WatchedTimeAway(*clock.offlineSettings, now) + added);
    potentialIncomeText->GetObject().SetActive(income > 0);
    potentialIncomeText->SetSubstituteStrings({UvUtils::AbbreviatedString(income)});
}

// One that he has for good is gone from the store.
void UI_StoreItemTimed::RefreshState()
{
    if (!Product())
        return;
    // These are the seconds that a favour he has still runs. Above 0 the tile shows the time, at 0
    // the price.
    const double left = StoreOffers::SecondsLeft(*Product());
    availableContent->SetActive(left == 0);
    purchasedContent->SetActive(left > 0);
    timeRemainingText->Set({"Offer_Still", {DurationText(left)}});
    // Both conditions are needed: a favour that still runs keeps its tile to show the time, even
    // if it can't be bought meanwhile.
    if (left == 0 && !StoreOffers::IsOnOffer(*Product()))
        GetObject().SetActive(false);
}

void UI_StoreItemTimed::UI_ProductClicked()
{
    EventManager::FireGuarded(Au_PopupDetail{AudioCategory::Building, PopupAction::In, "IAPProduct"}, this);
    const MiscRewards favour = Product()->rewardBundle.miscRewards;
    // Free rewarded ads have a panel of their own. The other favours share one, which has to be
    // told which of them to show.
    if (favour == MiscRewards::FreeRewardedAds)
        Panels().Show(UIPanelIds::Offer_NoAds);
    else
        dynamic_cast<IPopupOffer&>(Panels().Show(UIPanelIds::Offer_MiscPack)).ShowMiscPack(favour);
}
