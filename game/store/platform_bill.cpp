/*
 * Asks the player whether he pays, and tells him how a purchase goes on. Ask opens the bill and
 * returns a task that ends with his answer; the window itself stays until an awaited
 * PurchaseStageEvent tells how the purchase ended. PurchaseNote is a separate line for one stage
 * of one product, and goes as soon as that product reaches another stage. Both listen from
 * OnEnable to OnDisable, so neither hears events once it is gone.
 */
#include "game/store/platform_bill.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PlatformBill)
{
    c.Extends<Component>();
    FIELDS(icon, nameText, descriptionText, amount, amountIcon, amountText, priceText, purseText, restText, rest,
           tooLittleText, payButton, buttons, waiting, stamp);
    c.Operation("UI_Pay", &PlatformBill::UI_Pay);
    c.Operation("UI_NotToday", &PlatformBill::UI_NotToday);
}

Task<bool> PlatformBill::Ask(ProductRef product, Ref<PlatformStoreAdapter> store)
{
    // With a Buyer set, the task is already done when it is returned, and no window is made.
    if (Buyer)
    {
        CompletionSource<bool> answered;
        answered.TrySet(Buyer(*product));
        return answered.GetTask();
    }
    auto& bill = Instantiate("platform/bill").Need<PlatformBill>();
    // Product and store have to be in place before Fill, which reads both.
    bill.product = std::move(product);
    bill.store = std::move(store);
    bill.Fill();
    return bill.answer.GetTask();
}

// Once more when his purse has changed while he looks, as at midnight. What he has answered to stays as he read it.
void PlatformBill::Fill()
{
    if (answer.IsDone())
        return;
    const ProductMetaData& metaData = product->GetOverridableMetaData();
    const int price = int(metaData.price);
    const int purse = store->LastAnswer().purse;
    // 0 days means that he can pay now. This one number decides between the pay button with the
    // rest of his purse and the line that tells him when he'll have enough.
    const int days = store->LastAnswer().DaysUntil(price);
    icon->SetPicture(metaData.icon);
    nameText->Set(metaData.title);
    descriptionText->Set(metaData.description);
    const std::optional<RewardObject> promised = product->rewardBundle.Promise();
    // An amount is shown only when the bundle comes down to a single reward; otherwise Promise
    // gives nothing.
    amount->SetActive(promised.has_value());
    if (promised)
    {
        amountIcon->SetPicture(promised->CardDetails->IconAddress());
        amountText->SetText("+" + UvUtils::AbbreviatedString(promised->Quantity));
    }
    priceText->SetText(metaData.priceString);
    purseText->SetText(PlatformStore::PriceText(purse));
    // This may fall below zero when the purse is too small, but then the rest is hidden.
    restText->SetText(PlatformStore::PriceText(purse - price));
    rest->SetActive(days == 0);
    payButton->SetActive(days == 0);
    tooLittleText->GetObject().SetActive(days > 0);
    // Tomorrow has a sentence without a number; 3 days fill the "3" into the other.
    tooLittleText->Set(days == 1 ? LocStruct("Bill_EnoughTomorrow") : LocStruct("Bill_EnoughInDays", {ToText(days)}));
}

void PlatformBill::OnEnable()
{
    doNotDisturb.emplace();
    EventManager::Listen<PurchaseStageEvent>({this, &PlatformBill::OnStage});
    Service::Get<StoreManager>().OnPurseChanged.Add(this, &PlatformBill::Fill);
    Input::BackRequested().Add(this, &PlatformBill::UI_NotToday);
}

void PlatformBill::OnDisable()
{
    doNotDisturb.reset();
    EventManager::RemoveListener<PurchaseStageEvent>({this, &PlatformBill::OnStage});
    // The manager may be missing by now, and that must not keep the lines below from running.
    if (auto* manager = Service::TryGet<StoreManager>())
        manager->OnPurseChanged.Remove(this, &PlatformBill::Fill);
    Input::BackRequested().Remove(this, &PlatformBill::UI_NotToday);
    // Whoever awaits the answer would otherwise wait for ever. After an answer this changes
    // nothing, as the first one counts.
    answer.TrySet(false); // its scene may go before he has decided
}

// Neither answer closes the window. That is left to OnStage, so a "no" also needs its event before
// the bill goes.
void PlatformBill::Answer(bool pays)
{
    buttons->SetActive(false);
    waiting->SetActive(pays);
    answer.TrySet(pays);
}

void PlatformBill::UI_Pay()
{
    Answer(true);
}

void PlatformBill::UI_NotToday()
{
    // The back key still arrives here after he has agreed. Without this check it would take away
    // the sign that the purchase is under way.
    if (!answer.IsDone())
        Answer(false);
}

void PlatformBill::OnStage(const PurchaseStageEvent& event)
{
    // Asking and Paying are still on the way to an end, and purchases that nobody awaits don't
    // concern this window.
    if (!event.isAwaited || event.stage == PurchaseStage::Asking || event.stage == PurchaseStage::Paying)
        return;
    // Only a paid purchase gets its stamp, for 0.9 seconds. Every other end closes the window at
    // once.
    if (event.stage == PurchaseStage::Paid)
        return Run(StampAndGo());
    GetObject().Destroy();
}

Task<> PlatformBill::StampAndGo()
{
    waiting->SetActive(false);
    stamp->SetActive(true);
    Sound::Play("CURRENCY_Stamp");
    co_await Delay(0.9);
    GetObject().Destroy();
}

// The line above everything

DESCRIBE(PurchaseNote)
{
    c.Extends<Component>();
    FIELDS(text);
}

void PurchaseNote::Show(const PurchaseStageEvent& news)
{
    auto& note = Instantiate("platform/note").Need<PurchaseNote>();
    note.news = news;
    note.text->Set(SentenceOf(news.stage));
    // A jammed purchase is told for six seconds. Other notes stay until there is news or he logs
    // out.
    if (news.stage == PurchaseStage::Jammed)
        note.Run(note.GoAfter(6));
}

void PurchaseNote::OnEnable()
{
    EventManager::Listen<PurchaseStageEvent>({this, &PurchaseNote::OnStage});
}

void PurchaseNote::OnUpdate()
{
    if (!ServerService::UserLoggedIn())
        GetObject().Destroy();
}

void PurchaseNote::OnDisable()
{
    EventManager::RemoveListener<PurchaseStageEvent>({this, &PurchaseNote::OnStage});
}

void PurchaseNote::OnStage(const PurchaseStageEvent& event)
{
    // The same stage told again leaves the note alone, and so does news of other products.
    if (event.product == news.product && event.stage != news.stage)
        GetObject().Destroy();
}

Task<> PurchaseNote::GoAfter(double seconds)
{
    co_await Delay(seconds);
    GetObject().Destroy();
}
