#pragma once

#include "engine/core/value_type.h"

#include <bit>
#include <memory>
#include <optional>
#include <typeinfo>
#include <vector>

template <class T>
class Class;
class ClassInfo;

// The name of a type as it is written in C++.
std::string CleanTypeName(std::string_view prettyFunction);
template <class T>
std::string TypeName()
{
    return CleanTypeName(__PRETTY_FUNCTION__);
}

struct FieldInfo
{
    std::string name;
    const ValueType* type;
    std::ptrdiff_t offset;                    // from the start of the described class
    std::function<Json(const void*)> compute; // set for a member that is worked out when it is saved, never read back
};

// A method that content can name, with at most one argument.
class OperationInfo
{
public:
    explicit OperationInfo(std::string name) : name(std::move(name)) {}
    virtual ~OperationInfo() = default;
    virtual void Call(Object& object, const Json& argument) const = 0;
    virtual const ValueType* ArgumentType() const = 0;
    const std::string name;
};

enum class DependencyKind
{
    DependsOn, // there before our own start
    Precedes,  // starts after us
    Inject,    // there once every service has started its essentials
    InjectOptional
};

// One service that a class wants, and the field that holds it (none where only the order matters).
struct DependencyInfo
{
    DependencyKind kind;
    const ClassInfo& (*service)();
    std::function<void(Object* instance, Object* service)> fill; // instance is null for a field that the class shares
    bool shared = false;
};

// A static function that start-up looks for by what it takes.
struct StaticOperationInfo
{
    std::string name;
    int order;
    std::vector<const std::type_info*> parameters;
    std::function<void(void*)> call; // with the one argument's address; empty where it takes another number of them
};

// Reflection: what a class tells about itself. Made from its Describe function at first use.
class ClassInfo
{
public:
    explicit ClassInfo(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }
    std::string FullName() const { return space.empty() ? name : space + "." + name; }
    bool IsAbstract() const { return !create; }
    bool Is(const ClassInfo& other) const; // itself, a base or an interface
    template <class T>
    bool Is() const;
    // Itself, then its base classes and interfaces, nearest first.
    const std::vector<const ClassInfo*>& SelfAndBases() const { return selfAndBases; }

    const std::vector<FieldInfo>& Fields() const { return fields; }
    const FieldInfo* FindField(std::string_view fieldName) const;
    const OperationInfo* FindOperation(std::string_view operationName) const;
    const std::vector<StaticOperationInfo>& StaticOperations() const { return staticOperations; }

    // A class without dependencies of a kind of its own takes those of its nearest base.
    std::vector<DependencyInfo> Dependencies(DependencyKind kind) const;

    // Optional: may be left out when nothing configures it. TestDouble: only started where tests ask for it.
    bool IsOptional() const { return optional; }
    bool IsTestDouble() const;

    Ref<Object> Create() const;

    // Reads, writes and copies the described fields of an instance (its address as the described class).
    void ReadFields(void* instance, const Json& members, ValueReader& reader) const;
    void ReadField(void* instance, std::string_view fieldName, const Json& value, ValueReader& reader) const;
    Json WriteFields(const void* instance) const;
    void CopyFields(void* to, const void* from, const ObjectCopies& copies) const;
    void ClearReferences(void* instance) const;

private:
    template <class T>
    friend class Class;
    template <class T>
    friend const ClassInfo& ClassOf();

    std::string name;
    std::string space;
    bool described = false;
    bool optional = false;
    bool testDouble = false;
    Ref<Object> (*create)() = nullptr;
    std::vector<const ClassInfo*> selfAndBases{this};
    std::vector<FieldInfo> fields;
    std::vector<std::shared_ptr<const OperationInfo>> operations;
    std::vector<DependencyInfo> dependencies;
    std::vector<StaticOperationInfo> staticOperations;
};

// All classes that introduce themselves with DESCRIBE, in order of their full names.
namespace ClassRegistry
{
const std::vector<const ClassInfo*>& All();
const ClassInfo* Find(std::string_view name); // by short or full name
const ClassInfo* Find(const std::type_info& type);

struct Registration
{
    Registration(const std::type_info& type, const ClassInfo& (*get)());
};
} // namespace ClassRegistry

template <class T>
concept DescribesItself = requires(Class<T>& c)
{
    static_cast<void (*)(Class<T>&)> (&T::Describe)(c);
};

template <class T>
const ClassInfo& ClassOf();

