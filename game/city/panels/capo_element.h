#pragma once

#include "engine/scene/component.h"

#include <memory>

class Label;
class UI_IconElement;
class UI_SkillButton;
struct BuildingMetadata;
struct Capo;

// A place for somebody at a business, on its panel. A tap on his face or on what he is good at tells more.
class CapoElement : public Component
{
public:
    static void Describe(Class<CapoElement>& c);

    void Refresh(std::shared_ptr<Capo> newCapo, const BuildingMetadata& building); // nobody: the place is free
    const std::shared_ptr<Capo>& GetCapo() const { return capo; }
    SceneObject& Card() const { return *card; }
    void UI_ShowCapoInfo();

private:
    Ref<SceneObject> card; // seen while the place is taken
    Ref<UI_IconElement> icon;
    Ref<Label> levelText;
    std::vector<Ref<UI_SkillButton>> idleSkillButtons; // coloured where they help this business

    std::shared_ptr<Capo> capo;
};
