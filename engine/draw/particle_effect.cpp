/*
 * Simulates small flying pictures and hands the living ones to a painter. An update moves what is
 * in the air, adds what fell due during the frame, then erases what has outlived its life. How
 * many are due comes from a rate per second and from the way the object has moved, and the
 * fraction left over waits for the next frame. Emitting, moving and painting share the meaning of
 * inWorld: positions are in the world's space when it is set, and in the object's otherwise.
 */
#include "engine/draw/particle_effect.h"

#include "engine/core/random.h"
#include "engine/draw/pictures.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"

#include <cmath>

DESCRIBE(ParticleEffect)
{
    c.Extends<Component>();
    FIELDS(picture, playsAtOnce, loops, delay, duration, burst, rate, wayRate, area, life, velocity, scatter, size,
           turn, spin, tints, acceleration, drag, growth, colors, streak, flat, additive, inWorld);
    c.Operation("Play", &ParticleEffect::Play);
    c.Operation("Stop", &ParticleEffect::Stop);
    c.Operation("Clear", &ParticleEffect::Clear);
}

// Effects have a random generator of their own, so that they don't change the game's rolls.
static Random& LooksRandom()
{
    static Random random(1);
    return random;
}

static float RandomBetween(glm::vec2 ends)
{
    return LooksRandom().Float(ends.x, ends.y);
}

static glm::vec3 RandomAround(glm::vec3 reach)
{
    return {RandomBetween({-reach.x, reach.x}), RandomBetween({-reach.y, reach.y}), RandomBetween({-reach.z, reach.z})};
}

void ParticleEffect::Play()
{
    for (ParticleEffect* effect : GetObject().FindAll<ParticleEffect>())
    {
        if (effect->IsRunning())
            effect->Begin();
    }
}

// Leaves the particles in the air alone. The clock starts at minus the delay and counts up to 0.
// Taking the place anew keeps wayRate from counting a jump made while nothing played.
void ParticleEffect::Begin()
{
    playing = true;
    played = -delay;
    unspent = 0;
    burstDue = true;
    lastPlace = GetObject().Position();
}

void ParticleEffect::Stop()
{
    for (ParticleEffect* effect : GetObject().FindAll<ParticleEffect>())
        effect->playing = false;
}

// Leaves playing as it is, so an effect that plays goes on emitting.
void ParticleEffect::Clear()
{
    for (ParticleEffect* effect : GetObject().FindAll<ParticleEffect>())
        effect->particles.clear();
}

// An effect that still waits out its delay counts too, since playing is set from Begin on.
bool ParticleEffect::IsAlive() const
{
    for (const ParticleEffect* effect : GetObject().FindAll<ParticleEffect>())
    {
        if (effect->playing || !effect->particles.empty())
            return true;
    }
    return false;
}

int ParticleEffect::Count() const
{
    int count = 0;
    for (const ParticleEffect* effect : GetObject().FindAll<ParticleEffect>())
        count += int(effect->particles.size());
    return count;
}

void ParticleEffect::OnEnable()
{
    WorldGraphic::OnEnable();
    if (playsAtOnce)
        Begin();
}

void ParticleEffect::OnDisable()
{
    WorldGraphic::OnDisable();
    playing = false;
    particles.clear();
}

void ParticleEffect::OnUpdate()
{
    const float seconds = Time::Delta();
    // Moves the older ones before EmitDue, because Emit brings its new ones up to the end of the
    // frame itself; the other way round they would move twice.
    for (LiveParticle& particle : particles)
        Move(particle, seconds);
    if (playing)
    {
        played += seconds;
        // With a delay of 0.1 and frames of 0.04, played goes -0.06, -0.02, 0.02, so the third
        // frame passes on 0.02 seconds.
        const float passed = std::min(seconds, played); // since the wait was over
        if (passed >= 0)
            EmitDue(passed);
    }
    // What stays has an age below its life, so Paint never divides by a life of 0.
    std::erase_if(particles, [](const LiveParticle& particle) { return particle.age >= particle.life; });
}

