#pragma once

// Whether the program was built for those who work on it: it says more then.
#ifdef NDEBUG
inline constexpr bool isDeveloperBuild = false;
#else
inline constexpr bool isDeveloperBuild = true;
#endif
