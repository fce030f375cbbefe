/*
 * Lets icons burst out of a point and fly on to the counters that they belong to. A request plays
 * at once or waits in a queue; PlayFlyoutEvent settles picture, start and number, and SpawnFlyout
 * takes each icon from a pool. OnUpdate moves them through Advance, and Land gives the icon back,
 * plays a sound and tells the target. Targets register by kind and are looked up twice, at the
 * start and at the end of the burst. The pool is made in InitEssentials, before InitFinal begins
 * to listen.
 */
#include "game/state/flyout_service.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/sound/sound.h"
#include "engine/ui/picture_index.h"
#include "engine/ui/rect.h"
#include "engine/ui/screen.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/currency_kind.h"
#include "game/state/flyout_target.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"

#include <glm/common.hpp>

// Min and Max serve two ends: for times and distances a value is drawn between them, for scales
// they are the first and the last size. The curve shapes the progress.
DESCRIBE(PropertyModifer)
{
    FIELDS(Min, Max);
    c.Field("Curve", &PropertyModifer::curve);
}

DESCRIBE(FlyoutSettings)
{
    FIELDS(explosionTiming, explosionScale, explosionDistance, flyoutTiming, flyoutScale);
}

DESCRIBE(FlyoutService)
{
    c.Extends<Component, IServiceStandard>();
    // InitEssentials already asks this service for the root under which the icons live.
    c.DependsOn<DunmarrowUIPanelService>();
    FIELDS(settings, sprites, templateSprite, bezierCurveOffset, maxSpritesPerBurst, timeBetweenQueueItems,
           waitForPreviousQueueItem);
}

void FlyoutService::InitEssentials()
{
    spritePool = SceneObjectRecycler(templateSprite, Service::Get<DunmarrowUIPanelService>().FlyoutRoot());
}

void FlyoutService::InitFinal()
{
    EventManager::Listen<FlyoutEvent_RequestPlay>({this, &FlyoutService::OnFlyoutRequest});
    EventManager::Listen<ChangeSceneEvent>({this, &FlyoutService::OnChangeScene});
}

// Counts only icons in the air, not requests that still wait. False, too, while there is no
// service.
bool FlyoutService::FlyoutsActive()
{
    auto service = Service::TryGet<FlyoutService>();
    return service && !service->flyouts.empty();
}

// Where they land

void FlyoutService::RegisterTarget(FlyoutTargets kind, FlyoutTarget& target)
{
    std::vector<Ref<FlyoutTarget>>& places = targets[kind];
    // Has to come before the sorting, which asks each place for its priority.
    std::erase_if(places, [](const Ref<FlyoutTarget>& place) { return !place; });
    if (!UvUtils::Contains(places, &target))
        places.push_back(&target);
    // The lowest number comes first, and equals keep the order in which they came. Registering
    // again adds nothing but sorts anew, so a changed priority takes effect.
    std::ranges::stable_sort(places, {}, [](const Ref<FlyoutTarget>& place) { return place->Priority(); });
}

// The first that is seen, or else the first that there is.
FlyoutTarget* FlyoutService::FindTarget(FlyoutTargets kind) const
{
    auto places = targets.find(kind);
    if (places == targets.end())
        return nullptr;
    // A target may have gone since the last registration, so both searches ask for that as well.
    auto exists = [](const Ref<FlyoutTarget>& place) { return bool(place); };
    auto isSeen = [](const Ref<FlyoutTarget>& place) { return place && place->GetObject().IsActiveInTree(); };
    auto found = UvUtils::Find(places->second, isSeen);
    if (!found)
        found = UvUtils::Find(places->second, exists);
    return found ? found->Get() : nullptr;
}

static std::optional<glm::vec2> PlaceOnScreen(const FlyoutTarget* target)
{
    const Rect* rect = target ? Rect::Of(target->GetObject()) : nullptr;
    return rect ? rect->LocalToScreen(rect->LocalArea().Middle()) : std::nullopt;
}

// Setting off

void FlyoutService::OnFlyoutRequest(const FlyoutEvent_RequestPlay& request)
{
    if (request.enqueue)
        flyoutQueue.push_back(request);
    else
        PlayFlyoutEvent(request);
}

static const CurrencyKind* MoneyThatLandsAt(FlyoutTargets kind)
{
    const auto all = CurrencyKind::All();
    return UvUtils::Find(all, [kind](const CurrencyKind& money) { return money.lands == kind; });
}

// Money brings its own picture and goes before the table of sprites. Empty when neither has one,
// which PlayFlyoutEvent reports.
std::string FlyoutService::UsualSprite(FlyoutTargets kind) const
{
    const CurrencyKind* money = MoneyThatLandsAt(kind);
    return money ? money->picture : UvUtils::GetOrDefault(sprites, kind);
}