namespace Detail
{
template <class T, class B>
std::ptrdiff_t BaseOffset()
{
    auto derived = reinterpret_cast<T*>(std::uintptr_t(0x10000));
    return reinterpret_cast<char*>(static_cast<B*>(derived)) - reinterpret_cast<char*>(derived);
}

template <class T, class Arg, class R, class C>
class MethodOperation final : public OperationInfo
{
public:
    MethodOperation(std::string name, R (C::*method)(Arg)) : OperationInfo(std::move(name)), method(method) {}
    void Call(Object& object, const Json& argument) const override
    {
        std::decay_t<Arg> value{};
        if (!argument.IsNull())
        {
            ValueReader reader;
            FromJson(value, argument, reader);
        }
        (dynamic_cast<T&>(object).*method)(std::move(value));
    }
    const ValueType* ArgumentType() const override { return &TypeOf<std::decay_t<Arg>>(); }

private:
    R (C::*method)(Arg);
};

template <class T, class R, class C>
class PlainOperation final : public OperationInfo
{
public:
    PlainOperation(std::string name, R (C::*method)()) : OperationInfo(std::move(name)), method(method) {}
    void Call(Object& object, const Json&) const override { (dynamic_cast<T&>(object).*method)(); }
    const ValueType* ArgumentType() const override { return nullptr; }

private:
    R (C::*method)();
};
} // namespace Detail

// Handed to T::Describe, which fills the ClassInfo through it.
template <class T>
class Class
{
public:
    using Described = T;
    explicit Class(ClassInfo& info) : info(info) {}

    // The classes and interfaces that T extends. First in every Describe of a derived class.
    template <class... Bases>
    void Extends()
    {
        (AddBase<Bases>(), ...);
    }

    void Namespace(std::string name) { info.space = std::move(name); }
    void Optional() { info.optional = true; }
    void TestDouble() { info.testDouble = true; }

    // What designers configure and what is saved. A field may be written in a way of its own. FIELDS lists those whose
    // name is their member's.
    template <class F, class C>
    void Field(std::string name, F C::*member, const ValueType& type = TypeOf<F>())
    {
        F T::*own = member;
        info.fields.push_back({std::move(name), &type, std::bit_cast<std::ptrdiff_t>(own), {}});
    }

    // A value that is worked out when the record is written, and not read back.
    template <class R, class C>
    void Computed(std::string name, R (C::*getter)() const)
    {
        info.fields.push_back({std::move(name), nullptr, 0, [getter](const void* instance) {
                                   return ToJson<std::decay_t<R>>((static_cast<const T*>(instance)->*getter)());
                               }});
    }
    template <class F, class C>
        requires std::is_object_v<F>
    void Computed(std::string name, F C::*member)
    {
        info.fields.push_back({std::move(name), nullptr, 0, [member](const void* instance) {
                                   return ToJson<F>(static_cast<const T*>(instance)->*member);
                               }});
    }

    template <class R, class C>
    void Operation(std::string name, R (C::*method)())
    {
        info.operations.push_back(std::make_shared<Detail::PlainOperation<T, R, C>>(std::move(name), method));
    }
    template <class R, class C, class Arg>
    void Operation(std::string name, R (C::*method)(Arg))
    {
        info.operations.push_back(std::make_shared<Detail::MethodOperation<T, Arg, R, C>>(std::move(name), method));
    }

    template <class S, class C>
    void DependsOn(S* C::*field)
    {
        AddDependency<S>(DependencyKind::DependsOn, field);
    }
    template <class S>
    void DependsOn(S** sharedField)
    {
        AddDependency<S>(DependencyKind::DependsOn, sharedField);
    }
    template <class... Services>
    void DependsOn()
    {
        (info.dependencies.push_back({DependencyKind::DependsOn, &ClassOf<Services>, {}}), ...);
    }
    template <class... Services>
    void Precedes()
    {
        (info.dependencies.push_back({DependencyKind::Precedes, &ClassOf<Services>, {}}), ...);
    }
    template <class S, class C>
    void Inject(S* C::*field)
    {
        AddDependency<S>(DependencyKind::Inject, field);
    }
    template <class S>
    void Inject(S** sharedField)
    {
        AddDependency<S>(DependencyKind::Inject, sharedField);
    }
    template <class S, class C>
    void InjectOptional(S* C::*field)
    {
        AddDependency<S>(DependencyKind::InjectOptional, field);
    }
    template <class S>
    void InjectOptional(S** sharedField)
    {
        AddDependency<S>(DependencyKind::InjectOptional, sharedField);
    }

