/*
 * Tests DataProfile by itself, without a manager or a file: typed values under keys, their form in
 * JSON, and the request to save. Values go in through WriteKey or, for entries that WriteKey would
 * never produce, through ReadEntries, which fills the fields from a JSON text as loading does. A
 * bad entry costs that entry and an error in the log, not the profile.
 */
#include "game/state/data_profile.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

#include <gtest/gtest.h>

static Ref<DataProfile> ReadEntries(const char* entries)
{
    auto profile = New<DataProfile>();
    LenientReader reader;
    ClassOf<DataProfile>().ReadFields(profile.Get(), Json::Parse(entries), reader);
    return profile;
}

TEST(DataProfile, ValuesAreReadAsTheTypeTheyWereWrittenAs)
{
    auto profile = New<DataProfile>();
    profile->WriteKey("key", 5);
    // Types are not converted: an int asked for as a float gives the fallback, and the int stays
    // readable.
    EXPECT_EQ(profile->ReadKeyedFloat("key", 1.5f), 1.5f);
    EXPECT_EQ(profile->ReadKeyedInt("key"), 5);
    profile->WriteKey("key", "five");
    // A key holds one value, so the bool replaces the text together with its type.
    profile->WriteKey("key", true);
    EXPECT_EQ(profile->ReadKeyedString("key", "none"), "none");
    EXPECT_TRUE(profile->ReadKeyedBool("key"));
    EXPECT_TRUE(profile->DeleteKey("key"));
    EXPECT_FALSE(profile->ContainsKey("key"));
    EXPECT_THROW(profile->WriteKey("", 1), ArgumentError);
}

TEST(DataProfile, EntriesStandInTheFileAsTexts)
{
    auto profile = New<DataProfile>();
    profile->WriteKey("b", -12);
    profile->WriteKey("a", 0.1f);
    // With overloads for bool and std::string alone, a literal would become a bool, as the
    // language prefers that conversion. Type 2 below shows that it is kept as a text.
    profile->WriteKey("text", "Käse");
    profile->WriteKey("flag", false);
    EXPECT_EQ(ClassOf<DataProfile>().WriteFields(profile.Get()).Dump(),
              R"({"keyedData":[{"key":"b","type":0,"data":"-12"},{"key":"a","type":1,"data":"0.1"},)"
              R"({"key":"text","type":2,"data":"Käse"},{"key":"flag","type":3,"data":"False"}]})");
    profile->ClearKeys();
    // An empty list is written, not left out.
    EXPECT_EQ(ClassOf<DataProfile>().WriteFields(profile.Get()).Dump(), R"({"keyedData":[]})");
}

TEST(DataProfile, BadEntriesAreLeftOut)
{
    Log::Capture log;
    auto profile = ReadEntries(R"({"keyedData":[
        {"key":"int","type":0,"data":" 42 "}, {"key":"int","type":0,"data":"43"}, {"key":"large","type":0,"data":"3000000000"},
        {"key":"float","type":1,"data":"-1.5E3"}, {"key":"comma","type":1,"data":"1,5"},
        {"key":"bool","type":3,"data":" true"}, {"key":"yes","type":3,"data":"yes"},
        {"key":"text","type":2}, {"key":null,"type":2,"data":"x"}, {"key":"later","type":9,"data":"x"}]})");
    // Blanks around a number are allowed, and the first of two equal keys wins over 43. 'large' is
    // dropped because 3000000000 is beyond the 2147483647 of an int.
    EXPECT_EQ(profile->ReadKeyedInt("int"), 42);
    // Exponents are read: -1.5E3 is -1500. A comma does not count as a decimal point.
    EXPECT_EQ(profile->ReadKeyedFloat("float"), -1500);
    EXPECT_TRUE(profile->ReadKeyedBool("bool"));
    // An entry of type text without data is an empty text and no error, so the fallback is not
    // used.
    EXPECT_EQ(profile->ReadKeyedString("text", "none"), "");
    for (const char* key : {"large", "comma", "yes", "later"})
        EXPECT_FALSE(profile->ContainsKey(key)) << key;

    for (const char* error :
         {"DataProfile contains a duplicate key value 'int'. The following value '43' will be dropped in favour of 42",
          "DataProfile failed to parse the data '3000000000' stored under the key 'large' to an integer. Skipping",
          "DataProfile failed to parse the data '1,5' stored under the key 'comma' to a float. Skipping",
          "DataProfile failed to parse the data 'yes' stored under the key 'yes' to a bool. Skipping",
          "DataProfile contains keyed data with a null key value. Skipping",
          "DataProfile contains the keyed data 'later' with an unknown data type 9. Skipping"})
        EXPECT_TRUE(log.Has(Severity::Error, error)) << error;
    // One error for each dropped entry: the second 'int', 'large', 'comma', 'yes', the null key
    // and 'later'.
    EXPECT_EQ(log.Count(Severity::Error), 6);
}

TEST(DataProfile, EveryOwnerIsAskedToSave)
{
    auto profile = New<DataProfile>();
    // Without an owner nothing can be saved, which counts as a failure.
    EXPECT_FALSE(profile->SaveProfile());
    int asked = 0;
    // Only the first call in the whole test answers true.
    profile->OnSaveProfile.emplace_back([&](DataProfile&) { return ++asked == 1; });
    profile->OnSaveProfile.emplace_back([&](DataProfile&) { return ++asked == 1; });
    // One owner that saved is enough for success, but the second is asked all the same. The next
    // save makes calls 3 and 4, both answer false, and so does the profile.
    EXPECT_TRUE(profile->SaveProfile());
    EXPECT_EQ(asked, 2);
    EXPECT_FALSE(profile->SaveProfile());
}
