#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/picture.h"
#include "engine/ui/pointer.h"
#include "game/tutorial/ui_darkenator_target.h"

// Lies over the whole screen and leaves out what is lit: only that can be seen well, and tapped.
class DarkenatorVeil final : public PaintedGraphic, public PointerListener
{
public:
    static void Describe(Class<DarkenatorVeil>& c);

    void Cover(std::vector<Ref<UIDarkenatorTarget>> newLit, bool isDark); // else it only takes the taps
    void Uncover();

    bool IsCovering() const { return takesTaps; }
    bool IsSeen() const { return darkness > 0; } // it comes and goes softly
    bool IsLit(const SceneObject& thing) const;

    Callback<void(glm::vec2)> tappedBeside; // at a pixel

    bool LetsThrough(const SceneObject* behind, glm::vec2 pixel) const override;
    void OnClick(const Touch& touch) override;
    void Paint(Painter& painter, Pictures& pictures, const Area& area) const override;

protected:
    void OnUpdate() override;

private:
    void PaintLitFigures(Painter& painter) const;

    float fadeSeconds = 0.2f;

    std::vector<Ref<UIDarkenatorTarget>> lit;
    bool getsDark = false;
    float darkness = 0; // 0 to 1
    mutable PictureRef figures;
};
