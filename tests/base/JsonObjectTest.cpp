/*
 * Checks reading and writing of JSON: first a reader whose getters convert loosely and answer
 * defaults, then a serializer that writes described objects. The reader tells a missing key, a
 * null and a value of the wrong kind apart, and the tests fix which of them gives a default and
 * which throws. The serializer writes the properties that describe() names, in that order, and
 * puts something empty where a value is null.
 */
#include <gtest/gtest.h>

#include "base/JsonObject.h"
#include "base/JsonSerializer.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

TEST(JsonObjectTest, GettersAnswerDefaults) {
    JsonObject json(R"({"a":"12","b":1.5,"c":"True","d":null,"e":{"x":1},"f":[{"x":2},null],"g":"two","h":[1]})");
    EXPECT_EQ(json.GetInt("a"), 12);
    // Text that isn't a number gives 0 and doesn't throw.
    EXPECT_EQ(json.GetInt("g"), 0);
    EXPECT_EQ(json.GetFloat("b"), 1.5f);
    EXPECT_TRUE(json.GetBool("c"));
    EXPECT_FALSE(json.GetBool("missing"));
    EXPECT_EQ(json.GetString("b") + json.GetString("d") + json.GetString("missing"), "1.5");
    EXPECT_TRUE(json.keyExist("d"));
    // A null stays null here, while a missing key gives an empty dictionary.
    EXPECT_FALSE(json.GetJsonDict("d"));
    EXPECT_TRUE(json.GetJsonDict("missing")->entries.empty());
    EXPECT_EQ(json.GetJsonObject("e")->GetInt("x"), 1);
    EXPECT_EQ(json.GetListJsonObject("f")[0]->GetInt("x"), 2);
    // A null within a list becomes an object without entries, so the positions still match.
    EXPECT_TRUE(json.GetListJsonObject("f")[1]->m_dict->entries.empty());
    EXPECT_TRUE(json.GetListJsonObject("d").empty());
    EXPECT_EQ(json.GetEnum({{"one", 1}, {"two", 2}}, "g"), 2);
    // A missing key gives 0 without a look at the names; a name that is there but unknown throws.
    EXPECT_EQ(json.GetEnum({{"one", 1}}, "missing"), 0);

    EXPECT_THROW(json["missing"], ArgumentError);
    EXPECT_THROW(json.getCmd(), ArgumentError);
    EXPECT_THROW(json.GetJsonDict("a"), FormatError);
    // The element is the number 1, and only objects or null can stand in such a list.
    EXPECT_THROW(json.GetListJsonObject("h"), FormatError);
    EXPECT_THROW(json.GetEnum({{"one", 1}}, "g"), FormatError);
    for (const char* other : {"[1,2]", "{", ""}) EXPECT_EQ(JsonObject(other).Serialize(), "{}") << other;
}

TEST(JsonObjectTest, KeysKeepTheirOrder) {
    // The number is 2 to the power of 53 plus 1, which a double can't hold; it would come back
    // ending in 2.
    JsonObject json(R"({ "b": 1, "a": 9007199254740993 })");
    // Replacing a value keeps the key's place, and a new key goes to the end.
    json.set("b", "two\n");
    json.set("c", true);
    EXPECT_EQ(json.Serialize(), R"({"b":"two\n","a":9007199254740993,"c":true})");
    EXPECT_EQ(json.toText(), "&b = [b, two\n]&a = [a, 9007199254740993]&c = [c, True]");
}

class Inner : public Object {
public:
    static void describe(ClassOf<Inner>& it) { it.property("id", &Inner::id); }
    // Unset, it is written as "" and not left out.
    std::optional<std::string> id;
};

class Record : public Object {
public:
    static void describe(ClassOf<Record>& it) {
        it.property("name", &Record::name);
        it.property("count", &Record::count);
        it.property("on", &Record::on);
        it.property("share", &Record::share);
        it.property("big", &Record::big);
        it.property("urls", &Record::urls);
        it.property("sizes", &Record::sizes);
        it.property("list", &Record::list);
        it.property("inner", &Record::inner);
        it.property("none", &Record::none);
    }
    std::string name = "a\"b";
    std::int32_t count = 3;
    bool on = true;
    double share = 0.5;
    std::int64_t big = 1;  // has no place in the text
    std::vector<std::string> urls{"x", "y"};
    std::vector<std::int32_t> sizes;
    // A list that is null is written as {}, while an empty vector gives [].
    Ref<List> list;
    Ref<Inner> inner = create<Inner>();
    Ref<Inner> none;
};

TEST(JsonSerializerTest, WritesWhatAReaderWithoutNullNeeds) {
    EXPECT_EQ(
        JsonSerializer().Serialize(create<Record>()),
        R"({"name":"a\"b","count":3,"on":true,"share":0.5,"urls":["x","y"],"sizes":[],"list":{},"inner":{"id":""},"none":{}})");
    Ref<Record> numbers = create<Record>();
    numbers->list = create<List>(std::vector<Value>{std::int64_t(9007199254740993), 0.5f, 3});
    // As an element of a list the 64-bit number is written, though the property of that type is
    // left out.
    EXPECT_NE(JsonSerializer().Serialize(numbers).find(R"("list":[9007199254740993,0.5,3])"), std::string::npos);
    EXPECT_EQ(JsonSerializer().Serialize(nullptr), "{}");
    // Reading back isn't supported, even for an empty object.
    EXPECT_THROW(JsonSerializer().Deserialize("{}"), Error);
}

}  // namespace
}  // namespace dorvo
