#include "game/framework/helpers/quillton_guid.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"

#include <limits>
#include <random>
#include <unordered_set>

DESCRIBE(QuilltonGUID)
{
    c.Extends<Component>();
    FIELDS(guidHashCode);
}

static std::unordered_set<int> usedCodes;

static int NewCode()
{
    // Not the shared generator: identities must differ however that one is seeded.
    static Random random{int(std::random_device()())};
    int code;
    do
        code = random.Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    while (code == 0 || usedCodes.contains(code));
    return code;
}

int QuilltonGUID::HashCode()
{
    Register();
    return guidHashCode;
}

bool QuilltonGUID::InitGUID()
{
    if (guidHashCode != 0)
        return false;
    Register();
    return true;
}

bool QuilltonGUID::ResetGUID()
{
    if (guidHashCode == 0)
        return false;
    Unregister();
    guidHashCode = 0;
    return true;
}

void QuilltonGUID::Register()
{
    if (registered)
        return;
    if (guidHashCode == 0 || usedCodes.contains(guidHashCode))
        guidHashCode = NewCode();
    usedCodes.insert(guidHashCode);
    registered = true;
}

// Only the object that entered a code takes it out: a copy that drops its original's leaves that one in.
void QuilltonGUID::Unregister()
{
    if (registered)
        usedCodes.erase(guidHashCode);
    registered = false;
}