    // A static function that start-up calls; lower orders first.
    template <class R, class... Args>
    void StaticOperation(std::string name, R (*function)(Args...), int order = 0)
    {
        StaticOperationInfo operation{std::move(name), order, {&typeid(Args)...}, {}};
        if constexpr (sizeof...(Args) == 1)
            operation.call = [function](void* argument) {
                function(
                    static_cast<std::remove_reference_t<Args>&>(*static_cast<std::remove_cvref_t<Args>*>(argument))...);
            };
        info.staticOperations.push_back(std::move(operation));
    }

private:
    template <class B>
    void AddBase()
    {
        static_assert(std::derived_from<T, B>);
        const ClassInfo& base = ClassOf<B>();
        for (const ClassInfo* ancestor : base.selfAndBases)
            if (!info.Is(*ancestor))
                info.selfAndBases.push_back(ancestor);
        for (FieldInfo field : base.fields)
        {
            field.offset += Detail::BaseOffset<T, B>();
            info.fields.push_back(std::move(field));
        }
    }

    template <class S, class Field>
    void AddDependency(DependencyKind kind, Field field)
    {
        DependencyInfo dependency{kind, &ClassOf<S>, {}};
        dependency.shared = std::is_same_v<Field, S**>;
        dependency.fill = [field]([[maybe_unused]] Object* instance, Object* service)
        {
            S* target = service ? dynamic_cast<S*>(service) : nullptr;
            if constexpr (std::is_same_v<Field, S**>)
                *field = target;
            else if (auto owner = dynamic_cast<T*>(instance))
                owner->*field = target;
        };
        info.dependencies.push_back(std::move(dependency));
    }

    ClassInfo& info;
};

namespace Detail
{
// A class that leaves Describe to its base is described as one of the base's kind.
template <class T, class B>
void InheritFrom(Class<T>& c, void (*)(Class<B>&))
{
    c.template Extends<B>();
}
} // namespace Detail

template <class T>
const ClassInfo& ClassOf()
{
    static ClassInfo info(TypeName<T>());
    if (!info.described)
    {
        info.described = true;
        if constexpr (std::derived_from<T, Object> && !std::is_abstract_v<T> && std::is_default_constructible_v<T>)
            info.create = []() -> Ref<Object> { return New<T>(); };
        Class<T> c(info);
        if constexpr (DescribesItself<T>)
            T::Describe(c);
        else if constexpr (requires { Detail::InheritFrom(c, &T::Describe); })
            Detail::InheritFrom(c, &T::Describe);
    }
    return info;
}

template <class T>
bool ClassInfo::Is() const
{
    return Is(ClassOf<T>());
}

#define DESCRIBE_JOIN2(a, b) a##b
#define DESCRIBE_JOIN(a, b) DESCRIBE_JOIN2(a, b)

// Opens a class's description, at the top of its .cpp, and enters it in the class registry:
//     DESCRIBE(CityCarService)
//     {
//         c.DependsOn<ServerService>();
//         FIELDS(maxTrafficCars, maxPatrolCars);
//         c.Field("speed", &CityCarService::metresPerSecond);
//     }
// The header declares: static void Describe(Class<CityCarService>& c);
#define DESCRIBE(T)                                                                                                    \
    static const ClassRegistry::Registration DESCRIBE_JOIN(registration, __COUNTER__)(typeid(T), &ClassOf<T>);         \
    void T::Describe([[maybe_unused]] Class<T>& c)

// Describes members under their own names, up to 256 of them: FIELDS(icon, nameText, priceText);
#define FIELDS(...) __VA_OPT__(FIELDS_SCAN(FIELDS_NEXT(__VA_ARGS__)))
#define FIELDS_NEXT(member, ...)                                                                                       \
    c.Field(#member, &std::remove_reference_t<decltype(c)>::Described::member) __VA_OPT__(;)                           \
        __VA_OPT__(FIELDS_AGAIN FIELDS_NONE(__VA_ARGS__))
// The preprocessor expands a macro within itself only where the text is scanned once more.
#define FIELDS_AGAIN() FIELDS_NEXT
#define FIELDS_NONE ()
#define FIELDS_SCAN(...) FIELDS_SCAN3(FIELDS_SCAN3(FIELDS_SCAN3(FIELDS_SCAN3(__VA_ARGS__))))
#define FIELDS_SCAN3(...) FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(FIELDS_SCAN2(__VA_ARGS__))))
#define FIELDS_SCAN2(...) FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(FIELDS_SCAN1(__VA_ARGS__))))
#define FIELDS_SCAN1(...) FIELDS_SCAN0(FIELDS_SCAN0(FIELDS_SCAN0(FIELDS_SCAN0(__VA_ARGS__))))
#define FIELDS_SCAN0(...) __VA_ARGS__
