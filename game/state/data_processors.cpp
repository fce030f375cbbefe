/*
 * Turns the text of a save into the bytes of its file and back through a chain of layers. Saving
 * walks the chain from the last layer to the first and loading from the first to the last, so each
 * layer gets back what it made itself. The chain comes from settings: ReadValue creates the named
 * classes, fills their fields and hands them to AssignProcessors, which swaps the whole list at
 * once.
 */
#include "game/state/data_processors.h"

DESCRIBE(DataProcessorBase) {}

DESCRIBE(CompressionProcessor)
{
    c.Extends<DataProcessorBase>();
    FIELDS(compression);
}

DESCRIBE(EncryptionProcessor)
{
    c.Extends<DataProcessorBase>();
    FIELDS(primaryKey, secondaryKey, paddingMode);
}

std::string CompressionProcessor::SaveData(std::string_view text) const
{
    return Bytes::Gzip(text, compression);
}

std::string CompressionProcessor::LoadData(std::string_view bytes) const
{
    return Bytes::Gunzip(bytes);
}

std::string EncryptionProcessor::SaveData(std::string_view text) const
{
    return Bytes::Encrypt(text, GetEncryptionKey(), GetIVData(), paddingMode);
}

std::string EncryptionProcessor::LoadData(std::string_view bytes) const
{
    return Bytes::Decrypt(bytes, GetEncryptionKey(), GetIVData(), paddingMode);
}

// SHA-256 makes 32 bytes of a passphrase of any length, which is what AES-256 takes as its key.
// Another primaryKey makes earlier files unreadable.
std::string EncryptionProcessor::GetEncryptionKey() const
{
    return Bytes::Sha256(primaryKey);
}

// MD5 makes 16 bytes, the size of one AES block. LoadData computes them again from secondaryKey,
// so both sides need the same one.
std::string EncryptionProcessor::GetIVData() const
{
    return Bytes::Md5(secondaryKey);
}

void DataProcessingBlock::AssignProcessors(Processors newProcessors)
{
    // The loops of this block call each processor without asking whether it is there.
    std::erase_if(newProcessors, [](const auto& processor) { return !processor; });
    // A new list instead of a change to the old one: copies of this block keep the chain that they
    // already share.
    processors = std::make_shared<Processors>(std::move(newProcessors));
}

std::string DataProcessingBlock::SaveData(std::string text) const
{
    for (auto processor = processors->rbegin(); processor != processors->rend(); ++processor)
        text = (*processor)->SaveData(text);
    return text;
}

std::string DataProcessingBlock::LoadData(std::string bytes) const
{
    for (const auto& processor : *processors)
        bytes = processor->LoadData(bytes);
    return bytes;
}

Json ValueTypeFor<DataProcessingBlock>::WriteValue(const DataProcessingBlock& block) const
{
    Json list = Json::NewArray();
    for (const auto& processor : block.GetProcessors())
    {
        const ClassInfo& type = processor->GetClass();
        list.Add(Json(Json::Members{{type.Name(), type.WriteFields(dynamic_cast<const void*>(processor.Get()))}}));
    }
    return list;
}

bool ValueTypeFor<DataProcessingBlock>::ReadValue(DataProcessingBlock& block, const Json& json,
                                                  ValueReader& reader) const
{
    DataProcessingBlock::Processors processors;
    for (const Json& entry : json.Elements())
    {
        for (const auto& [name, fields] : entry.All())
        {
            // An unknown name, an abstract class or one that is no processor is reported and
            // skipped; the other entries still make a chain.
            const ClassInfo* type = ClassRegistry::Find(name);
            if (!type || type->IsAbstract() || !type->Is<DataProcessorBase>())
            {
                reader.Problem(fields, Format("'{0}' is no processor", name));
                continue;
            }
            Ref<DataProcessorBase> processor = type->Create().As<DataProcessorBase>();
            // The fields are reached through an untyped pointer, so it has to be the start of the
            // whole object. That is what dynamic_cast to void* gives, whatever base the reference
            // has.
            type->ReadFields(dynamic_cast<void*>(processor.Get()), fields, reader);
            processors.push_back(processor);
        }
    }
    // The block gets its new list even when the result is false, which tells only that the JSON
    // was no array.
    block.AssignProcessors(std::move(processors));
    return json.IsArray();
}
