/*
 * Fills the build constants from macros that the build must define.
 */
#include "game/records/current_bundle_version.h"

const std::string_view CurrentBundleVersion::BuildDate = BUILD_DATE;
const std::string_view VersionNumber::SSH_ID = BUILD_COMMIT;
