#pragma once

#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"
#include "engine/scene/curve.h"
#include "game/framework/helpers/any_value.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/currency_types.h"

#include <deque>
#include <glm/vec2.hpp>
#include <optional>

class FlyoutTarget;

// From one value to another, along a curve; or a range to draw from.
struct PropertyModifer
{
    static void Describe(Class<PropertyModifer>& c);

    float Min = 1;
    float Max = 1;
    Curve curve;
};

// How an icon flies: it leaps out of its place, and then sweeps over to its counter.
struct FlyoutSettings
{
    static void Describe(Class<FlyoutSettings>& c);

    PropertyModifer explosionTiming; // seconds
    PropertyModifer explosionScale;
    PropertyModifer explosionDistance; // canvas units
    PropertyModifer flyoutTiming;
    PropertyModifer flyoutScale;
};

// Shows each gain as a burst of icons that fly to the place on the HUD where it is counted.
//     EventManager::FireGuarded(FlyoutService::FlyoutEvent_RequestPlay{FlyoutTargets::Soft, 10, pixel}, this);
class FlyoutService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<FlyoutService>& c);

    struct FlyoutEvent_RequestPlay
    {
        FlyoutTargets rewardType = FlyoutTargets::Invalid;
        int amount = 0;                    // of icons; 0 means 20
        std::optional<glm::vec2> startPos; // in pixels; else the middle of the screen
        std::string sprite;                // else the usual one of its kind
        bool enqueue = false;              // until somebody calls TryRunFlyoutQueue
    };

    static bool FlyoutsActive(); // something is in the air
    void TryRunFlyoutQueue();
    void RegisterTarget(FlyoutTargets kind, FlyoutTarget& target);

    void InitEssentials() override;
    void InitFinal() override;

protected:
    void OnUpdate() override;

private:
    struct Flyout
    {
        Ref<SceneObject> icon;
        Ref<FlyoutTarget> target;
        FlyoutTargets kind;
        bool isBursting = true;
        float clock = 0; // of this phase
        float burstTime;
        float flightTime;
        glm::vec2 from; // where this phase began
        glm::vec2 burstPoint;
        glm::vec2 controlPoint;
        glm::vec2 end;
    };

    void OnFlyoutRequest(const FlyoutEvent_RequestPlay& request);
    void OnChangeScene();
    void PlayFlyoutEvent(const FlyoutEvent_RequestPlay& request, glm::vec2 startOffset = {});
    FlyoutTarget* FindTarget(FlyoutTargets kind) const;
    std::string UsualSprite(FlyoutTargets kind) const;
    void SpawnFlyout(const FlyoutEvent_RequestPlay& request, const std::string& sprite, glm::vec2 start,
                     FlyoutTarget* target);
    void SetOutFor(Flyout& flyout, FlyoutTarget* target);
    bool Advance(Flyout& flyout, float seconds); // false when it has arrived
    void Land(const Flyout& flyout);
    Task<> RunFlyoutQueue();

    FlyoutSettings settings;
    OrderedMap<FlyoutTargets, std::string> sprites; // of what is no money
    Ref<SceneObject> templateSprite;
    float bezierCurveOffset = 1; // how far the bow swings out: 1 is where the burst ends
    int maxSpritesPerBurst = 15;
    float timeBetweenQueueItems = 0;
    bool waitForPreviousQueueItem = false; // until its first icon sets off for its counter

    SceneObjectRecycler spritePool;
    OrderedMap<FlyoutTargets, std::vector<Ref<FlyoutTarget>>> targets; // by priority
    std::vector<Flyout> flyouts;
    std::deque<FlyoutEvent_RequestPlay> flyoutQueue;
    Task<> flyoutQueueRoutine;
};
