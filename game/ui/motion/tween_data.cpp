/*
 * Turns a designers' description into engine tweens and plays them below a root object. Play keeps
 * the root and calls Begin, which finds the target, notes where it stands, has MakeTween put it at
 * its beginning, and starts the tween. A Sequence calls Begin on its children at their StartTime
 * instead of moving anything itself. The noted start survives replays until the tween has ended or
 * was reset, so that the kinds that lead home, and Reset, don't take a spot in mid-flight for
 * where the object belongs.
 */
#include "game/ui/motion/tween_data.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/waits.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

#include <algorithm>
#include <ranges>

// The canvas group goes first; an image's own alpha counts only without one. The pointer leads
// into the component, so use it at once and don't keep it.
static float* FindOpacity(const SceneObject& object)
{
    if (auto group = object.Find<CanvasGroup>())
        return &group->alpha;
    auto image = object.Find<Image>();
    return image ? &image->color.a : nullptr;
}

static float Opacity(const SceneObject& object)
{
    const float* opacity = FindOpacity(object);
    return opacity ? *opacity : 1;
}

static void SetOpacity(const SceneObject& object, float value)
{
    if (float* opacity = FindOpacity(object))
        *opacity = value;
}

// Where it hangs in its parent, so that it is right in a window of another size too.
static glm::vec3 PlaceOf(const SceneObject& object)
{
    const Rect* rect = Rect::Of(object);
    return rect ? glm::vec3(rect->Offset(), 0) : object.Local().position;
}

static void SetPlace(SceneObject& object, glm::vec3 place)
{
    if (Rect* rect = Rect::Of(object))
        rect->SetOffset(place);
    else
        object.SetLocalPosition(place);
}

// What has just appeared or was put somewhere else may not have its place yet.
static void UpdateLayout(const SceneObject& object)
{
    if (const Rect* around = object.FindInParents<Rect>())
        around->UpdateLayout();
}

static Tween MovePlace(SceneObject& object, glm::vec3 end, float seconds)
{
    return Tweens::To(object, &PlaceOf, &SetPlace, end, seconds);
}

static Rect& NeedRect(const SceneObject& object)
{
    if (Rect* rect = Rect::Of(object))
        return *rect;
    throw InvalidOperationError(
        Format("{0} is no rectangle of a canvas: its anchored position can't be animated", object.Path()));
}

TweenData::TweenData(const TweenSettings& design) : TweenSettings(design)
{
    // Reset walks this list backwards and relies on its order. Children with equal times keep the
    // order they were written in.
    std::ranges::stable_sort(childTweens, {}, &ChildTween::StartTime);
}

SceneObject* TweenData::FindTarget(SceneObject& below) const
{
    return targetPath.empty() ? &below : below.FindChild(targetPath);
}

void TweenData::Play(SceneObject& newRoot)
{
    root = WeakRef(&newRoot);
    // After Stop or in mid-flight isUnderway is still set, and the old start is kept.
    if (!isUnderway)
        ForgetStart();
    isUnderway = true;
    Begin();
}

void TweenData::ForgetStart()
{
    start.reset();
    for (ChildTween& child : childTweens)
        child.Tween().ForgetStart();
}

void TweenData::Begin()
{
    // A sequence calls this on its children directly, without Play, so they keep their starts when
    // it loops.
    auto below = static_cast<SceneObject*>(root.Get());
    if (!below)
        return;
    Stop();
    SceneObject* found = FindTarget(*below);
    if (!found)
        throw InvalidOperationError(Format("No target object was found at '{0}' below {1}", targetPath, below->Path()));
    SceneObject& target = *found;
    // The place is right only after layout, so this comes before the start is noted.
    UpdateLayout(target);
    // Opacity stays empty until a Fade notes it, so Reset leaves it alone for the other kinds.
    if (!start)
        start = {PlaceOf(target), target.Local().rotation, target.Local().scale, {}};

    currentTween = MakeTween(target);
    // With nothing to animate it completes at once, so those who wait for OnComplete are still
    // told.
    if (!currentTween)
        return Complete();
    if (easing == Ease::AnimationCurve)
        currentTween.SetEase(easingCurve);
    else
        currentTween.SetEase(easing);
    // MakeTween has already applied "from", so the kinds that use it wait out the delay there.
    currentTween.SetDelay(delay).OnComplete({this, &TweenData::Complete}).Start();
}

