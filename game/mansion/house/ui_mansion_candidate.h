#pragma once

#include "engine/scene/scene_object.h"

#include <memory>

class Capo;
class Image;
class UI_IconElement;
class UILocLabelBase;

// Floats over somebody who waits in the foyer: how long he still does. A tap opens what there is to say to him. Once he
// is hired, his face is seen for a moment.
class UI_MansionCandidate : public Component
{
public:
    static void Describe(Class<UI_MansionCandidate>& c);

    void Init(std::shared_ptr<Capo> newCapo, SceneObject& overHead);
    void UI_OnSelected();

private:
    void OnLateUpdate() override;
    void PointAtMe() const;
    Task<> ShowCapoAdded();

    Ref<SceneObject> timerObj;
    Ref<Image> timerImage;
    Ref<UILocLabelBase> timerText;
    Ref<UI_IconElement> addedCapoImg;

    std::shared_ptr<Capo> capo;
    Ref<SceneObject> place;
};
