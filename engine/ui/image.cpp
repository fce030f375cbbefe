/*
 * Holds an image's picture either as a name, looked up in the index, or as an object that code has
 * made, and tells the layout its size. While there is a generated picture, it decides the size and
 * its name stands in the name field.
 */
#include "engine/ui/image.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/picture.h"
#include "engine/ui/picture_index.h"

// The name of a drawing in content/pictures.
class PictureNameType final : public ValueTypeFor<std::string>
{
    std::string Name() const override { return "a picture"; }
    bool ReadValue(std::string& value, const Json& json, ValueReader& reader) const override
    {
        if (!ValueTypeFor<std::string>::ReadValue(value, json, reader))
            return false;
        // A name that the index doesn't know fails here, while content is read; an empty one is
        // allowed.
        return value.empty() || PictureIndex::Find(value);
    }
};
static const PictureNameType pictureNameType;
const ValueType& pictureName = pictureNameType;

DESCRIBE(Image)
{
    c.Extends<Graphic>();
    c.Field("picture", &Image::picture, pictureName);
    FIELDS(mode, fill, fillFrom, grey, keepsShape, borderScale, part);
}

void Image::SetPicture(std::string name)
{
    // A generated picture may bear the same name, so equal names alone don't end it here.
    if (!generated && picture == name)
        return;
    picture = std::move(name);
    generated = nullptr;
    OnFieldsChanged();
}

void Image::SetPicture(std::shared_ptr<const Picture> newPicture)
{
    generated = std::move(newPicture);
    picture = generated ? generated->name : "";
    OnFieldsChanged();
}

float Image::Fill() const
{
    // The comparison is false for NaN, which so becomes 0; std::min alone wouldn't ensure that.
    return fill > 0 ? std::min(fill, 1.0f) : 0; // what is no number is nothing
}

LayoutSize Image::Measure(int axis, float) const
{
    float length = 0;
    if (generated)
        length = generated->size[axis];
    else if (const PictureShape* shape = PictureIndex::Find(picture))
        length = shape->size[axis];
    return {0, length, 0};
}
