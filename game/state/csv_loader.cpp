/*
 * Serves balance tables by name from three layers: tables already parsed, then downloaded texts,
 * then the shipped files. A downloaded text waits unparsed until its table is asked for, and
 * whatever is parsed then is kept for later requests. All of it is static state shared by the
 * whole program, and each change from outside raises the version.
 */
#include "game/state/csv_loader.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

#include <unordered_map>

static std::unordered_map<std::string, CSVData> loadedCSVs;
static std::unordered_map<std::string, std::string> downloadedCSVContent;
static int version = 1;

static std::string FaultText(std::string_view place, const std::vector<std::string>& faults)
{
    std::string text;
    for (const std::string& fault : faults)
        text += Format("\n{0}:{1}", place, fault);
    return text;
}

static std::optional<CSVData> TakeDownloaded(const std::string& name)
{
    // Taken out whether it is good or not, so a broken text is parsed and logged once and not on
    // each request.
    auto text = downloadedCSVContent.extract(name);
    if (!text)
        return std::nullopt;
    std::vector<std::string> faults;
    CSVData table(name, text.mapped(), faults);
    // One fault is enough to refuse a download, since there may be a shipped table to fall back
    // on.
    if (faults.empty())
        return table;
    Log::Error("A downloaded table is broken, the shipped one takes its place:" + FaultText(name, faults));
    return std::nullopt;
}

static std::optional<CSVData> ReadShipped(const std::string& name)
{
    try
    {
        std::string path = "tables/" + name + ".csv";
        std::optional<std::string> text = Content::ReadText(path);
        if (!text || text->empty())
            return std::nullopt;
        std::vector<std::string> faults;
        CSVData table(name, *text, faults);
        // There is nothing behind the shipped table, so it is used in spite of its faults, with
        // "N/A" in the gaps.
        if (!faults.empty())
            Log::Error("A table is broken:" + FaultText(Content::Find(path), faults));
        return table;
    }
    catch (const ArgumentError& error) // a name that leads elsewhere
    {
        Log::Error(error.what());
        return std::nullopt;
    }
}

std::optional<CSVData> CSVLoader::TryGetCSV(const std::string& name)
{
    if (auto loaded = loadedCSVs.find(name); loaded != loadedCSVs.end())
        return loaded->second;
    std::optional<CSVData> table = TakeDownloaded(name);
    if (!table)
        table = ReadShipped(name);
    // A table that was not found is not remembered: the next request looks for it again.
    if (table)
        loadedCSVs.emplace(name, *table);
    return table;
}

void CSVLoader::AssignRemoteCSVs(const std::string& name, std::string text)
{
    ++version;
    // Without this the parsed table would keep answering and the new text would never be read.
    // Copies that were handed out before still hold the old table.
    loadedCSVs.erase(name);
    downloadedCSVContent[name] = std::move(text);
}

void CSVLoader::DropRemoteCSV(const std::string& name)
{
    ++version;
    loadedCSVs.erase(name);
    downloadedCSVContent.erase(name);
}

int CSVLoader::Version()
{
    return version;
}

void CSVLoader::ResetLoadedCSVs()
{
    ++version;
    loadedCSVs.clear();
    downloadedCSVContent.clear();
}

std::vector<std::vector<std::string>> CSVLoader::SplitCSVByGroups(std::string_view cell)
{
    // "[1|2]/[3|4]" gives {1, 2} and {3, 4}. There is always at least one group with one value, so
    // an empty cell gives a single empty text.
    std::vector<std::vector<std::string>> groups(1, {""});
    if (cell == EMPTY_CELL) // its slash separates nothing
        return groups;
    for (char c : cell)
    {
        if (c == CSV_GROUP_SEPARATOR)
            groups.push_back({""});
        else if (c == CSV_VALUE_SEPARATOR)
            groups.back().emplace_back();
        else if (c != '[' && c != ']')
            groups.back().back() += c;
    }
    return groups;
}
