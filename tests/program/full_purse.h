#pragma once

#include "game/ui/panels/popup_queue_sources.h"

// While there is one, the player can pay whatever the store sells for play money.
class FullPurse : public IStarterPacks
{
public:
    FullPurse() { Active = this; }
    ~FullPurse() override { Active = before; }

    bool IsOpen() const override { return true; }
    bool StarterPackAvailable() const override { return false; }
    bool CanPayFor(std::string_view) const override { return true; }

private:
    IStarterPacks* before = Active;
};
