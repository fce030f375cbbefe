#include "engine/core/object.h"

#include "engine/core/errors.h"

#include <string>

Object::~Object()
{
    if (!weakBlock)
        return;
    weakBlock->object = nullptr;
    if (weakBlock->references == 0)
        delete weakBlock;
}

WeakRef::WeakRef(const Object* object)
{
    if (!object)
        return;
    auto target = const_cast<Object*>(object);
    if (!target->weakBlock)
        target->weakBlock = new WeakBlock{0, target};
    block = target->weakBlock;
    ++block->references;
}

void WeakRef::Release()
{
    if (!block || --block->references > 0)
        return;
    if (block->object)
        block->object->weakBlock = nullptr;
    delete block;
}

void ThrowNullReference(const char* typeName)
{
    std::string name(typeName);
    size_t begin = name.find("T = ");
    size_t end = name.find_first_of(";]", begin);
    throw InvalidOperationError(begin == std::string::npos
                                    ? "A reference is not set"
                                    : "No " + name.substr(begin + 4, end - begin - 4) + " is set");
}
