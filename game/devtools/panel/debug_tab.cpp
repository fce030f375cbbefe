#include "game/devtools/panel/debug_tab.h"

#include "engine/core/errors.h"
#include "engine/core/value_types.h"

DESCRIBE(DebugTab)
{
    c.Extends<Component>();
}

void DebugTab::Refresh()
{
    for (DebugRow* row : Rows().FindAll<DebugRow>())
        for (size_t i = 0; i < row->Fields().size(); ++i)
            if (const std::string& list = row->Fields()[i].list; !list.empty())
                row->SetOptions(i, Options(list));
    OnRefresh();
}

std::vector<DebugOption> DebugTab::Options(const std::string& list) const
{
    throw ArgumentError(Format("The tab '{0}' has no list '{1}'", GetObject().name, list));
}

DebugRow& DebugTab::Row(const std::string& name) const
{
    return Rows().FindChild(name)->Need<DebugRow>();
}
