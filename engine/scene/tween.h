#pragma once

#include "engine/core/callback.h"
#include "engine/scene/curve.h"
#include "engine/scene/easing.h"
#include "engine/scene/scene_object.h"

#include <functional>
#include <memory>

class TweenRun;

// What a tween changes.
class TweenedValue
{
public:
    virtual ~TweenedValue() = default;
    virtual void Begin() = 0;           // takes the value as it stands
    virtual void Apply(float part) = 0; // 0 is where it stood, 1 the end
};

// Animates a value of an object from where it stands to an end value, in game time. Made by one of the functions below,
// it does nothing until Start:
//     Tweens::Scale(card, glm::vec3(1), 0.3f).SetEase(Easing::OutBack).Start();
// The value is taken as it stands when the delay is over; without duration it is at its end at once. A tween is
// complete in the next frame at the earliest, so that whoever asks once a frame sees it run. It ends quietly when its
// object is destroyed. A callback that captures its own tween would keep it for ever: hold it elsewhere.
class Tween
{
public:
    Tween() = default; // none
    Tween(Object& target, std::unique_ptr<TweenedValue> value, float seconds);
    static Tween Sequence(); // changes nothing by itself: its callbacks start other tweens

    Tween& SetEase(Easing easing);
    Tween& SetEase(Curve curve);
    Tween& SetDelay(float seconds);
    Tween& CallAt(float seconds, Callback<void()> call); // after its start; it lasts until the last of these
    Tween& OnComplete(Callback<void()> call);

    Tween& Start(); // from the beginning, also while it runs: called last by a sequence it makes a loop
    void Kill();    // stays where it is, and tells nobody
    bool IsRunning() const;
    explicit operator bool() const { return bool(run); }

private:
    Ref<TweenRun> run;
};

namespace Tweens
{
Tween Position(SceneObject& object, glm::vec3 end, float seconds); // in the world
Tween LocalPosition(SceneObject& object, glm::vec3 end, float seconds);
Tween Scale(SceneObject& object, glm::vec3 end, float seconds);
Tween LocalRotation(SceneObject& object, glm::quat end, float seconds);
// Degrees around x, y and z, the shorter way round on each.
Tween Angles(SceneObject& object, glm::vec3 end, float seconds); // in the world
Tween LocalAngles(SceneObject& object, glm::vec3 end, float seconds);

// Any number, vector or rotation that an object lets read and set:
//     Tweens::To(rect, &Rect::Offset, &Rect::SetOffset, {0, 40}, 0.5f)
template <class T, class Get, class Set, class V = std::decay_t<std::invoke_result_t<Get, T&>>>
Tween To(T& target, Get get, Set set, std::type_identity_t<V> end, float seconds);

// A plain field: Tweens::To(group, &CanvasGroup::alpha, 1, 0.2f)
template <class T, class C, class V>
Tween To(T& target, V C::*field, std::type_identity_t<V> end, float seconds);
} // namespace Tweens

template <class T, class Get, class Set, class V>
class TweenedProperty final : public TweenedValue
{
public:
    TweenedProperty(T& target, Get get, Set set, V end)
        : target(target), get(std::move(get)), set(std::move(set)), start(end), end(end)
    {
    }
    void Begin() override { start = std::invoke(get, target); }
    void Apply(float part) override { std::invoke(set, target, part == 1 ? end : Between(part)); }

private:
    V Between(float part) const
    {
        if constexpr (std::same_as<V, glm::quat>)
            return glm::slerp(start, end, part);
        else
            return start + (end - start) * part;
    }

    T& target;
    Get get;
    Set set;
    V start;
    V end;
};

template <class T, class Get, class Set, class V>
Tween Tweens::To(T& target, Get get, Set set, std::type_identity_t<V> end, float seconds)
{
    return Tween(target, std::make_unique<TweenedProperty<T, Get, Set, V>>(target, get, set, end), seconds);
}

template <class T, class C, class V>
Tween Tweens::To(T& target, V C::*field, std::type_identity_t<V> end, float seconds)
{
    auto set = [field](T& object, const V& value)
    {
        object.*field = value;
        if constexpr (std::derived_from<T, Component>)
            object.OnFieldsChanged();
    };
    return To(
        target, [field](T& object) { return object.*field; }, set, end, seconds);
}
