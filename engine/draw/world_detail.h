#pragma once

// Keeps the game fluent in large windows without a graphics card: where pictures take too long, the world is drawn
// with fewer pixels and enlarged. Panels, badges and texts stay as crisp as they are.
class WorldDetail
{
public:
    // So many times fewer pixels each way; 1 is all of them.
    float Divisor() const { return divisor; }

    // How long the last picture took with all that moved for it, in seconds.
    void Note(double seconds);

    // The same with the wait for the screen. A short one tells enough. After a long one the next pictures are to
    // be measured without it, which costs a graphics card some time.
    void NoteWithWait(double seconds);
    bool WantsWorkAlone() const { return wantsWorkAlone; }

private:
    float Finer() const;
    bool HasTimeForFiner(double seconds) const;

    // One slow picture, while something loads, changes nothing.
    static constexpr int sample = 15;

    float divisor = 1;
    double times[sample] = {};
    int noted = 0;
    int fastSamples = 0;
    bool wantsWorkAlone = false;
};
