/*
 * Follows taps on the two halves of the screen, and opens a list of text rows when their order is
 * complete and the last is held. OnUpdate drives both: the gesture while the list is closed, the
 * rows while it is open. Whether screen is set tells the two states apart.
 */
#include "game/ui/screens/hidden_screen.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/input.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"

DESCRIBE(HiddenScreen)
{
    c.Extends<Component>();
    FIELDS(gesture);
    c.Operation("UI_CloseHiddenScreen", &HiddenScreen::Close);
}

void HiddenScreen::OnUpdate()
{
    if (!screen && IsGestureDone())
        Open();
    if (screen)
        ShowRows();
}

void HiddenScreen::Open()
{
    if (!screen)
        screen = Ref<SceneObject>(&Instantiate("framework/hidden_screen", &GetObject()));
}

void HiddenScreen::Close()
{
    if (screen)
        screen->Destroy();
    screen = nullptr;
    // If the old rows were remembered, ShowRows would find equal texts after the next opening and
    // leave the new list unfilled.
    shownRows.clear();
}

bool HiddenScreen::IsGestureDone()
{
    static constexpr double longestPause = 0.5, secondsToHold = 3;
    const Input::PrimaryPointer& pointer = Input::Primary();
    const double sinceLastTap = Time::Unscaled() - lastTap;
    // Now only the hold counts, measured from the last tap. Pressed at 10.0 it is done after 13.0;
    // let go earlier, the order starts again.
    if (matchedTaps == gesture.size())
    {
        const bool isDone = pointer.held && sinceLastTap > secondsToHold;
        if (isDone || !pointer.held)
            matchedTaps = 0;
        return isDone;
    }
    if (pointer.pressed)
    {
        const char half = pointer.position.x < Screen::Size().x / 2 ? 'L' : 'R';
        // A wrong tap is not taken as a new first one: for "LR", the taps L, L, R end with none
        // matched.
        matchedTaps = half == gesture[matchedTaps] ? matchedTaps + 1 : 0;
        lastTap = Time::Unscaled();
    }
    else if (sinceLastTap > longestPause)
        matchedTaps = 0;
    return false;
}

void HiddenScreen::ShowRows()
{
    std::vector<std::string> rows = Rows();
    if (rows == shownRows)
        return;
    SceneObject& list = *screen->FindChild("List/View/Content");
    for (const Ref<SceneObject>& row : list.Children())
        row->Destroy();
    for (const std::string& row : rows)
        Instantiate("framework/hidden_row", &list).Need<Label>().SetText(row);
    shownRows = std::move(rows);
}
