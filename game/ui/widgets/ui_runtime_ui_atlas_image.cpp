/*
 * Looks an address up among the portraits first and, when there is none, in the index of pictures.
 */
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/picture_index.h"
#include "game/framework/services/service.h"

DESCRIBE(UI_RuntimeUIAtlasImage)
{
    c.Extends<Component>();
    FIELDS(IgnoreOwned);
}

void UI_RuntimeUIAtlasImage::Init(const std::string& address)
{
    // The portraits service may be absent; then the index alone decides, and an address found in
    // neither leaves the image untouched.
    const auto atlases = Service::TryGet<IPortraits>();
    if (PictureRef portrait = atlases ? atlases->GetPortrait(address) : nullptr)
        GetObject().Need<Image>().SetPicture(std::move(portrait));
    else if (PictureIndex::Find(address))
        GetObject().Need<Image>().SetPicture(address);
}

void UI_RuntimeUIAtlasImage::SetGreyscale(float amount)
{
    GetObject().Need<Image>().grey = amount;
}
