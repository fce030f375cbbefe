#include "engine/core/object.h"

#include "engine/core/errors.h"

#include <string>

Object::~Object()
{
    if (!life)
        return;
    life->object = nullptr;
    if (life->holders == 0)
        delete life;
}

WeakObject::WeakObject(const Object* object)
{
    if (!object)
        return;
    auto target = const_cast<Object*>(object);
    if (!target->life)
        target->life = new ObjectLife{0, target};
    life = target->life;
    ++life->holders;
}

void WeakObject::Release()
{
    if (!life || --life->holders > 0)
        return;
    if (life->object)
        life->object->life = nullptr;
    delete life;
}

void ThrowMissing(const char* typeName)
{
    std::string name(typeName);
    size_t begin = name.find("T = ");
    size_t end = name.find_first_of(";]", begin);
    throw InvalidOperationError(begin == std::string::npos
                                    ? "A reference is not set"
                                    : "No " + name.substr(begin + 4, end - begin - 4) + " is set");
}
