#pragma once

#include "engine/scene/component.h"

#include <glm/vec4.hpp>
#include <optional>

class Image;
class UI_LerpText;

// How much somebody can still take, or a whole team. What was just lost stays to be seen for a moment.
class HealthBar : public Component
{
public:
    static void Describe(Class<HealthBar>& c);

    void SetMaxHealth(double newMaximum); // shown with the next health
    void SetHealth(double newHealth);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Ref<Image> imageHealthBar;
    Ref<Image> imageDamageBar;          // behind it
    Ref<UI_LerpText> currentHealthText; // may be missing
    std::optional<glm::vec4> lowColor;  // of the last quarter
    float damagesDecreaseRate = 0.25f;  // seconds until the loss begins to go, and until it is gone then

    double health = 0;
    double maximum = 1;
    float damageShown = 0; // up to here the damage bar reaches
    float sinceDamage = 0; // seconds
    glm::vec4 usualColor{1};
};
