#pragma once

#include "engine/draw/world_graphic.h"
#include "engine/scene/curve.h"
#include "engine/scene/gradient.h"

// Small pictures that fly: steam, sparks, confetti. Effects below its object belong to it: they play, stop and count as
// one. They advance in game time, with a window and without. What is fast becomes a streak, and what is flat lies on
// the ground: together they make rain (effects/rain), glints on water (effects/glints) and what a boat leaves behind
// (effects/wake).
//     "ParticleEffect": { "picture": "glow", "rate": 12, "life": [1, 2], "velocity": [0, 1, 0], "size": [0.2, 0.4],
//                         "colors": [[0, "cream 40%"], [1, "cream 0%"]] }
class ParticleEffect final : public WorldGraphic
{
public:
    static void Describe(Class<ParticleEffect>& c);

    void Play(); // goes on, or begins anew
    void Stop(); // no new ones; those in the air fly on
    void Clear();
    bool IsPlaying() const { return playing; } // new ones come
    bool IsAlive() const;                      // something is in the air, or will be
    int Count() const;

    std::string picture = "glow";
    bool playsAtOnce = true; // when its object appears
    bool loops = true;
    float delay = 0;    // seconds until the first ones come
    float duration = 1; // seconds in which new ones come, unless it loops
    int burst = 0;      // how many come at the beginning, and of each new round
    float rate = 10;    // how many come a second
    float wayRate = 0;  // how many come for each unit that its object moves

    // How one begins. Where there are two numbers, it is something between them.
    glm::vec3 area{0}; // of the box that they come from, around the object
    glm::vec2 life{1, 1};
    glm::vec3 velocity{0};
    glm::vec3 scatter{0}; // so much faster or slower
    glm::vec2 size{0.1f, 0.1f};
    glm::vec2 turn{0, 0}; // degrees
    glm::vec2 spin{0, 0}; // degrees a second
    Gradient tints;       // each takes one of these colours

    // What becomes of it.
    glm::vec3 acceleration{0}; // speeds it up
    float drag = 0;            // the part of its speed that it loses in a second
    Curve growth;              // of its size, from 0 to 1 of its life; without keys it keeps it
    Gradient colors;           // from 0 to 1 of its life
    float streak = 0;          // makes it as long as its way in so many seconds, and turns it that way
    bool flat = false;         // lies on the ground, instead of being turned to the camera
    float additive = 0;        // 0 covers what is behind, 1 adds light to it
    bool inWorld = false;      // stays where it is when the object moves

    void Paint(Painter& painter, Pictures& pictures, const Lens& lens) const override;

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct LiveParticle
    {
        glm::vec3 position;
        glm::vec3 velocity;
        float age;
        float life;
        float size;
        float turn;
        float spin;
        glm::vec4 tint;
    };

    void Begin();
    void EmitDue(float seconds);
    float TakeWay();                     // how far the object has moved since it was last asked
    void Emit(int count, float seconds); // in so much time up to now
    void Move(LiveParticle& particle, float seconds) const;

    std::vector<LiveParticle> particles;
    bool playing = false;
    float played = 0; // seconds of this round; below 0 it waits
    bool burstDue = false;
    float unspent = 0; // the part of the next one
    glm::vec3 lastPlace{0};
};
