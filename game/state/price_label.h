#pragma once

#include "engine/scene/component.h"
#include "game/records/currency_types.h"

#include <glm/vec4.hpp>
#include <optional>

class Label;
class SceneObject;

// The price on a button. While the player can't pay it is light red, and the button grey. It follows his balance.
// A price of nothing gives way to "free", and makes the button green.
class PriceLabel : public Component
{
public:
    static void Describe(Class<PriceLabel>& c);

    bool Show(CurrencyTypes currency, double price); // false: he can't pay.
    void Show(const std::string& price, bool canPay);

private:
    void FollowBalance(CurrencyTypes changed, double balance);
    void Mark(const glm::vec4* warning); // its colour, while he can't pay
    void ShowFree(bool nowFree);

    CurrencyTypes currency = CurrencyTypes::Invalid;
    double price = 0;

    std::vector<Ref<Label>> words; // beside it, in the same colour while he can
    Ref<SceneObject> free;         // in place of the price and its icon
    std::optional<glm::vec4> usualColor;
    std::string usualPicture; // the button's, as long as it is free
    bool isFree = false;
};
