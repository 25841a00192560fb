/*
 * Turns records into JSON and back, and compares the text, the fields or the error message. The
 * records declare their members with FIELDS or VIRTUAL_FIELDS, which WriteJson and ReadJson
 * follow, in the declared order when writing. Everything has a member of each supported kind used
 * here, while Animal, Bird and Zoo show how classes are handled behind pointers to their base. The
 * last tests use JsonValue and JsonWriter directly, without a record.
 */
#include "platform/json/Record.h"

#include <gtest/gtest.h>

namespace {

// An enumerator is written as its number, so Rare becomes 3, but it can be read from its name as
// well. A value without an enumerator, such as 9, gets its digits as its name.
enum class Rarity { Common = 1, Rare = 3 };
ENUMERATORS(Rarity, Common, Rare)

struct KeyAndValue {
    std::string key;
    std::optional<std::string> value;
    FIELDS(KeyAndValue, key, value)
};

struct Everything {
    int64_t id = 0;
    // The default differs from zero so that a null in the JSON, which must leave it alone, can be
    // told from a null read as 0.
    uint8_t level = 7;
    float size = 0.1f;
    double exact = 0;
    bool premium = false;
    Rarity rarity = Rarity::Common;
    std::vector<KeyAndValue> tracks;
    std::map<std::string, int> counts;
    std::map<int, std::string> names;
    std::shared_ptr<KeyAndValue> pointed;
    JsonValue anything;
    FIELDS(Everything, id, level, size, exact, premium, rarity, tracks, counts, names, pointed, ("any.thing", anything))
};

struct Animal : AnyRecord {
    std::string name;
    VIRTUAL_FIELDS(Animal, AnyRecord, name)
};

struct Bird : Animal {
    int wings = 2;
    VIRTUAL_FIELDS(Bird, Animal, wings)
};

// The count comes from a method, so it can be written but there is nothing to read it into: a 7 in
// the text is ignored.
struct Zoo {
    std::shared_ptr<Animal> favourite;
    std::vector<std::shared_ptr<Animal>> others;
    size_t Count() const { return others.size(); }
    FIELDS(Zoo, favourite, others, ("count", Count()))
};

} // namespace

TEST(Record, WritesItsMembersInOrderAndReadsThemBack)
{
    Everything record;
    // The lowest value is a hard case, since its magnitude doesn't fit into int64_t as a positive
    // number.
    record.id = std::numeric_limits<int64_t>::min();
    record.exact = 3;
    record.rarity = Rarity::Rare;
    record.tracks = {{"a", "1"}, {"b", std::nullopt}};
    record.counts = {{"å\"\n", 2}};
    record.names = {{-4, "four"}};
    // The large number is 2^64 - 1, which needs an unsigned type, and "b" stands before "a" to
    // show that the members aren't sorted.
    record.anything = *JsonValue::Parse(R"({"b":18446744073709551615,"a":[-1,1.5,true,null,""]})");
    const std::string text = WriteJson(record);
    EXPECT_EQ(text, R"({"id":-9223372036854775808,"level":7,"size":0.1,"exact":3.0,"premium":false,"rarity":3,)"
                    R"("tracks":[{"key":"a","value":"1"},{"key":"b","value":null}],"counts":{"å\"\n":2},)"
                    R"("names":{"-4":"four"},"pointed":null,)"
                    R"("any.thing":{"b":18446744073709551615,"a":[-1,1.5,true,null,""]}})");
    // Comparing the second text with the first covers every written member without comparing the
    // records themselves.
    EXPECT_EQ(WriteJson(*ReadJson<Everything>(text)), text);
}

TEST(Record, ReadsTextsAsNumbersAndSingleValuesAsLists)
{
    const auto record = *ReadJson<Everything>(R"({"id":"12","exact":1e3,"level":null,"rarity":"Rare","unknown":{},)"
                                              R"("tracks":{"key":5},"pointed":{"key":"k","value":"v"}})");
    EXPECT_EQ(record.id, 12);
    EXPECT_EQ(record.exact, 1000);
    EXPECT_EQ(record.level, 7) << "null has replaced the default";
    EXPECT_EQ(record.rarity, Rarity::Rare);
    ASSERT_EQ(record.tracks.size(), 1u);
    EXPECT_EQ(record.tracks[0].key, "5");
    EXPECT_EQ(record.pointed->value, "v");
    EXPECT_EQ(EnumeratorName(Rarity::Rare), "Rare");
    EXPECT_EQ(EnumeratorName(static_cast<Rarity>(9)), "9");
}

