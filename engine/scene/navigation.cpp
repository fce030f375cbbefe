/*
 * Walks agents over a baked mesh with a Detour crowd. In each update a surface lets the agents
 * Join, moves its crowd in short Steps and then has its agents Follow, which carries their places
 * over to their objects. SetDestination just files a request that later steps carry out. An agent
 * shares ownership of the crowd it joined, and its number means something in that crowd alone;
 * Join compares the two crowd pointers to notice that a surface was reopened or stopped.
 */
#include "engine/scene/navigation.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/navigation_mesh.h"
#include "engine/scene/turn.h"

#include <DetourCrowd.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <glm/gtc/type_ptr.hpp>
#include <limits>

static constexpr int mostWalkers = 48;
static constexpr float longestStep = 1 / 30.0f; // longer frames are walked in several steps
static constexpr float reach = 1;               // how far from the surface its points are found

static float FlatDistance(const float* a, const float* b)
{
    // Height is left out: x and z span the floor.
    return std::hypot(a[0] - b[0], a[2] - b[2]);
}

// Surfaces

DESCRIBE(NavigationSurface)
{
    c.Extends<Component>();
}

void NavigationSurface::Build()
{
    std::vector<glm::vec3> corners;
    for (const SolidBody* body : GetObject().FindAll<SolidBody>(false))
        body->AddTriangles(corners);
    mesh = NavigationMeshOf(corners);
    if (!mesh)
        Log::Error(Format("Nobody can walk in {0}", GetObject().Path()));
    // A running surface gets a new crowd at once, and its agents move over at their next Join. One
    // that doesn't run opens in OnEnable.
    if (IsRunning())
        Open();
}

void NavigationSurface::OnEnable()
{
    LiveComponent::OnEnable();
    Open();
}

void NavigationSurface::OnDisable()
{
    LiveComponent::OnDisable();
    // Gives up this surface's share alone. Agents still hold theirs, so Leave can take them out of
    // a crowd that exists.
    crowd = nullptr;
}

void NavigationSurface::Open()
{
    crowd = nullptr;
    if (!mesh)
        return;
    crowd.reset(dtAllocCrowd(), dtFreeCrowd);
    // The crowd keeps a plain pointer to the mesh. After another Build the old mesh still lives in
    // the cache of NavigationMeshOf, so agents that haven't left the old crowd yet don't hold a
    // dangling one.
    crowd->init(mostWalkers, 1, mesh.get());
    dtObstacleAvoidanceParams looksAround = *crowd->getObstacleAvoidanceParams(0);
    looksAround.adaptiveDepth = 3; // sees enough, for half of the time
    crowd->setObstacleAvoidanceParams(0, &looksAround);
}

std::optional<NavigationSurface::Footing> NavigationSurface::Nearest(glm::vec3 position, float distance) const
{
    if (!crowd)
        return {};
    const glm::vec3 around(distance);
    Footing found{};
    crowd->getNavMeshQuery()->findNearestPoly(&position.x, &around.x, crowd->getFilter(0), &found.polygon,
                                              &found.point.x);
    // The search covers a box, whose corners lie further away than `distance`. With distance 1, a
    // point off by 0.9 in both x and z is found but refused, as it is 1.27 away. Polygon 0 means
    // that nothing was found.
    return found.polygon && glm::distance(position, found.point) <= distance ? std::optional(found) : std::nullopt;
}

void NavigationSurface::OnUpdate()
{
    const float seconds = Time::Delta();
    // Follow divides by the seconds, so a frame without time must end here.
    if (!crowd || seconds <= 0)
        return;
    std::vector<NavigationAgent*> walkers;
    // Join may put an agent on another surface, hence the second test. Agents that are moved or
    // lose their crowd find their new place here, without a call from outside.
    for (NavigationAgent* agent : NavigationAgent::All())
        if (agent->Join() && agent->surface == this)
            walkers.push_back(agent);
    // A frame of 0.05 seconds gives 1.49, so two steps of 0.025. The 0.01 absorbs rounding: 0.1
    // seconds must make three steps, even if the quotient comes out slightly above 3.
    const int steps = int(std::ceil(seconds / longestStep - 0.01f));
    for (int i = 0; i < steps && std::ranges::any_of(walkers, &NavigationAgent::Walks); i++)
        Step(walkers, seconds / float(steps));
    for (NavigationAgent* walker : walkers)
        walker->Follow(seconds);
}

