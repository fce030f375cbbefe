/*
 * Opens cases and shows what was in them. The CaseReveal functions gather the cases or buy them,
 * pick the panel and hand it the rewards; the panel then plays the reveal as coroutines. Begin
 * merges the rewards, moves the rarest to the end and starts Reveal, which waits for pictures and
 * animation, deals the cards and turns them over. A tap before the claim button is there starts a
 * second, faster run beside the first, so dealing, turning and showing the button have to bear
 * being done twice. rewardCards, places and the items on the table share one index.
 */
#include "game/family/panels/pnl_briefcase_opening.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/rect.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/character_data.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/currency_card.h"
#include "game/state/flyout_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(PNL_BriefcaseOpening)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(anim, itemTemplate, briefCaseImage, briefCaseImage_Back, briefCaseImage_Front, lights, sparks,
           claimButtonObj, craftingTooltip, caseOpenDelaySeconds, showItemsDelaySeconds, showItemIntervalSeconds,
           allItemsSeconds);
    c.Operation("UI_NextOrExit", &PNL_BriefcaseOpening::UI_NextOrExit);
}

void PNL_BriefcaseOpening::OnInit()
{
    // The template itself is the first card, and the group grows from it to the number needed.
    currentInventoryItems = {itemTemplate};
}

// Beginning

CaseReveal::Briefcases CaseReveal::Waiting(std::optional<EBriefcaseType> grade)
{
    // Works on a copy of the saved list. A case that is in both lists is taken once. Without a
    // grade nothing is filtered out.
    const UserCoreData& save = SaveGameService::SaveData();
    Briefcases waiting = save.briefcases;
    for (const auto& briefcase : save.pendingBriefcasesToOpen)
        if (!UvUtils::Contains(waiting, briefcase))
            waiting.push_back(briefcase);
    std::erase_if(waiting, [&](const auto& briefcase) { return grade && briefcase->Type != *grade; });
    // Cases with OverrideContent come first; within both groups the order stays as it was.
    std::ranges::stable_partition(waiting, [](const auto& briefcase) { return bool(briefcase->OverrideContent); });
    return waiting;
}

// People have a panel of their own.
static PNL_BriefcaseOpening* OpenCasePanel(const CaseReveal::Rewards& rewards)
{
    // One person among the rewards is enough to choose the panel for people. The caller gets null
    // if the panel shown is of another class.
    const bool hasPeople = UvUtils::Exists(rewards, [](const RewardObject& reward)
                                           { return dynamic_cast<const CharacterData*>(reward.CardDetails.get()); });
    const PanelID id = hasPeople ? UIPanelIds::ItemOpening : UIPanelIds::ItemOpening_Equipment;
    return dynamic_cast<PNL_BriefcaseOpening*>(&Service::Get<DunmarrowUIPanelService>().Show(id, true));
}

void CaseReveal::NoteBelongings()
{
    UI_InventoryItemBriefcaseResult::CacheSaveDataBeforeBriefcaseOpen();
}

void CaseReveal::OpenBriefcases(const Briefcases& briefcases, bool comesByItself)
{
    // Noted before the service opens anything, while the save still tells what he had.
    NoteBelongings();
    Rewards rewards = Service::Get<RewardService>().OpenBriefcases(briefcases);
    if (rewards.empty())
        return;
    // Several cases share one reveal, and the last of them lends its picture.
    if (PNL_BriefcaseOpening* panel = OpenCasePanel(rewards))
        panel->StartGenericCaseReveal(briefcases.back()->Type, std::move(rewards), comesByItself);
}

bool CaseReveal::Purchase(EBriefcaseTypes type, const BriefcasePurchaseData& pack, Callback<void()> onClaimed)
{
    NoteBelongings();
    Rewards rewards = Service::Get<BriefcaseService>().PurchaseBriefcase(type, pack);
    // No rewards means that nothing was bought, and false tells the caller so. Once there are
    // rewards the answer is true, even if no panel could show them.
    if (rewards.empty())
        return false;
    PNL_BriefcaseOpening* panel = OpenCasePanel(rewards);
    const EBriefcaseType grade = BriefcaseService::GradeOf(type);
    if (panel && grade == EBriefcaseType::Common)
        panel->StartEquipmentCaseReveal(type, std::move(rewards), std::move(onClaimed));
    else if (panel)
        panel->StartGenericCaseReveal(grade, std::move(rewards));
    return true;
}

void CaseReveal::ShowBundle(Rewards rewards)
{
    // The test for emptiness comes first, because OpenCasePanel would show a panel with nothing in
    // it.
    if (PNL_BriefcaseOpening* panel = rewards.empty() ? nullptr : OpenCasePanel(rewards))
        panel->StartGenericCaseReveal(EBriefcaseType::Gold, std::move(rewards));
}

