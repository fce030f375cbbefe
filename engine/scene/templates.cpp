/*
 * Builds trees of objects from JSON, keeps them by name and copies them into the running world.
 * Templates::Get reads a file once and gives it to a TemplateBuilder, which starts from a
 * TemplateCopy where an object says "use", applies the keys and resolves references last, when the
 * whole tree stands. Instantiate copies a tree, configures the copy if there are settings, and
 * only then puts it below a parent or into the world. The faults that builders find add up in one
 * count.
 */
#include "engine/scene/templates.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"

#include <map>
#include <optional>
#include <unordered_map>

// Copies a tree of objects; references inside it point into the copy.
class TemplateCopy : public ObjectCopies
{
public:
    // Two passes: all objects and components are made before any field is copied, so a reference
    // to a later part of the tree already finds its copy.
    explicit TemplateCopy(const SceneObject& source)
    {
        copy = CopyTree(source);
        CopyFields();
    }

    // What lies outside the copied tree, such as a settings object, is not in the map and is
    // returned itself, so source and copy share it.
    Object* CopyOf(Object* source) const override
    {
        auto found = copies.find(source);
        return found == copies.end() ? source : found->second;
    }

    Ref<SceneObject> copy;

private:
    Ref<SceneObject> CopyTree(const SceneObject& source)
    {
        Ref<SceneObject> made = New<SceneObject>(source.name);
        made->ownLayer = source.ownLayer;
        made->tag = source.tag;
        // Both point to the same table. That works because AddOffers puts a new table in place and
        // leaves the old one as it is.
        made->offers = source.offers;
        made->local = source.local;
        made->active = source.active;
        copies.emplace(&source, made.Raw());
        made->components.reserve(source.components.size());
        for (const Ref<Component>& component : source.components)
        {
            Component& copied = made->AddComponent(component->GetClass());
            copies.emplace(component.Raw(), &copied);
            pairs.emplace_back(component.Raw(), &copied);
        }
        made->children.reserve(source.children.size());
        for (const Ref<SceneObject>& child : source.children)
        {
            made->children.push_back(CopyTree(*child));
            made->children.back()->parent = made.Raw();
        }
        return made;
    }

    void CopyFields()
    {
        for (auto [from, to] : pairs)
            from->GetClass().CopyFields(dynamic_cast<void*>(to), dynamic_cast<void*>(from), *this);
    }

    std::unordered_map<const Object*, Object*> copies;
    // Components only, as CopyTree has already set what belongs to the objects themselves.
    std::vector<std::pair<Component*, Component*>> pairs;
};

// What one short name of a template stands for.
struct OfferedSetting
{
    std::string path;           // of the object that has it, below the template's root; empty: the root
    const ClassInfo* component; // none: a key of the object itself
    // A field of the component, or without one a key of the object.
    std::string key;
};
// One name can lead to several settings, which all get the same value.
struct TemplateOffers
{
    std::map<std::string, std::vector<OfferedSetting>, std::less<>> names;
};

// Configures objects as JSON describes them.
class TemplateBuilder : public ValueReader
{
public:
    Ref<SceneObject> Build(const Json& json, std::string name)
    {
        root = BuildObject(json, std::move(name));
        ResolveReferences();
        return root;
    }

    // For a copy that was made in code.
    void Configure(Ref<SceneObject> copy, const Json::Members& settings)
    {
        // Read before the next line moves from copy.
        subject = copy->name;
        root = std::move(copy);
        // The members do not pass through Apply, so "use" and "offers" have no special meaning
        // here and are treated like any other key.
        for (const auto& [key, value] : settings)
            if (!ApplyKey(*root, key, value))
                UnknownKey(key, value);
        ResolveReferences();
    }

    // Only noted here, since the path may lead to a child that is not built yet. ResolveReferences
    // assigns it at the end.
    void Reference(const Json& where, std::function<bool(Object*)> assign, std::string_view wanted) override
    {
        if (where.IsText())
            references.push_back({where, std::move(assign), std::string(wanted)});
        else
            Problem(where, Format("expected the path of a {0}, found {1}", wanted, where.KindName()));
    }

private:
    struct PendingReference
    {
        Json where;
        std::function<bool(Object*)> assign;
        std::string wanted;
    };

