#pragma once

#include "engine/core/object.h"

#include <bit>

template <class Signature>
class Callback;

// A function object that can be called with Args, and is no Callback (Same) by itself.
template <class F, class Same, class R, class... Args>
concept CallableObject = std::is_class_v<F> && !std::same_as<F, Same> && std::is_invocable_r_v<R, F&, Args...>;

// A function that can be compared. Two callbacks are equal when they name the same method of the same object, or the
// same plain function; any other callable equals only the copies of its own callback.
// Bound to a destroyed object it is dead: it does nothing when called. A lambda gets its object beside it.
template <class R, class... Args>
class Callback<R(Args...)>
{
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class C, std::derived_from<C> T>
    Callback(T* object, R (C::*method)(Args...))
    {
        Bind<C>(object, method);
    }
    template <class C, std::derived_from<C> T>
    Callback(T* object, R (C::*method)(Args...) const)
    {
        Bind<const C>(object, method);
    }

    Callback(R (*function)(Args...))
        : call(function ? &CallFunction : nullptr), target(reinterpret_cast<void*>(function))
    {
    }

    template <CallableObject<Callback, R, Args...> F>
    Callback(F callable) : call(&CallShared<F>), shared(New<Shared<F>>(std::move(callable)))
    {
    }

    // A callable that ends with its owner.
    template <std::derived_from<Object> T, CallableObject<Callback, R, Args...> F>
    Callback(T* owner, F callable) : Callback(std::move(callable))
    {
        weakTarget = WeakRef(owner);
    }

    R operator()(Args... args) const { return *this ? call(*this, std::forward<Args>(args)...) : R(); }

    explicit operator bool() const { return call && (!weakTarget.IsSet() || weakTarget.Get()); }

    friend bool operator==(const Callback&, const Callback&) = default;

private:
    struct AnyClass;
    using AnyMethod = void (AnyClass::*)();

    template <class F>
    struct Shared final : Object
    {
        explicit Shared(F callable) : callable(std::move(callable)) {}
        F callable;
    };

    template <class C, class Method, class T>
    void Bind(T* object, Method boundMethod)
    {
        if (!object)
            return;
        call = &CallMethod<C, Method>;
        target = const_cast<std::remove_const_t<C>*>(static_cast<C*>(object));
        method = std::bit_cast<AnyMethod>(boundMethod);
        if constexpr (std::derived_from<T, Object>)
            weakTarget = WeakRef(object);
    }

    // Each reads what it needs before it calls: the callback may remove itself meanwhile.
    template <class C, class Method>
    static R CallMethod(const Callback& self, Args&&... args)
    {
        return (static_cast<C*>(self.target)->*std::bit_cast<Method>(self.method))(std::forward<Args>(args)...);
    }
    static R CallFunction(const Callback& self, Args&&... args)
    {
        return reinterpret_cast<R (*)(Args...)>(self.target)(std::forward<Args>(args)...);
    }
    template <class F>
    static R CallShared(const Callback& self, Args&&... args)
    {
        Ref<Object> running = self.shared;
        return R(static_cast<Shared<F>&>(*running).callable(std::forward<Args>(args)...));
    }

    // The method lies in the callback itself, its type is known to the function that calls it.
    R (*call)(const Callback&, Args&&...) = nullptr;
    void* target = nullptr; // the method's object, or the plain function
    AnyMethod method = nullptr;
    WeakRef weakTarget; // the method's object, if it is an Object, or a callable's owner
    Ref<Object> shared; // any other callable
};
