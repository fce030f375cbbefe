#include "engine/scene/tween.h"

#include "engine/loop/guard.h"
#include "engine/loop/per_loop.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>
#include <optional>

// Times that are worked out in different ways count as the same when they are no further apart.
static constexpr double sameTime = 1e-5;

// One tween, for as long as somebody holds it or it runs.
class TweenRun : public Object
{
public:
    void Start();
    void Kill() { running = false; }
    void RunNextEvent(); // what is due next
    void Apply(double now);

    double DueAt() const;
    bool IsBefore(const TweenRun& other) const;

    std::unique_ptr<TweenedValue> value; // none for a sequence
    WeakRef target;
    float duration = 0;
    float delay = 0;
    Easing easing = Easing::Linear;
    std::optional<Curve> curve;
    Callback<void()> onComplete;

    struct Call
    {
        float time;
        Callback<void()> call;
    };
    std::vector<Call> calls; // in order of their times

    bool running = false;
    int firstFrame = 0; // nothing happens before

private:
    void Begin();
    void ApplyPart(float part)
    {
        value->Apply(curve ? curve->Evaluate(part) : part == 1 ? 1 : ApplyEasing(easing, part));
    }
    float Length() const { return calls.empty() ? duration : std::max(duration, calls.back().time); }
    int Rank() const { return !begun ? 2 : value ? 0 : 1; }

    double begin = 0; // when the delay is over
    bool begun = false;
    size_t nextCall = 0;
};

// All tweens that run. What is due happens in order of its time, so that a long frame plays like many short ones.
class TweenUpdater : public Object
{
public:
    void Run()
    {
        while (Ref<TweenRun> first{FindDue()})
        {
            currentEventTime = first->DueAt();
            RunGuarded("a tween", [&] { first->RunNextEvent(); });
        }
        currentEventTime.reset();
        for (size_t i = 0; i < runs.size(); ++i)
            if (Ref<TweenRun> run = runs[i]; !RunGuarded("a tween", [&] { run->Apply(Time::Now()); }))
                run->Kill();
        std::erase_if(runs, [](const Ref<TweenRun>& run) { return !run->running; });
    }

    void Add(TweenRun& run)
    {
        if (std::find(runs.begin(), runs.end(), &run) == runs.end())
            runs.push_back(&run);
    }

    std::optional<double> currentEventTime; // the time of what happens now

private:
    TweenRun* FindDue() const
    {
        TweenRun* first = nullptr;
        for (const Ref<TweenRun>& run : runs)
            if (run->running && run->firstFrame <= Time::Frame() && run->DueAt() <= Time::Now() + sameTime &&
                (!first || run->IsBefore(*first)))
                first = run.Raw();
        return first;
    }

    std::vector<Ref<TweenRun>> runs;
};

void TweenRun::Start()
{
    auto& updater = PerLoop<TweenUpdater, Phase::Animate>();
    begin = updater.currentEventTime.value_or(Time::Now()) + delay;
    begun = false;
    nextCall = 0;
    running = true;
    // What has no length waits for the next frame in any case, or a loop of it would never end.
    firstFrame = Time::Frame() + (updater.currentEventTime && delay + Length() > 0 ? 0 : 1);
    updater.Add(*this);
    if (delay <= 0)
        Begin();
}

void TweenRun::Begin()
{
    begun = true;
    // What a sequence begins with happens at once, before anybody sees what it changes.
    while (running && Length() > 0 && nextCall < calls.size() && calls[nextCall].time <= 0)
        RunGuarded("a tween", [&] { calls[nextCall++].call(); });
    if (!running || !value)
        return;
    value->Begin();
    if (duration <= 0)
        ApplyPart(1);
}

double TweenRun::DueAt() const
{
    if (!begun)
        return begin;
    return begin + (nextCall < calls.size() ? calls[nextCall].time : Length());
}

void TweenRun::RunNextEvent()
{
    if (value && !target.Get())
        return Kill();
    if (!begun)
        return Begin();
    if (nextCall < calls.size())
        return calls[nextCall++].call();
    running = false;
    if (value)
        ApplyPart(1);
    onComplete();
}

