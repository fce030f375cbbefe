#pragma once

#include "engine/scene/live_component.h"

#include <optional>
#include <span>

class dtCrowd;
struct dtCrowdAgent;
class dtNavMesh;
class NavigationAgent;

// A body that walkers stand on or go around. What shows one extends this.
class SolidBody
{
public:
    virtual ~SolidBody() = default;
    // Three corners a triangle, in the world; (b - a) × (c - a) points out of the body.
    virtual void AddTriangles(std::vector<glm::vec3>& corners) const = 0;
};

// Where people can walk in a room: on what is flat among the models below its object, and around whatever is higher
// than a step. Whoever furnishes the room calls Build afterwards; the same room with the same furniture is baked once.
//     "NavigationSurface": {}
class NavigationSurface final : public LiveComponent<NavigationSurface>
{
public:
    static void Describe(Class<NavigationSurface>& c);

    void Build();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class NavigationAgent;
    struct Footing
    {
        unsigned polygon;
        glm::vec3 point;
    };

    void OnUpdate() override;
    void Open();
    void Step(std::span<NavigationAgent* const> walkers, float seconds);
    std::optional<Footing> Nearest(glm::vec3 position, float distance) const;

    std::shared_ptr<dtNavMesh> mesh;
    std::shared_ptr<dtCrowd> crowd; // who walks here; none while it doesn't run
};

// Walks on the surface that its object stands on, around furniture and past other walkers. Whoever stands keeps his
// place. An object that somebody else moves goes on from there.
//     "NavigationAgent": { "speed": 4, "stoppingDistance": 0.1 }
class NavigationAgent final : public LiveComponent<NavigationAgent>
{
public:
    static void Describe(Class<NavigationAgent>& c);

    float speed = 3.5f;         // units a second
    float acceleration = 20;    // the same, each second
    float stoppingDistance = 0; // how far from its destination it is content
    float radius = 0.3f;        // the room that others leave it
    float turnSpeed = 720;      // degrees a second
    bool isStopped = false;     // stands, but keeps its destination
    bool isSqueezing = false;   // brushes past everybody, in place of going around them
    bool turnsAlongPath = true; // looks where it goes

    bool SetDestination(glm::vec3 destination); // false when there is no way: then nothing changes
    bool HasDestination() const;                // false as soon as it is there
    float WayLeft() const;                      // around furniture; 0 without a destination
    void Warp(glm::vec3 position);              // there at once, and no destination any more
    glm::vec3 Velocity() const { return velocity; }
    bool IsOnMesh() const;
    std::optional<glm::vec3> FindPointNear(glm::vec3 position, float distance) const; // one that it could stand on

protected:
    void OnDisable() override;

private:
    friend class NavigationSurface;

    bool Join(); // those who walk on the surface below it; false where there is none
    void Leave();
    dtCrowdAgent& Walker() const; // itself among them
    void TellCrowd(std::span<NavigationAgent* const> others);
    bool Walks() const;
    bool HasArrived(std::span<NavigationAgent* const> others) const;
    void Follow(float seconds); // moves its object

    Ref<NavigationSurface> surface;
    std::shared_ptr<dtCrowd> crowd;
    int number = -1;
    glm::vec3 place{0};    // where it was in the last frame
    int knownPosition = 0; // and the version of its object's position since
    glm::vec3 velocity{0};
};
