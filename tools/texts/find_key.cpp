// Finds a key for a text that code names by number only: find_key Store_Free_ 218945865
// The key is the readable beginning and the fewest letters that make its hash the wanted number.

#include "game/records/loc_id.h"

#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <string>
#include <vector>

static constexpr std::string_view letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
// Each half gets at most 4 letters, which makes 62^4 or about 14.8 million endings to hold in
// memory. Every two letters more would take 62 times as many.
static constexpr int mostLetters = 8;

// What some letters add to the hash through the half that they feed.
struct Ending
{
    std::uint32_t share;
    char text[mostLetters / 2];
};

// Lists all texts of the given length, one letter more per round, with what each makes of half.
// Length 0 gives a single empty text.
static std::vector<Ending> MakeEndings(std::uint32_t half, std::uint32_t factor, int length)
{
    std::vector<Ending> endings = {{half, {}}};
    for (int i = 0; i < length; ++i)
    {
        std::vector<Ending> longer;
        longer.reserve(endings.size() * letters.size());
        for (Ending ending : endings)
            for (char letter : letters)
            {
                ending.text[i] = letter;
                // This step has to agree with LocKeyHasher, or main turns down the keys found.
                longer.push_back({ending.share * 33 ^ std::uint32_t(letter), {}});
                std::copy_n(ending.text, i + 1, longer.back().text);
            }
        endings = std::move(longer);
    }
    // Comes last because the steps above work on the bare half. Afterwards two shares simply add
    // up to a hash.
    for (Ending& ending : endings)
        ending.share *= factor;
    return endings;
}

static std::string FindKey(const std::string& beginning, std::uint32_t wanted)
{
    LocKeyHasher hasher;
    for (char16_t unit : ToUtf16(beginning))
        hasher.Add(unit);
    int first = hasher.next, second = 1 - first;
    const std::uint32_t factors[] = {1, LocKeyHasher::oddFactor};

    // Shortest first, so the first match has the fewest letters. Length 0 tries the beginning
    // alone.
    for (int length = 0; length <= mostLetters; ++length)
    {
        // Letters feed the halves in turn, starting with first: of 5 letters it gets 3 and second
        // gets 2.
        auto longer = MakeEndings(hasher.halves[first], factors[first], (length + 1) / 2);
        auto shorter = MakeEndings(hasher.halves[second], factors[second], length / 2);
        std::ranges::sort(shorter, {}, &Ending::share);
        for (const Ending& ending : longer)
        {
            // Each ending needs one exact partner, found by binary search instead of trying all
            // pairs. The subtraction wraps as the sum does: for a wanted 5 and a share of 7 it
            // looks for 4294967294.
            auto match = std::ranges::lower_bound(shorter, wanted - ending.share, {}, &Ending::share);
            if (match == shorter.end() || match->share != wanted - ending.share)
                continue;
            std::string key = beginning;
            for (int i = 0; i < length; ++i)
                key += i % 2 ? match->text[i / 2] : ending.text[i / 2];
            return key;
        }
    }
    return {};
}

int main(int count, char** arguments)
{
    std::int32_t wanted = 0;
    std::string_view number = count == 3 ? arguments[2] : "";
    auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), wanted);
    // Reading must stop at the very end, so 12x is refused, as is a number beyond 32 bits. A wrong
    // count of arguments arrives here as an empty number.
    if (number.empty() || error != std::errc() || end != number.data() + number.size())
    {
        std::fprintf(stderr, "usage: find_key BEGINNING NUMBER\n");
        return 2;
    }
    std::string key = FindKey(arguments[1], std::uint32_t(wanted));
    if (key.empty() || LocKeyHash(key) != wanted)
    {
        std::fprintf(stderr, "No key found that starts with %s\n", arguments[1]);
        return 1;
    }
    std::puts(key.c_str());
}
