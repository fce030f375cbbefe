/*
 * Looks up, reads, writes and copies described classes at run time. The field methods walk a flat
 * list that already holds the inherited fields, and leave each value to its ValueType at the
 * instance's address plus an offset. The registry gathers only getters while the program's statics
 * are set up; a ClassInfo is built when a getter is first called. The tables of All and Find are
 * filled once, at their first use, so a class registered later stays unknown to them.
 */
#include "engine/core/class_info.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

// Counts and logs but doesn't throw, so that one reading can report several problems.
void ValueReader::Problem(const Json& where, std::string_view text)
{
    ++problems;
    std::string place = where.Location();
    if (place.empty())
        place = subject;
    Log::Error(place.empty() ? std::string(text) : Format("{0}: {1}", place, text));
}

void ValueReader::Reference(const Json& where, std::function<bool(Object*)>, std::string_view wanted)
{
    Problem(where, Format("a reference to a {0} can't be read here", wanted));
}

// GCC writes "[with T = Car; ...]" and Clang "[T = Car]"; both give "Car".
std::string CleanTypeName(std::string_view prettyFunction)
{
    size_t begin = prettyFunction.find("T = ") + 4;
    size_t end = prettyFunction.find_first_of(";]", begin);
    return std::string(prettyFunction.substr(begin, end - begin));
}

// Comparing addresses is enough, as ClassOf keeps a single ClassInfo for each type.
bool ClassInfo::Is(const ClassInfo& other) const
{
    return std::find(selfAndBases.begin(), selfAndBases.end(), &other) != selfAndBases.end();
}

const FieldInfo* ClassInfo::FindField(std::string_view fieldName) const
{
    auto found = std::find_if(fields.begin(), fields.end(), [&](const FieldInfo& f) { return f.name == fieldName; });
    return found == fields.end() ? nullptr : &*found;
}

// Operations, unlike fields, aren't copied from the bases. The search starts with the class
// itself, so its own operation hides a base's of the same name.
const OperationInfo* ClassInfo::FindOperation(std::string_view operationName) const
{
    for (const ClassInfo* ancestor : selfAndBases)
        for (const auto& operation : ancestor->operations)
            if (operation->name == operationName)
                return operation.get();
    return nullptr;
}

std::vector<DependencyInfo> ClassInfo::Dependencies(DependencyKind kind) const
{
    for (const ClassInfo* ancestor : selfAndBases)
    {
        std::vector<DependencyInfo> own;
        std::copy_if(ancestor->dependencies.begin(), ancestor->dependencies.end(), std::back_inserter(own),
                     [&](const DependencyInfo& d) { return d.kind == kind; });
        // One DependsOn of its own replaces all that the base has, yet leaves the base's Inject in
        // force. Precedes is never inherited: the class itself comes first in the list, and its
        // answer is returned even when empty.
        if (!own.empty() || kind == DependencyKind::Precedes)
            return own;
    }
    return {};
}

bool ClassInfo::IsTestDouble() const
{
    return std::any_of(selfAndBases.begin(), selfAndBases.end(), [](const ClassInfo* c) { return c->testDouble; });
}

Ref<Object> ClassInfo::Create() const
{
    if (!create)
        throw InvalidOperationError("No object can be made of class " + FullName());
    Ref<Object> made = create();
    // Spares GetClass the registry, which wouldn't know a class made without DESCRIBE.
    made->classInfo = this;
    return made;
}

// The instance must be passed as the described class: a pointer to another base part of it would
// shift every field.
static char* FieldAddress(const void* instance, const FieldInfo& field)
{
    return static_cast<char*>(const_cast<void*>(instance)) + field.offset;
}

void ClassInfo::ReadFields(void* instance, const Json& members, ValueReader& reader) const
{
    if (!members.IsObject())
        return reader.Problem(members, Format("expected the fields of {0}, found {1}", name, members.KindName()));
    // Fields that the JSON doesn't mention keep their values.
    for (const auto& [memberName, value] : members.All())
        ReadField(instance, memberName, value, reader);
}

void ClassInfo::ReadField(void* instance, std::string_view fieldName, const Json& value, ValueReader& reader) const
{
    const FieldInfo* field = FindField(fieldName);
    // A computed field has no type and is passed over silently, so that what WriteFields wrote can
    // be read back without problems.
    if (field && field->type)
        field->type->Read(FieldAddress(instance, *field), value, reader);
    else if (!field && reader.unknownMembersAreProblems)
        reader.Problem(value, Format("{0} has no field '{1}'", name, fieldName));
}

Json ClassInfo::WriteFields(const void* instance) const
{
    Json::Members members;
    members.reserve(fields.size());
    for (const FieldInfo& field : fields)
        members.emplace_back(field.name, field.type ? field.type->Write(FieldAddress(instance, field))
                                                    : field.compute(FieldAddress(instance, field)));
    return Json(std::move(members));
}

void ClassInfo::CopyFields(void* to, const void* from, const ObjectCopies& copies) const
{
    for (const FieldInfo& field : fields)
        if (field.type)
            field.type->Copy(FieldAddress(to, field), FieldAddress(from, field), copies);
}

void ClassInfo::ClearReferences(void* instance) const
{
    for (const FieldInfo& field : fields)
        if (field.type)
            field.type->ClearReferences(FieldAddress(instance, field));
}

namespace ClassRegistry
{
struct Entry
{
    std::type_index type;
    const ClassInfo& (*get)();
};

static std::vector<Entry>& Entries()
{
    // Static objects of different source files start in no fixed order; inside the function, the
    // list exists before the first Registration needs it.
    static std::vector<Entry> entries;
    return entries;
}

Registration::Registration(const std::type_info& type, const ClassInfo& (*get)())
{
    Entries().push_back({type, get});
}

const std::vector<const ClassInfo*>& All()
{
    static const std::vector<const ClassInfo*> all = []
    {
        std::vector<const ClassInfo*> list;
        for (const Entry& entry : Entries())
            list.push_back(&entry.get());
        // Registration order depends on linking; sorting makes it the same everywhere.
        std::sort(list.begin(), list.end(), [](auto a, auto b) { return a->FullName() < b->FullName(); });
        return list;
    }();
    return all;
}

const ClassInfo* Find(std::string_view name)
{
    static const std::unordered_map<std::string, const ClassInfo*> names = []
    {
        std::unordered_map<std::string, const ClassInfo*> map;
        for (const ClassInfo* info : All())
        {
            map.emplace(info->FullName(), info);
            // emplace keeps the first entry: with A.Car and B.Car, "Car" finds A.Car.
            map.emplace(info->Name(), info);
        }
        return map;
    }();
    auto found = names.find(std::string(name));
    return found == names.end() ? nullptr : found->second;
}

const ClassInfo* Find(const std::type_info& type)
{
    static const std::unordered_map<std::type_index, const ClassInfo& (*)()> types = []
    {
        // Holds getters, so that looking up one type doesn't describe all the others.
        std::unordered_map<std::type_index, const ClassInfo& (*)()> map;
        for (const Entry& entry : Entries())
            map.emplace(entry.type, entry.get);
        return map;
    }();
    auto found = types.find(type);
    return found == types.end() ? nullptr : &found->second();
}
} // namespace ClassRegistry

const ClassInfo& Object::GetClass() const
{
    // Not for constructors: typeid names the class under construction there, and that answer would
    // be kept.
    if (!classInfo)
        classInfo = ClassRegistry::Find(typeid(*this));
    if (!classInfo)
        throw InvalidOperationError(std::string("Class ") + typeid(*this).name() + " does not describe itself");
    return *classInfo;
}
