/*
 * Describes a few small classes and records and lets those descriptions do the work: finding a
 * class by name, making an object, calling an operation, reading and writing JSON, copying fields.
 * The DESCRIBE blocks name what takes part, and the tests reach it through ClassRegistry, ClassOf,
 * FromJson and ToJson. A field is both read and written, while a computed member is only written.
 * Faults in the JSON are counted by the ValueReader and logged, and the member keeps its default.
 */
#include "engine/core/class_info.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"

#include <gtest/gtest.h>

// The values are -1, 0, 4, 5 and 16, so the count of 5 is one of names and not of the span between
// them.
ENUM(Grade, None = -1, Bronze, Silver = 4, Gold, Shiny = 1 << 4);
static_assert(MemberCountOf(Grade()) == 5);

struct Stat
{
    int level = 1;
    std::optional<double> bonus;
    static void Describe(Class<Stat>&);
};

class IRanked
{
public:
    virtual ~IRanked() = default;
    virtual int Rank() const = 0;
};

class Person : public Object
{
public:
    static void Describe(Class<Person>&);
    void Rename(std::string to) { name = to; }
    std::string name = "nobody";
    Ref<Person> boss;
};

class Soldier : public Person, public IRanked
{
public:
    static void Describe(Class<Soldier>&);
    int Rank() const override { return stats.size(); }
    void Promote() { grade = Grade::Gold; }
    Grade grade = Grade::Bronze;
    std::map<Grade, Stat> stats;
    std::vector<Ref<Person>> friends;
};

DESCRIBE(Stat)
{
    // The JSON knows this field as "L", whatever the member is called.
    c.Field("L", &Stat::level);
    c.Field("B", &Stat::bonus);
}
DESCRIBE(Person)
{
    // The registry finds this class as "Game.Person"; Soldier has no such line and is found by its
    // bare name.
    c.Namespace("Game");
    FIELDS(name, boss);
    c.Operation("Rename", &Person::Rename);
}
DESCRIBE(Soldier)
{
    // Person's fields are written ahead of Soldier's own, and its operation Rename can be found on
    // a Soldier too.
    c.Extends<Person, IRanked>();
    FIELDS(grade, stats, friends);
    c.Operation("Promote", &Soldier::Promote);
    // The method is called on writing, so two stats give "rank":2 though no member holds that
    // number.
    c.Computed("rank", &Soldier::Rank);
}

TEST(ClassInfo, KnowsItsFamilyAndItsOperations)
{
    const ClassInfo* soldier = ClassRegistry::Find("Soldier");
    ASSERT_TRUE(soldier);
    EXPECT_TRUE(soldier->Is<Person>());
    EXPECT_TRUE(soldier->Is<IRanked>());
    EXPECT_EQ(ClassRegistry::Find("Game.Person"), &ClassOf<Person>());
    Ref<Object> made = soldier->Create();
    EXPECT_EQ(&made->GetClass(), soldier);
    soldier->FindOperation("Promote")->Call(*made, nullptr);
    soldier->FindOperation("Rename")->Call(*made, "Sal");
    EXPECT_EQ(made.As<Soldier>()->grade, Grade::Gold);
    EXPECT_EQ(made.As<Person>()->name, "Sal");
}

TEST(ClassInfo, FieldsReadAndWriteThemselves)
{
    auto soldier = New<Soldier>();
    ValueReader reader;
    // A key may be the enum's name or its number: "4" is Silver. That entry has no "L", so its
    // level stays at the default 1.
    Json json = Json::Parse(R"({"name":"Vera","grade":"Silver","stats":{"Gold":{"L":7,"B":null},"4":{"B":0.5}}})");
    ClassOf<Soldier>().ReadFields(soldier.Get(), json, reader);
    EXPECT_EQ(reader.Problems(), 0);
    EXPECT_EQ(soldier->stats[Grade::Gold].level, 7);
    EXPECT_EQ(soldier->stats[Grade::Silver].level, 1);
    // An enum is written as a number where it is a value and by name where it is a key. Silver
    // precedes Gold because std::map sorts by the enum's value, 4 before 5.
    EXPECT_EQ(
        ClassOf<Soldier>().WriteFields(soldier.Get()).Dump(),
        R"({"name":"Vera","boss":null,"grade":4,"stats":{"Silver":{"L":1,"B":0.5},"Gold":{"L":7,"B":null}},"friends":[],"rank":2})");
}