void NavigationSurface::Step(std::span<NavigationAgent* const> walkers, float seconds)
{
    // Places before the update, by number in the crowd. Numbers stay below mostWalkers because the
    // crowd was opened with that many slots.
    std::array<glm::vec3, mostWalkers> places;
    for (NavigationAgent* agent : walkers)
    {
        agent->TellCrowd(walkers);
        places[agent->number] = glm::make_vec3(agent->Walker().npos);
    }
    crowd->update(seconds, nullptr);
    for (NavigationAgent* agent : walkers)
    {
        dtCrowdAgent& walker = agent->Walker();
        // Taken before HasArrived may reset the target. Who arrives in this step thus keeps the
        // place he has just reached, and the second test, which asks again, takes his speed away.
        const bool walks = agent->Walks();
        if (!walks) // nobody pushes him away
            std::copy_n(&places[agent->number].x, 3, walker.npos);
        else if (agent->HasArrived(walkers))
            crowd->resetMoveTarget(agent->number);
        if (!agent->Walks())
            std::fill_n(walker.vel, 3, 0.0f);
    }
}

// Walkers

DESCRIBE(NavigationAgent)
{
    c.Extends<Component>();
    FIELDS(speed, acceleration, stoppingDistance, radius, turnSpeed, isStopped, turnsAlongPath);
}

void NavigationAgent::OnDisable()
{
    LiveComponent::OnDisable();
    Leave();
}

bool NavigationAgent::Join()
{
    // Still valid if the surface has the same crowd and nobody but Follow has moved the object.
    // Otherwise the agent leaves, which costs it its destination, and looks for a surface anew.
    if (surface && surface->crowd == crowd && knownPosition == GetObject().PositionVersion())
        return true;
    Leave();
    const glm::vec3 here = GetObject().Position();
    // IsRunning keeps an agent out that has been disabled: SetDestination also comes through here,
    // and OnDisable wouldn't run again to remove it.
    for (NavigationSurface* candidate : NavigationSurface::All())
        if (const auto footing = candidate->Nearest(here, reach); footing && IsRunning())
        {
            // Empty settings are enough, as TellCrowd writes the real ones before each update of
            // the crowd.
            const dtCrowdAgentParams none{};
            number = candidate->crowd->addAgent(&footing->point.x, &none);
            // The crowd is full; another surface within reach may still have room.
            if (number < 0)
                continue;
            surface = candidate;
            crowd = candidate->crowd;
            place = footing->point;
            knownPosition = GetObject().PositionVersion();
            return true;
        }
    return false;
}

void NavigationAgent::Leave()
{
    if (crowd)
        crowd->removeAgent(number);
    crowd = nullptr;
    surface = nullptr;
    velocity = glm::vec3(0);
}

dtCrowdAgent& NavigationAgent::Walker() const
{
    // Needs a crowd. Callers have joined or have asked HasDestination first.
    return *crowd->getEditableAgent(number);
}

void NavigationAgent::TellCrowd(std::span<NavigationAgent* const> others)
{
    const dtCrowdAgent& walker = Walker();
    bool isSomebodyNear = false, waits = false;
    for (const NavigationAgent* other : others)
    {
        const dtCrowdAgent& otherWalker = other->Walker();
        const float apart = radius + other->radius;
        // Two agents of radius 0.3 are 0.6 apart when they touch, and count as near up to 1.5.
        if (other == this || FlatDistance(walker.npos, otherWalker.npos) > apart * 2.5f)
            continue;
        isSomebodyNear = true;
        // Of two who want the same place the nearer one goes first, or they would dance around it.
        waits |= Walks() && other->Walks() && FlatDistance(walker.targetPos, otherWalker.targetPos) < apart &&
                 FlatDistance(otherWalker.npos, otherWalker.targetPos) < FlatDistance(walker.npos, walker.targetPos);
    }
    // Sent anew before each step, so changes to the public fields take effect without setters.
    dtCrowdAgentParams settings{};
    settings.radius = radius;
    settings.height = 1.7f;
    // Who waits keeps his target and still counts as walking. Once the one ahead arrives, that one
    // no longer walks, and the speed comes back.
    settings.maxSpeed = isStopped || waits ? 0 : speed;
    settings.maxAcceleration = acceleration;
    // Range 0 leaves the crowd practically no neighbours to steer around or be pushed by.
    settings.collisionQueryRange = isSqueezing ? 0 : radius * 8;
    settings.pathOptimizationRange = radius * 30;
    settings.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS;
    // The path leads around furniture by itself. Who looks out for others in his last step may never make it.
    if (isSomebodyNear && FlatDistance(walker.npos, walker.targetPos) > radius * 2)
        settings.updateFlags |= DT_CROWD_OBSTACLE_AVOIDANCE;
    crowd->updateAgentParameters(number, &settings);
}

