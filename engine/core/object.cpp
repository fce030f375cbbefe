/*
 * Ties an object to its weak references through one WeakBlock, which the first WeakRef makes,
 * later ones count on and the object's destructor cuts off, and builds the names shown in logs and
 * errors.
 */
#include "engine/core/object.h"

#include "engine/core/errors.h"

#include <cstdlib>
#include <cxxabi.h>
#include <typeinfo>

Object::~Object()
{
    if (!weakBlock)
        return;
    weakBlock->object = nullptr;
    if (weakBlock->references == 0)
        delete weakBlock;
}

std::string Object::NameForLog() const
{
    char* name = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
    std::string text = name ? name : typeid(*this).name();
    std::free(name);
    return text;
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
    // A living object must forget the block, or its next WeakRef would count on freed memory.
    if (block->object)
        block->object->weakBlock = nullptr;
    delete block;
}

void ThrowNullReference(const char* typeName)
{
    std::string name(typeName);
    // Ref passes __PRETTY_FUNCTION__, so "[with T = Door]" becomes "No Door is set".
    size_t begin = name.find("T = ");
    size_t end = name.find_first_of(";]", begin);
    throw InvalidOperationError(begin == std::string::npos
                                    ? "A reference is not set"
                                    : "No " + name.substr(begin + 4, end - begin - 4) + " is set");
}
