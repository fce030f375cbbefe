/*
 * Turns both kinds of failure into false: a thrown error, which is logged here, and problems that
 * the reader has counted.
 */
#include "engine/device/settings.h"

#include "engine/core/content.h"
#include "engine/core/log.h"

bool ReadSettings(const std::string& name, const ClassInfo& type, void* object, ValueReader&& reader)
{
    try
    {
        type.ReadFields(object, Content::ReadJson("settings/" + name + ".json"), reader);
        return reader.Problems() == 0;
    }
    catch (const Error& error)
    {
        Log::Error(error.what());
        return false;
    }
}