void FlyoutService::PlayFlyoutEvent(const FlyoutEvent_RequestPlay& request, glm::vec2 startOffset)
{
    const std::string sprite = request.sprite.empty() ? UsualSprite(request.rewardType) : request.sprite;
    if (sprite.empty())
        return Log::Error(Format("[FlyoutService] Missing data for type {0}", request.rewardType));

    const glm::vec2 middle = glm::floor(Screen::Size() / 2.0f);
    // The offset counts in widths of the screen on both axes, so a circle stays round: at 1920
    // pixels, 0.35 is 672. A request with its own start ignores it.
    const glm::vec2 start = request.startPos.value_or(middle + startOffset * 2.0f * middle.x);
    FlyoutTarget* target = FindTarget(request.rewardType);
    // A stream of them flickers: the more are still in the air, the fewer follow.
    const int room = std::max(1, maxSpritesPerBurst - int(flyouts.size()) / 2);
    // An amount of 0 stands for 20. With maxSpritesPerBurst at 30 and 40 icons in the air, room is
    // 30 - 20 = 10, so only 10 of them set off; at least one always may.
    const int amount = std::min(request.amount == 0 ? 20 : request.amount, room);
    for (int i = 0; i < amount; ++i)
        SpawnFlyout(request, sprite, start, target);
}

// Without a place to land it ends where it is.
void FlyoutService::SetOutFor(Flyout& flyout, FlyoutTarget* target)
{
    // Goes from the target's own space to the screen and from there into that of the flyout root.
    // If either step fails the end is flyout.from, which therefore has to be set before the call.
    const std::optional<glm::vec2> place = PlaceOnScreen(target);
    flyout.target = target;
    flyout.end = place ? Rect::Of(Service::Get<DunmarrowUIPanelService>().FlyoutRoot())
                             ->ScreenToLocal(*place)
                             .value_or(flyout.from)
                       : flyout.from;
}

static Cue CueOf(FlyoutTargets kind)
{
    if (const CurrencyKind* money = MoneyThatLandsAt(kind))
        return money->sent;
    return kind == FlyoutTargets::Inventory ? FireCue<Au_AddSoftCurrencyTick>
           : kind == FlyoutTargets::Store   ? FireCue<Au_AddStoreCurrency>
                                            : Silence;
}

static float Draw(const PropertyModifer& range)
{
    return SharedRandom().Float(range.Min, range.Max);
}

void FlyoutService::SpawnFlyout(const FlyoutEvent_RequestPlay& request, const std::string& sprite, glm::vec2 start,
                                FlyoutTarget* target)
{
    Ref<SceneObject> icon = spritePool.GetNew();
    // Without an icon from the pool this one is left out, with its sound.
    if (!icon)
        return;
    icon->Need<UI_RuntimeUIAtlasImage>().Init(sprite);

    const Rect& canvas = *Rect::Of(Service::Get<DunmarrowUIPanelService>().FlyoutRoot());
    Flyout flyout{.icon = icon, .kind = request.rewardType};
    flyout.from = canvas.ScreenToLocal(start).value_or(glm::vec2(0));
    SetOutFor(flyout, target);
    flyout.flightTime = Draw(settings.flyoutTiming);
    flyout.burstTime = Draw(settings.explosionTiming);
    const float distance = Draw(settings.explosionDistance);
    const glm::vec2 burst = distance * SharedRandom().InUnitCircle();
    flyout.burstPoint = flyout.from + burst;
    // On the same line as the burst: with a burst of (30, 40) and an offset of 2, the control
    // point lies (60, 80) from the start. The flight swings out that way before it turns to its
    // target.
    flyout.controlPoint = flyout.from + burst * bezierCurveOffset;
    icon->SetLocalPosition(glm::vec3(flyout.from, 0));
    // No time passes, but the icon gets its first size now instead of showing the pool's until the
    // next update.
    Advance(flyout, 0);
    flyouts.push_back(std::move(flyout));
    CueOf(request.rewardType)(this);
}

// In the air

// Elsewhere other things are counted.
void FlyoutService::OnChangeScene()
{
    flyoutQueue.clear();
    // The list is emptied before the icons go back. These don't land: no sound, and no target is
    // told.
    for (const Flyout& flyout : std::exchange(flyouts, {}))
        if (flyout.icon)
            spritePool.Release(*flyout.icon);
}

void FlyoutService::OnUpdate()
{
    // The index moves on only past an icon that stays; after an erase the next one has taken its
    // place.
    for (size_t next = 0; next < flyouts.size();)
    {
        if (Advance(flyouts[next], Time::Delta()))
        {
            ++next;
            continue;
        }
        // Taken out of the list before it lands, because OnHit is other code and might set off new
        // flyouts, which would move the entries.
        const Flyout landed = std::move(flyouts[next]);
        flyouts.erase(flyouts.begin() + next);
        Land(landed);
    }
}

