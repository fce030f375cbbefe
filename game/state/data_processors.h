#pragma once

#include "engine/core/value_types.h"
#include "engine/device/bytes.h"

#include <memory>

// One layer between the text of a profile and the bytes of its file.
class DataProcessorBase : public Object
{
public:
    static void Describe(Class<DataProcessorBase>& c);

    virtual std::string SaveData(std::string_view text) const = 0;
    virtual std::string LoadData(std::string_view bytes) const = 0; // undoes SaveData; an Error when it can't
};

class CompressionProcessor : public DataProcessorBase
{
public:
    static void Describe(Class<CompressionProcessor>& c);

    std::string SaveData(std::string_view text) const override;
    std::string LoadData(std::string_view bytes) const override;

    Bytes::CompressionLevel compression = Bytes::CompressionLevel::Fastest;
};

// AES-256. The key and the initialisation vector are made from two passphrases.
class EncryptionProcessor : public DataProcessorBase
{
public:
    static void Describe(Class<EncryptionProcessor>& c);

    std::string SaveData(std::string_view text) const override;
    std::string LoadData(std::string_view bytes) const override;
    std::string GetEncryptionKey() const;
    std::string GetIVData() const;

    std::string primaryKey;
    std::string secondaryKey;
    Bytes::PaddingMode paddingMode = Bytes::PaddingMode::PKCS7;
};

// The layers of a file, from the outside in: the last one works on the text, the first one makes the file's bytes.
// Settings name the class of each with its fields: [{ "CompressionProcessor": { "compression": "Optimal" } }]
// A copy shares them, also with work beside the frames.
class DataProcessingBlock
{
public:
    using Processors = std::vector<Ref<DataProcessorBase>>;

    DataProcessingBlock() = default;
    DataProcessingBlock(Processors processors) { AssignProcessors(std::move(processors)); }

    void AssignProcessors(Processors newProcessors); // leaves out missing ones
    const Processors& GetProcessors() const { return *processors; }

    std::string SaveData(std::string text) const;
    std::string LoadData(std::string bytes) const;

private:
    std::shared_ptr<const Processors> processors = std::make_shared<Processors>();
};

template <>
struct ValueTypeFor<DataProcessingBlock> : PlainType<DataProcessingBlock>
{
    std::string Name() const override { return "a list of processors"; }
    Json WriteValue(const DataProcessingBlock& block) const override;
    bool ReadValue(DataProcessingBlock& block, const Json& json, ValueReader& reader) const override;
};
