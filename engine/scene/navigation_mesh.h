#pragma once

#include <DetourNavMesh.h>
#include <glm/vec3.hpp>
#include <memory>
#include <span>

// Where one can walk on these triangles: what is flat bears walkers, what is higher than a step is in their way. Three
// corners a triangle; (b - a) × (c - a) points out of the body. The same triangles give the same mesh again, which is
// baked once. None where there is no room for anybody.
std::shared_ptr<dtNavMesh> NavigationMeshOf(std::span<const glm::vec3> corners);
