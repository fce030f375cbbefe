#pragma once

#include "engine/scene/component.h"

#include <map>

class Actor_Shootout;
class CanvasGroup;
class HealthBar;
class Image;
class Label;
class TweenAnimator;
class UI_DamageNumber;
class UI_SkillIcon;
class UI_StatusDisplay;
class UILocLabelTextMesh;
struct CalculatedDamageResult;
struct SkillDefinition;

// What floats over a fighter's head: his health, his class or how long he may hide, what skills do to him, and the
// numbers of all that hits and heals him. It stands on the canvas of the fight, and goes with him.
class ActorCanvas : public Component
{
public:
    static void Describe(Class<ActorCanvas>& c);

    void Init(Actor_Shootout& newFighter);

    void SetBarsActive(bool active, bool instant);
    void Refuse(); // a tap on him
    void ShowDamageNumber(const CalculatedDamageResult& result);
    void ShowSkill(const SkillDefinition& skill, int stacks); // none: its icon goes
    void ShowStatus(const std::string& icon, float doses);

protected:
    void OnUpdate() override;

private:
    void ShowHealth();
    void ShowHeal(double amount);
    void ShowPerk();
    UI_DamageNumber& PlaceNumber();
    void FadeBars(float step);
    void ShowCoverTimers();

    // Gone while nobody fights, and when he is down or out of the door
    Ref<CanvasGroup> barsGroup;
    float barsTransitionTime = 1;
    Ref<HealthBar> healthBar;
    Ref<SceneObject> perkSign; // of a rival who has one
    Ref<Image> perkIcon;
    Ref<Image> perkCharge; // full, he fires it; a boss throws something
    Ref<Image> perkAtWork; // runs out
    Ref<Image> attributeImage;
    Ref<SceneObject> coverContainer;
    Ref<Label> coverTimerText;
    Ref<TweenAnimator> coverTweenAnimator;
    Ref<SceneObject> coverCooldownContainer;
    Ref<Label> coverCooldownTimerText;
    Ref<SceneObject> skillsParent;
    Ref<UI_SkillIcon> skillTemplate;
    Ref<UI_StatusDisplay> statusTemplate;
    Ref<UILocLabelTextMesh> skillText; // a word about the latest one
    Ref<TweenAnimator> skillTextAnimator;

    Ref<SceneObject> numbersParent;
    Ref<UI_DamageNumber> numberTemplate;
    float xOffsetPerPosition = 75;  // of numbers that are seen at the same time
    float yOffsetOfNeighbours = 76; // further than one rises, so that they never stand in one line
    float roomAboveNumbers = 0;     // from the top of the screen to where one may begin to rise

    Ref<Actor_Shootout> fighter;
    bool areBarsActive = true;
    std::vector<Ref<UI_SkillIcon>> skillIcons;
    std::map<std::string, Ref<UI_StatusDisplay>> statusDisplays; // by icon
    std::vector<Ref<UI_DamageNumber>> numbers; // by position: in the middle, right, left, further right
};
