#pragma once

#include "game/ads/ad_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/panel_animation.h"

class Commercial;
class Image;
class Label;
class Rect;
class UILocLabelTextMesh;

// Plays a commercial: eight seconds between two curtains. The player may leave at any moment; who closes the panel in
// his place does the same.
class PNL_Commercial : public DunmarrowUIPanel, public IPanelAnimationHandler
{
public:
    static void Describe(Class<PNL_Commercial>& c);

    static constexpr float length = 8; // seconds

    void Play(const Commercial& commercial, const AdPresent& present, bool neverEnds = false);
    void Close();
    bool IsWatched() const { return watchedSeconds >= length; } // the last one, to its end

protected:
    void OnTurnOff() override;
    void OnHidden() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    Task<> TurnOn() override;
    Task<> TurnOff() override;
    Task<> MoveCurtains(float to, float seconds);
    void PlaceCurtains();
    void ShowMoment(float time);
    void PlaySounds(float from, float to);
    void HushGame(bool hushed);

    Ref<SceneObject> stage; // all between the curtains
    Ref<Rect> leftCurtain;
    Ref<Rect> rightCurtain;
    Ref<SceneObject> rays;
    Ref<Rect> speaker;
    Ref<SceneObject> bubble;
    Ref<UILocLabelTextMesh> saysText;
    Ref<Rect> thing;
    Ref<UILocLabelTextMesh> brandText;
    Ref<UILocLabelTextMesh> lineText;
    Ref<SceneObject> signs; // what it pays, and the cross
    Ref<SceneObject> present;
    Ref<Image> presentPicture;
    Ref<Label> presentText;
    Ref<Image> ring;
    Ref<Label> secondsText;

    double startTime = 0;
    float lastTime = 0;
    float watchedSeconds = 0;
    bool isStuck = false;
    float closed = -1; // how far the curtains are
    int curtainMoves = 0;
    int wordsShown = 0;
    std::optional<DoNotDisturb> doNotDisturb; // while it runs
};