    Ref<SceneObject> BuildObject(const Json& json, std::string name)
    {
        Ref<SceneObject> object;
        const Json* use = json.Find("use");
        if (use)
        {
            try
            {
                // A copy, because the template that Get returns is kept and serves everybody who
                // uses it.
                object = TemplateCopy(*Templates::Get(use->AsText())).copy;
            }
            catch (const Error& error)
            {
                // The fault is told at the "use" itself, and building goes on with an empty object
                // so that further faults are found in the same run.
                Problem(*use, error.what());
            }
        }
        // Nobody knows what a missing template would have offered, and that it is missing is told.
        const bool lacksBase = use && !object;
        if (!object)
            object = New<SceneObject>();
        // A copy comes with the name of its template, which gives way to the name it has here.
        object->name = std::move(name);
        Apply(*object, json, lacksBase);
        // After Apply, since ReadOffer looks for its paths among the children that Apply makes.
        if (const Json* offers = json.Find("offers"))
            AddOffers(*object, *offers);
        return object;
    }

    void Apply(SceneObject& object, const Json& json, bool lacksBase = false)
    {
        if (!json.IsObject())
            return Problem(json, Format("expected an object, found {0}", json.KindName()));
        // ApplyKey runs even when the base is missing; only the complaint about an unknown key is
        // held back then.
        for (const auto& [key, value] : json.All())
            if (key != "use" && key != "offers" && !ApplyKey(object, key, value) && !lacksBase)
                UnknownKey(key, value);
    }

    void UnknownKey(const std::string& key, const Json& value)
    {
        Problem(value, Format("there is no component, and no setting of an object, named '{0}'", key));
    }

    bool ApplyKey(SceneObject& object, const std::string& key, const Json& value)
    {
        // The first that knows the key takes it, so an offer named "position" hides the object's
        // own position. The result tells whether the key is known, not whether its value was good.
        return ApplyOffer(object, key, value) || ApplyOwn(object, key, value) || ApplyComponent(object, key, value);
    }

    bool ApplyOwn(SceneObject& object, const std::string& key, const Json& value)
    {
        if (key == "children")
            ApplyChildren(object, value);
        else if (key == "position")
            FromJson(object.local.position, value, *this);
        else if (key == "rotation")
            FromJson(object.local.rotation, value, *this);
        else if (key == "scale")
            FromJson(object.local.scale, value, *this);
        else if (key == "active")
            FromJson(object.active, value, *this);
        else if (key == "tag")
            FromJson(object.tag, value, *this);
        else if (key == "layer")
            object.SetLayer(Layers::Read(value, *this));
        else
            return false;
        return true;
    }

    void ApplyChildren(SceneObject& object, const Json& children)
    {
        for (const auto& [path, value] : children.All())
        {
            // For "Window/OK" the slash is at 6: the parent is "Window" and a new child is named
            // "OK". A name without a slash belongs directly below the object.
            const size_t slash = path.rfind('/');
            const bool isPath = slash != std::string::npos, isMade = value.Find("use");
            SceneObject* there = object.FindChild(path);
            SceneObject* parent = isPath ? object.FindChild(path.substr(0, slash)) : &object;
            if (there && isMade)
                Problem(value, Format("there is a '{0}' already", path));
            else if (there && value.IsNull())
                there->DestroyNow();
            else if (there)
                Apply(*there, value);
            else if (!parent || value.IsNull() || (isPath && !isMade))
                Problem(value,
                        Format("there is no '{0}' below '{1}'", parent ? path : path.substr(0, slash), object.name));
            else
            {
                // A plain name that is not there yet makes a new object even without "use". Below
                // a path only "use" does, so that a mistyped path is told and does not quietly add
                // an object.
                Ref<SceneObject> child = BuildObject(value, path.substr(isPath ? slash + 1 : 0));
                child->parent = parent;
                parent->children.push_back(child);
            }
        }
    }

    bool ApplyComponent(SceneObject& object, const std::string& key, const Json& value)
    {
        const ClassInfo* type = FindComponentClass(key);
        if (!type)
            return false;
        // A component that came with the used template is changed further; one that is missing is
        // added first.
        type->ReadFields(dynamic_cast<void*>(&NeedComponent(object, *type)), value, *this);
        return true;
    }

    static const ClassInfo* FindComponentClass(std::string_view key)
    {
        const ClassInfo* type = ClassRegistry::Find(key == "rect" ? "Rect" : key);
        // Abstract classes and classes that are no components count as unknown, so AddComponent is
        // only asked for what can be made.
        return type && type->Is<Component>() && !type->IsAbstract() ? type : nullptr;
    }

