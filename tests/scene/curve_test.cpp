#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/curve.h"
#include "engine/scene/easing.h"
#include "engine/scene/gradient.h"

#include <glm/vec2.hpp>
#include <gtest/gtest.h>

template <class T>
static T Read(const char* json)
{
    return FromJson<T>(Json::Parse(json, "test.json", JsonStyle::Content));
}

TEST(CurveTest, GoesThroughItsKeysAndStandsStillBeyondThem)
{
    Curve curve = Read<Curve>("[[2, 10], [0, 0], [3, 4, 0], [5, 8, 0, 1]]");
    for (glm::vec2 point : {glm::vec2(-1, 0), {0, 0}, {0.5f, 2.5f}, {2, 10}, {3, 4}, {4, 6}, {5, 8}, {9, 8}})
        EXPECT_NEAR(curve.Evaluate(point.x), point.y, 1e-5) << point.x;
    EXPECT_GT(curve.Evaluate(4.5f), 7); // flat at both ends
    EXPECT_EQ(curve.LastTime(), 5);
    EXPECT_EQ(FromJson<Curve>(ToJson(curve)).Evaluate(2.7f), curve.Evaluate(2.7f));
    EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(CurveTest, KeysThatAreNoneAreNamed)
{
    Log::Capture log;
    EXPECT_TRUE(Read<Curve>("[[0, 1],\n[1]]").Keys().empty());
    EXPECT_TRUE(Read<Gradient>("[[0, \"#FF0000\"],\n[1, 5]]").Evaluate(0).r == 1);
    EXPECT_TRUE(log.Has(Severity::Error, "test.json:2: expected a key of a curve"));
    EXPECT_TRUE(log.Has(Severity::Error, "test.json:2: expected a colour"));
}

TEST(GradientTest, MixesColoursAndOpacityByThemselves)
{
    Gradient gradient = Read<Gradient>("[[1, \"#00FF0080\"], [0, \"#FF0000\"]]");
    EXPECT_EQ(gradient.Evaluate(0.5f), glm::vec4(0.5f, 0.5f, 0, (1 + 128 / 255.0f) / 2));
    EXPECT_EQ(gradient.Evaluate(1.3f), gradient.Evaluate(1));
    gradient.alphas = {{0.5f, 0.25f}};
    EXPECT_EQ(gradient.Evaluate(0), glm::vec4(1, 0, 0, 0.25f));
    EXPECT_EQ(FromJson<Gradient>(ToJson(gradient)).Evaluate(0.75f), gradient.Evaluate(0.75f));
    EXPECT_EQ(Gradient().Evaluate(0.5f), glm::vec4(1));
}

TEST(EasingTest, EveryEasingHasItsShape)
{
    struct Case
    {
        Easing easing;
        float part;
        float value;
    };
    for (Case c : {Case{Easing::Unset, 0.3f, 0.3f},
                   {Easing::Linear, 0.3f, 0.3f},
                   {Easing::InSine, 0.5f, 0.292893f},
                   {Easing::OutSine, 0.5f, 0.707107f},
                   {Easing::InOutSine, 0.25f, 0.146447f},
                   {Easing::OutQuad, 0.25f, 0.4375f},
                   {Easing::InOutCubic, 0.75f, 0.9375f},
                   {Easing::OutQuint, 0.5f, 0.96875f},
                   {Easing::InExpo, 0, 0.0009765625f},
                   {Easing::OutExpo, 1, 0.9990234375f},
                   {Easing::InOutExpo, 0, 0.00048828125f},
                   {Easing::InCirc, 0.6f, 0.2f},
                   {Easing::OutElastic, 0, 0},
                   {Easing::OutElastic, 1, 1},
                   {Easing::OutElastic, 0.15f, 1.353553f},
                   {Easing::InOutElastic, 0.5f, 0.5f},
                   {Easing::InBack, 0.5f, -0.0876975f},
                   {Easing::InOutBack, 0.5f, 0.5f},
                   {Easing::InOutBack, 0.25f, -0.0996818f},
                   {Easing::OutBounce, 0.5f, 0.765625f},
                   {Easing::InBounce, 0.5f, 0.234375f},
                   {Easing::InOutBounce, 0.75f, 0.8828125f},
                   {Easing::Snap, 0.5f, 0},
                   {Easing::Snap, 0.51f, 1},
                   {Easing(33), 0.3f, 0.3f}})
        EXPECT_NEAR(ApplyEasing(c.easing, c.part), c.value, 1e-5) << ToText(c.easing) << " " << c.part;
    EXPECT_EQ(EnumFromText<Easing>("InOutBounce"), Easing(31));
}
