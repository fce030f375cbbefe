#pragma once

#include "engine/core/errors.h"
#include "engine/core/json.h"
#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/ui/panels/panel_id.h"

#include <functional>
#include <glm/vec2.hpp>
#include <vector>

// On what developers have open over the game while he plays: his finger goes through it.
//     "CanvasGroup": {}, "FingerGoesThrough": {}
class FingerGoesThrough : public Component
{
public:
    static void Describe(Class<FingerGoesThrough>& c);

    // While one of these lives. Developers reach what is theirs at all other times.
    class Now
    {
    public:
        Now() { Count(1); }
        ~Now() { Count(-1); }
        Now(const Now&) = delete;
        Now& operator=(const Now&) = delete;
    };

protected:
    void OnEnable() override;
    void OnDisable() override { std::erase(all, this); }

private:
    static void Count(int more);
    void Apply();

    static inline std::vector<FingerGoesThrough*> all;
    static inline int count = 0;
};

// The automated player's finger: whatever he does goes through it. He looks for the button whose content names an
// operation, and taps its middle, where a player would see it:
//     co_await Finger::Tap(UIPanelIds::CityOverview_BuildingSelect, "UI_PurchaseBuildingClicked");
// A card in a list is scrolled into sight. Each tap takes as long as he needs to look at what it brought.
namespace Finger
{
// It was hidden, switched off or covered for ten seconds.
class OutOfReachError : public Error
{
public:
    using Error::Error;
};

inline double secondsBetweenTaps = 1;

// Of several buttons with one operation the first that can be reached; "with" is the argument that content gives it.
Task<> Tap(PanelID panel, std::string operation, Json with = {});
Task<> Tap(Ref<SceneObject> below, std::string operation, Json with = {});
Task<> Tap(Ref<SceneObject> control); // this very one
Task<> Tap(glm::vec2 pixel);
Task<> Hold(PanelID panel, std::string operation, std::function<bool()> isEnough);

SceneObject& ObjectOf(PanelID panel); // to look for something in it

// He doesn't wait for these.
SceneObject* Find(const SceneObject& below, std::string_view operation, const Json& with = {}); // null: all are hidden
bool CanReach(const SceneObject& control);
void TapAtOnce(const SceneObject& control);
void TapAtOnce(glm::vec2 pixel);

std::string WhatKeepsFrom(const SceneObject& control); // "is covered by 'Popups/Info/Window'"; empty: nothing
} // namespace Finger
