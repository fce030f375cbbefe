#include "game/framework/asset_loading_utilities.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/waits.h"
#include "engine/ui/picture_index.h"

Task<std::string> AssetLoadingUtilities::LoadSpriteAsync(std::string key)
{
    co_await NextFrame();
    if (PictureIndex::Find(key))
        co_return key;
    Log::Warning(Format("Unable to find icon at address {0}! Returning null...", key));
    co_return "S_Icn_Capo_Rare_001";
}
