#pragma once

#include "game/framework/helpers/any_value.h"
#include "game/shootout/fight_events.h"
#include "game/ui/panels/hud.h"

class Actor_Shootout;
class HealthBar;
class Image;
class Label;
class TweenAnimator;
class UI_IconElement;

// One of the player's people in a fight: how he is, and how far his perk has been charged. A tap fires it.
class HUD_Shootout_TeamMemberElement : public Component
{
public:
    static void Describe(Class<HUD_Shootout_TeamMemberElement>& c);

    void Init(Actor_Shootout& newFighter);
    bool IsPerkReady() const; // his face glows, and can be tapped
    void UI_OnClick_ActivatePerk();

protected:
    void OnUpdate() override;

private:
    Ref<UI_IconElement> portrait;
    Ref<SceneObject> deadPortrait;
    Ref<HealthBar> healthBar;
    Ref<Image> perkRing;
    Ref<Image> perkAtWork; // the ring while it works
    Ref<SceneObject> perkReady;
    Ref<SceneObject> cover;
    Ref<TweenAnimator> hitTween;
    std::vector<Ref<UI_IconElement>> perkIcons; // of his two slots

    Ref<Actor_Shootout> fighter;
    double shownHealth = 0;
};

// What lies over a fight: how both sides stand, which room it is, and a face for each of the player's people.
class HUD_Shootout : public HUD_Element
{
public:
    static void Describe(Class<HUD_Shootout>& c);

    void Init() override;
    void Show() override;
    const std::vector<Ref<HUD_Shootout_TeamMemberElement>>& PlayerElements() const { return playerElements; }

    void UI_ToggleShootoutSpeed();
    void UI_ToggleAutoPerkUsage();

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    void OnAreaChangeEvent(const AreaChangeEvent& area);
    void Clean();
    void FtueDarkenatePerk();
    void SetShootoutSpeed(int step);
    void ToggleAutoPerkUsage(bool on);

    Ref<HealthBar> playerBar; // of both sides as a whole
    Ref<HealthBar> enemyBar;
    double playersMost = 0; // that they have had in this fight
    double enemiesMost = 0; // in this room
    Ref<Label> areaText;
    Ref<SceneObject> teamMemberParent;
    Ref<SceneObject> teamMemberTemplate;
    Ref<SceneObject> speedButton;
    Ref<Label> speedText;
    Ref<SceneObject> autoPerkButton;
    Ref<SceneObject> autoPerkOn;

    std::vector<Ref<HUD_Shootout_TeamMemberElement>> playerElements;
    static inline int currentSpeedMultiplierIndex = 0; // he finds it again in the next fight
};
