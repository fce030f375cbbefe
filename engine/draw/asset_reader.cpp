/*
 * Loads a template and the meshes of its models in small steps, so that a caller can go on between
 * them. The files form a stack: the first visit to one puts the templates it names on top, and the
 * second, when those are done, builds it and takes it off. Once the stack is empty, each call to
 * ReadNext builds one mesh.
 */
#include "engine/draw/asset_reader.h"

#include "engine/core/content.h"
#include "engine/core/text.h"
#include "engine/draw/model.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/templates.h"

#include <algorithm>

AssetReader::AssetReader(std::string templateName)
    : templateName(std::move(templateName)), files{{this->templateName}}, known{this->templateName}
{
}

static std::string PathOf(const std::string& name)
{
    return Format("templates/{0}.json", name);
}

// The templates that a file names: "use": "people/person".
static void FindUsed(const Json& json, std::vector<std::string>& used)
{
    for (const auto& [name, value] : json.All())
    {
        if (name == "use" && Content::Exists(PathOf(value.AsText())))
            used.push_back(value.AsText());
        FindUsed(value, used);
    }
    for (const Json& element : json.Elements())
        FindUsed(element, used);
}

void AssetReader::ReadFile()
{
    // Marks the file as open and tells whether it was already.
    if (std::exchange(files.back().isOpen, true))
    {
        Templates::Get(files.back().name);
        files.pop_back();
        return;
    }
    std::vector<std::string> used;
    FindUsed(Content::ReadJson(PathOf(files.back().name)), used);
    // Each name gets on the stack only once, so templates that use each other don't go round
    // forever.
    for (std::string& name : used)
        if (known.insert(name).second)
            files.push_back({std::move(name)});
}

bool AssetReader::ReadNext()
{
    if (!files.empty())
    {
        ReadFile();
        if (files.empty())
            models = Templates::Get(templateName)->FindAll<Model>();
        return true;
    }
    if (meshes.size() == models.size())
        return false;
    meshes.push_back(models[meshes.size()]->BuildMesh());
    return true;
}

float AssetReader::PercentComplete() const
{
    // Files are the first half: 4 known with 1 left gives 0.375. It can step back when an opened
    // file names new ones.
    if (!files.empty())
        return 0.5f * float(known.size() - files.size()) / float(known.size());
    return models.empty() ? 1 : 0.5f + 0.5f * float(meshes.size()) / float(models.size());
}

std::int64_t AssetReader::SizeOf(const std::string& templateName)
{
    std::int64_t size = 0;
    std::vector<std::string> names = {templateName};
    // The list grows while it is walked, hence an index and no iterator.
    for (size_t i = 0; i < names.size(); ++i)
    {
        const std::string text = Content::ReadText(PathOf(names[i])).value_or("{}");
        size += std::int64_t(text.size());
        std::vector<std::string> used;
        FindUsed(Json::Parse(text, names[i], JsonStyle::Content), used);
        for (std::string& name : used)
            if (std::ranges::find(names, name) == names.end())
                names.push_back(std::move(name));
    }
    return size;
}
