#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"

class DunmarrowUIPanelService;

// In the first city nobody knows of the store yet: there a case opens by itself, as soon as nothing else is on the
// screen.
class CaseOpener : public Component, public IServiceStandard
{
public:
    static void Describe(Class<CaseOpener>& c);

    void InitEssentials() override {}
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    bool IsQuiet() const;

    double quietSince = 0;

    static inline DunmarrowUIPanelService* panelService = nullptr;
};
