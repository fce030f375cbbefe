#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <type_traits>
#include <utility>

class ClassInfo;
class Object;
template <class T>
class Class; // what T::Describe takes, see class_info.h

// What all weak references to one object share. It outlives the object.
struct WeakBlock
{
    int references = 0;
    Object* object = nullptr; // null once it is deleted
};

// Base of all that is shared by reference: scene objects, components, services.
// Memory stays as long as a Ref holds it; a destroyed object reads as missing, while its fields stay readable.
class Object
{
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    bool IsDestroyed() const { return destroyed; }

    // The description of the object's own class (the most derived one).
    const ClassInfo& GetClass() const;

    // How error messages name it: by its class, or by its place in the scene.
    virtual std::string NameForLog() const;

    void AddReference() { ++references; }
    void RemoveReference()
    {
        if (--references == 0)
            delete this;
    }

protected:
    // From now on every Ref and Callback treats the object as missing.
    void MarkDestroyed() { destroyed = true; }

private:
    friend class WeakRef;
    friend class ClassInfo;
    template <class T, class... Args>
    friend auto New(Args&&... args);

    int references = 1; // New() takes over this first one
    bool destroyed = false;
    WeakBlock* weakBlock = nullptr;
    mutable const ClassInfo* classInfo = nullptr;
};

[[noreturn]] void ThrowNullReference(const char* typeName);

// T itself, or a class that extends it.
template <class U, class T>
concept IsA = std::convertible_to<U*, T*>;

// A counted reference. T may be incomplete where a Ref is only stored, and may be an interface.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : Ref(target, AsObject(target)) {}
    Ref(T* target, Object* object) : pointer(target), object(object)
    {
        if (object)
            object->AddReference();
    }
    Ref(const Ref& other) : Ref(other.pointer, other.object) {}
    Ref(Ref&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), object(std::exchange(other.object, nullptr))
    {
    }
    template <IsA<T> U>
    Ref(const Ref<U>& other) : Ref(other.Raw(), other.RawObject())
    {
    }
    ~Ref()
    {
        if (object)
            object->RemoveReference();
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(pointer, other.pointer);
        std::swap(object, other.object);
        return *this;
    }

    // The target, or null once it is destroyed.
    T* Get() const { return object && !object->IsDestroyed() ? pointer : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    // Fields of a destroyed object may still be read; a reference that was never set is an error.
    T* operator->() const
    {
        if (!pointer)
            ThrowNullReference(__PRETTY_FUNCTION__);
        return pointer;
    }
    T& operator*() const { return *operator->(); }

    // The target, be it destroyed or not.
    T* Raw() const { return pointer; }
    Object* RawObject() const { return object; }

    template <class U>
    Ref<U> As() const
    {
        T* target = Get();
        U* cast = target ? dynamic_cast<U*>(target) : nullptr;
        return cast ? Ref<U>(cast, object) : Ref<U>();
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    template <class U, class... Args>
    friend auto New(Args&&... args);

    static Object* AsObject(T* target)
    {
        if constexpr (std::derived_from<T, Object>)
            return const_cast<std::remove_const_t<T>*>(target);
        else
            return dynamic_cast<Object*>(target);
    }

    T* pointer = nullptr;
    Object* object = nullptr;
};

// A weak reference: it knows whether its object still lives, and doesn't keep its memory.
class WeakRef
{
public:
    WeakRef() = default;
    explicit WeakRef(const Object* object);
    WeakRef(const WeakRef& other) : block(other.block)
    {
        if (block)
            ++block->references;
    }
    WeakRef(WeakRef&& other) noexcept : block(std::exchange(other.block, nullptr)) {}
    ~WeakRef() { Release(); }
    WeakRef& operator=(WeakRef other) noexcept
    {
        std::swap(block, other.block);
        return *this;
    }

    // The object's memory, destroyed or not; null once it is gone.
    Object* Raw() const { return block ? block->object : nullptr; }
    // Null once the object is destroyed or gone.
    Object* Get() const { return block && block->object && !block->object->IsDestroyed() ? block->object : nullptr; }

    bool IsSet() const { return block; } // to an object that may be gone by now

    // Whether both look at the same object, also when it is gone.
    friend bool operator==(const WeakRef&, const WeakRef&) = default;

private:
    void Release();
    WeakBlock* block = nullptr;
};

// Makes an object; there is no other way.
template <class T, class... Args>
auto New(Args&&... args)
{
    Ref<T> ref;
    ref.pointer = new T(std::forward<Args>(args)...);
    ref.object = ref.pointer;
    return ref;
}
