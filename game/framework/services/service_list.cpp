/*
 * Works out which services to start and what each one waits for. FindServiceTypes picks the
 * classes; CreateInitServiceData turns them into entries, finds a template or an address for
 * components, and then adds the waits that Precedes declares to those from DependsOn. That step
 * comes after the list is complete, because it searches all entries and their DependsOn links. The
 * result is not sorted by dependency: whoever starts the services has to honour the dependencies
 * in each entry.
 */
#include "game/framework/services/service_list.h"

#include "engine/core/text.h"
#include "game/framework/services/service_kinds.h"

#include <algorithm>
#include <limits>
#include <set>

InitServiceData::InitServiceData(const ClassInfo& serviceType) : serviceType(&serviceType)
{
    for (const DependencyInfo& dependency : serviceType.Dependencies(DependencyKind::DependsOn))
        AddDependencies(std::array{&dependency.service()});
}

void InitServiceData::AddDependencies(std::span<const ClassInfo* const> more)
{
    for (const ClassInfo* type : more)
        if (std::find(dependencies.begin(), dependencies.end(), type) == dependencies.end())
            dependencies.push_back(type);
}

std::vector<const ClassInfo*> FindServiceTypes(std::span<const ClassInfo* const> allTypes, bool includeTestDoubles)
{
    std::vector<const ClassInfo*> candidates;
    for (const ClassInfo* type : allTypes)
        if (type->Is<IService>() && !type->IsAbstract() && (includeTestDoubles || !type->IsTestDouble()))
            candidates.push_back(type);

    // Works on the filtered candidates, so an abstract class or a left-out test double does not
    // displace the class it extends. If B extends A and C extends B, only C stays; if B and C both
    // extend A, both stay and A goes.
    std::vector<const ClassInfo*> mostDerived;
    for (const ClassInfo* type : candidates)
        if (std::none_of(candidates.begin(), candidates.end(),
                         [type](const ClassInfo* other) { return other != type && other->Is(*type); }))
            mostDerived.push_back(type);
    return mostDerived;
}

static const Ref<SceneObject>* FindTemplate(const GameSettings& settings, const ClassInfo& type)
{
    for (const Ref<SceneObject>& candidate : settings.ServiceTemplates)
        if (candidate && candidate->FindComponent(type))
            return &candidate;
    return nullptr;
}

static const GameSettings::AssetService* FindAsset(const GameSettings& settings, const ClassInfo& type)
{
    for (const GameSettings::AssetService& asset : settings.ServiceAssets)
        if (ClassRegistry::Find(asset.ServiceType) == &type)
            return &asset;
    return nullptr;
}

// Assets come first, then templates; the rest has no place of its own.
static int GetTemplateIndex(const GameSettings& settings, const InitServiceData& entry)
{
    // With 3 assets, the asset at index 1 gives 1 and the template at index 1 gives 3 + 1 = 4, so
    // the two ranges cannot overlap.
    if (entry.serviceType->Is<Component>())
    {
        if (auto asset = FindAsset(settings, *entry.serviceType))
            return int(asset - settings.ServiceAssets.data());
        if (auto found = FindTemplate(settings, *entry.serviceType))
            return int(settings.ServiceAssets.size()) + int(found - settings.ServiceTemplates.data());
    }
    return std::numeric_limits<int>::max();
}

// The service itself and all that it waits for, directly or through others.
static std::set<const InitServiceData*> FindAllBefore(const InitServiceData& service,
                                                      const std::vector<InitServiceData>& list)
{
    std::set<const InitServiceData*> found = {&service};
    std::vector<const InitServiceData*> open = {&service};
    while (!open.empty())
    {
        const InitServiceData& next = *open.back();
        open.pop_back();
        // A dependency may name a base or an interface, so each entry of that type counts. Only
        // entries that are new to the set are opened, which ends the search even in a circle.
        for (const ClassInfo* dependency : next.dependencies)
            for (const InitServiceData& other : list)
                if (other.serviceType->Is(*dependency) && found.insert(&other).second)
                    open.push_back(&other);
    }
    return found;
}

std::vector<InitServiceData> CreateInitServiceData(const GameSettings& settings,
                                                   std::span<const ClassInfo* const> types)
{
    std::vector<InitServiceData> list;
    for (const ClassInfo* type : types)
    {
        InitServiceData entry(*type);
        if (type->Is<Component>())
        {
            const GameSettings::AssetService* asset = FindAsset(settings, *type);
            // A template wins over an address. A component with neither is dropped from the list
            // if it is optional, and otherwise stops the start.
            if (const Ref<SceneObject>* found = FindTemplate(settings, *type))
                entry.serviceTemplate = *found;
            else if (asset && !asset->ServiceTemplateAsset.empty())
                entry.serviceAddress = asset->ServiceTemplateAsset;
            else if (type->IsOptional())
                continue;
            else
                throw InvalidOperationError(type->Name() + " is a component based service, but has no assigned scene "
                                                           "object or addressable in game settings");
        }
        list.push_back(std::move(entry));
    }

    for (const InitServiceData& entry : list)
        for (const DependencyInfo& later : entry.serviceType->Dependencies(DependencyKind::Precedes))
        {
            // Turns "entry precedes other" into "other waits for entry", unless entry already
            // waits for other, since that would close a circle. The set is built anew each time
            // because links added in earlier rounds count too. It holds pointers into the list,
            // which must not grow meanwhile.
            const std::set<const InitServiceData*> earlier = FindAllBefore(entry, list);
            for (InitServiceData& other : list)
                if (other.serviceType->Is(later.service()) && !earlier.contains(&other))
                    other.AddDependencies(std::array{entry.serviceType});
        }

    // Stable, so entries without a place of their own keep the order of the types, at the end.
    if (settings.MatchTemplateOrderForInitialisation)
        std::stable_sort(list.begin(), list.end(),
                         [&](const InitServiceData& a, const InitServiceData& b)
                         { return GetTemplateIndex(settings, a) < GetTemplateIndex(settings, b); });
    return list;
}

static void AddToTree(std::string& text, const ClassInfo& type, int depth, std::vector<const ClassInfo*>& seen)
{
    text += '\n' + std::string(size_t(depth), '\t') + (depth ? "-" : "") + type.Name();
    // Without this stop a circle would recurse without end.
    if (std::find(seen.begin(), seen.end(), &type) != seen.end())
    {
        text += " # CIRCULAR DEPENDENCY";
        return;
    }
    seen.push_back(&type);
    // Shows DependsOn only, not the waits that Precedes adds.
    for (const DependencyInfo& dependency : type.Dependencies(DependencyKind::DependsOn))
        AddToTree(text, dependency.service(), depth + 1, seen);
}

std::string GetServiceDependenciesString(std::span<const ClassInfo* const> types)
{
    std::string text;
    for (const ClassInfo* type : types)
    {
        std::vector<const ClassInfo*> seen;
        AddToTree(text, *type, 0, seen);
    }
    return std::string(Trim(text));
}
