#pragma once

#include "engine/core/class_info.h"

// Which folders of the server's files a release environment needs at the start.
class ResourcesFilter : public Object
{
public:
    static void Describe(Class<ResourcesFilter>& c);

    struct FilterData
    {
        static void Describe(Class<FilterData>& c);
        std::string group;                // "Production"
        std::vector<std::string> filters; // "Settings/City"
    };

    std::vector<FilterData> filters;
};
