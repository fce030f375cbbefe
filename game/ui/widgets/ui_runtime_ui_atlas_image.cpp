#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/picture_index.h"

DESCRIBE(UI_RuntimeUIAtlasImage)
{
    c.Extends<Component>();
    c.Field("IgnoreOwned", &UI_RuntimeUIAtlasImage::IgnoreOwned);
}

void UI_RuntimeUIAtlasImage::Init(const std::string& address)
{
    if (PictureIndex::Find(address))
        GetObject().Need<Image>().SetPicture(address);
}

void UI_RuntimeUIAtlasImage::SetGreyscale(float amount)
{
    GetObject().Need<Image>().grey = amount;
}
