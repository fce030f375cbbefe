// Damages tables, settings, values and lists of files at random, and reads them as if a server had sent them:
//     damaged_texts [COUNT] [SEED]
// It ends with 1 where one gets past the judges and can't be read then. Whatever else goes wrong stops it on the spot.
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/backend/remote_config_service.h"
#include "game/backend/remote_settings_asset.h"
#include "game/backend/resources_api.h"
#include "game/state/csv_data.h"
#include "game/state/file_judge.h"

#include <cstdio>
#include <filesystem>

static constexpr const char* values =
    R"({"values": {"roses": 0.8, "no_ads_popup_behaviour": "AnyAd"}, "groups": {"Beta": {"share": 50, "values": {"roses": 2}}}})";
static constexpr const char* list =
    R"({"data": [{"location": "Dunmarrow/Production/1.5.0/Capo_List.csv", "size": 100, "lastModified": "1",
        "url": "https://api.localhost/live/json/Dunmarrow/Production/1.5.0/Capo_List.csv"}]})";

// They strain a reader in different ways: 9999999999 is too large for 32 bits, 1e308 still fits a
// double and 1e999 doesn't, 5000 brackets nest deeply. The zero byte needs the constructor with a
// count, as a literal would end before it.
static const std::string scraps[] = {"null",
                                     "[]",
                                     "{}",
                                     "\"\"",
                                     "-1",
                                     "0",
                                     "1e308",
                                     "1e999",
                                     "NaN",
                                     "N/A",
                                     "[1|2]/[3]",
                                     ",",
                                     "|",
                                     "\n",
                                     "\"",
                                     "../../",
                                     "template:",
                                     "settings:",
                                     "\xff",
                                     "9999999999",
                                     std::string(1, '\0'),
                                     std::string(5000, '['),
                                     std::string(300, '9')};

// One seeded generator draws both what is read and how it is damaged, so the same SEED repeats a
// run as long as the draws keep their order.
class Damage
{
public:
    explicit Damage(int seed) : random(seed) {}

    int Draw(size_t count) { return random.Int(0, int(count)); }

    // Does one to three damages, one on top of the other, so later ones can hit what earlier ones
    // put in.
    std::string Do(std::string text)
    {
        for (int times = 1 + Draw(3); times > 0; --times)
        {
            // The place may be the very end, which erase, insert and replace allow; they also cut
            // a length that reaches too far. An empty text works too, as Draw(1) can only give 0.
            const size_t at = size_t(Draw(text.size() + 1)), length = size_t(Draw(12));
            // A byte is overwritten, a piece cut, a piece of up to 110 characters doubled, a scrap
            // put in, or a number changed. An overwrite at the very end falls through to
            // ChangeNumber, which finds no digit there and leaves the text alone.
            const int kind = Draw(5);
            if (kind == 0 && at < text.size())
                text[at] = char(Draw(256));
            else if (kind == 1)
                text.erase(at, length);
            else if (kind == 2)
                text.insert(at, text.substr(at, length * 10));
            else if (kind == 3)
                text.replace(at, length, scraps[Draw(std::size(scraps))]);
            else
                ChangeNumber(text, at);
        }
        return text;
    }

private:
    // Replaces the first number at or after the place. If the place lies inside one, its first
    // digits stay: in 50, from the 0 on, 7.5 gives 57.5.
    void ChangeNumber(std::string& text, size_t at)
    {
        const size_t begin = text.find_first_of("0123456789", at);
        if (begin == text.npos)
            return;
        // Dots belong to the number, so 1.5.0 goes as a whole; min turns npos into the end of the
        // text.
        const size_t end = std::min(text.find_first_not_of("0123456789.", begin), text.size());
        text.replace(begin, end - begin, ToText(random.Float(-20, 200)));
    }

    Random random;
};

// ReadSettings calls value() on the shipped text, so a type without a file must not get in here.
static std::vector<const ClassInfo*> AllSettings()
{
    std::vector<const ClassInfo*> all;
    for (const ClassInfo* type : ClassRegistry::All())
        if (type->Is<RemoteSettingsAsset>() && !type->IsAbstract() &&
            Content::Exists(Format("settings/{0}.json", type->Name())))
            all.push_back(type);
    return all;
}

class Reader
{
public:
    explicit Reader(int seed) : damage(seed) {}

    void ReadNext()
    {
        // Lists have no judge here and count neither as taken nor as a fault: only a crash or an
        // exception would show.
        const int kind = damage.Draw(4);
        if (kind == 0)
            ReadTable(tables[size_t(damage.Draw(tables.size()))]);
        else if (kind == 1)
            ReadSettings(*settings[size_t(damage.Draw(settings.size()))]);
        else if (kind == 2)
            ReadValues();
        else
            ResourcesAPI::ReadList(damage.Do(list));
    }

    int taken = 0;
    int faults = 0;

private:
    // An empty answer of the judge means no objection. Only then is the text parsed, so a problem
    // that CSVData finds is one that the judge let pass.
    void ReadTable(const std::string& path)
    {
        const std::string name = std::filesystem::path(path).stem();
        const std::string text = damage.Do(Content::ReadText(path).value());
        if (!FileJudge::JudgeTable(name, text).empty())
            return;
        ++taken;
        std::vector<std::string> problems;
        CSVData table(name, text, problems);
        Count(name, !problems.empty());
    }

    void ReadSettings(const ClassInfo& type)
    {
        const std::string text = damage.Do(Content::ReadText(Format("settings/{0}.json", type.Name())).value());
        if (!FileJudge::JudgeSettings(type, text).empty())
            return;
        ++taken;
        // A new object each time, so that nothing from an earlier text stays in it.
        Count(type.Name(), !type.Create().As<RemoteSettingsAsset>()->ConstructDataFromJSON(text));
    }

    void ReadValues()
    {
        try
        {
            RemoteConfigService::ReadConfigValues(damage.Do(values), damage.Draw(100));
        }
        catch (const JsonError&) // as the service does
        {
        }
        const double roses = RemoteConfigService::Multiplier("roses");
        // Put as a negation so that NaN, which fails both comparisons, counts as a fault.
        Count("values", !(roses >= 0.1 && roses <= 10));
        RemoteConfigService::ForgetConfigValues();
    }

    void Count(const std::string& name, bool isFault)
    {
        if (isFault)
            std::printf("%s was taken and can't be read\n", name.c_str());
        faults += isFault;
    }

    Damage damage;
    const std::vector<std::string> tables = Content::List("tables", ".csv");
    const std::vector<const ClassInfo*> settings = AllSettings();
};

int main(int count, char** arguments)
{
    const int texts = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    const int seed = count > 2 ? std::atoi(arguments[2]) : 1;
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "damaged-texts");
    FrameLoop loop;
    World world;
    Reader reader(seed);
    for (int i = 0; i < texts; ++i)
    {
        // One for each text, so that what it holds doesn't grow over a million of them.
        Log::Capture quiet;
        reader.ReadNext();
    }
    std::printf("%d damaged texts were read, %d of them did no harm and were taken, %d faults\n", texts, reader.taken,
                reader.faults);
    return reader.faults > 0;
}
