#pragma once

#include "game/state/data_processors.h"
#include "game/state/data_profile.h"

// Between profiles and their files.
namespace DataIOUtility
{
// Where a profile lies in the data folder. A name that leads out of it is an ArgumentError.
std::string GetStoragePath(const std::string& name, const std::string& extension, const std::string& subDirectory);

// A copy to work with. Null, with an error in the log, when the base is not of the wanted class.
Ref<DataProfile> CloneProfileFromBase(const Ref<DataProfile>& base, const ClassInfo& profileType);

// The bytes of a profile's file: a byte-order mark and compact JSON, taken through the processors.
std::string WriteProfile(const DataProfile& profile, const DataProcessingBlock& processingBlock);

// An Error when the bytes are damaged, or were written with other processors.
Ref<DataProfile> ReadProfile(std::string bytes, const ClassInfo& profileType,
                             const DataProcessingBlock& processingBlock);
} // namespace DataIOUtility
