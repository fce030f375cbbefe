/*
 * Fills one reward with an icon, a text and a locked or unlocked look. The public Show tells money
 * from the rest: money gets a number that runs up, other rewards a text such as "×3". It also
 * keeps the reward for Fly, which the Init methods don't do when they are called directly.
 */
#include "game/family/cards/reward_widgets.h"

#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_card.h"
#include "game/state/currency_kind.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(RewardItem)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(icon, text, locked, unlocked);
}

void RewardItem::Show(std::string words, bool isUnlocked)
{
    text->SetText(std::move(words));
    ShowLock(!isUnlocked);
}

void RewardItem::ShowLock(bool isLocked)
{
    locked->SetActive(isLocked);
    unlocked->SetActive(!isLocked);
}

void RewardItem::InitCash(CurrencyTypes currency, double amount, bool isUnlocked)
{
    // Empties the text and sets the lock; the number is then left to the UI_LerpText beside the
    // label.
    Show("", isUnlocked);
    text->GetObject().Need<UI_LerpText>().Set(0, amount); // it runs up
    icon->LoadIcon(CurrencyKind::Of(currency).picture).Forget();
}

void RewardItem::InitMultiplier(double factor, const std::string& iconAddress)
{
    Show(Format("×{0}", factor), true);
    icon->LoadIcon(iconAddress).Forget();
}

void RewardItem::InitCapo(const std::string& iconAddress, LocID name, bool isUnlocked, Rarity rarity)
{
    // The name goes through the localized label, so just the lock is set here: Show would write
    // plain words.
    text->GetObject().Need<UILocLabelBase>().Set(name);
    ShowLock(!isUnlocked);
    icon->LoadIcon(iconAddress, rarity).Forget();
}

void RewardItem::Fly() const
{
    // Before a reward was shown there is nothing to send.
    if (shown)
        Service::Get<RewardService>().SendRewardFlyoutRequests({*shown}, false,
                                                               Rect::Of(GetObject())->LocalToScreen({0, 0}));
}

void RewardItem::Show(const RewardObject& reward)
{
    // Kept before the branches, so that Fly has it for money too, where the method returns early.
    shown = reward;
    const ICardDetails& card = *reward.CardDetails;
    if (auto money = dynamic_cast<const CurrencyCard*>(&card))
        return InitCash(money->CurrencyType(), reward.Quantity, true);
    Show(Format("×{0}", reward.Quantity), true);
    icon->LoadIcon(card.IconAddress()).Forget();
}
