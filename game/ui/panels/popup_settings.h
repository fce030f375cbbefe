#pragma once

#include "engine/core/callback.h"
#include "engine/loop/task.h"
#include "game/ui/texts/loc_struct.h"

#include <optional>

class UIPanel;

// One request to show a panel as a popup.
struct PopupSettings
{
    std::optional<CompletionSource<std::string>> PopupCompletionSource; // of how it was closed
    std::optional<LocStruct> TitleLocStruct;
    std::optional<LocStruct> BodyTextLocStruct;
    Callback<void(UIPanel&)> OnShown; // with this request

    bool IsWaiting() const { return PopupCompletionSource && !PopupCompletionSource->IsDone(); }
};