Tween TweenData::MakeTween(SceneObject& target)
{
    const glm::vec3 turn(0, 0, from.x), turned(0, 0, to.x);
    switch (animationType)
    {
    case AnimationType::None:
    case AnimationType::Custom:
        return {};
    case AnimationType::Sequence:
        return MakeSequence();

    case AnimationType::Scale:
        target.SetLocalScale(from);
        return Tweens::Scale(target, to, duration);
    case AnimationType::ScaleUniform:
        // Sets the beginning and shares the rest with the "To" kind, which leaves from wherever
        // the object is.
        target.SetLocalScale(glm::vec3(from.x));
        [[fallthrough]];
    case AnimationType::ScaleUniformTo:
        return Tweens::Scale(target, glm::vec3(to.x), duration);

    case AnimationType::Translate:
        target.SetPosition(from);
        [[fallthrough]];
    case AnimationType::TranslateTo:
        return Tweens::Position(target, to, duration);
    case AnimationType::TranslateRelative:
        // Counts from the present position: from x = 10 with "to" 5 it ends at 15, and played once
        // more at 20.
        return Tweens::Position(target, target.Position() + to, duration);
    case AnimationType::TranslateRelativeFrom:
    {
        // Goes back to the noted place first, as a replay may find the object in mid-flight.
        // Layout then gives that place as a world position, which is the end.
        SetPlace(target, start->position);
        UpdateLayout(target);
        const glm::vec3 end = target.Position();
        target.SetPosition(end + from);
        return Tweens::Position(target, end, duration);
    }
    case AnimationType::TranslateLocal:
        target.SetLocalPosition(from);
        return Tweens::LocalPosition(target, to, duration);
    case AnimationType::TranslateLocalFrom:
        // From a noted x of 100 and a "from" of -30 it leads from 70 back to 100.
        SetPlace(target, start->position + from);
        return MovePlace(target, start->position, duration);
    case AnimationType::TranslateAnchoredPosition:
        NeedRect(target).SetOffset(from);
        return MovePlace(target, to, duration);

    case AnimationType::Rotate:
        target.SetRotation(FromEuler(from));
        return Tweens::Angles(target, to, duration);
    case AnimationType::RotateLocal:
        target.SetLocalRotation(FromEuler(from));
        return Tweens::LocalAngles(target, to, duration);
    case AnimationType::RotateZ:
    {
        // Keeps the turns about x and y and blanks z, so that only z is animated.
        const glm::vec3 lean = ToEuler(target.Rotation()) * glm::vec3(1, 1, 0);
        target.SetRotation(FromEuler(lean + turn));
        return Tweens::Angles(target, lean + turned, duration);
    }
    case AnimationType::RotateZLocal:
    {
        const glm::vec3 lean = ToEuler(target.Local().rotation) * glm::vec3(1, 1, 0);
        target.SetLocalRotation(FromEuler(lean + turn));
        return Tweens::LocalAngles(target, lean + turned, duration);
    }
    case AnimationType::RotateZRelative:
        return Tweens::LocalRotation(target, target.Local().rotation * FromEuler(turned), duration);

    case AnimationType::Fade:
        if (!FindOpacity(target))
        {
            Log::Error(Format("{0} has no canvas group and no image to fade", target.Path()));
            return {};
        }
        // Noted before "from" overwrites it, and only once, so a replay doesn't take a half-faded
        // value for the original.
        if (!start->opacity)
            start->opacity = Opacity(target);
        SetOpacity(target, from.x);
        return Tweens::To(target, &Opacity, &SetOpacity, to.x, duration);
    }
    throw InvalidOperationError(Format("Invalid animation type: {0}", animationType));
}

Tween TweenData::MakeSequence()
{
    Tween sequence = Tween::Sequence();
    for (ChildTween& child : childTweens)
    {
        // Children get the sequence's root, so their paths start there and not at the sequence's
        // own target.
        child.Tween().root = root;
        sequence.CallAt(child.StartTime, {&child.Tween(), &TweenData::Begin});
    }
    // Without this empty call the sequence would end as its last child begins: a child at 0.5 that
    // takes 0.3 needs it to last until 0.8.
    return sequence.CallAt(Duration(), {}); // it lasts so long
}

void TweenData::Complete()
{
    if (!root.Get())
        return;
    // A looping sequence runs the same tween again without its delay, and OnComplete isn't raised
    // between rounds.
    if (animationType == AnimationType::Sequence && loop)
    {
        currentTween.SetDelay(0).Start();
        return;
    }
    // Cleared before the handlers run, so one that plays the tween again has its new start noted
    // and its flag left set.
    isUnderway = false;
    // A handler may drop the entry that owns this tween; the extra reference keeps it alive until
    // the signal is through.
    Ref<TweenData> untilAllAreTold = this;
    OnComplete();
}

void TweenData::Stop()
{
    // Children run tweens of their own, which killing the sequence's wouldn't end.
    for (ChildTween& child : childTweens)
        child.Tween().Stop();
    currentTween.Kill();
}

Task<> TweenData::Ended()
{
    if (!IsAnimating())
        return {};
    // The captured reference keeps the tween alive for as long as someone waits.
    return WaitUntil([tween = Ref<TweenData>(this)] { return !tween->IsAnimating(); });
}

// The first that moved something knows best where it was, so it comes last.
void TweenData::Reset(SceneObject& below)
{
    // The next Play notes a new start, since things are back where they belong.
    isUnderway = false;
    for (ChildTween& child : childTweens | std::views::reverse)
        child.Tween().Reset(below);
    SceneObject* target = FindTarget(below);
    if (!start || !target)
        return;
    SetPlace(*target, start->position);
    target->SetLocalRotation(start->rotation);
    target->SetLocalScale(start->scale);
    if (start->opacity)
        SetOpacity(*target, *start->opacity);
}

float TweenData::Duration()
{
    if (animationType != AnimationType::Sequence)
        return duration + delay;
    float length = 0;
    for (ChildTween& child : childTweens)
    {
        // A child's delay is also a pause behind it, unless the sequence says itself how long the child takes.
        TweenData& tween = child.Tween();
        const bool isTimed = child.preset && child.overrideDuration > 0;
        // A child at 0.2 with delay 0.1 and duration 0.5 counts until 0.2 + 0.1 + 0.6 = 0.9. If it
        // has a preset and its 0.5 is an override, it counts until 0.8.
        length = std::max(length, child.StartTime + tween.delay + (isTimed ? tween.duration : tween.Duration()));
    }
    return length;
}
