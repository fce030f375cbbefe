#pragma once

#include "game/family/people/character_art.h"
#include "game/records/capo.h"

class Image;
class ParticleEffect;
class TweenAnimator;

// A place on the stage of a screen where somebody stands, on guard and with his gun.
class UI_CharacterLocator : public Component
{
public:
    static void Describe(Class<UI_CharacterLocator>& c);

    void Refresh(const std::shared_ptr<Capo>& capo); // null: nobody

protected:
    void OnEnable() override { StandGuard(); }

private:
    void StandGuard();

    bool isRival = false;       // whoever stands here
    Ref<TweenAnimator> landing; // where he comes with a thump
    Ref<ParticleEffect> dust;
    Ref<Image> classSign; // over his head; perhaps none

    std::shared_ptr<Capo> shownCapo;
    std::string shownWeapon;
    Ref<CharacterArt> figure;
};
