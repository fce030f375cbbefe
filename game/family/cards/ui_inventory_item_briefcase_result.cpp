/*
 * Shows what came out of a case on a card that turns over, and works out whether the player
 * already had it. The instances he owns are noted before the grant; Refresh, called after it,
 * looks for the granted one among them. The status and quantity it finds are kept for TurnOver and
 * PlayFill.
 */
#include "game/family/cards/ui_inventory_item_briefcase_result.h"

#include "engine/core/value_types.h"
#include "engine/scene/tween.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/big_numbers.h"

using OwnedStatus = UI_InventoryItemBriefcaseResult::OwnedStatus;

DESCRIBE(UI_InventoryItemBriefcaseResult)
{
    c.Extends<Component>();
    FIELDS(item, back, newlyAcquiredNotification, unOwnedHierarchy, quantityText);
}

// All people and things that were the player's before the last grant. They are kept, so that nobody new can take their
// place in memory.
static std::vector<std::shared_ptr<const void>> ownedBefore;

// One list serves all result cards. A call between the grant and Refresh would make new things
// look owned already.
void UI_InventoryItemBriefcaseResult::CacheSaveDataBeforeBriefcaseOpen()
{
    const UserCoreData& save = SaveGameService::SaveData();
    ownedBefore.clear();
    auto note = [](const auto& instances)
    { ownedBefore.insert(ownedBefore.end(), instances.begin(), instances.end()); };
    note(save.hiredCapos);
    note(save.weapons);
    note(save.perks);
    note(save.gear);
    note(save.gifts);
}

// Compares addresses, not ids: what the grant has made is not in the list. Two cards of one new
// thing are both NewlyOwned, as the list stays the same until the next call that fills it.
static OwnedStatus StatusOf(const void* instance)
{
    return !instance ? OwnedStatus::Unowned
           : UvUtils::Exists(ownedBefore, [&](const auto& owned) { return owned.get() == instance; })
               ? OwnedStatus::Owned
               : OwnedStatus::NewlyOwned;
}

Task<> UI_InventoryItemBriefcaseResult::Refresh(const RewardObject& reward)
{
    UI_InventoryItem::InventoryItemRefreshDetails details{.cardDetails = reward.CardDetails,
                                                          .requiredCardsToUpgrade = 0};
    if (const auto stock = InventoryService::StockOf(*reward.CardDetails))
    {
        // Goes first because it sets status, which the next lines read. Something new with 3 cards
        // left after a crafting cost of 10 shows 13 of 10.
        SetBriefcaseSpecificResultInfo(StatusOf(stock->made), reward.Quantity);
        // What he was made of has been spent, and still counts here.
        details.collectableOwned = stock->cards + (status == OwnedStatus::NewlyOwned ? stock->craftingCost : 0);
        details.collectableCost = status == OwnedStatus::Owned ? stock->nextCost : stock->craftingCost;
        if (auto character = dynamic_cast<const CharacterData*>(reward.CardDetails.get()))
            if (const std::shared_ptr<Capo> hired = FindInstance<CharacterData>(character->id))
                details.cardDetails = hired; // with his stars
    }
    else
    {
        // Without a stock it counts as owned, so neither the mark of something new nor
        // unOwnedHierarchy appears.
        SetBriefcaseSpecificResultInfo(OwnedStatus::Owned, reward.Quantity);
        if (dynamic_cast<const CapoToken*>(reward.CardDetails.get()))
        {
            // A token made here takes the quantity, so the reward's own details stay unchanged.
            auto tokens = std::make_shared<CapoToken>(reward.CardDetails->CardRarity());
            tokens->Quantity = int(reward.Quantity);
            details.cardDetails = tokens;
        }
    }
    CardFace face = CardFace::Of(details);
    face.Count(0, 0); // the count that runs up lies there
    return item->Show(face);
}

void UI_InventoryItemBriefcaseResult::SetBriefcaseSpecificResultInfo(OwnedStatus newStatus, double quantityReceived)
{
    status = newStatus;
    received = quantityReceived;
    quantityText->SetText("+" + UvUtils::AbbreviatedString(received));
    unOwnedHierarchy->SetActive(status == OwnedStatus::Unowned);
    newlyAcquiredNotification->SetActive(false); // until it lies face up
}

void UI_InventoryItemBriefcaseResult::LieDown()
{
    isFaceUp = false;
    back->SetActive(true);
}

void UI_InventoryItemBriefcaseResult::TurnOver(float seconds)
{
    // A second call during or after the turn does nothing until LieDown resets the flag.
    if (std::exchange(isFaceUp, true))
        return;
    SceneObject& card = item->GetObject();
    const glm::vec3 flat(0.02f, 1, 1);
    // With 0.4 seconds, the card narrows for 0.2 and widens for 0.2. The back goes in between,
    // when only 2 % of the width is left.
    Tweens::Scale(card, flat, seconds / 2)
        .OnComplete(
            [this, &card, seconds]
            {
                back->SetActive(false);
                newlyAcquiredNotification->SetActive(status == OwnedStatus::NewlyOwned);
                Tweens::Scale(card, glm::vec3(1), seconds / 2).SetEase(Easing::OutBack).Start();
            })
        .Start();
}

void UI_InventoryItemBriefcaseResult::PlayFill()
{
    item->PlayFill(received);
}
