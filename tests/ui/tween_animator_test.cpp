/*
 * Builds a card from JSON with one animator on it, lets the loop run for a given time and compares
 * the card's scale, place, rotation or alpha with what the tween should have reached. MakeStill
 * switches off autoPlay, so that a test decides itself when to play; Make leaves this to the
 * fields it is given. Each of them points card at the newest card, and Size reads that one. Unless
 * a tween says otherwise it lasts one second, which is why many tests look after 0.5 and again
 * after 1.1 seconds.
 */
#include "engine/core/content.h"
#include "game/ui/motion/button_tween_animator.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/motion/tween_data.h"
#include "game/ui/panels/panel_animation.h"
#include "tests/ui_engine/canvas_fixture.h"

class TweenAnimatorTest : public CanvasTest
{
protected:
    // A card with an icon on it, moved by one component.
    template <class T>
    T& Make(const std::string& component, const std::string& fields)
    {
        // The component's name and fields are pasted into the template. An earlier card stays on
        // the canvas unless the test destroys it, but card no longer points to it.
        card = &Add(Format(R"({"rect": {"at": "right", "size": [100, 100]}, "Image": {}, "{0}": {1},
            "children": {"Icon": {"rect": {"size": [50, 50]}, "Image": {}}}})",
                           component, fields)
                        .c_str());
        return card->Need<T>();
    }
    TweenAnimator& MakeStill(const std::string& tween)
    {
        return Make<TweenAnimator>("TweenAnimator", R"({"autoPlay": false, "tween": )" + tween + "}");
    }

    // How often it has come to its end since.
    std::shared_ptr<int> CountEnds(TweenEntry& entry)
    {
        // The callback shares the counter, so it can still count safely after the caller has let
        // go of its own pointer.
        auto count = std::make_shared<int>(0);
        entry.Tween().OnComplete.Add([count] { ++*count; });
        return count;
    }

    // One axis is enough, as the tests that use it scale uniformly.
    float Size() const { return card->Local().scale.x; }

    Log::Capture log;
    SceneObject* card = nullptr;
};