TEST(Record, ErrorsBeginWithThePathOfTheValue)
{
    const std::pair<const char*, const char*> cases[] = {
        {R"({"tracks":[{"key":"a"},{"key":{}}]})", "tracks[1].key: expects a text"},
        {R"({"level":256})", "level: the number is out of range"},
        {R"({"level":-1})", "level: expects a whole number that is not negative"},
        {R"({"id":1.5})", "id: expects a whole number"},
        {R"({"rarity":"Epic"})", "rarity: expects a whole number"},
        {R"({"names":{"x":""}})", "names.x: the name is not a number"},
        {R"([])", "expects an object"},
        {"{\n \"id\": 1,\n}", "parse error at line 3, column 1: "},
        {R"({"id":1e999})", "number overflow"},
        {"", "parse error at line 1, column 1: "},
    };
    for (const auto& [text, message] : cases) {
        std::string error;
        EXPECT_FALSE(ReadJson<Everything>(text, &error)) << text;
        // Only the beginning is compared, so the words that follow the position of a parse error
        // are left open.
        EXPECT_EQ(error.substr(0, std::string(message).size()), message) << error;
    }
}

TEST(Record, IsWrittenAndReadAsItsOwnClassThroughAPointerToItsBase)
{
    std::shared_ptr<Animal> animal = std::make_shared<Bird>();
    animal->name = "wren";
    EXPECT_EQ(WriteJson(animal), R"({"name":"wren","wings":2})");
    EXPECT_EQ(animal->GetRecordName(), "Bird");
    // Reading into an existing record changes only the members that the text has, so the name
    // stays "wren".
    ReadValue(*JsonValue::Parse(R"({"wings":1})"), *animal);
    EXPECT_EQ(WriteJson(animal), R"({"name":"wren","wings":1})");
}

// Here a Bird is created wherever the record has an Animal, except in lists.
TEST(Record, CreatesASubstituteInPlaceOfItsBaseExceptInLists)
{
    const char* const text = R"({"favourite":{"name":"wren"},"others":[{"name":"cat"}],"count":7})";
    RecordSubstitutes substitutes;
    substitutes.Add<Animal, Bird>();
    const RecordSubstitutes::Scope scope(&substitutes);
    EXPECT_EQ(WriteJson(*ReadJson<Zoo>(text)),
              R"({"favourite":{"name":"wren","wings":2},"others":[{"name":"cat"}],"count":1})")
        << "only the favourite has wings, and the count is computed, never read";
}

TEST(JsonValue, FindsMembersAndElements)
{
    const JsonValue json = *JsonValue::Parse(R"({"a":[{"b":"x"},2,-2.0],"a2":null,"twice":1,"twice":2})");
    EXPECT_EQ(json["a"][0]["b"].AsText(), "x");
    EXPECT_EQ(json["a"][2].AsInteger(), -2);
    EXPECT_EQ(json["a"][1].AsText("none"), "none") << "a number was returned as a text";
    EXPECT_TRUE(json["nothing"][7]["b"].IsNull()) << "a value within an absent member isn't null";
    EXPECT_TRUE(json.Has("a2"));
    EXPECT_FALSE(json.Has("a3"));
    // Members are counted from 0 in the order of the text.
    EXPECT_EQ(json.Name(1), "a2");
    EXPECT_EQ(json["twice"].AsInteger(), 2) << "of two members with one name, the last must count";
}

TEST(JsonValue, RefusesDeepNestingAndReplacesBytesThatAreNotUtf8)
{
    std::string error;
    EXPECT_FALSE(JsonValue::Parse(std::string(1'000'000, '['), &error));
    EXPECT_EQ(error, "nested too deeply");
    // Exactly as many levels as the limit must still be accepted.
    EXPECT_TRUE(JsonValue::Parse(std::string(JsonValue::DepthLimit, '[') + std::string(JsonValue::DepthLimit, ']')));
    // The byte 0x01 is valid UTF-8, though a control character, and so has to survive.
    const std::string broken = JsonWriter().Text("a\xff\x01").Take();
    EXPECT_EQ(JsonValue::Parse(broken)->AsText(), "a\xEF\xBF\xBD\x01"); // U+FFFD stands for the invalid byte
}
