#pragma once

#include "engine/scene/component.h"
#include "engine/scene/gradient.h"
#include "engine/ui/picture.h"

// A gradient that becomes a picture: content/settings/RampAsset.json.
class RampAsset : public Object
{
public:
    static void Describe(Class<RampAsset>& c);

    Pixels Paint() const;
    bool Save(const std::string& file) const; // false: it is there already, or can't be written

    Gradient gradient;
    int size = 16;                 // pixels
    bool up = false;               // else to the right
    bool overwriteExisting = true; // a picture that was saved before
};

// Shows it in the image beside it.
class RampPicture : public Component
{
public:
    static void Describe(Class<RampPicture>& c);

    void Save(); // into the data folder

protected:
    void OnStart() override;

private:
    Ref<RampAsset> ramp;
};
