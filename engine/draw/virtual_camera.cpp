/*
 * Puts the main camera where the live VirtualCamera wants it. Its late update finds the frame that
 * holds whom it follows, glides towards it, blends the result with the view it took over from, and
 * writes that to the camera's object. A CameraTargetGroup supplies the bounds of several objects
 * at once. All virtual cameras share lastMoved, which tells a new one whether to blend in or to
 * jump.
 */
#include "engine/draw/virtual_camera.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/easing.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/screen.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

// Groups

DESCRIBE(CameraTargetGroup)
{
    c.Extends<Component>();
}

void CameraTargetGroup::AddMember(SceneObject& object, float weight, float radius)
{
    RemoveMember(object);
    members.push_back({&object, weight, radius});
}

void CameraTargetGroup::RemoveMember(SceneObject& object)
{
    std::erase_if(members, [&object](const Member& member) { return !member.object || member.object == &object; });
}

// The heaviest member keeps its place and radius; lighter ones are drawn towards the weighted
// middle. With weights 1 and 0.5 at x = 0 and 6, the middle is 3 / 1.5 = 2, and the lighter one
// counts at 4 with half its radius. With nobody to see, the bounds stay empty.
Bounds CameraTargetGroup::BoundsFor(const glm::quat& eye) const
{
    std::vector<Member> seen;
    std::ranges::copy_if(members, std::back_inserter(seen),
                         [](const Member& member)
                         { return member.object && member.object->IsActiveInTree() && member.weight > 0; });
    const glm::quat toEye = glm::inverse(eye);
    glm::vec3 middle(0);
    float sum = 0, heaviest = 0;
    for (const Member& member : seen)
    {
        middle += toEye * member.object->Position() * member.weight;
        sum += member.weight;
        heaviest = std::max(heaviest, member.weight);
    }
    Bounds bounds;
    for (const Member& member : seen)
    {
        const float weight = member.weight / heaviest;
        const glm::vec3 place = glm::mix(middle / sum, toEye * member.object->Position(), weight);
        bounds.Add(place - member.radius * weight);
        bounds.Add(place + member.radius * weight);
    }
    return bounds;
}

// Cameras

DESCRIBE(VirtualCamera)
{
    c.Extends<Component>();
    FIELDS(priority, follow, lookAt, noise, size, distance, offset, margin, paddingTop, paddingBottom, paddingSides,
           followSeconds, takeOverSeconds);
}

static int lastMoved = -1; // the frame in which any of them moved the camera

VirtualCamera* VirtualCamera::Live()
{
    // Among equal priorities the first in the list wins.
    const auto first = std::ranges::max_element(All(), {}, &VirtualCamera::priority);
    return first == All().end() ? nullptr : *first;
}

void VirtualCamera::OnLateUpdate()
{
    Camera* camera = Camera::Main();
    if (!camera || Live() != this)
        return;
    // A gap in the frames means that another camera, or none, was live meanwhile.
    if (lastFrame < Time::Frame() - 1 || lastFrame > Time::Frame())
        TakeOver(*camera);
    lastFrame = lastMoved = Time::Frame();

    View view = ViewOf(*camera);
    takenOver = std::min(takenOver + Time::Delta() / std::max(takeOverSeconds, 0.001f), 1.0f);
    const float part = ApplyEasing(Easing::InOutSine, takenOver);
    view.position = glm::mix(before.position, view.position, part);
    view.rotation = glm::slerp(before.rotation, view.rotation, part);
    view.size = glm::mix(before.size, view.size, part);

    // Two waves that never meet: it looks like chance, and is the same at any frame rate.
    const float angle = float(std::fmod(Time::Now(), 100.0)) * glm::two_pi<float>();
    // Each factor makes whole turns in 100 seconds (1100, 1730 and 1310), so nothing jumps when
    // fmod starts over.
    const glm::vec3 tremble(std::sin(angle * 11) + std::sin(angle * 17.3f), std::sin(angle * 13.1f + 1), 0);
    view.position += view.rotation * tremble * noise * view.size * 0.006f;

    camera->GetObject().SetPosition(view.position);
    camera->GetObject().SetRotation(view.rotation);
    if (camera->orthographic)
        camera->size = view.size;
}

void VirtualCamera::TakeOver(const Camera& camera)
{
    const bool wasMoved = lastMoved == Time::Frame() - 1 || lastMoved == Time::Frame();
    takenOver = wasMoved ? 0 : 1; // the first one is there at once
    before = {camera.GetObject().Position(), camera.GetObject().Rotation(), camera.size};
    // Marks the frame as unset: ViewOf then starts at the wanted one and doesn't glide from an old
    // place.
    frame.size = 0;
}

glm::quat VirtualCamera::Rotation() const
{
    if (!lookAt || lookAt->Position() == GetObject().Position())
        return GetObject().Rotation();
    return glm::quatLookAtLH(glm::normalize(lookAt->Position() - GetObject().Position()), glm::vec3(0, 1, 0));
}

VirtualCamera::Frame VirtualCamera::FrameOfAll(const glm::quat& rotation, float aspect) const
{
    const auto group = follow->Find<CameraTargetGroup>();
    Bounds bounds = group ? group->BoundsFor(rotation) : Bounds();
    if (bounds.IsEmpty())
        bounds.Add(glm::inverse(rotation) * follow->Position());
    // Half sizes, as half heights of the picture: a half width of 8 at aspect 2 with side strips
    // of 0.1 needs 8 / (2 * 0.8) = 5.
    const glm::vec3 needed =
        (bounds.Size() * 0.5f + margin) / glm::vec3(aspect * (1 - 2 * paddingSides), 1 - paddingTop - paddingBottom, 1);
    const float height = std::max({size, needed.x, needed.y});
    // With a half height of 5 and a top strip of 0.2, the eye rises by 1, so that the people sit
    // lower.
    const glm::vec3 middle = bounds.Center() + glm::vec3(0, (paddingTop - paddingBottom) * height, 0);
    return {rotation * middle + offset, height, needed.z};
}

VirtualCamera::View VirtualCamera::ViewOf(const Camera& camera)
{
    const glm::quat rotation = Rotation();
    if (!follow)
        return {GetObject().Position(), rotation, size};
    const glm::vec2 pixels = Screen::Size() * camera.viewport.Size();
    const Frame wanted = FrameOfAll(rotation, pixels.x / pixels.y);
    if (frame.size == 0)
        frame = wanted;
    // After followSeconds, 1 - e^-2 or about 86% of the way is done, however many frames that
    // took.
    const float part = 1 - std::exp(-Time::Delta() * 2 / std::max(followSeconds, 0.001f));
    frame.middle = glm::mix(frame.middle, wanted.middle, part);
    frame.size = glm::mix(frame.size, wanted.size, part);
    frame.depth = glm::mix(frame.depth, wanted.depth, part);
    // Perspective needs the distance at which the half height fills half the angle, counted from
    // the nearest side: 5 at 90 degrees gives 5 plus the depth.
    const float away =
        camera.orthographic ? distance : frame.depth + frame.size / std::tan(glm::radians(camera.fieldOfView) / 2);
    return {frame.middle - rotation * glm::vec3(0, 0, away), rotation, frame.size};
}