bool NavigationAgent::HasDestination() const
{
    return crowd && Walker().targetState != DT_CROWDAGENT_TARGET_NONE;
}

float NavigationAgent::WayLeft() const
{
    if (!HasDestination())
        return 0;
    const dtCrowdAgent& walker = Walker();
    const dtPathCorridor& way = walker.corridor;
    if (walker.targetState != DT_CROWDAGENT_TARGET_VALID) // it is still being looked for
        return std::numeric_limits<float>::max();
    std::array<glm::vec3, 64> corners;
    int count = 0;
    crowd->getNavMeshQuery()->findStraightPath(way.getPos(), way.getTarget(), way.getPath(), way.getPathCount(),
                                               &corners[0].x, nullptr, nullptr, &count, int(corners.size()));
    float length = 0;
    for (int i = 1; i < count; ++i)
        length += glm::distance(corners[i - 1], corners[i]);
    return length;
}

bool NavigationAgent::Walks() const
{
    return !isStopped && HasDestination();
}

// Where somebody else stands already, beside him is near enough.
bool NavigationAgent::HasArrived(std::span<NavigationAgent* const> others) const
{
    const dtCrowdAgent& walker = Walker();
    const float left = FlatDistance(walker.npos, walker.targetPos);
    // The 0.02 stands in for a stoppingDistance of 0, which would demand an exact hit. Otherwise
    // somebody has to stand in the way: with radii of 0.3, he is within 0.6 of the destination and
    // this agent within 0.72.
    return left <= std::max(stoppingDistance, 0.02f) ||
           std::ranges::any_of(others,
                               [&](const NavigationAgent* other)
                               {
                                   const float apart = radius + other->radius;
                                   return other != this && !other->Walks() && left < apart * 1.2f &&
                                          FlatDistance(other->Walker().npos, walker.targetPos) < apart;
                               });
}

void NavigationAgent::Follow(float seconds)
{
    const glm::vec3 now = glm::make_vec3(Walker().npos);
    // Measured from the ground covered in the whole frame, so it also shows when an agent is held
    // up, whatever speed the crowd wanted.
    velocity = (now - place) / seconds;
    if (now == place)
        return;
    place = now;
    GetObject().SetPosition(now);
    // Read after the agent's own move, or Join would take that for somebody else's and drop the
    // destination.
    knownPosition = GetObject().PositionVersion();
    if (turnsAlongPath && glm::length(velocity) > 0.1f)
        GetObject().SetRotation(TurnedToward(GetObject().Rotation(), velocity, turnSpeed * seconds));
}

bool NavigationAgent::SetDestination(glm::vec3 destination)
{
    // Joining here lets a destination be set before the first update.
    if (!Join())
        return false;
    const auto footing = surface->Nearest(destination, reach);
    if (!footing)
        return false;
    const dtCrowdAgent& walker = Walker();
    std::array<dtPolyRef, 256> way;
    int count = 0;
    crowd->getNavMeshQuery()->findPath(walker.corridor.getFirstPoly(), footing->polygon, walker.npos, &footing->point.x,
                                       crowd->getFilter(0), way.data(), &count, int(way.size()));
    // Without a full way findPath still returns one to the closest polygon it can reach, so the
    // last polygon must be the wanted one. A way of more than 256 polygons fails the same test.
    // The request comes last, which leaves an earlier destination alone on failure.
    return count > 0 && way[count - 1] == footing->polygon &&
           crowd->requestMoveTarget(number, footing->polygon, &footing->point.x);
}

void NavigationAgent::Warp(glm::vec3 position)
{
    // Moved first, because Join searches around the object's position.
    GetObject().SetPosition(position);
    Leave();
    Join();
}

bool NavigationAgent::IsOnMesh() const
{
    // Asks about the place and not the membership: an agent that hasn't joined can be on the mesh
    // too.
    return FindPointNear(GetObject().Position(), reach).has_value();
}

std::optional<glm::vec3> NavigationAgent::FindPointNear(glm::vec3 position, float distance) const
{
    // The first surface with a point in range wins, in the order in which they began to run, even
    // if another is nearer.
    for (const NavigationSurface* candidate : NavigationSurface::All())
        if (const auto footing = candidate->Nearest(position, distance))
            return footing->point;
    return {};
}
