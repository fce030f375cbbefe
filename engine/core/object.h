#pragma once

#include <concepts>
#include <cstddef>
#include <type_traits>
#include <utility>

class ClassInfo;
class Object;
template <class T>
class Class; // what T::Describe takes, see class_info.h

// Knows whether an object still has its memory, without keeping it.
struct ObjectLife
{
    int holders = 0;
    Object* object = nullptr;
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

    void Keep() { ++references; }
    void Drop()
    {
        if (--references == 0)
            delete this;
    }

protected:
    // From now on every Ref and Callback treats the object as missing.
    void MarkDestroyed() { destroyed = true; }

private:
    friend class WeakObject;
    friend class ClassInfo;
    template <class T, class... Args>
    friend auto New(Args&&... args);

    int references = 1; // New() takes over this first one
    bool destroyed = false;
    ObjectLife* life = nullptr;
    mutable const ClassInfo* classInfo = nullptr;
};

[[noreturn]] void ThrowMissing(const char* typeName);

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
            object->Keep();
    }
    Ref(const Ref& other) : Ref(other.pointer, other.object) {}
    Ref(Ref&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), object(std::exchange(other.object, nullptr))
    {
    }
    template <class U>
        requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.Raw(), other.Holder()) {}
        ~Ref()
        {
            if (object)
                object->Drop();
        }
        Ref& operator=(Ref other) noexcept
        {
            std::swap(pointer, other.pointer);
            std::swap(object, other.object);
            return *this;
        }

        // The target, or null once it is destroyed.
        T* Get() const
        {
            return object && !object->IsDestroyed() ? pointer : nullptr;
        }
        explicit operator bool() const
        {
            return Get() != nullptr;
        }

        // Fields of a destroyed object may still be read; a reference that was never set is an error.
        T* operator->() const
        {
            if (!pointer)
                ThrowMissing(__PRETTY_FUNCTION__);
            return pointer;
        }
        T& operator*() const
        {
            return *operator->();
        }

        T* Raw() const
        {
            return pointer;
        }
        Object* Holder() const
        {
            return object;
        }

        template <class U>
        Ref<U> As() const
        {
            T* target = Get();
            U* cast = target ? dynamic_cast<U*>(target) : nullptr;
            return cast ? Ref<U>(cast, object) : Ref<U>();
        }

        friend bool operator==(const Ref& a, const Ref& b)
        {
            return a.Get() == b.Get();
        }
        friend bool operator==(const Ref& a, const T* b)
        {
            return a.Get() == b;
        }
        friend bool operator==(const Ref& a, std::nullptr_t)
        {
            return a.Get() == nullptr;
        }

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

// Looks at an object without keeping its memory.
class WeakObject
{
public:
    WeakObject() = default;
    explicit WeakObject(const Object* object);
    WeakObject(const WeakObject& other) : life(other.life)
    {
        if (life)
            ++life->holders;
    }
    WeakObject(WeakObject&& other) noexcept : life(std::exchange(other.life, nullptr)) {}
    ~WeakObject() { Release(); }
    WeakObject& operator=(WeakObject other) noexcept
    {
        std::swap(life, other.life);
        return *this;
    }

    // The object's memory, destroyed or not; null once it is gone.
    Object* Memory() const { return life ? life->object : nullptr; }
    // Null once the object is destroyed or gone.
    Object* Get() const { return life && life->object && !life->object->IsDestroyed() ? life->object : nullptr; }

    bool IsSet() const { return life; } // to an object that may be gone by now

    // Whether both look at the same object, also when it is gone.
    friend bool operator==(const WeakObject&, const WeakObject&) = default;

private:
    void Release();
    ObjectLife* life = nullptr;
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
