#pragma once

// Tells the time to whoever fetches it: on a machine of its own this would be the same for all players, here it is the
// device's clock.
namespace TimeServer
{
inline constexpr const char* address = "https://api.localhost/time";
}
