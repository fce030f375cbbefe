#pragma once

#include "game/family/cards/ui_inventory_item_briefcase_result.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Animator;
class Image;

// Opens cases: each lands on the table, light leaks from it in the colour of the rarest thing inside, the lid springs
// open. The cards fly out and turn over one by one, and whoever is new among them introduces himself. All of it is the
// player's already.
class PNL_BriefcaseOpening : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_BriefcaseOpening>& c);

    using Rewards = std::vector<RewardObject>;

    void StartGenericCaseReveal(EBriefcaseType type, Rewards rewards, bool comesByItself = false);
    void GoOnWith(Callback<void()> next) { onClaimed = std::move(next); } // once he has claimed what he sees
    void StartEquipmentCaseReveal(EBriefcaseTypes type, Rewards rewards, Callback<void()> whenClaimed);

    void UI_NextOrExit(); // shows all cards, or else claims them

protected:
    void OnInit() override;
    void OnHideCalled() override;

private:
    void Begin(Rewards rewards, bool isOpenAtOnce);
    Task<> Reveal(bool isOpenAtOnce);
    Task<> RevealAllCards();
    float SecondsPerCard() const;
    Task<> FlowDelay(float seconds); // a skip ends the one that is running
    void SkipToCards();
    void StopReveal();
    void ShowCase(const std::string& closed, const std::string& back, const std::string& front);
    void ShowLight(Rarity rarity);
    void PlaceCards();
    void Deal();
    void TurnOver(size_t card, float seconds);

    Ref<Animator> anim;
    Ref<UI_InventoryItemBriefcaseResult> itemTemplate;
    Ref<Image> briefCaseImage;
    Ref<Image> briefCaseImage_Back;
    Ref<Image> briefCaseImage_Front;
    std::vector<Ref<Image>> lights; // in the colour of the rarest card
    Ref<SceneObject> sparks;
    Ref<SceneObject> claimButtonObj;  // once all of them have turned over
    Ref<SceneObject> craftingTooltip; // he needs more cards of something
    float caseOpenDelaySeconds = 1;
    float showItemsDelaySeconds = 0.35f;
    float showItemIntervalSeconds = 0.35f;
    float allItemsSeconds = 2.8f; // for any number of cards

    struct Place
    {
        glm::vec2 offset;
        float angle;
        float scale;
    };
    std::vector<Ref<UI_InventoryItemBriefcaseResult>> currentInventoryItems;
    std::vector<Place> places;
    Rewards rewardCards; // the rarest last
    Task<> reveal;
    Task<> skippedReveal; // runs beside it after a skip
    Task<> introductions;
    Callback<void()> onClaimed;
    double beginsToListen = 0; // from then on taps count
    bool isSkipped = false;
    bool isClaimed = false;
};
