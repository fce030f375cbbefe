/*
 * Lists the config values that hold at the moment, one row for each key, on a hidden screen.
 */
#include "engine/core/value_types.h"
#include "game/backend/remote_config_service.h"
#include "game/ui/screens/hidden_screen.h"

// Which values this player has.
class RemoteConfigDebugMenu final : public HiddenScreen
{
public:
    static void Describe(Class<RemoteConfigDebugMenu>& c);

private:
    std::vector<std::string> Rows() const override
    {
        std::vector<std::string> rows = {"###### Remote Config ######"};
        // Shows the same text that RemoteConfigService::Text answers, so a value that is no number
        // can be read here too.
        for (const auto& [key, value] : RemoteConfigService::ConfigValues())
            rows.push_back(Format("{0} : {1}", key, value.stringValue));
        return rows;
    }
};

DESCRIBE(RemoteConfigDebugMenu)
{
    c.Extends<HiddenScreen>();
}
