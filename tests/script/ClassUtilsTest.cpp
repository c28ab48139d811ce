/*
 * Checks reading and writing of described properties by name, with values converted to the type of
 * the field, and the filling of an object from a script table. Item supplies one field for each
 * conversion of interest, and its starting values differ from the defaults so that a reset can be
 * seen.
 */
#include <gtest/gtest.h>

#include "base/SEncrypt.h"
#include "engine/assets/TextAsset.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"
#include "script/ClassUtils.h"

namespace dorvo {
namespace {

class Item : public Object {
public:
    static void describe(ClassOf<Item>& it) {
        it.extends<Object>();
        it.constructor();
        it.property("count", &Item::count);
        it.property("name", &Item::name);
        it.property("isNew", &Item::isNew);
        it.property("limit", &Item::limit);
        it.property("text", &Item::text);
        it.variable("total", &total);
    }
    std::int32_t count = 1;
    std::string name = "sword";
    bool isNew = true;
    std::optional<std::int32_t> limit = 5;
    Ref<TextAsset> text;
    // Belongs to the class, so it is read through classOf without an object, and the answer is
    // text.
    static inline std::int32_t total = 7;
};

// The text '12' becomes a number, 0 becomes false, and 3.5 becomes text. A null empties the
// optional. An unknown name reads as an empty text, and writing to it is ignored.
TEST(ClassUtilsTest, PropertiesByNameTakeWhatComesNearEnough) {
    Ref<Item> item = create<Item>();
    EXPECT_EQ(ClassUtils::GetValue(*item, "count"), Value(1));
    EXPECT_EQ(ClassUtils::GetValue(*item, "nothing"), Value(""));
    EXPECT_EQ(ClassUtils::GetStaticVariableValue(classOf<Item>(), "total"), "7");
    EXPECT_EQ(ClassUtils::GetStaticVariableValue(classOf<Item>(), "nothing"), "");
    ClassUtils::SetValue(*item, "count", "12");
    ClassUtils::SetValue(*item, "isNew", 0);
    ClassUtils::SetValue(*item, "name", 3.5);
    ClassUtils::SetValue(*item, "limit", nullptr);
    ClassUtils::SetValue(*item, "nothing", 1);
    EXPECT_EQ(item->count, 12);
    EXPECT_FALSE(item->isNew);
    EXPECT_EQ(item->name, "3.5");
    EXPECT_FALSE(item->limit);
    // The asset holds encrypted bytes; passing true makes GetValueReStr return the plain text.
    item->text = create<TextAsset>(SEncrypt::ByteEncrypt(Bytes{'h', 'i'}));
    EXPECT_EQ(ClassUtils::GetValueReStr(*item, "text", true), "hi");
    EXPECT_EQ(ClassUtils::GetValueReStr(*item, "count", false), "12");
}

TEST(ClassUtilsTest, AScriptTableFillsAnObject) {
    Ref<ScriptState> state = create<ScriptState>();
    Ref<ScriptTable> table = state->run("return { count = 4, name = 'bow' }", "=test").as<ScriptTable>();
    Ref<Item> item = create<Item>();
    ClassUtils::PropertyCopyLuaUseData(*table, item);
    EXPECT_EQ(item->count, 4);
    EXPECT_EQ(item->name, "bow");
    // Fields that the table lacks don't keep their values: isNew was true and limit was 5.
    EXPECT_FALSE(item->isNew);
    EXPECT_FALSE(item->limit);
    EXPECT_NE(ClassUtils::ObjectToXml(*item).find("<name>bow</name>"), std::string::npos);
}

}  // namespace
}  // namespace dorvo
