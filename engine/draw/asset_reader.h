#pragma once

#include "engine/draw/mesh.h"

#include <memory>
#include <set>
#include <string>

class Model;

// Reads what a template is made of ahead of need, a part at a time: its files, the innermost first, and then its
// models. They stay as long as the reader does.
class AssetReader
{
public:
    explicit AssetReader(std::string templateName);

    bool ReadNext();               // false once all is there; throws what is wrong with a file
    float PercentComplete() const; // from 0 to 1

    static std::int64_t SizeOf(const std::string& templateName); // bytes of all its files

private:
    struct File
    {
        std::string name;
        bool isOpen = false; // those that it uses stand behind it
    };
    void ReadFile();

    std::string templateName;
    std::vector<File> files;
    std::set<std::string> known;
    std::vector<Model*> models;
    std::vector<std::shared_ptr<const Mesh>> meshes;
};
