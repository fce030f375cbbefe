#pragma once

#include "engine/core/class_info.h"

// Settings whose values a text from the server may replace while the game runs. Whoever copied a value before keeps the
// old one.
class RemoteSettingsAsset : public Object
{
public:
    static void Describe(Class<RemoteSettingsAsset>& c);

    const std::string& FilePath() const { return filePath; }
    bool FilePathInvalid() const { return filePath.empty(); }

    // Members that the text doesn't name stay as they are. One that can't be read completely changes nothing: the log
    // says why, and the answer is false.
    bool ConstructDataFromJSON(std::string_view text);
    void ReturnToShipped();
    std::string ChangesAsJSON() const; // such a text, of all that isn't as shipped

protected:
    virtual void OnConstruction() {} // after each replacement: what was made from the fields is made anew

private:
    void Become(Object& other); // of its own class
    std::string filePath;       // of the server's file, by its last part
};
