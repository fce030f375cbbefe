#pragma once

// A service whose scene is seen through a camera that the player leads: not while a panel is open.
class ICameraInput
{
public:
    virtual ~ICameraInput() = default;
    virtual void SetCameraInputsActive(bool active) = 0;
};
