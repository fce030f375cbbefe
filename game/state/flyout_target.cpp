/*
 * Signs each counter up with the flyout service when it starts, if that service is there, and
 * answers an icon's arrival with whichever of its optional effect and animation are set.
 */
#include "game/state/flyout_target.h"

#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "game/framework/services/service.h"
#include "game/state/flyout_service.h"
#include "game/ui/motion/tween_animator.h"

DESCRIBE(FlyoutTarget)
{
    c.Extends<Component>();
    FIELDS(flyoutTarget, priority, pfx, anim);
}

void FlyoutTarget::OnStart()
{
    if (auto* flyouts = Service::TryGet<FlyoutService>())
        flyouts->RegisterTarget(flyoutTarget, *this);
}

void FlyoutTarget::OnHit()
{
    if (pfx)
    {
        pfx->GetObject().SetActive(true);
        pfx->Play();
    }
    if (anim)
        anim->Play();
}
