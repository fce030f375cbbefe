#pragma once

#include "engine/scene/component.h"
#include "game/records/currency_types.h"

#include <glm/vec4.hpp>
#include <optional>

class Label;

// The price on a button. While the player can't pay it is light red, and the button grey.
class PriceLabel : public Component
{
public:
    static void Describe(Class<PriceLabel>& c);

    bool Show(CurrencyTypes currency, double price); // false: he can't pay. CurrencyService knows.

private:
    void Write(const std::string& price, const glm::vec4* warning); // its colour, while he can't pay

    std::vector<Ref<Label>> words; // beside it, in the same colour while he can
    std::optional<glm::vec4> usualColor;
};
