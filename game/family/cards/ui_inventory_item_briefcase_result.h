#pragma once

#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/records/card_details.h"

class Label;
class UI_InventoryItem;

// The card of something that has just come out of a case: how much it was, whether it is new, how far it has come. It
// lies on its face until somebody turns it over. It stands on the object of its back, with the card itself below.
class UI_InventoryItemBriefcaseResult : public Component
{
public:
    static void Describe(Class<UI_InventoryItemBriefcaseResult>& c);

    // Notes what the player has, right before something is granted: everything else is new to the cards.
    static void CacheSaveDataBeforeBriefcaseOpen();

    MEMBER_ENUM(OwnedStatus, Unowned, Owned, NewlyOwned);

    Task<> Refresh(const RewardObject& reward); // done when the pictures are there
    void LieDown();
    void TurnOver(float seconds);
    void PlayFill(); // what he has got is counted up
    bool IsFaceUp() const { return isFaceUp; }
    OwnedStatus Status() const { return status; }

private:
    void SetBriefcaseSpecificResultInfo(OwnedStatus newStatus, double quantityReceived);

    Ref<UI_InventoryItem> item;
    Ref<SceneObject> back;
    Ref<SceneObject> newlyAcquiredNotification;
    Ref<SceneObject> unOwnedHierarchy; // he needs more cards of it
    Ref<Label> quantityText;

    OwnedStatus status = OwnedStatus::Unowned;
    double received = 0;
    bool isFaceUp = false;
};