void ParticleEffect::EmitDue(float seconds)
{
    if (std::exchange(burstDue, false))
        Emit(burst, 0);
    const bool isOver = played >= duration;
    // A last round emits up to its end: with a duration of 1, played at 1.03 and 0.05 seconds
    // passed, 0.02 remain.
    if (isOver && !loops)
        seconds = std::max(seconds - (played - duration), 0.0f);
    seconds = std::min(seconds, life.y); // what came before is gone by now
    // At a rate of 10, frames of 0.016 seconds add 0.16 each: the seventh reaches 1.12, emits one
    // and keeps 0.12.
    unspent += rate * seconds + TakeWay() * wayRate;
    Emit(int(unspent), seconds);
    unspent -= std::floor(unspent);
    if (!isOver)
        return;
    playing = burstDue = loops;
    // Keeps what ran over, so 1.03 of a duration of 1 becomes 0.03. The lower limit avoids a
    // division by 0.
    played = std::fmod(played, std::max(duration, 0.001f));
}

float ParticleEffect::TakeWay()
{
    if (wayRate <= 0)
        return 0;
    const glm::vec3 from = std::exchange(lastPlace, GetObject().Position());
    return glm::distance(from, lastPlace) / std::max(WorldScale(GetObject()), 1e-6f);
}

void ParticleEffect::Emit(int count, float seconds)
{
    const glm::mat4 place = inWorld ? GetObject().WorldMatrix() : glm::mat4(1);
    for (int i = 0; i < count; i++)
    {
        LiveParticle particle;
        particle.position = place * glm::vec4(RandomAround(area * 0.5f), 1);
        // The smaller matrix leaves out the object's place: a velocity is turned and scaled, not
        // moved.
        particle.velocity = glm::mat3(place) * (velocity + RandomAround(scatter));
        particle.age = 0;
        particle.life = RandomBetween(life);
        particle.size = RandomBetween(size);
        particle.turn = RandomBetween(turn);
        particle.spin = RandomBetween(spin);
        particle.tint = tints.Evaluate(RandomBetween({0, 1}));
        // Spreads them over the time, so that they don't come in clumps: 4 in 0.1 seconds start
        // 0.0125, 0.0375, 0.0625 and 0.0875 old.
        Move(particle, seconds * (float(i) + 0.5f) / float(count));
        particles.push_back(particle);
    }
}

void ParticleEffect::Move(LiveParticle& particle, float seconds) const
{
    particle.velocity += acceleration * (inWorld ? WorldScale(GetObject()) : 1) * seconds;
    // The power makes the loss independent of the frame rate: a drag of 0.5 leaves half after a
    // second, in however many steps.
    if (drag > 0)
        particle.velocity *= std::pow(1 - std::min(drag, 1.0f), seconds);
    particle.position += particle.velocity * seconds;
    particle.turn += particle.spin * seconds;
    particle.age += seconds;
}

void ParticleEffect::Paint(Painter& painter, Pictures& pictures, const Lens& lens) const
{
    if (particles.empty())
        return;
    const PictureRef seen = pictures.Find(picture);
    const glm::mat4 place = inWorld ? glm::mat4(1) : GetObject().WorldMatrix();
    const float scale = WorldScale(GetObject());
    const glm::mat4 toScreen = lens.ViewProjection();
    for (const LiveParticle& particle : particles)
    {
        const glm::vec3 position(place * glm::vec4(particle.position, 1));
        const glm::vec4 at = toScreen * glm::vec4(position, 1);
        // Tests the middle alone, so the edge at 1 is widened to 1.2 for pictures that still reach
        // in.
        if (!IsOnCanvas() && std::max(std::abs(at.x), std::abs(at.y)) > std::abs(at.w) * 1.2f)
            continue; // rain falls on the whole city
        const float part = particle.age / particle.life;
        const float grown = growth.Keys().empty() ? 1 : growth.Evaluate(part);
        painter.Draw({.position = position,
                      .size = glm::vec2(particle.size * grown * scale),
                      .turn = particle.turn,
                      .color = particle.tint * colors.Evaluate(part),
                      .additive = additive,
                      .stretch = glm::mat3(place) * particle.velocity * streak,
                      .isFlat = flat},
                     *seen, lens);
    }
}