    static Component& NeedComponent(SceneObject& object, const ClassInfo& type)
    {
        // The class must match exactly. Should FindComponent give one of a derived class, that
        // stays untouched and another is added.
        Component* component = object.FindComponent(type);
        return component && &component->GetClass() == &type ? *component : object.AddComponent(type);
    }

    bool ApplyOffer(SceneObject& object, const std::string& name, const Json& value)
    {
        if (!object.offers)
            return false;
        auto found = object.offers->names.find(name);
        if (found == object.offers->names.end())
            return false;
        // On the object itself a key goes to ApplyOwn, past the offers: an offer "active" that
        // leads to "Object.active" would otherwise call itself without end. On a part below it
        // ApplyKey is used, so that an offer can lead to an offer of that part.
        for (const OfferedSetting& setting : found->second)
        {
            // Looked up at each use, because the part may have been taken away since the offer was
            // read.
            SceneObject* owner = setting.path.empty() ? &object : object.FindChild(setting.path);
            if (!owner)
                Problem(value, Format("'{0}' sets something of '{1}', which is not there", name, setting.path));
            else if (setting.component)
                setting.component->ReadField(dynamic_cast<void*>(&NeedComponent(*owner, *setting.component)),
                                             setting.key, value, *this);
            else if (owner == &object ? !ApplyOwn(object, setting.key, value) : !ApplyKey(*owner, setting.key, value))
                UnknownKey(setting.key, value);
        }
        // Also after a Problem: the name is known, so the value must not be tried as another kind
        // of key.
        return true;
    }

    // Besides those of the template that it uses.
    void AddOffers(SceneObject& object, const Json& offers)
    {
        // A new table, since the present one may belong to the used template and its other copies
        // too.
        auto all = std::make_shared<TemplateOffers>();
        if (object.offers)
            *all = *object.offers;
        for (const auto& [name, targets] : offers.All())
        {
            std::vector<OfferedSetting>& settings = all->names[name];
            // An offer of the same name replaces the inherited one and does not add to it.
            settings.clear();
            // A single text counts as a list of one. Targets with faults are left out; if none
            // remains, the name is still known and setting it does nothing, so the fault is told
            // only once.
            for (const Json& target : targets.IsArray() ? targets.Elements() : Json::Array{targets})
                if (auto setting = ReadOffer(object, target))
                    settings.push_back(std::move(*setting));
        }
        object.offers = std::move(all);
    }

    // "Caption/Label.text": the object, its component and the field.
    std::optional<OfferedSetting> ReadOffer(const SceneObject& object, const Json& target)
    {
        const std::string& text = target.AsText();
        // In "Caption/Label.text" the dot is at 13 and the slash at 7, so part is 8, the path
        // "Caption", the owner "Label" and the field "text". Without a slash the path is empty and
        // means the object itself.
        const size_t dot = text.rfind('.'), slash = text.rfind('/', dot);
        const size_t part = slash == std::string::npos ? 0 : slash + 1;
        const std::string path = text.substr(0, part ? slash : 0);
        if (dot == std::string::npos || dot < part)
            return Problem(target, "an offer leads to a field, such as 'Caption/Label.text'"), std::nullopt;
        if (part && !object.FindChild(path))
            return Problem(target, Format("there is no '{0}' below '{1}'", path, object.name)), std::nullopt;
        const std::string owner = text.substr(part, dot - part);
        const ClassInfo* component = owner == "Object" ? nullptr : FindComponentClass(owner);
        if (!component && owner != "Object")
            return Problem(target, Format("there is no component named '{0}'", owner)), std::nullopt;
        // Fields of components are checked now. A key of "Object" is not; ApplyOffer tells when it
        // is unknown.
        if (component && !component->FindField(text.substr(dot + 1)))
            return Problem(target, Format("{0} has no field '{1}'", owner, text.substr(dot + 1))), std::nullopt;
        return OfferedSetting{path, component, text.substr(dot + 1)};
    }

    void ResolveReferences()
    {
        for (const PendingReference& pending : references)
            Resolve(pending);
    }

    void Resolve(const PendingReference& pending)
    {
        const std::string& path = pending.where.AsText();
        Ref<Object> target;
        try
        {
            // This can read another template or settings and throw. Caught here, one bad reference
            // does not stop the others.
            target = Find(path);
        }
        catch (const Error& error)
        {
            return Problem(pending.where, error.what());
        }
        if (!target)
            return Problem(pending.where, Format("there is no '{0}' below '{1}'", path, root->name));
        if (!Templates::Assign(pending.assign, *target))
            Problem(pending.where, Format("'{0}' has no {1}", path, pending.wanted));
    }

