/*
 * Changes the vertices of letters that are already laid out, to colour, shake or enlarge them or
 * to let words land one by one. The drawing effects and StampWords go through ForEachLetter, which
 * hands over the laid-out corners beside the vertices to write. Positions are computed from those
 * corners and not from the last frame's vertices, so movements don't add up over time.
 * TextMeshEffectSet finds the effects below its object and holds the speeds for texts that appear.
 */
#include "game/ui/texts/text_mesh_effect.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scene_value_types.h"

#include <functional>
#include <glm/common.hpp>
#include <glm/gtc/noise.hpp>

DESCRIBE(TextMeshEffect)
{
    c.Extends<Component>();
    FIELDS(bold, italic, size, fadeInSpeed);
}

DESCRIBE(SimpleTextMeshEffect)
{
    c.Extends<TextMeshEffect>();
}

DESCRIBE(ColourTextMeshEffect)
{
    c.Extends<TextMeshEffect>();
    FIELDS(colour);
}

DESCRIBE(ShakeTextMeshEffect)
{
    c.Extends<ColourTextMeshEffect>();
    FIELDS(shakeFrequency, shakeAmplitude, baseScale, scaleShakeFrequency, scaleShakeAmplitude);
}

DESCRIBE(TextSizeMeshEffect)
{
    c.Extends<TextMeshEffect>();
    FIELDS(textScale, textColour);
}

DESCRIBE(TextMeshEffectSet)
{
    c.Extends<Component>();
    FIELDS(SlowFadeInSpeed, NormalFadeInSpeed, FastFadeInSpeed);
}

using Corners = std::array<glm::vec3, 4>;

static glm::vec3 Middle(const Corners& corners)
{
    return (corners[0] + corners[1] + corners[2] + corners[3]) * 0.25f;
}

// The letters that are seen, each with its number, its corners as laid out, and its vertices.
template <class F>
static void ForEachLetter(TextLayout& text, int start, int end, F&& draw)
{
    const std::vector<TextCharacter>& characters = text.Info().characters;
    // The range is cut to the letters that exist, and the end itself is not included.
    for (int i = std::max(start, 0); i < std::min(end, int(characters.size())); ++i)
        if (const TextCharacter& letter = characters[i]; letter.visible)
        {
            TextMesh& mesh = text.Meshes()[letter.mesh];
            draw(i, letter.corners, &mesh.positions[letter.firstVertex], &mesh.colors[letter.firstVertex]);
        }
}

static void Paint(glm::u8vec4* vertices, glm::u8vec3 colour)
{
    // Alpha stays, because a text that fades in writes it before the effects run.
    for (int corner = 0; corner < 4; ++corner)
        vertices[corner] = glm::u8vec4(colour, vertices[corner].a);
}

static glm::u8vec3 ToBytes(glm::vec4 colour)
{
    // Clamping first keeps a channel above 1 from leaving the range of a byte.
    return glm::roundEven(glm::clamp(glm::vec3(colour), 0.0f, 1.0f) * 255.0f);
}

void ColourTextMeshEffect::ApplyEffect(TextLayout& text, int start, int end) const
{
    glm::u8vec3 bytes = ToBytes(colour);
    ForEachLetter(text, start, end,
                  [&](int, const Corners&, glm::vec3*, glm::u8vec4* colours) { Paint(colours, bytes); });
}

void ShakeTextMeshEffect::ApplyEffect(TextLayout& text, int start, int end) const
{
    ColourTextMeshEffect::ApplyEffect(text, start, end);
    float now = float(Time::Now());
    // -1 to 1, smooth over time and of its own for each letter
    auto noise = [&](float frequency, float row) { return glm::perlin(glm::vec2(now * frequency, row)); };
    ForEachLetter(text, start, end,
                  [&](int i, const Corners& corners, glm::vec3* positions, glm::u8vec4*)
                  {
                      // Rows 100 apart give neighbouring letters separate curves, and 2000 further
                      // on lies the one for up and down.
                      glm::vec3 moved(noise(shakeFrequency, 100.0f * i), noise(shakeFrequency, 100.0f * i + 2000), 0);
                      // This is the row of the sideways movement, so equal frequencies let size
                      // and shift swing together.
                      float scale = baseScale + scaleShakeAmplitude * noise(scaleShakeFrequency, 100.0f * i);
                      glm::vec3 middle = Middle(corners);
                      for (int corner = 0; corner < 4; ++corner)
                          positions[corner] = middle + (corners[corner] - middle) * scale + moved * shakeAmplitude;
                  });
}

