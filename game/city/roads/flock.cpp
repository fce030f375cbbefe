#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "game/city/roads/city_car.h"

#include <algorithm>

// Pigeons in the street: they fly up before each car, and come back when it is gone. The birds below its object are
// told by their Animators' "Startled".
class Flock : public Component
{
public:
    static void Describe(Class<Flock>& c);

protected:
    void OnUpdate() override;

private:
    bool IsCarNear() const;

    float sight = 30;   // how near a car may come
    float patience = 2; // seconds that they stay in the air after it

    float alarm = 0; // seconds that are left of it
    bool isStartled = false;
};

DESCRIBE(Flock)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(sight, patience);
}

bool Flock::IsCarNear() const
{
    return std::ranges::any_of(
        CityCar::All(), [here = GetObject().Position(), this](const CityCar* car)
        { return car->IsOnTheRoad() && glm::distance(car->GetObject().Position(), here) < sight; });
}

void Flock::OnUpdate()
{
    alarm = IsCarNear() ? patience : alarm - Time::Delta();
    if (isStartled == (alarm > 0))
        return;
    isStartled = !isStartled;
    for (Animator* bird : GetObject().FindAll<Animator>())
        bird->SetBool("Startled", isStartled);
}
