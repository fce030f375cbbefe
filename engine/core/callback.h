#pragma once

#include "engine/core/object.h"

template <class Signature>
class Callback;

// A function that can be compared. Two callbacks are equal when they name the same method of the same object, or the
// same plain function; any other callable equals only the copies of its own callback.
// Bound to a destroyed object it is dead: it does nothing when called.
template <class R, class... Args>
class Callback<R(Args...)>
{
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class T, class C>
        requires std::derived_from<T, C> Callback(T* object, R (C::*method)(Args...))
            : target(New<Method<T, R (C::*)(Args...)>>(object, method))
        {
        }
        template <class T, class C>
            requires std::derived_from<T, C> Callback(T* object, R (C::*method)(Args...) const)
                : target(New<Method<T, R (C::*)(Args...) const>>(object, method))
            {
            }
            Callback(R (*function)(Args...)) : target(function ? New<Plain>(function) : nullptr) {}

            template <class F>
                requires(std::is_class_v<std::remove_cvref_t<F>> && !std::same_as<std::remove_cvref_t<F>, Callback> &&
                         std::is_invocable_r_v<R, F&, Args...>)
            Callback(F&& function) : target(New<Wrapped<std::decay_t<F>>>(std::forward<F>(function))) {}

            R operator()(Args... args) const
            {
                // The copy keeps the function while it removes itself.
                Ref<Target> running = target;
                return running ? running->Call(std::forward<Args>(args)...) : R();
            }

            explicit operator bool() const
            {
                return target && !target->Dead();
            }

            friend bool operator==(const Callback& a, const Callback& b)
            {
                return a.target == b.target || (a.target && b.target && a.target->Equals(*b.target));
            }

        private:
            struct Target : Object
            {
                virtual R Call(Args... args) = 0;
                virtual bool Dead() const { return false; }
                virtual bool Equals(const Target&) const { return false; }
            };

            template <class T, class M>
            struct Method final : Target
            {
                Method(T* object, M method) : object(object), method(method)
                {
                    if constexpr (std::derived_from<T, Object>)
                        weak = WeakObject(object);
                }
                R Call(Args... args) override { return Dead() ? R() : (object->*method)(std::forward<Args>(args)...); }
                bool Dead() const override
                {
                    if constexpr (std::derived_from<T, Object>)
                        return !weak.Get();
                    return false;
                }
                bool Equals(const Target& other) const override
                {
                    auto same = dynamic_cast<const Method*>(&other);
                    return same && same->object == object && same->method == method;
                }
                T* object;
                M method;
                WeakObject weak;
            };

            struct Plain final : Target
            {
                explicit Plain(R (*function)(Args...)) : function(function) {}
                R Call(Args... args) override { return function(std::forward<Args>(args)...); }
                bool Equals(const Target& other) const override
                {
                    auto same = dynamic_cast<const Plain*>(&other);
                    return same && same->function == function;
                }
                R (*function)(Args...);
            };

            template <class F>
            struct Wrapped final : Target
            {
                explicit Wrapped(F function) : function(std::move(function)) {}
                R Call(Args... args) override { return R(function(std::forward<Args>(args)...)); }
                F function;
            };

            Ref<Target> target;
};
