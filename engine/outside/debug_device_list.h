#pragma once

// Names the developers' devices: what content/outside/debugIDs.json lists.
namespace DebugDeviceList
{
inline constexpr const char* address = "https://api.localhost/Config/debugIDs.json";
}
