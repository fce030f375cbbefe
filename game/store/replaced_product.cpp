/*
 * Says whether a product takes another's place now: the id must match and its remote target be on.
 */
#include "game/store/replaced_product.h"

#include "engine/core/value_types.h"
#include "game/backend/remote_config_service.h"

DESCRIBE(ReplacedProduct)
{
    FIELDS(product, abTestingTarget);
}

bool ReplacedProduct::IsNow(std::string_view id) const
{
    return product == id && RemoteConfigService::IsOn(abTestingTarget);
}
