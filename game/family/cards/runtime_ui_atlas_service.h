#pragma once

#include "game/backend/dunmarrow_async_service_base.h"
#include "game/ui/widgets/runtime_ui_atlas.h"
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"

// The atlases of all people, guns, perks, gear and gifts, drawn while the game starts.
class RuntimeUIAtlasService : public DunmarrowAsyncServiceBase, public IPortraits
{
public:
    static void Describe(Class<RuntimeUIAtlasService>& c);

    std::string EssentialsLoadingMessage() const override { return "Loading Atlases..."; }
    std::string FinalLoadingMessage() const override { return "Loading Atlases..."; }
    Task<> InitFinal() override;

    PictureRef GetPortrait(const std::string& iconAddress) const override;

    static std::vector<std::vector<RuntimeUIAtlas::Element>> Kinds(); // what each atlas holds

private:
    Ref<SceneObject> cardTemplate;
    std::vector<RuntimeUIAtlas> atlases;
};