template <class Card>
static const Card* CardOf(const RewardObject& reward)
{
    return dynamic_cast<const Card*>(reward.CardDetails.get());
}

// As far as they still wait
static CaseReveal::Briefcases CasesIn(const CaseReveal::Rewards& rewards)
{
    CaseReveal::Briefcases cases;
    for (const RewardObject& reward : rewards)
        if (const auto* bought = CardOf<BriefcaseRewardData>(reward))
        {
            const auto waiting = CaseReveal::Waiting(bought->briefcaseType);
            // Takes no more than are still waiting: of 3 bought with 2 left, both; of 3 bought
            // with 5 waiting, the last three. Since Waiting puts cases with OverrideContent in
            // front, those are reached last.
            const auto count = std::min(std::ptrdiff_t(reward.Quantity), std::ssize(waiting));
            cases.insert(cases.end(), waiting.end() - count, waiting.end());
        }
    return cases;
}

void CaseReveal::ShowBought(Rewards rewards)
{
    // Three ways: currency alone flies to its counters without a panel, cases alone are opened
    // straight away, and a mixture is shown first and its cases opened once that is claimed. An
    // empty list passes the first test and so opens no panel.
    if (std::ranges::all_of(rewards, &CardOf<CurrencyCard>))
        Service::Get<RewardService>().SendRewardFlyoutRequests(Consolidate(std::move(rewards)), false);
    else if (std::ranges::all_of(rewards, &CardOf<BriefcaseRewardData>))
        OpenBriefcases(CasesIn(rewards));
    else if (PNL_BriefcaseOpening* panel = OpenCasePanel(rewards))
    {
        // Collected before the next line moves the rewards away.
        const Briefcases cases = CasesIn(rewards);
        panel->StartGenericCaseReveal(EBriefcaseType::Gold, std::move(rewards));
        // Has to follow the start of the reveal, because Begin clears onClaimed.
        if (!cases.empty())
            panel->GoOnWith([cases] { OpenBriefcases(cases); });
    }
}

bool CaseReveal::IsCase(PanelID panel)
{
    return panel == UIPanelIds::ItemOpening || panel == UIPanelIds::ItemOpening_Equipment;
}

bool CaseReveal::IsCaseOpen()
{
    return std::ranges::any_of(Service::Get<DunmarrowUIPanelService>().ActivePanels(), &IsCase);
}

void CaseReveal::LetRewardsFly()
{
    // Flyouts wait while a case panel is active or reveals are still queued. Callers may therefore
    // ask at any time, and ask again when their own panel is done.
    if (!IsCaseOpen() && !RewardService::HasQueuedReveals())
        Service::Get<FlyoutService>().TryRunFlyoutQueue();
}

void PNL_BriefcaseOpening::StartGenericCaseReveal(EBriefcaseType type, Rewards rewards, bool comesByItself)
{
    const std::string picture = Icons().GetBriefcase(type);
    ShowCase(picture, picture + "_FullOpen_Back", picture + "_Front");
    Begin(std::move(rewards), false);
    // Set after Begin, which resets it to 0. If the case came by itself, taps in its first second
    // don't count.
    beginsToListen = Time::Now() + (comesByItself ? 1 : 0);
}

void PNL_BriefcaseOpening::StartEquipmentCaseReveal(EBriefcaseTypes type, Rewards rewards, Callback<void()> whenClaimed)
{
    const std::string picture = Format("S_Icn_Case_{0}", type);
    ShowCase(picture, picture + "_Open", "");
    Begin(std::move(rewards), true);
    // Begin has just cleared the callback, so it is stored afterwards.
    onClaimed = std::move(whenClaimed);
}

// Merges equal cards and sorts the result. Two entries of the same card with 3 and 5 become one
// with 8. The order is by SortingPriority, then from rare to common, which is why the rarity is
// negated, then by name id.
CaseReveal::Rewards CaseReveal::Consolidate(Rewards rewards)
{
    Rewards merged;
    for (RewardObject& reward : rewards)
    {
        auto isSame = [&](const RewardObject& other) { return other.CardDetails->Equals(reward.CardDetails.get()); };
        if (RewardObject* earlier = UvUtils::Find(merged, isSame))
            earlier->Quantity += reward.Quantity;
        else if (reward.CardDetails)
            merged.push_back(std::move(reward));
    }
    std::ranges::stable_sort(merged, {},
                             [](const RewardObject& reward)
                             {
                                 const ICardDetails& card = *reward.CardDetails;
                                 return std::tuple(card.SortingPriority(), -int(card.CardRarity()),
                                                   card.NameLocId().locId);
                             });
    return merged;
}

