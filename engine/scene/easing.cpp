/*
 * Bends a part of the time into how far a value has come. A family is written once as its
 * beginning, and the templates Out and InOut mirror it. ApplyEasing turns the enum's number into a
 * row and a column of its table, so the table must keep the order of the enum.
 */
#include "engine/scene/easing.h"

#include <cmath>
#include <numbers>

static constexpr float pi = std::numbers::pi_v<float>;

using EasingFunction = float (*)(float);

// Each family is told by how it begins; the other two are its mirror images.
template <EasingFunction in>
static float Out(float t)
{
    return 1 - in(1 - t);
}

template <EasingFunction in>
static float InOut(float t)
{
    // Both halves run the beginning at double speed and half height: with Power<2>, 0.25 gives
    // 0.125 and 0.75 gives 0.875.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

static float Sine(float t)
{
    return 1 - std::cos(t * pi / 2);
}

template <int power>
static float Power(float t)
{
    float result = t;
    for (int i = 1; i < power; ++i)
        result *= t;
    return result;
}

static float Expo(float t)
{
    return std::exp2(10 * (t - 1));
}

static float Circ(float t)
{
    // Past 1 the root would be of a negative number and give NaN; the max holds the result at 1.
    return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
}

template <int periodPercent>
static float Elastic(float t)
{
    constexpr float period = periodPercent / 100.0f;
    // Expo isn't 0 at the start, so the formula would miss the exact ends.
    if (t == 0 || t == 1)
        return t;
    return -Expo(t) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

// Swings back by a tenth first; the joined curve swings further, as each half is shorter.
static float Back(float t)
{
    return t * t * (2.70158f * t - 1.70158f);
}
static float WideBack(float t)
{
    return t * t * (3.5949094f * t - 2.5949094f);
}

static float BounceOut(float t)
{
    constexpr float width = 2.75f;
    // 7.5625 is 2.75 squared, so the first arc reaches 1 at t = 1 / 2.75. The second starts there
    // at 1 too, as 0.25 + 0.75.
    auto arc = [t](float middle, float floor) { return 7.5625f * (t - middle) * (t - middle) + floor; };
    if (t < 1 / width)
        return arc(0, 0);
    if (t < 2 / width)
        return arc(1.5f / width, 0.75f);
    if (t < 2.5f / width)
        return arc(2.25f / width, 0.9375f);
    return arc(2.625f / width, 0.984375f);
}
static float Bounce(float t)
{
    return 1 - BounceOut(1 - t);
}

float ApplyEasing(Easing easing, float part)
{
    static constexpr EasingFunction families[][3] = {
        {Sine, Out<Sine>, InOut<Sine>},
        {Power<2>, Out<Power<2>>, InOut<Power<2>>},
        {Power<3>, Out<Power<3>>, InOut<Power<3>>},
        {Power<4>, Out<Power<4>>, InOut<Power<4>>},
        {Power<5>, Out<Power<5>>, InOut<Power<5>>},
        {Expo, Out<Expo>, InOut<Expo>},
        {Circ, Out<Circ>, InOut<Circ>},
        {Elastic<30>, Out<Elastic<30>>, InOut<Elastic<45>>},
        {Back, Out<Back>, InOut<WideBack>},
        {Bounce, BounceOut, InOut<Bounce>},
    };
    // Snap has a number beyond the table and is answered before the range test.
    if (easing == Easing::Snap)
        return part > 0.5f ? 1 : 0;
    if (easing < Easing::InSine || easing > Easing::InOutBounce)
        return part;
    // OutQuad is 6 and InSine 2, so number is 4: row 1, column 1, which is Out<Power<2>>.
    int number = int(easing) - int(Easing::InSine);
    return families[number / 3][number % 3](part);
}
