#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/input.h"

// Hides its object, an explanation, as soon as the player has tapped again, wherever that was. It is still there when
// his finger lifts: so he presses nothing that lies beneath it.
class Tooltip : public Component
{
public:
    static void Describe(Class<Tooltip>& c);

protected:
    void OnEnable() override { openedIn = Time::Frame(); }
    void OnUpdate() override
    {
        if (Input::Primary().released && Time::Frame() != openedIn)
            GetObject().SetActive(false);
    }

private:
    int openedIn = 0; // by a tap that ended in this frame
};

DESCRIBE(Tooltip)
{
    c.Extends<Component>();
}