void TextSizeMeshEffect::ApplyEffect(TextLayout& text, int start, int end) const
{
    glm::u8vec3 bytes = ToBytes(textColour);
    ForEachLetter(text, start, end,
                  [&](int, const Corners& corners, glm::vec3* positions, glm::u8vec4* colours)
                  {
                      // With textScale 2 a middle at 10 goes to 20, and a corner at 12 goes to 20
                      // + (24 - 20) * 2 = 28.
                      glm::vec3 middle = Middle(corners) * textScale;
                      for (int corner = 0; corner < 4; ++corner)
                          positions[corner] = middle + (corners[corner] * textScale - middle) * textScale;
                      Paint(colours, bytes);
                  });
}

// Where words aren't parted by blanks, a few letters come together.
static std::vector<int> StartsOfWords(const std::vector<TextCharacter>& characters)
{
    constexpr size_t most = 8;
    std::u16string letters;
    // Breaks found in this string are used as character indexes, so it needs exactly one unit per
    // character.
    for (const TextCharacter& character : characters)
        letters += character.code;
    const std::vector<CharacterAnalysis> analysis = AnalyzeText(letters, TextDirection::Automatic);
    std::vector<int> breaks{0};
    for (size_t i = 1; i < analysis.size(); ++i)
        if (analysis[i].canBreakBefore)
            breaks.push_back(int(i));
    std::vector<int> starts;
    // Rounding up keeps the groups to 8 at most: 20 breaks give a step of 3 and 7 starts.
    for (size_t i = 0, step = (breaks.size() + most - 1) / most; i < breaks.size(); i += step)
        starts.push_back(breaks[i]);
    return starts;
}

int StampWords(TextLayout& text, float part)
{
    std::vector<int> starts = StartsOfWords(text.Info().characters);
    const int words = int(starts.size());
    // The end of the text closes the last word, so that word + 1 can be read for it too.
    starts.push_back(int(text.Info().characters.size()));
    int shown = 0;
    for (int word = 0; word < words; ++word)
    {
        // With 4 words and part 0.625 the product is 2.5: words 0 and 1 have landed, word 2 is
        // halfway at scale 1.35, word 3 is not seen yet, and the answer is 3.
        const float landed = glm::clamp(part * float(words) - float(word), 0.0f, 1.0f);
        const float scale = 1 + 1.4f * (1 - landed) * (1 - landed);
        // A word without visible letters keeps these limits, but then no vertex uses them.
        glm::vec3 low(1e9f), high(-1e9f);
        ForEachLetter(text, starts[word], starts[word + 1],
                      [&](int, const Corners& corners, glm::vec3*, glm::u8vec4*)
                      {
                          low = glm::min(low, corners[0]);
                          high = glm::max(high, corners[2]);
                      });
        const glm::vec3 middle = (low + high) * 0.5f;
        ForEachLetter(text, starts[word], starts[word + 1],
                      [&](int i, const Corners& corners, glm::vec3* positions, glm::u8vec4* colours)
                      {
                          for (int corner = 0; corner < 4; ++corner)
                          {
                              positions[corner] = middle + (corners[corner] - middle) * scale;
                              colours[corner].a = std::uint8_t(landed * text.Info().characters[i].color.a);
                          }
                      });
        shown += landed > 0;
    }
    return shown;
}

std::vector<TextMeshEffect*> TextMeshEffectSet::Effects() const
{
    return GetObject().FindAll<TextMeshEffect>();
}

float TextMeshEffectSet::Speed(FadeInSpeeds speed) const
{
    if (speed == FadeInSpeeds::Slow)
        return SlowFadeInSpeed;
    // Instant ends up with the normal speed too, for instance when words inside a text ask for it.
    return speed == FadeInSpeeds::Fast ? FastFadeInSpeed : NormalFadeInSpeed;
}