TEST_F(TweenAnimatorTest, EachKindLeadsFromItsStartToItsEnd)
{
    // The property is read through look, and first and last are what it should give right after
    // Play and after the end.
    struct Case
    {
        const char* tween;
        std::function<glm::vec3(SceneObject&)> look;
        glm::vec3 first, last;
    };
    auto scale = [](SceneObject& o) { return o.Local().scale; };
    auto place = [](SceneObject& o) { return glm::vec3(Rect::Of(o)->Offset(), 0); };
    auto angles = [](SceneObject& o) { return ToEuler(o.Local().rotation); };
    auto alpha = [](SceneObject& o) { return glm::vec3(o.Need<Image>().color.a); };
    // ScaleUniform takes only the first of three numbers, so [2, 9, 9] means 2 on each axis. The
    // kinds that are given only one end take the other from the card as it stands: scale 1, offset
    // 0 or angle 0. A rotation to 350 degrees is read back as -10, which is the same angle.
    const Case cases[] = {
        {R"({"animationType": "Scale", "from": [1, 2, 3], "to": [3, 2, 1]})", scale, {1, 2, 3}, {3, 2, 1}},
        {R"({"animationType": "ScaleUniform", "from": [2, 9, 9], "to": [4, 9, 9]})", scale, {2, 2, 2}, {4, 4, 4}},
        {R"({"animationType": "ScaleUniformTo", "to": 0.5})", scale, {1, 1, 1}, {0.5, 0.5, 0.5}},
        {R"({"animationType": "TranslateRelative", "to": [-30, 10, 0]})", place, {0, 0, 0}, {-30, 10, 0}},
        {R"({"animationType": "TranslateRelativeFrom", "from": [-30, 10, 0]})", place, {-30, 10, 0}, {0, 0, 0}},
        {R"({"animationType": "TranslateLocalFrom", "from": [0, 70, 0]})", place, {0, 70, 0}, {0, 0, 0}},
        {R"({"animationType": "TranslateAnchoredPosition", "from": [5, 6, 0], "to": [7, 8, 0]})",
         place,
         {5, 6, 0},
         {7, 8, 0}},
        {R"({"animationType": "RotateLocal", "from": [0, 0, 10], "to": [0, 0, 350]})", angles, {0, 0, 10}, {0, 0, -10}},
        {R"({"animationType": "RotateZLocal", "from": 20, "to": 40})", angles, {0, 0, 20}, {0, 0, 40}},
        {R"({"animationType": "RotateZRelative", "to": 30})", angles, {0, 0, 0}, {0, 0, 30}},
        {R"({"animationType": "Fade", "from": 0.25, "to": 0.75})", alpha, glm::vec3(0.25), glm::vec3(0.75)},
    };
    for (const Case& c : cases)
    {
        TweenAnimator& animator = MakeStill(c.tween);
        const glm::vec3 before = c.look(*card);
        animator.Play();
        // Play itself puts the card at its start, before the loop has taken a step.
        EXPECT_LT(glm::distance(c.look(*card), c.first), 1e-3f) << c.tween;
        loop.Run(0.5);
        EXPECT_TRUE(animator.IsAnimating());
        loop.Run(0.6);
        EXPECT_LT(glm::distance(c.look(*card), c.last), 1e-3f) << c.tween;
        EXPECT_FALSE(animator.IsAnimating());
        card->SetActive(false);
        // Switching the object off puts back what was there before Play, even when the tween had
        // already ended.
        EXPECT_LT(glm::distance(c.look(*card), before), 1e-3f) << c.tween;
        card->DestroyNow();
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TweenAnimatorTest, EntriesChangeWhatTheirPresetSays)
{
    // An overrideDuration of 0 counts as given and doesn't mean "keep the preset's". What is left
    // is the delay, so Duration is 0 + 0.5.
    TweenAnimator& animator = MakeStill(R"({"preset": "template:tweens/pop_in", "overrideTarget": "Icon",
                                            "overrideDuration": 0, "overrideDelay": 0.5})");
    TweenData& tween = animator.tween.Tween();
    // The same tween is returned each time, so callbacks that were added to it aren't lost.
    EXPECT_EQ(&tween, &animator.tween.Tween());
    EXPECT_FLOAT_EQ(tween.Duration(), 0.5f);
    animator.Play();
    loop.Run(0.3);
    EXPECT_LT(card->FindChild("Icon")->Local().scale.x, 1); // it waits where it begins
    loop.Run(0.3);
    EXPECT_EQ(card->FindChild("Icon")->Local().scale.x, 1);
    // The card keeps its size, since only the icon was the target.
    EXPECT_EQ(Size(), 1);

    // "__THIS" overrules the path to the icon, so the card itself grows.
    TweenAnimator& self =
        MakeStill(R"({"animationType": "ScaleUniform", "to": 2, "targetPath": "Icon", "overrideTarget": "__THIS"})");
    // 2 seconds of delay and 1 of movement end at 3: it still runs at 2.5 and is over at 3.1.
    self.PlayWithDelay(2);
    loop.Run(2.5);
    EXPECT_TRUE(self.IsAnimating());
    loop.Run(0.6);
    EXPECT_EQ(Size(), 2);
}

TEST_F(TweenAnimatorTest, SequencesLastAsLongAsTheirChildren)
{
    // The first child lasts 1 second from the start, so the length is that of the second child
    // wherever this one ends later.
    auto length = [&](const char* secondChild)
    {
        return MakeStill(Format(R"({"animationType": "Sequence", "childTweens": [
                                    {"animationType": "ScaleUniformTo", "to": 2}, {0}]})",
                                secondChild))
            .tween.Tween()
            .Duration();
    };
    EXPECT_FLOAT_EQ(length(R"({"StartTime": 0.5, "animationType": "Fade"})"), 1.5f);
    // The child's own delay counts twice, 0.5 + 2 * 0.2 + 1 = 1.9, while the overridden delay
    // below counts once, 0.5 + 2 = 2.5.
    EXPECT_FLOAT_EQ(length(R"({"StartTime": 0.5, "delay": 0.2, "animationType": "Fade"})"), 1.9f);
    EXPECT_FLOAT_EQ(length(R"({"preset": "template:tweens/pop_in", "overrideDelay": 0.5, "overrideDuration": 2})"),
                    2.5f);
    EXPECT_FLOAT_EQ(length(R"({"animationType": "Sequence", "childTweens": [{"duration": 3}]})"), 3);
}