    // Paths start at the root of the whole tree, however deep the field is. References of a used
    // template were resolved when that was built, against its own root, and TemplateCopy carried
    // them over.
    Ref<Object> Find(std::string_view path) const
    {
        if (Ref<Object> asset = Templates::FindAsset(path))
            return asset;
        return Ref<Object>(path == "." ? root.Raw() : root->FindChild(path));
    }

    Ref<SceneObject> root;
    std::vector<PendingReference> references;
};

namespace Templates
{
// An entry that is null belongs to a template that is being built right now.
static std::map<std::string, Ref<SceneObject>, std::less<>> loaded;
static int problems = 0;

Ref<SceneObject> Get(std::string_view name)
{
    auto found = loaded.find(name);
    if (found != loaded.end())
    {
        if (!found->second)
            throw InvalidOperationError(Format("template '{0}' uses itself", name));
        return found->second;
    }
    // If "a" uses "b" and "b" uses "a", the second Get of "a" finds this null entry and throws
    // instead of going round for ever. The iterator stays valid while inner templates add theirs.
    found = loaded.emplace(name, nullptr).first;
    try
    {
        // "widgets/card" names its root "card". Without a slash rfind gives npos, and adding 1
        // makes that 0, so the whole name is taken.
        return found->second = Build(Content::ReadJson("templates/" + std::string(name) + ".json"),
                                     std::string(name.substr(name.rfind('/') + 1)));
    }
    catch (...)
    {
        // A null entry left behind would make the next Get speak of a template that uses itself
        // and hide the real error.
        loaded.erase(found);
        throw;
    }
}

Ref<Object> FindAsset(std::string_view path)
{
    constexpr std::string_view otherTemplate = "template:", settings = "settings:";
    if (path.starts_with(otherTemplate))
        return Get(path.substr(otherTemplate.size()));
    if (path.starts_with(settings))
        return SettingsAssets::Get(path.substr(settings.size()));
    return nullptr;
}

bool Assign(const std::function<bool(Object*)>& assign, Object& target)
{
    // The target itself goes first, then its components in their order until one fits. Anything
    // but a SceneObject has only the first try.
    bool fits = assign(&target);
    if (auto object = dynamic_cast<SceneObject*>(&target))
        for (size_t i = 0; i < object->Components().size() && !fits; ++i)
            fits = assign(object->Components()[i].Raw());
    return fits;
}

bool Exists(std::string_view name)
{
    return Content::Exists("templates/" + std::string(name) + ".json");
}
void ClearCache()
{
    // The map is emptied before anything is destroyed, so a Get during the destruction cannot find
    // a template that is going away.
    for (auto& [name, gone] : std::exchange(loaded, {}))
        gone->DestroyNow();
}
int Problems()
{
    return problems;
}

static void Configure(const Ref<SceneObject>& copy, const Json::Members& settings)
{
    TemplateBuilder builder;
    builder.Configure(copy, settings);
    problems += builder.Problems();
}

Ref<SceneObject> Build(const Json& json, std::string name)
{
    TemplateBuilder builder;
    Ref<SceneObject> root = builder.Build(json, std::move(name));
    // Used templates have builders of their own and were counted there, so their faults do not
    // count again here.
    problems += builder.Problems();
    return root;
}
} // namespace Templates

SceneObject& Instantiate(const SceneObject& source, const Json::Members& settings, SceneObject* parent, bool active)
{
    Ref<SceneObject> copy = TemplateCopy(source).copy;
    // Settings and the inactive state come before the tree gets its place, as it begins to live
    // there.
    if (!settings.empty())
        Templates::Configure(copy, settings);
    if (!active)
        copy->SetActive(false);
    if (parent)
        copy->SetParent(parent, false);
    else
        World::Current().AddRoot(copy);
    // The local Ref ends here; the parent or the world holds the tree from now on.
    return *copy;
}

SceneObject& Instantiate(std::string_view name, const Json::Members& settings, SceneObject* parent, bool active)
{
    return Instantiate(*Templates::Get(name), settings, parent, active);
}

SceneObject& Instantiate(const SceneObject& source, SceneObject* parent, bool active)
{
    return Instantiate(source, {}, parent, active);
}

SceneObject& Instantiate(std::string_view templateName, SceneObject* parent, bool active)
{
    return Instantiate(*Templates::Get(templateName), {}, parent, active);
}