void TweenRun::Apply(double now)
{
    if (!running || !begun || !value)
        return;
    if (!target.Get())
        return Kill();
    ApplyPart(duration > 0 ? std::clamp(float((now - begin) / duration), 0.0f, 1.0f) : 1);
}

// At the same time a value arrives before the sequence that started it ends, an inner sequence ends before the outer
// one, and what waited for its delay begins last.
bool TweenRun::IsBefore(const TweenRun& other) const
{
    if (double apart = DueAt() - other.DueAt(); std::abs(apart) > sameTime)
        return apart < 0;
    return Rank() != other.Rank() ? Rank() < other.Rank() : Rank() == 1;
}

Tween Tween::Sequence()
{
    Tween tween;
    tween.run = New<TweenRun>();
    return tween;
}

Tween::Tween(Object& target, std::unique_ptr<TweenedValue> value, float seconds) : run(New<TweenRun>())
{
    run->value = std::move(value);
    run->target = WeakRef(&target);
    run->duration = seconds;
}

Tween& Tween::SetEase(Easing easing)
{
    run->easing = easing;
    run->curve.reset();
    return *this;
}

Tween& Tween::SetEase(Curve curve)
{
    run->curve = std::move(curve);
    return *this;
}

Tween& Tween::SetDelay(float seconds)
{
    run->delay = std::max(0.0f, seconds);
    return *this;
}

Tween& Tween::CallAt(float seconds, Callback<void()> call)
{
    auto later = std::find_if(run->calls.begin(), run->calls.end(), [&](const auto& c) { return c.time > seconds; });
    run->calls.insert(later, {seconds, std::move(call)});
    return *this;
}

Tween& Tween::OnComplete(Callback<void()> call)
{
    run->onComplete = std::move(call);
    return *this;
}

Tween& Tween::Start()
{
    run->Start();
    return *this;
}

void Tween::Kill()
{
    if (run)
        run->Kill();
}

bool Tween::IsRunning() const
{
    return run && run->running;
}

// Turns the shorter way round on each axis.
class TweenedAngles final : public TweenedValue
{
public:
    TweenedAngles(SceneObject& object, glm::vec3 end, bool inWorld) : object(object), end(end), inWorld(inWorld) {}
    void Begin() override
    {
        start = ToEuler(inWorld ? object.Rotation() : object.Local().rotation);
        for (int axis = 0; axis < 3; ++axis)
            way[axis] = std::remainder(end[axis] - start[axis], 360.0f);
    }
    void Apply(float part) override
    {
        glm::quat rotation = FromEuler(part == 1 ? end : start + way * part);
        inWorld ? object.SetRotation(rotation) : object.SetLocalRotation(rotation);
    }

private:
    SceneObject& object;
    glm::vec3 start{0};
    glm::vec3 way{0};
    glm::vec3 end;
    bool inWorld;
};

namespace Tweens
{
Tween Position(SceneObject& object, glm::vec3 end, float seconds)
{
    return To(object, &SceneObject::Position, &SceneObject::SetPosition, end, seconds);
}

Tween LocalPosition(SceneObject& object, glm::vec3 end, float seconds)
{
    auto get = [](SceneObject& o) { return o.Local().position; };
    return To(object, get, &SceneObject::SetLocalPosition, end, seconds);
}

Tween Scale(SceneObject& object, glm::vec3 end, float seconds)
{
    auto get = [](SceneObject& o) { return o.Local().scale; };
    return To(object, get, &SceneObject::SetLocalScale, end, seconds);
}

Tween LocalRotation(SceneObject& object, glm::quat end, float seconds)
{
    auto get = [](SceneObject& o) { return o.Local().rotation; };
    return To(object, get, &SceneObject::SetLocalRotation, end, seconds);
}

Tween Angles(SceneObject& object, glm::vec3 end, float seconds)
{
    return Tween(object, std::make_unique<TweenedAngles>(object, end, true), seconds);
}

Tween LocalAngles(SceneObject& object, glm::vec3 end, float seconds)
{
    return Tween(object, std::make_unique<TweenedAngles>(object, end, false), seconds);
}
} // namespace Tweens