TEST_F(TweenAnimatorTest, SequencesEndOrBeginAnew)
{
    // The order in the list isn't the order in time. The second child runs from 0 to 0.4 and leads
    // from 5 to 7, then the first runs from 0.5 to 1 and leads from 1 to 3.
    const char* childTweens = R"("animationType": "Sequence", "childTweens": [
        {"StartTime": 0.5, "targetPath": "Icon", "animationType": "ScaleUniform", "from": 1, "to": 3, "duration": 0.5},
        {"targetPath": "Icon", "animationType": "ScaleUniform", "from": 5, "to": 7, "duration": 0.4}])";
    TweenAnimator& once = MakeStill(Format("{{0}}", childTweens));
    auto ends = CountEnds(once.tween);
    // A reference, so it shows the icon's present scale at each check below.
    const glm::vec3& icon = card->FindChild("Icon")->Local().scale;
    once.Play();
    EXPECT_EQ(icon.x, 5) << "at once: a picture may be taken before the next frame";
    loop.Run(0.2);
    once.Play(); // from the beginning, and not beside the first
    loop.Run(0.45);
    // 0.45 seconds after the second Play the early child has ended and the late one hasn't begun.
    // Counted from the first Play it would be 0.65, and the late child would be moving.
    EXPECT_EQ(icon.x, 7);
    loop.Run(0.5);
    // 0.95 seconds have passed since the second Play, so the end is still to come; it falls into
    // the next 0.1.
    EXPECT_EQ(*ends, 0);
    loop.Run(0.1);
    EXPECT_EQ(*ends, 1);
    EXPECT_EQ(icon.x, 3);
    once.Reset();
    EXPECT_EQ(icon.x, 1); // what the earliest child found

    TweenAnimator& endless = MakeStill(Format(R"({"loop": true, {0}})", childTweens));
    ends = CountEnds(endless.tween);
    endless.Play();
    // Two rounds of 1 second and 0.45 of the third, which is again the gap between the children.
    loop.Run(2.45);
    EXPECT_EQ(card->FindChild("Icon")->Local().scale.x, 7);
    EXPECT_TRUE(endless.IsAnimating());
    // Stop leaves the icon where it is, and Reset takes it back to where it was before Play.
    endless.Stop();
    loop.Run(1);
    EXPECT_EQ(card->FindChild("Icon")->Local().scale.x, 7);
    endless.Reset();
    EXPECT_EQ(card->FindChild("Icon")->Local().scale.x, 1);
    EXPECT_FALSE(endless.IsAnimating());
    // Neither the end of a round nor Stop or Reset counts as coming to the end.
    EXPECT_EQ(*ends, 0);

    TweenAnimator& empty = MakeStill(R"({"animationType": "Sequence"})");
    ends = CountEnds(empty.tween);
    empty.Play();
    // Even without children the end comes with the next step and not within Play.
    EXPECT_TRUE(empty.IsAnimating());
    loop.Step(0.01);
    EXPECT_EQ(*ends, 1);
}