// The part of the way from one value to the other, after so much of the time.
static float Progress(const PropertyModifer& change, float time)
{
    // A curve may overshoot; clamped, the icon stays on its way and its size between both ends.
    return glm::clamp(change.curve.Evaluate(time), 0.0f, 1.0f);
}

static void Place(SceneObject& icon, glm::vec2 position, const PropertyModifer& scale, float time)
{
    const float size = glm::mix(scale.Min, scale.Max, Progress(scale, time));
    icon.SetLocal({.position = glm::vec3(position, 0), .scale = glm::vec3(size, size, 1)});
}

// Moves one icon through its two phases, burst and flight, with the clock starting anew for the
// second. False means that it is done, either by arriving or because its icon is gone.
bool FlyoutService::Advance(Flyout& flyout, float seconds)
{
    if (!flyout.icon)
        return false;
    flyout.clock += seconds;
    if (flyout.isBursting && flyout.clock < flyout.burstTime)
    {
        const float time = flyout.clock / flyout.burstTime;
        const float way = Progress(settings.explosionTiming, time);
        Place(*flyout.icon, glm::mix(flyout.from, flyout.burstPoint, way), settings.explosionScale, time);
        return true;
    }
    if (flyout.isBursting)
    {
        flyout.isBursting = false;
        // The surplus goes into the flight: with a burst of 0.5 and the clock at 0.52, the flight
        // begins at 0.02. So a long frame doesn't delay the landing.
        flyout.clock -= flyout.burstTime;
        // The flight starts where the icon was last drawn, which may be short of burstPoint.
        // SetOutFor needs this value when there is no target.
        flyout.from = glm::vec2(flyout.icon->Local().position);
        SetOutFor(flyout, FindTarget(flyout.kind)); // a counter may have gone with its panel
        Sound::Play("CURRENCY_TextCashPopUpFly");
    }
    if (flyout.clock >= flyout.flightTime)
        return false;
    const float time = flyout.clock / flyout.flightTime;
    const float way = Progress(settings.flyoutTiming, time);
    // Both mixes and the one below make a quadratic Bézier curve. Halfway the icon stands at a
    // quarter of the start, half of the control point and a quarter of the end.
    const glm::vec2 out = glm::mix(flyout.from, flyout.controlPoint, way);
    const glm::vec2 home = glm::mix(flyout.controlPoint, flyout.end, way);
    Place(*flyout.icon, glm::mix(out, home, way), settings.flyoutScale, time);
    return true;
}

static std::string_view HitSound(FlyoutTargets kind)
{
    const CurrencyKind* money = MoneyThatLandsAt(kind);
    return money ? money->landed : kind == FlyoutTargets::Inventory ? "CURRENCY_InventoryHitsHud" : "";
}

void FlyoutService::Land(const Flyout& flyout)
{
    // The icon may have been destroyed in flight; sound and target still get their turn.
    if (flyout.icon)
        spritePool.Release(*flyout.icon);
    if (std::string_view sound = HitSound(flyout.kind); !sound.empty())
        Sound::Play(sound);
    if (flyout.target)
        RunGuarded("the landing of a flyout", [&] { flyout.target->OnHit(); });
}

// The queue

void FlyoutService::TryRunFlyoutQueue()
{
    // Only one routine runs at a time. It looks at the queue again after each item, so requests
    // that come meanwhile need no new one.
    if (!flyoutQueueRoutine.IsDone())
        return;
    flyoutQueueRoutine = RunFlyoutQueue();
}

Task<> FlyoutService::RunFlyoutQueue()
{
    // True only while not one icon has left its burst. The test for an empty list is needed, as
    // all_of is true for nothing and the queue would wait with nothing in the air.
    auto isStillBursting = [this] { return !flyouts.empty() && std::ranges::all_of(flyouts, &Flyout::isBursting); };
    for (bool isFirst = true; !flyoutQueue.empty(); isFirst = false)
    {
        while (waitForPreviousQueueItem && isStillBursting())
            co_await NextFrame();
        const FlyoutEvent_RequestPlay request = UvUtils::Dequeue(flyoutQueue);
        // The first one starts in the middle, the following ones up to 0.35 of the screen's width
        // away, so that they don't cover each other.
        PlayFlyoutEvent(request, isFirst ? glm::vec2(0) : 0.35f * SharedRandom().InUnitCircle());
        // Also waits after the last item, so a request that arrives in this time still keeps its
        // distance from the one before.
        co_await Delay(timeBetweenQueueItems);
    }
}
