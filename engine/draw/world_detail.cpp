#include "engine/draw/world_detail.h"

#include <algorithm>
#include <iterator>

static constexpr double tooLong = 0.0335; // a little more than two refreshes of most screens
static constexpr double wanted = 0.029;
static constexpr float fewest = 2;         // beyond that people lose their faces
static constexpr float step = 1.2f;        // back towards all pixels
static constexpr int samplesToTrustIt = 6; // else the picture would go back and forth on a busy machine

float WorldDetail::Finer() const
{
    return std::max(divisor / step, 1.0f);
}

bool WorldDetail::HasTimeForFiner(double seconds) const
{
    const float morePixels = divisor * divisor / (Finer() * Finer());
    return seconds * morePixels < wanted;
}

void WorldDetail::NoteWithWait(double seconds)
{
    if (HasTimeForFiner(seconds))
        Note(seconds);
    else
        wantsWorkAlone = true;
}

void WorldDetail::Note(double seconds)
{
    times[noted++] = seconds;
    if (noted < sample)
        return;
    noted = 0;
    std::ranges::nth_element(times, times + sample / 2);
    const double usual = times[sample / 2];
    wantsWorkAlone = !HasTimeForFiner(usual);
    if (usual > tooLong)
    {
        divisor = std::min(divisor * float(usual / wanted), fewest);
        fastSamples = 0;
        return;
    }
    fastSamples = HasTimeForFiner(usual) ? fastSamples + 1 : 0;
    if (fastSamples < samplesToTrustIt)
        return;
    divisor = Finer();
    fastSamples = 0;
}