TEST_F(TweenAnimatorTest, WhatCannotPlaySaysSo)
{
    // A target that isn't found and a kind that doesn't exist both throw from Play, not while the
    // card is being made.
    EXPECT_THROW(MakeStill(R"({"targetPath": "Nobody", "animationType": "Fade"})").Play(), InvalidOperationError);
    EXPECT_THROW(MakeStill(R"({"animationType": 7})").Play(), InvalidOperationError);
    // These two have nothing to move, so they complete within Play. Whoever waits for the end
    // isn't left waiting.
    for (const char* nothing : {R"({"animationType": "None"})", R"({"animationType": "Custom"})"})
    {
        TweenAnimator& animator = MakeStill(nothing);
        auto ends = CountEnds(animator.tween);
        animator.Play();
        EXPECT_EQ(*ends, 1) << nothing;
        EXPECT_FALSE(animator.IsAnimating());
    }
    // There is no image to fade on this object. That is logged as one error and doesn't throw.
    TweenAnimator& bare =
        Add(R"({"TweenAnimator": {"tween": {"animationType": "Fade"}, "autoPlay": false}})").Need<TweenAnimator>();
    bare.Play();
    EXPECT_EQ(log.Count(Severity::Error), 1);
    EXPECT_FALSE(bare.IsAnimating());
}

TEST_F(TweenAnimatorTest, ComingBackInTheMiddleLeadsHome)
{
    for (const char* kind : {"TranslateLocalFrom", "TranslateRelativeFrom"})
    {
        TweenAnimator& animator = MakeStill(Format(R"({"animationType": "{0}", "from": [200, 0, 0]})", kind));
        // Each Play but the first breaks into one that is halfway. If it took that place for the
        // card's home, the card would end further to the right each time.
        for (int play = 0; play < 3; ++play)
        {
            animator.Play();
            loop.Run(0.5);
        }
        loop.Run(0.6);
        // A card 100 wide at the right of a canvas 1000 wide has its left edge at 900.
        EXPECT_EQ(Seen("panel")[0], 900) << kind;
        card->DestroyNow();
    }
}

// A card that slides in while the window gets another size still ends where it belongs.
TEST_F(TweenAnimatorTest, PlacesFollowTheWindow)
{
    // autoPlay isn't switched off here, so the card sets out by itself from 900 + 200.
    Make<TweenAnimator>("TweenAnimator", R"({"tween": {"animationType": "TranslateLocalFrom", "from": [200, 0, 0]}})");
    EXPECT_EQ(Seen("panel")[0], 1100); // at once, though it was never laid out
    loop.Run(0.5);
    // Screen and reference grow together, so the scale stays the same and the card's home moves
    // from 900 to 1900.
    canvas->referenceSize = {2000, 500};
    Screen::SetSize({2000, 500});
    loop.Run(0.6);
    EXPECT_EQ(Seen("panel")[0], 1900);
    // Coming back plays it again, and this time it must end at the new home.
    card->SetActive(false);
    card->SetActive(true);
    loop.Run(1.1);
    EXPECT_EQ(Seen("panel")[0], 1900);
}

