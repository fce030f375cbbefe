/*
 * Writes a price on a button and colours both by whether the player can pay. Show stores currency
 * and price, switches between price and "free", and sets text and colour; after that FollowBalance
 * only renews the colour when the balance of that currency changes.
 */
#include "game/state/price_label.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/state/currency_service.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(PriceLabel)
{
    c.Extends<Component>();
    FIELDS(words, free);
}

bool PriceLabel::Show(CurrencyTypes ofCurrency, double newPrice)
{
    // Invalid means that no price has been shown yet, so later calls don't subscribe again.
    if (currency == CurrencyTypes::Invalid)
        CurrencyService::SubscribeToOnCurrencyChanged({this, &PriceLabel::FollowBalance});
    currency = ofCurrency;
    price = newPrice;
    // Has to come before the text is shown, as Mark reads isFree for the colour of the words and
    // the button's costs.
    ShowFree(price <= 0);
    const bool canPay = CurrencyService::CanAfford(currency, price);
    Show(UvUtils::AbbreviatedString(price), canPay);
    return canPay;
}

void PriceLabel::Show(const std::string& text, bool canPay)
{
    GetObject().Need<Label>().SetText(text);
    Mark(canPay ? nullptr : &Constants().cantAffordColour);
}

void PriceLabel::FollowBalance(CurrencyTypes changed, double)
{
    if (changed == currency)
        Mark(CurrencyService::CanAfford(currency, price) ? nullptr : &Constants().cantAffordColour);
}

void PriceLabel::Mark(const glm::vec4* warning)
{
    Label& label = GetObject().Need<Label>();
    // Taken once, before the first warning can overwrite it; later calls go back to this colour.
    if (!usualColor)
        usualColor = label.color;
    label.color = warning ? *warning : *usualColor;
    // Words turn white during a warning or when free, and keep their own alpha.
    for (const Ref<Label>& word : words)
        word->color = glm::vec4(warning || isFree ? glm::vec3(1) : glm::vec3(*usualColor), word->color.a);
    if (Button* button = GetObject().FindInParents<Button>())
    {
        button->SetGrey(warning != nullptr);
        button->costs = !isFree;
    }
}

void PriceLabel::ShowFree(bool nowFree)
{
    // Without a "free" object isFree stays false. Otherwise the new state is stored here, and an
    // unchanged one ends the call, so the green picture is never remembered as the usual one.
    if (!free || std::exchange(isFree, nowFree) == nowFree)
        return;
    free->SetActive(isFree);
    GetObject().Parent()->SetActive(!isFree);
    Image& face = GetObject().FindInParents<Button>()->GetObject().Need<Image>();
    if (isFree)
        usualPicture = face.PictureName();
    face.SetPicture(isFree ? "button_green" : usualPicture);
}
