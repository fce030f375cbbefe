#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

class QuilltonBehaviourService;

// The lists of the QuilltonBehaviourService that a behaviour stands in.
ENUM(BehaviourListFlags, None = 0, Update = 1, FixedUpdate = 2);

// A component that the QuilltonBehaviourService calls once a frame, after all ordinary updates, by priority.
class QuilltonBehaviour : public Component
{
public:
    static void Describe(Class<QuilltonBehaviour>& c);

    bool IsIn(BehaviourListFlags list) const { return (lists & int(list)) != 0; }

    virtual void UpdateScript() {}
    virtual void FixedUpdateScript() {}

protected:
    void OnDestroy() override; // an override calls this one

private:
    friend class QuilltonBehaviourService;
    int lists = 0;
};