TEST_F(TweenAnimatorTest, NothingGoesOnWithoutItsObject)
{
    TweenAnimator& animator = MakeStill(R"({"animationType": "Sequence", "loop": true, "childTweens": [
        {"targetPath": "Icon", "animationType": "ScaleUniformTo", "to": 2, "duration": 0.2}]})");
    Ref<TweenAnimator> kept = &animator;
    animator.Play();
    loop.Run(0.1);
    // The target vanishes while its tween runs, and Reset then has nothing to put back. Neither
    // may log an error.
    card->FindChild("Icon")->DestroyNow();
    animator.Reset();
    card->Destroy();
    loop.Run(1);
    EXPECT_FALSE(kept->IsAnimating());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(TweenAnimatorTest, ObjectsComeAndGo)
{
    auto& animator = Make<ShowHideTweenAnimator>("ShowHideTweenAnimator", R"({
        "onShow": {"animationType": "ScaleUniform", "from": 0, "to": 1, "duration": 0.5},
        "onHide": {"animationType": "ScaleUniform", "from": 1, "to": 0, "duration": 0.5}})");
    EXPECT_EQ(Size(), 0); // by itself
    loop.Run(0.6);
    Task<> hidden = animator.HideAsync();
    loop.Run(0.4);
    // The object stays active until the hiding tween has run its 0.5 seconds, as it couldn't be
    // seen shrinking otherwise.
    EXPECT_TRUE(card->IsActive());
    EXPECT_FALSE(hidden.IsDone());
    loop.Run(0.2);
    EXPECT_FALSE(card->IsActive());
    EXPECT_TRUE(hidden.IsDone());
    // What is hidden already has nothing to wait for.
    EXPECT_TRUE(animator.HideAsync().IsDone());

    Task<> shown = animator.ShowAsync();
    loop.Run(0.2);
    animator.Hide();
    loop.Run(0.2);
    animator.Show(); // whoever changes his mind has the last word
    loop.Run(0.6);
    EXPECT_TRUE(card->IsActive());
    EXPECT_EQ(Size(), 1);
    // The first task is done too, although its tween was broken off by Hide.
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(TweenAnimatorTest, OneButtonOfAGroupIsSelected)
{
    const char* fields = R"({"buttonGroup": "tabs", "continueIdleAfterClicked": false,
        "onClick": {"animationType": "ScaleUniformTo", "to": 2, "duration": 0.1},
        "onDeselect": {"animationType": "ScaleUniformTo", "to": 1, "duration": 0.1},
        "idle": {"animationType": "Fade", "from": 0.5, "to": 1, "duration": 0.1}})";
    SceneObject* buttons[2];
    // A reference to the pointer, so that the loop fills the array.
    for (SceneObject*& button : buttons)
        button =
            &Add(Format(R"({"rect": {"size": [9, 9]}, "Image": {}, "Button": {}, "ButtonTweenAnimator": {0}})", fields)
                     .c_str());
    auto sizes = [&] { return std::pair(buttons[0]->Local().scale.x, buttons[1]->Local().scale.x); };
    // The idle tween starts by itself, without a click.
    loop.Step(0.01);
    EXPECT_TRUE(buttons[0]->Need<ButtonTweenAnimator>().IsAnimating());
    // The third click falls on the button that is already selected, which must stay at 2 and not
    // be deselected by its own click.
    for (int clicked : {0, 1, 1})
    {
        buttons[clicked]->Need<Button>().Click();
        loop.Run(0.2);
        EXPECT_EQ(sizes(), clicked ? std::pair(1.0f, 2.0f) : std::pair(2.0f, 1.0f));
    }
}

TEST_F(TweenAnimatorTest, PanelsOpenIdleAndClose)
{
    auto& animator = Make<UIPanelTweenAnimator>("UIPanelTweenAnimator", R"({
        "onOpen": {"animationType": "ScaleUniform", "from": 0, "to": 1, "duration": 0.2},
        "onIdle": {"animationType": "Sequence", "loop": true, "childTweens": [
            {"animationType": "ScaleUniformTo", "to": 2, "duration": 0.2}]},
        "onClose": {"animationType": "ScaleUniformTo", "to": 0, "duration": 0.2}})");
    Task<> open = animator.TurnOn();
    loop.Run(0.1);
    EXPECT_FALSE(open.IsDone());
    loop.Run(0.4);
    // The task ends with the opening. It doesn't wait for the idle tween, which loops and would
    // never let it finish.
    EXPECT_TRUE(open.IsDone());
    // Idle leads from the size it finds to 2, so after its first round it stays there.
    EXPECT_EQ(Size(), 2);
    // Closing has to end the idle loop as well, or the two would pull the size in different
    // directions.
    Task<> closed = animator.TurnOff();
    loop.Run(0.3);
    EXPECT_TRUE(closed.IsDone());
    EXPECT_EQ(Size(), 0);
    EXPECT_FALSE(animator.IsAnimating());
}

TEST_F(TweenAnimatorTest, AllPresetsPlay)
{
    // The folder is listed, so a new preset is tested without being named here.
    for (const std::string& path : Content::List("templates/tweens", ".json"))
    {
        std::string name = path.substr(path.rfind('/') + 1);
        TweenAnimator& animator =
            MakeStill(Format(R"({"preset": "template:tweens/{0}"})", name.substr(0, name.size() - 5)));
        animator.Play();
        loop.Run(1);
        // None would mean that the preset brought no kind of its own.
        EXPECT_NE(animator.tween.Tween().animationType, AnimationType::None) << name;
    }
    EXPECT_EQ(log.Errors(), "");
}
