#pragma once

#include "engine/core/enum_names.h"
#include "game/framework/helpers/active_interface.h"

ENUM(StorePages, Gold, IAP); // what is paid with gold, and with play money

// He looks at this page now, whichever way he came.
struct StorePageShownEvent
{
    StorePages page;
};

// The store's screen, for whoever leads there.
class IStorePages : public ActiveInterface<IStorePages>
{
public:
    virtual void OpenAt(StorePages page) = 0; // over all other screens
};
