#include "engine/scene/templates.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"

#include <map>
#include <unordered_map>

// Copies a tree of objects; references inside it point into the copy.
class TemplateCopy : public ObjectCopies
{
public:
    explicit TemplateCopy(const SceneObject& source)
    {
        copy = CopyTree(source);
        CopyFields();
    }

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
        made->local = source.local;
        made->active = source.active;
        copies.emplace(&source, made.Raw());
        made->components.reserve(source.components.size());
        for (const Ref<Component>& component : source.components)
        {
            Component& twin = made->AddComponent(component->GetClass());
            copies.emplace(component.Raw(), &twin);
            pairs.emplace_back(component.Raw(), &twin);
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
    std::vector<std::pair<Component*, Component*>> pairs;
};

namespace Templates
{
struct Template
{
    Ref<SceneObject> root;
    std::map<std::string, std::vector<std::string>, std::less<>> offers;
};

static std::map<std::string, Template, std::less<>> loaded;
static int problems = 0;

static const Template& Load(std::string_view name);
} // namespace Templates

// Builds one file's tree.
class TemplateBuilder : public ValueReader
{
public:
    Ref<SceneObject> BuildFile(const Json& json, std::string name)
    {
        root = BuildObject(json, std::move(name));
        for (const Pending& pending : references)
            Resolve(pending);
        return root;
    }

    void Reference(const Json& where, std::function<bool(Object*)> assign, std::string_view wanted) override
    {
        if (where.IsText())
            references.push_back({where, std::move(assign), std::string(wanted)});
        else
            Problem(where, Format("expected the path of a {0}, found {1}", wanted, where.KindName()));
    }

private:
    struct Pending
    {
        Json where;
        std::function<bool(Object*)> assign;
        std::string wanted;
    };
    using Offers = std::map<std::string, std::vector<std::string>, std::less<>>;

    Ref<SceneObject> BuildObject(const Json& json, std::string name)
    {
        Ref<SceneObject> object;
        const Offers* offers = nullptr;
        if (const Json* use = json.Find("use"))
        {
            try
            {
                const Templates::Template& base = Templates::Load(use->AsText());
                object = TemplateCopy(*base.root).copy;
                offers = &base.offers;
            }
            catch (const Error& error)
            {
                Problem(*use, error.what());
            }
        }
        if (!object)
            object = New<SceneObject>();
        object->name = std::move(name);
        Apply(*object, json, offers);
        return object;
    }

    void Apply(SceneObject& object, const Json& json, const Offers* offers)
    {
        if (!json.IsObject())
            return Problem(json, Format("expected an object, found {0}", json.KindName()));
        const bool lacksBase = !offers && json.Find("use"); // that is told; nobody knows what it would have offered
        for (const auto& [key, value] : json.All())
            if (key != "use" && key != "offers" && !ApplyOffer(object, key, value, offers) &&
                !ApplyOwn(object, key, value) && !ApplyComponent(object, key, value) && !lacksBase)
                Problem(value, Format("there is no component, and no setting of an object, named '{0}'", key));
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
        for (const auto& [name, value] : children.All())
        {
            SceneObject* there = object.FindChild(name);
            if (there && value.IsNull())
                there->DestroyNow();
            else if (there && !value.Find("use"))
                Apply(*there, value, nullptr);
            else
            {
                Ref<SceneObject> child = BuildObject(value, name);
                child->parent = &object;
                object.children.push_back(child);
            }
        }
    }

    bool ApplyComponent(SceneObject& object, const std::string& key, const Json& value)
    {
        const ClassInfo* type = ClassRegistry::Find(key == "rect" ? "Rect" : key);
        if (!type || !type->Is<Component>() || type->IsAbstract())
            return false;
        Component* component = object.FindComponent(*type);
        if (!component || &component->GetClass() != type)
            component = &object.AddComponent(*type);
        type->ReadFields(dynamic_cast<void*>(component), value, *this);
        return true;
    }

    // An offer names what it stands for: "Caption/Label.text".
    bool ApplyOffer(SceneObject& object, const std::string& key, const Json& value, const Offers* offers)
    {
        auto found = offers ? offers->find(key) : Offers::const_iterator();
        if (!offers || found == offers->end())
            return false;
        for (const std::string& target : found->second)
        {
            const size_t dot = target.rfind('.'), start = target.rfind('/') + 1; // 0 without a slash
            SceneObject* owner = start ? object.FindChild(target.substr(0, start - 1)) : &object;
            std::string part = target.substr(start, dot - start);
            Json members;
            members.Set(target.substr(dot + 1), value);
            members.CopyLocation(value);
            if (dot == std::string::npos || !owner ||
                !(part == "Object" ? ApplyOwn(*owner, target.substr(dot + 1), value)
                                   : ApplyComponent(*owner, part, members)))
                Problem(value, Format("the offer '{0}' leads to '{1}', which is not there", key, target));
        }
        return true;
    }

    void Resolve(const Pending& pending)
    {
        const std::string& path = pending.where.AsText();
        Ref<Object> target;
        try
        {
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

    Ref<Object> Find(std::string_view path) const
    {
        if (Ref<Object> asset = Templates::FindAsset(path))
            return asset;
        return Ref<Object>(path == "." ? root.Raw() : root->FindChild(path));
    }

    Ref<SceneObject> root;
    std::vector<Pending> references;
};

namespace Templates
{
static const Template& Load(std::string_view name)
{
    auto found = loaded.find(name);
    if (found != loaded.end())
    {
        if (!found->second.root)
            throw InvalidOperationError(Format("template '{0}' uses itself", name));
        return found->second;
    }
    Template& made = loaded[std::string(name)];
    try
    {
        Json json = Content::ReadJson("templates/" + std::string(name) + ".json");
        if (const Json* use = json.Find("use"); use && Exists(use->AsText()))
            made.offers = Load(use->AsText()).offers;
        for (const auto& [offer, target] : json["offers"].All())
            made.offers[offer] =
                target.IsText() ? std::vector{target.AsText()} : FromJson<std::vector<std::string>>(target);
        made.root = Build(json, std::string(name.substr(name.rfind('/') + 1)));
        return made;
    }
    catch (...)
    {
        loaded.erase(loaded.find(name));
        throw;
    }
}

Ref<SceneObject> Get(std::string_view name)
{
    return Load(name).root;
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
void Forget()
{
    for (auto& [name, gone] : std::exchange(loaded, {}))
        gone.root->DestroyNow();
}
int Problems()
{
    return problems;
}

Ref<SceneObject> Build(const Json& json, std::string name)
{
    TemplateBuilder builder;
    Ref<SceneObject> root = builder.BuildFile(json, std::move(name));
    problems += builder.Problems();
    return root;
}
} // namespace Templates

SceneObject& Instantiate(const SceneObject& source, SceneObject* parent, bool active)
{
    Ref<SceneObject> copy = TemplateCopy(source).copy;
    if (!active)
        copy->SetActive(false);
    if (parent)
        copy->SetParent(parent, false);
    else
        World::Current().AddRoot(copy);
    return *copy;
}

SceneObject& Instantiate(std::string_view templateName, SceneObject* parent, bool active)
{
    return Instantiate(*Templates::Get(templateName), parent, active);
}
