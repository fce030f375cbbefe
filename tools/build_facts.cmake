# Writes FILE, a source that says when this build was made, and of which commit. FILE.d names what tells of new commits.
string(TIMESTAMP DATE "%Y-%m-%d %H:%M")
execute_process(COMMAND git rev-parse HEAD OUTPUT_VARIABLE COMMIT OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
file(WRITE ${FILE} "#include \"game/records/current_bundle_version.h\"

const std::string_view CurrentBundleVersion::BuildDate = \"${DATE}\";
const std::string_view VersionNumber::SSH_ID = \"${COMMIT}\";
")
execute_process(COMMAND git rev-parse --path-format=absolute --git-path logs/HEAD
                OUTPUT_VARIABLE COMMITS OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
if(NOT EXISTS "${COMMITS}")
    set(COMMITS) # git may keep no such list, and what is missing would count as changed each time
endif()
string(REPLACE " " "\\ " RULE "${FILE}:;${CMAKE_CURRENT_LIST_FILE};${COMMITS}")
string(REPLACE ";" " " RULE "${RULE}")
file(WRITE ${FILE}.d "${RULE}\n")