// The case

void PNL_BriefcaseOpening::ShowCase(const std::string& closed, const std::string& back, const std::string& front)
{
    briefCaseImage->SetPicture(closed);
    briefCaseImage_Back->SetPicture(back);
    briefCaseImage_Front->SetPicture(front);
    briefCaseImage_Front->GetObject().SetActive(!front.empty());
}

void PNL_BriefcaseOpening::ShowLight(Rarity rarity)
{
    // Takes over the colour but leaves each light its own alpha. The table needs an entry for
    // every rarity that can come up, since at() throws past its end.
    const glm::vec4 color = Constants().rarities.at(size_t(rarity)).pipColor;
    for (const Ref<Image>& light : lights)
        light->color = glm::vec4(glm::vec3(color), light->color.a);
}

void PNL_BriefcaseOpening::Begin(Rewards rewards, bool isOpenAtOnce)
{
    // An earlier reveal reads rewardCards by index, so it has to stop before they are replaced.
    StopReveal();
    rewards = CaseReveal::Consolidate(std::move(rewards));
    // The state of the previous case is cleared here. Whatever a caller wants to set for this one,
    // such as onClaimed or beginsToListen, has to be set after Begin.
    onClaimed = {};
    isSkipped = isClaimed = false;
    beginsToListen = 0;
    Service::Get<RewardService>().SendRewardFlyoutRequests(rewards, true);

    // The rarest is seen last; where several are, whoever has a face goes before tokens.
    auto rank = [](const RewardObject& reward) { return std::pair(reward.CardDetails->CardRarity(), reward.IsCard); };
    auto rarest = std::ranges::max_element(rewards, {}, rank);
    if (rarest != rewards.end())
    {
        ShowLight(rarest->CardDetails->CardRarity());
        // Moves the rarest to the end and keeps the others in order: A, B, C, D with B the rarest
        // becomes A, C, D, B. PlaceCards and TurnOver rely on the last index being the rarest.
        std::rotate(rarest, rarest + 1, rewards.end());
    }
    rewardCards = std::move(rewards);
    reveal = Reveal(isOpenAtOnce);
    Run(reveal);
}

// The cards

static constexpr glm::vec2 insideOfCase{0, -300};

struct CardRows
{
    int columns = 1;
    float scale = 0;
};

// As large as so many can be on one side of the middle, above the button.
static CardRows FitRows(int cards)
{
    static constexpr float room = 615, height = 730, largest = 0.8f;
    CardRows best;
    // Tries each number of columns from two upwards and keeps the largest scale. For 10 cards, 3
    // columns need 4 rows and give about 0.53, 4 columns need 3 rows and give about 0.68, and 5
    // columns are too wide at about 0.53, so 4 win.
    for (int columns = 2; columns <= std::max(cards, 2); ++columns)
    {
        // Rounded up, so that a last row that isn't full counts as well: 10 cards in 4 columns
        // make 3 rows.
        const int rows = (cards + columns - 1) / columns;
        const float scale =
            std::min({largest, room / (262 * float(columns - 1) + 122), height / (404 * float(rows - 1) + 170)});
        // Strictly larger, so that of equal scales the one with fewer columns stays. Three cards
        // reach the largest scale of 0.8 with 2 columns, and 3 columns don't replace that.
        if (scale > best.scale)
            best = {columns, scale};
    }
    return best;
}

// The rarest one stands in the middle, over the case. The others lie to its sides: a few in an arc, many in rows.
void PNL_BriefcaseOpening::PlaceCards()
{
    // With a single card this is 0, the loop is skipped and just the middle place is made.
    const int others = int(rewardCards.size()) - 1;
    places.clear();
    for (int i = 0; i < others; ++i)
    {
        // The left side gets the odd one. Of 5 others, cards 0, 1 and 2 go left at places 2, 1 and
        // 0, and cards 3 and 4 go right at places 0 and 1, so the cards run from left to right in
        // their sorted order.
        const int onLeft = (others + 1) / 2;
        const float side = i < onLeft ? -1.0f : 1.0f;
        const int place = i < onLeft ? onLeft - 1 - i : i - onLeft; // from the middle outwards
        // In the arc the nearest card stands 428 from the middle at height 172, tilted by 5 and
        // scaled to 0.97. The next one is at 705 and 96, tilted by 9 and scaled to 0.94. The sign
        // of the side mirrors position and tilt.
        if (others <= 4)
            places.push_back({{side * (428 + 277 * float(place)), 172 - 76 * float(place)},
                              -side * (5 + 4 * float(place)),
                              0.97f - 0.03f * float(place)});
        else
        {
            // Measured for the fuller side and used for both, so that they match. The remainder of
            // the division gives the column, the quotient the row.
            const auto [columns, scale] = FitRows(onLeft);
            const glm::vec2 step = glm::vec2(262, 404) * scale; // with room for a ribbon
            places.push_back(
                {{side * (330 + step.x * float(place % columns)), 310 - step.y * float(place / columns)}, 0, scale});
        }
    }
    places.push_back({{0, 200}, 0, 1.34f});
}

