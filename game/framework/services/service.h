#pragma once

#include "game/framework/services/service_provider.h"

// How all code reaches a service: Service::Get<CurrencyService>().
class Service
{
public:
    template <class T>
    static T& Get()
    {
        if (!found<T>)
            Remember(dynamic_cast<T*>(&Provider().GetService(ClassOf<T>())));
        return *found<T>;
    }

    // None before it has begun to start, and where there is no such service.
    template <class T>
    static T* TryGet()
    {
        ServiceProvider* provider = ServiceProvider::Instance();
        return provider && provider->TryGetService(ClassOf<T>()) ? &Get<T>() : nullptr;
    }

    // All that are a T, those that have not started yet too.
    template <class T>
    static std::vector<T*> GetAll()
    {
        std::vector<T*> all;
        for (const Ref<Object>& service : Provider().Services())
            if (T* match = dynamic_cast<T*>(service.Get()))
                all.push_back(match);
        return all;
    }

    template <class T>
    static Task<T*> OnInitialisedAsync()
    {
        CompletionSource<T*> source;
        Provider().OnInitialised(ClassOf<T>(), [source]() mutable { source.TrySet(&Get<T>()); });
        return source.GetTask();
    }

    static void ForgetFound(); // a new provider brings new services

private:
    // The service last found for T: after the first time, a look-up costs one read.
    template <class T>
    static inline T* found = nullptr;

    template <class T>
    static void Remember(T* service)
    {
        found<T> = service;
        forget.push_back([] { found<T> = nullptr; });
    }

    static ServiceProvider& Provider();
    static std::vector<void (*)()> forget;
};
