/*
 * Translates layer names into numbers, which are positions in the list of LayerSettings, so
 * reordering that list changes what a number means.
 */
#include "engine/scene/layers.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"

#include <algorithm>

DESCRIBE(LayerSettings)
{
    FIELDS(layers, hidden);
}

namespace Layers
{
static const std::vector<std::string>& Names()
{
    return SettingsAssets::Get<LayerSettings>()->layers;
}

int Number(std::string_view name)
{
    const auto found = std::ranges::find(Names(), name);
    if (found == Names().end())
        throw KeyNotFoundError(Format("There is no layer '{0}' among those of LayerSettings", name));
    return int(found - Names().begin());
}

const std::string& Name(int number)
{
    // Static, because the caller gets a reference that must outlive this call.
    static const std::string none;
    return number >= 0 && number < int(Names().size()) ? Names()[number] : none;
}

int SeenByDefault()
{
    int seen = everything;
    // Starts with all bits and clears the hidden ones. By default "UI" is number 1, so bit 1 goes
    // and -3 remains. A hidden name that is no layer throws from here.
    for (const std::string& layer : SettingsAssets::Get<LayerSettings>()->hidden)
        seen &= ~Mask(layer);
    return seen;
}

int Read(const Json& name, ValueReader& reader)
{
    try
    {
        return Number(name.AsText());
    }
    catch (const KeyNotFoundError& error)
    {
        reader.Problem(name, error.what());
        return 0;
    }
}
} // namespace Layers
