#pragma once

// Web pages that a server on the net would have; here the program answers them itself.

// Tells the time: for all players the same there, the device's clock here.
namespace TimeServer
{
inline constexpr const char* address = "https://api.localhost/time";
}

// Names the developers' devices: what content/outside/debugIDs.json lists.
namespace DebugDeviceList
{
inline constexpr const char* address = "https://api.localhost/Config/debugIDs.json";
}

// Names the versions of the game that players have: what content/outside/releaseVersions.json lists.
namespace ReleaseVersionsList
{
inline constexpr const char* address = "https://api.localhost/Dunmarrow/releaseVersions.json";
}