Task<> PNL_BriefcaseOpening::Reveal(bool isOpenAtOnce)
{
    // The panel is used again for the next case, so whatever the last one left visible is hidden
    // first.
    claimButtonObj->SetActive(false);
    craftingTooltip->SetActive(false);
    sparks->SetActive(false);
    UvUtils::SetInstanceGroupToCount(currentInventoryItems, rewardCards.size());
    PlaceCards();
    std::vector<Task<>> loading;
    for (size_t i = 0; i < rewardCards.size(); ++i)
    {
        // The cards are filled and laid face down while they are inactive. Being inactive also
        // marks them as not dealt yet, which Deal goes by.
        loading.push_back(currentInventoryItems[i]->Refresh(rewardCards[i]));
        currentInventoryItems[i]->LieDown();
        currentInventoryItems[i]->GetObject().SetActive(false);
    }
    // Puts the animator back to its beginning, or it could still be in the state where the last
    // case ended.
    anim->Rebind();
    Task<> pictures = WhenAll(std::move(loading));
    // The case stays closed until the pictures of all cards are there.
    co_await pictures;
    if (isOpenAtOnce)
        anim->SetTrigger("ForceEnd");
    else
    {
        co_await FlowDelay(caseOpenDelaySeconds);
        anim->SetTrigger("CaseOpen");
        co_await FlowDelay(showItemsDelaySeconds);
    }
    std::function<bool()> isOpen = [this] { return anim->CurrentState().Is("IdleResults"); };
    // Both ways meet here: the cards wait until the animator has reached its resting state.
    co_await WaitUntil(isOpen);
    // After a skip the cards have been dealt already, so neither the deal nor the pause for their
    // flight is needed.
    if (!isSkipped)
    {
        Deal();
        co_await FlowDelay(0.45f);
    }
    // After a skip this is the second run over the same cards; it turns them without the sound and
    // finds the button already there if the first run is through.
    co_await RevealAllCards();
    // Comes after the reveal, so that it doesn't give away what is still face down.
    craftingTooltip->SetActive(UvUtils::Exists(currentInventoryItems,
                                               [](const auto& item) {
                                                   return item->GetObject().IsActive() &&
                                                          item->Status() ==
                                                              UI_InventoryItemBriefcaseResult::OwnedStatus::Unowned;
                                               }));
}

void PNL_BriefcaseOpening::Deal()
{
    for (size_t i = 0; i < rewardCards.size(); ++i)
    {
        SceneObject& card = currentInventoryItems[i]->GetObject();
        // An active card has been dealt already. Without this check a second deal would throw it
        // back into the case.
        if (card.IsActive())
            continue;
        card.SetActive(true);
        card.Need<Rect>().SetOffset(insideOfCase);
        card.SetLocalScale(glm::vec3(0.2f));
        card.SetLocalRotation(FromEuler({0, 0, 0}));
        // The cards leave 0.05 seconds apart, but none later than 0.3: card 3 waits 0.15, card 6
        // and all after it 0.3. With a flight of 0.3 the last one has landed after 0.6 seconds.
        const float delay = std::min(0.05f * float(i), 0.3f), flight = 0.3f;
        Tweens::To(card.Need<Rect>(), &Rect::Offset, &Rect::SetOffset, places[i].offset, flight)
            .SetEase(Easing::OutBack)
            .SetDelay(delay)
            .Start();
        Tweens::Scale(card, glm::vec3(places[i].scale), flight).SetDelay(delay).Start();
        Tweens::LocalAngles(card, {0, 0, places[i].angle}, flight).SetDelay(delay).Start();
    }
    Sound::Play("CASE_Deal");
}

