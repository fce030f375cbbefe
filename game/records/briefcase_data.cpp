/*
 * Ties a case to its short stored keys, with any fixed content nested under its own.
 */
#include "game/records/briefcase_data.h"

#include "engine/core/value_types.h"
#include "game/records/bundle_reveal_data.h"

DESCRIBE(BriefcaseData)
{
    c.Field("T", &BriefcaseData::Type);
    c.Field("U", &BriefcaseData::UnlockTime);
    c.Field("S", &BriefcaseData::Seed);
    c.Field("OC", &BriefcaseData::OverrideContent);
}
