#pragma once

#include "game/framework/services/quillton_behaviour.h"
#include "game/framework/services/service_kinds.h"

// Calls what has registered with it: lower priorities first, in order of registration among equals (but one that comes
// to the lowest of several priorities goes before its equals). An error ends the pass of that frame.
class QuilltonBehaviourService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<QuilltonBehaviourService>& c);

    static constexpr int defaultPriority = 1000;
    void AddUpdate(QuilltonBehaviour& behaviour, int priority = defaultPriority); // the first registration counts
    void RemoveUpdate(QuilltonBehaviour& behaviour);
    void AddFixedUpdate(QuilltonBehaviour& behaviour, int priority = defaultPriority);
    void RemoveFixedUpdate(QuilltonBehaviour& behaviour);

    void InitEssentials() override;
    void InitFinal() override {}

protected:
    void OnLateUpdate() override;
    void OnFixedStep() override;

private:
    struct Entry
    {
        Ref<QuilltonBehaviour> behaviour;
        int priority;
    };
    using PriorityList = std::vector<Entry>; // the highest first

    static void Insert(PriorityList& list, QuilltonBehaviour& behaviour, int priority);
    static void Remove(PriorityList& list, const QuilltonBehaviour& behaviour);

    PriorityList behavioursUpdate;
    PriorityList behavioursFixedUpdate;
};