void PNL_BriefcaseOpening::TurnOver(size_t card, float seconds)
{
    const bool isRarest = card + 1 == rewardCards.size();
    UI_InventoryItemBriefcaseResult& item = *currentInventoryItems[card];
    // Asked before the card is turned. A card that already lies face up, as in the second run
    // after a skip, makes no sound.
    if (!item.IsFaceUp())
        Sound::Play(Format("CASE_Card_{0}", rewardCards[card].CardDetails->CardRarity()));
    item.TurnOver(seconds);
    item.PlayFill();
    if (isRarest)
        sparks->SetActive(true);
    EventManager::FireGuarded(Au_BriefcaseItemReveal{}, this);
}

float PNL_BriefcaseOpening::SecondsPerCard() const
{
    // With the default values up to 8 cards take 0.35 seconds each. From then on they share 2.8
    // seconds, so 14 cards take 0.2 each. A skip brings it down to 0.05.
    return isSkipped ? 0.05f : std::min(showItemIntervalSeconds, allItemsSeconds / float(rewardCards.size()));
}

Task<> PNL_BriefcaseOpening::RevealAllCards()
{
    for (size_t i = 0; i < rewardCards.size(); ++i)
    {
        // A single card is both first and last and gets no extra pause.
        if (i > 0 && i + 1 == rewardCards.size())
            co_await FlowDelay(SecondsPerCard()); // a breath before the last one
        // The turn itself stays between 0.15 and 0.3 seconds, so that it can still be seen after a
        // skip, when the cards follow each other every 0.05.
        TurnOver(i, std::clamp(SecondsPerCard(), 0.15f, 0.3f));
        co_await FlowDelay(SecondsPerCard());
    }
    // The button doesn't appear while taps are still ignored, so it can be used as soon as it is
    // seen.
    std::function<bool()> listens = [this] { return Time::Now() >= beginsToListen; };
    co_await WaitUntil(listens);
    EventManager::FireGuarded(Au_BriefcaseItemReveal{}, this);
    // After a skip two runs get here. The first shows the button and starts the introductions, and
    // the other has to leave, or the queue would be started twice.
    if (claimButtonObj->IsActive())
        co_return;
    claimButtonObj->SetActive(true);
    introductions = Service::Get<RewardService>().ShowRewardQueue();
    GetPanelService().Run(introductions); // they go on when the case is claimed
}

Task<> PNL_BriefcaseOpening::FlowDelay(float seconds)
{
    // Remembers whether the skip had happened when the wait began. A skip in the middle ends the
    // wait, while a wait that begins after the skip sees no change and runs its full time.
    std::function<bool()> isOver = [this, end = Time::Now() + seconds, wasSkipped = isSkipped]
    { return isSkipped != wasSkipped || Time::Now() >= end; };
    co_await WaitUntil(isOver);
}

// Taps

// They are seen at once. The case goes on opening behind them, and counts them up once more when it is open.
void PNL_BriefcaseOpening::SkipToCards()
{
    // Further taps before the button is there do nothing, so there are at most two runs.
    if (std::exchange(isSkipped, true))
        return;
    beginsToListen = Time::Now() + 0.6; // the second of two quick taps doesn't close the case
    Deal();
    // A task of its own, because the first run may still be waiting for the pictures or the lid.
    skippedReveal = RevealAllCards();
    Run(skippedReveal);
}

void PNL_BriefcaseOpening::UI_NextOrExit()
{
    // Beyond the waiting time this also drops a tap on a case that is already claimed or no longer
    // open, so that one case isn't claimed twice.
    if (Time::Now() < beginsToListen || isClaimed || !IsOpen())
        return;
    if (!claimButtonObj->IsActive())
        return SkipToCards();
    // Set before the panel closes, because OnHideCalled goes by it when it decides whether to stop
    // the introductions.
    isClaimed = true;
    UI_ClosePopup_Confirm();
    EventManager::FireGuarded("OnBriefcaseClaimed", this);
    Sound::Play("UI_Claim");
    if (onClaimed)
        std::exchange(onClaimed, {})();
    else
        CaseReveal::LetRewardsFly();
}

// Whoever introduces himself may lead him elsewhere before he has claimed anything. The others wait until he is back.
void PNL_BriefcaseOpening::OnHideCalled()
{
    DunmarrowUIPanel::OnHideCalled();
    // The coroutines work on this panel's cards and would otherwise go on turning them while it is
    // hidden.
    StopReveal();
    EventManager::FireGuarded(StoreChangedEvent{}, this);
    // When claimed, the introductions go on, and UI_NextOrExit takes care of the callback or the
    // flyouts.
    if (isClaimed)
        return;
    introductions.Stop();
    CaseReveal::LetRewardsFly();
}

void PNL_BriefcaseOpening::StopReveal()
{
    // Both runs have to end, since after a skip they use the same cards.
    reveal.Stop();
    skippedReveal.Stop();
}
