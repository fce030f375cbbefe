#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/loop/task.h"
#include "engine/scene/component.h"

#include <glm/vec4.hpp>

class Image;
class Label;

// One debt in a row of them.
class UI_DebtCollectionNode : public Component
{
public:
    static void Describe(Class<UI_DebtCollectionNode>& c);

    MEMBER_ENUM(NodeState, Complete, Current, Boss, Boss_Hard, Locked);

    // A debt with a case shows it until it is settled, also to the player who stands there.
    void Refresh(int ladderIndex, int playersIndex);

    void SetPreviewed(bool previewed); // the screen tells more of it
    Callback<void(int ladderIndex)> onPreviewShootout;
    void UI_PreviewShootout();

private:
    void SetState(NodeState newState);

    std::vector<Ref<SceneObject>> contents; // by state
    Ref<SceneObject> previewContent;
    Ref<Label> areaText;
    glm::vec4 currentTextColor{1, 0.92f, 0.016f, 1};
    glm::vec4 regularTextColor{1};

    NodeState state{};
    int index = 0;
};

// After a won debt: the ones around the player, and a bar that reaches the next one while he looks.
class UI_DebtCollectionRow : public Component
{
public:
    static void Describe(Class<UI_DebtCollectionRow>& c);

    void RefreshProgress();

protected:
    void OnCreate() override;
    void OnEnable() override { RefreshProgress(); }

private:
    Task<> MoveProgress(float from, float to);

    std::vector<Ref<UI_DebtCollectionNode>> nodes; // from left to right, each as wide as the others
    Ref<Image> progressSlider;                     // behind all of them
};
