#pragma once

#include "game/records/item_kinds.h"

#include <memory>
#include <optional>

template <class T>
class Class;
struct BundleRevealData;

// A case that the player owns or is about to get.
struct BriefcaseData
{
    EBriefcaseType Type = EBriefcaseType::Common;
    std::optional<std::int64_t> UnlockTime;
    int Seed = -1;
    std::shared_ptr<BundleRevealData> OverrideContent; // opens into this instead of a draw

    static void Describe(Class<BriefcaseData>& c);
};
