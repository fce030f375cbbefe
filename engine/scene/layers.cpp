#include "engine/scene/layers.h"

#include "engine/core/errors.h"

#include <algorithm>
#include <vector>

namespace Layers
{
static std::vector<std::string>& Names()
{
    static std::vector<std::string> names{"Default", "UI"};
    return names;
}

int Number(std::string_view name)
{
    auto& names = Names();
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end())
    {
        if (names.size() == 32)
            throw InvalidOperationError("No room for a layer named '" + std::string(name) + "'");
        found = names.insert(names.end(), std::string(name));
    }
    return int(found - names.begin());
}

const std::string& Name(int number)
{
    static const std::string none;
    return number >= 0 && number < int(Names().size()) ? Names()[number] : none;
}
} // namespace Layers