TEST(ClassInfo, WrongContentIsNamedAndKeepsTheDefault)
{
    Log::Capture log;
    Soldier* soldier = nullptr;
    auto holder = New<Soldier>();
    soldier = holder.Get();
    ValueReader reader;
    // The line breaks give name, grade and hat a line each, which the messages below must show.
    // The five problems are these three and the two levels, both too large for an int.
    Json json = Json::Parse("{\"name\": 5,\n\"grade\": \"Wood\",\n\"hat\": true,\n\"stats\": {\"Gold\": {\"L\": 1e12}, "
                            "\"Silver\": {\"L\": 1e99}}}",
                            "a.json");
    ClassOf<Soldier>().ReadFields(soldier, json, reader);
    EXPECT_EQ(reader.Problems(), 5);
    EXPECT_TRUE(log.Has(Severity::Error, "a.json:1: expected a text, found a number"));
    EXPECT_TRUE(log.Has(Severity::Error, "a.json:2: expected Grade, found 'Wood'"));
    EXPECT_TRUE(log.Has(Severity::Error, "a.json:3: Soldier has no field 'hat'"));
    EXPECT_EQ(soldier->name, "nobody");
    EXPECT_EQ(soldier->stats[Grade::Gold].level, 1);
    EXPECT_EQ(soldier->stats[Grade::Silver].level, 1);
}

TEST(ClassInfo, CopiesPointIntoTheCopy)
{
    struct Pairs : ObjectCopies
    {
        std::map<Object*, Object*> map;
        // What has no copy is returned as it is: a reference to an object outside of the copied
        // set still points there, and null stays null.
        Object* CopyOf(Object* source) const override { return map.count(source) ? map.at(source) : source; }
    } pairs;
    auto inside = New<Soldier>(), insideCopy = New<Soldier>(), outside = New<Soldier>();
    auto source = New<Soldier>(), copy = New<Soldier>();
    pairs.map[inside.Get()] = insideCopy.Get();
    source->boss = outside;
    source->friends = {inside, nullptr};
    ClassOf<Soldier>().CopyFields(copy.Get(), source.Get(), pairs);
    EXPECT_EQ(copy->boss, outside);
    EXPECT_EQ(copy->friends[0], insideCopy);
    ClassOf<Soldier>().ClearReferences(copy.Get());
    EXPECT_FALSE(copy->boss);
}

struct Member
{
    std::string name;
    std::string nickname = "none";
    bool isBoss = false;
    static void Describe(Class<Member>&);
};
struct Family
{
    std::vector<std::shared_ptr<Member>> members;
    static void Describe(Class<Family>&);
};
DESCRIBE(Member)
{
    FIELDS(name);
    // Null is read as an empty text, which replaces the default "none", and an empty text is
    // written as null.
    c.Field("nickname", &Member::nickname, nullWhenEmpty);
    // Bound to a member and not to a method, it is still only written: the true in the JSON below
    // leaves it false.
    c.Computed("isBoss", &Member::isBoss);
}
DESCRIBE(Family)
{
    FIELDS(members);
}

TEST(ClassInfo, SharedRecordsMissingTextsAndMembersThatAreOnlyWritten)
{
    // A null in the list makes no member, so three entries give two and members[0] is the one with
    // the null nickname. The last entry doesn't mention a nickname and keeps "none".
    auto family = FromJson<Family>(Json::Parse(R"({"members":[null,{"nickname":null,"isBoss":true},{"name":"Sal"}]})"));
    ASSERT_EQ(family.members.size(), 2u);
    EXPECT_FALSE(family.members[0]->isBoss);
    EXPECT_EQ(ToJson(family).Dump(), R"({"members":[{"name":"","nickname":null,"isBoss":false},)"
                                     R"({"name":"Sal","nickname":"none","isBoss":false}]})");
}
