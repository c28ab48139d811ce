/*
 * Checks the script interface against a catalogue of what scripts are promised. The catalogue is
 * read from a tab-separated file into a map by class, and each entry is then looked up in the
 * class registry and in a started Lua state. Two further tests run small scripts on how callbacks
 * are built and on which class tables offer New.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <sstream>

#include "engine/files/Folders.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"
#include "script/LuaState.h"
#include "support/Paths.h"
#include "support/Script.h"

namespace dorvo {
namespace {

struct Promise {
    std::string kind, name;
};
struct Promised {
    std::string base;
    std::vector<Promise> members;
};

/// What scripts are promised, by class.
std::map<std::string, Promised> catalogue() {
    // A file that can't be opened leaves this map empty, because the first getline fails.
    std::map<std::string, Promised> classes;
    std::ifstream file(testing::dataFolder() + "/script_interface.tsv");
    std::string line;
    std::getline(file, line);  // says what the columns are
    while (std::getline(file, line)) {
        std::istringstream columns(line);
        std::string cls, base, kind, name;
        for (std::string* column : {&cls, &base, &kind, &name}) std::getline(columns, *column, '\t');
        // The base comes from a class's first row; later rows for the same class only add members,
        // as try_emplace leaves an existing entry alone.
        classes.try_emplace(cls, Promised{base}).first->second.members.push_back({kind, name});
    }
    return classes;
}

/// Whether a started state offers it in the class's table.
bool isOffered(LuaState& state, const std::string& table, const ClassInfo& info, const Promise& promise) {
    if (promise.name == "__eq" || promise.name == "__tostring") return true;  // every object has them
    if (promise.kind == "function")
        return state.run("return type(" + table + "['" + promise.name + "']) == 'function'", "=test").flag();
    const Property* property = info.findProperty(promise.name);
    if (!property) property = info.findStatic(promise.name);
    // Both directions count: a readonly promise fails if there is a setter, and a writable one
    // fails if there is none.
    return property && property->setter.operations.empty() == (promise.kind == "readonly");
}

TEST(InterfaceTest, AClassOffersEveryNameThatScriptsArePromised) {
    Folders::set({"/", "/", testing::contentFolder(), "/"});
    registerEngineClasses();
    registerFrameworkClasses();
    Ref<LuaState> state = create<LuaState>();
    for (const ClassInfo* info : ClassRegistry::all()) state->registerClass(*info);

    std::map<std::string, Promised> classes = catalogue();
    // Without this an empty catalogue would pass, since the loop below would check nothing.
    ASSERT_TRUE(classes.contains("DorvoBehaviour")) << "the catalogue is missing";
    for (auto& [cls, promised] : classes) {
        // Keeps what follows the last dot, so "A.B" is looked up as "B". Without a dot, rfind
        // gives npos, and npos + 1 is 0, which keeps the whole name.
        const ClassInfo* info = ClassRegistry::find(cls.substr(cls.rfind('.') + 1));
        std::string missing = info ? "" : " (not in the list of classes)";
        if (info) {
            const ClassInfo* base = ClassRegistry::find(promised.base);
            if (base && !info->isA(*base)) missing += " (its base " + promised.base + ")";
            for (const Promise& promise : promised.members)
                if (!isOffered(*state, cls, *info, promise)) missing += " " + promise.name;
        }
        EXPECT_EQ(missing, "") << cls << " lacks what scripts are promised";
    }
}

TEST(InterfaceTest, EveryCallbackIsMadeOfAFunctionAndPerhapsItsTable) {
    testing::Script script;
    // method is true only if the table arrives as self; plain shows that nothing is put before the
    // 5 when no table is given.
    script("owner = {} function owner.method(self) return self == owner end function plain(x) return x end");
    for (std::string make : {"DorvoEvent.EventCallback", "ResTempData.DataCallback", "UISpriteAnimation.playEnd",
                             "UIEventListener.BaseEvtDelegate", "UIEventListener.BaseEvtDelegateInt",
                             "UIEventListener.PointerEvtDelegate", "UIEventListener.AxisEvtDelegate"}) {
        EXPECT_EQ(script("return " + make + "(owner.method, owner)()"), "True") << make;
        EXPECT_EQ(script("return " + make + "(plain)(5)"), "5") << make;
    }
}

TEST(InterfaceTest, NoClassAnswersNewWithAnObjectOfItsBase) {
    testing::Script script;
    EXPECT_EQ(script("return type(DorvoDyBehaviour.New) .. ' ' .. type(TimeManager.New)"), "function nil");
}

}  // namespace
}  // namespace dorvo
