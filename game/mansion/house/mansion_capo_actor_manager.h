#pragma once

#include "game/family/people/capo_service.h"
#include "game/shootout/actors/actor.h"

class MansionArt;

// A place where somebody has something to do.
//     "MansionIdleActivity": { "parameterName": "PlaysCards" }
class MansionIdleActivity : public Component
{
public:
    static void Describe(Class<MansionIdleActivity>& c);

    float GetDuration() const; // seconds that he stays

    bool isHiredActivity = true;    // else it is for those who wait to be hired
    bool canFidget = false;         // he looks at his watch now and then
    std::string parameterName;      // of his animation; he holds what belongs to it
    bool randomiseBlend = false;    // he has one of several poses
    std::string blendParameterName; // says which: 0 is the first
    int numBlendStates = 0;
    float minActivityDuration = 15;
    float maxActivityDuration = 60;

    Ref<MansionIdleActivity> partner; // whoever is there doesn't want to be alone

    const Capo* currentCapo = nullptr; // who has it, or is on his way there
};

// Somebody at home.
class Actor_Mansion : public Actor_Base
{
public:
    static void Describe(Class<Actor_Mansion>& c);
};

// The family at home: a figure for everybody whom the player has, and for those who wait in the foyer to be hired.
class MansionCapoActorManager : public Component, public IMansionCapoActorManager
{
public:
    static void Describe(Class<MansionCapoActorManager>& c);

    void RefreshAvailableIdlePoints(); // rooms have changed, and there may be place for more people
    void UpdateActors(GameScene& scene);
    const std::vector<Ref<Actor_Mansion>>& Actors() const { return actors; }

    void AddActorIfDoesntExist(Capo& capo) override;
    void SetActorAsHired(Capo& capo) override;
    void RemoveActor(Capo& capo) override;

    // A free place for him, which is his from now on; null when there is none.
    MansionIdleActivity* GetActivityForCapo(const Capo& capo);
    const std::string& GetPropAddress(std::string_view parameterName) const; // empty when nothing belongs to it

    // What somebody holds in his hand meanwhile
    struct PropAssignment
    {
        static void Describe(Class<PropAssignment>& c);

        std::string acParameter;
        std::string propAddress;
    };

protected:
    void OnEnable() override { Active = this; }
    void OnDisable() override;

private:
    Actor_Mansion* FindActor(const Capo& capo) const;

    Ref<MansionArt> art;
    Ref<SceneObject> actorTemplate;
    Ref<SceneObject> unhiredSpawnPoint; // whoever comes while the player is there comes from here
    bool isPlayerThere = false;
    std::vector<PropAssignment> propAssignments;

    std::vector<Ref<MansionIdleActivity>> idleActivities;
    std::vector<Ref<Actor_Mansion>> actors;
};
