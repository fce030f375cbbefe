#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"

// A list that may be long: only the rows that are seen exist, and one more. One that leaves the view comes back at the
// other end and shows something else. Stands beside the ScrollView whose content it fills:
//     "PooledScrollRect": { "ElementSize": 96, "Template": "template:panels/parts/row" }
class PooledScrollRect : public Component
{
public:
    static void Describe(Class<PooledScrollRect>& c);

    // A row keeps its object: whatever it shows has to be set anew for each placement.
    using Setup = Callback<void(SceneObject& row, int placement)>;
    void Init(int count, Setup setup);
    void Refresh(); // sets up all rows again

    float ElementSize = 100; // from one row to the next

protected:
    void OnLateUpdate() override { Update(); }

private:
    void Update();
    void Show(int placement);

    Ref<SceneObject> Template;
    int count = 0;
    Setup setup;
    int first = 0;                      // placement that has a row
    std::vector<Ref<SceneObject>> rows; // that of a placement stands at its remainder
};
