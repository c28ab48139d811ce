#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/files/Folders.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"
#include "script/LuaState.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

// Classes that stand for their neighbours but aren't complete yet. Take one off as soon as it is: the test says when.
const std::set<std::string> begun{"DorvoCamera", "DorvoComponent", "DorvoCore", "DorvoPanel", "DorvoSocketManager",
                                  "DorvoUITools", "GameuiPanel", "ResTempData", "SDK", "SpriteMeshMask",
                                  "VersionListVO"};

struct Promise {
    std::string kind, name;
};

/// What scripts are promised, by class.
std::map<std::string, std::vector<Promise>> catalogue() {
    std::map<std::string, std::vector<Promise>> classes;
    std::ifstream file(testing::dataFolder() + "/script_interface.tsv");
    for (std::string line; std::getline(file, line);) {
        std::istringstream columns(line);
        std::string part, cls, base, kind, name;
        for (std::string* column : {&part, &cls, &base, &kind, &name}) std::getline(columns, *column, '\t');
        classes[cls].push_back({kind, name});
    }
    return classes;
}

/// Whether a started state offers it.
bool isOffered(LuaState& state, const ClassInfo& info, const Promise& promise) {
    if (promise.name == "__eq" || promise.name == "__tostring") return true;  // every object has them
    if (promise.kind == "function") {
        std::string table = (info.module.empty() ? "" : info.module + ".") + info.name;
        return state.run("return type(" + table + "['" + promise.name + "']) == 'function'", "=test").flag();
    }
    const Property* property = info.findProperty(promise.name);
    if (!property) property = info.findStatic(promise.name);
    return property && property->setter.operations.empty() == (promise.kind == "readonly");
}

TEST(InterfaceTest, AClassOffersEveryNameThatScriptsArePromised) {
    Folders::set({"/", "/", testing::contentFolder(), "/"});
    registerEngineClasses();
    registerFrameworkClasses();
    Ref<LuaState> state = create<LuaState>();
    for (const ClassInfo* info : ClassRegistry::all()) state->registerClass(*info);

    std::string absent;
    for (auto& [cls, promises] : catalogue()) {
        const ClassInfo* info = ClassRegistry::find(cls);
        std::string missing;
        if (info)
            for (const Promise& promise : promises)
                if (!isOffered(*state, *info, promise)) missing += " " + promise.name;
        if (!info) absent += " " + cls;
        else if (begun.contains(cls)) EXPECT_NE(missing, "") << cls << " is complete now: take it off the list above";
        else EXPECT_EQ(missing, "") << cls << " lacks what the catalogue promises";
    }
    if (!absent.empty()) std::cout << "not there yet:" << absent << "\n";
}

}  // namespace
}  // namespace dorvo
