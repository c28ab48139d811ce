/*
 * Collects counters from the managers and the scripts as sections with headings, and flattens them
 * into lines. getInfos joins a few of them into one text, which profile passes on to a script;
 * gameInfo gathers many more and writes them to the file that dumpPath chooses. There is no state
 * here but the two paths, so the figures are read afresh at each call.
 */
#include "diagnostics/PrintProfile.h"

#include "app/DorvoGame.h"
#include "base/DorvoIO.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoTimeUtils.h"
#include "core/EventDispatcher.h"
#include "core/TimeManager.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "resources/ResManager.h"
#include "resources/loading/BundleGroupLoaderTask.h"
#include "scene/DorvoCamera.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {
namespace {

using Lines = std::vector<std::string>;

struct Section {
    std::string heading;
    Lines lines;
};

// A heading is kept even when its section has no lines, so a source that answered nothing still
// shows.
Lines linesOf(const std::vector<Section>& sections) {
    Lines all;
    for (const Section& section : sections) {
        all.push_back(section.heading);
        all.insert(all.end(), section.lines.begin(), section.lines.end());
    }
    return all;
}

// An answer of "a@b" gives the two lines "a" and "b".
Lines fromScript(std::string_view function) {
    return text::split(DorvoCallLuaTool::callLuaReStr(function).value_or(""), "@");
}

std::string waitingForDisposal() { return "DorvoBehaviourCache:" + std::to_string(DorvoBehaviourCache::monos.size()); }

// Both the game and its dispatcher may be null; the section then has no lines.
Lines appListeners() {
    return DorvoCore::game && DorvoCore::game->eventDis ? DorvoCore::game->eventDis->logs() : Lines();
}

// Lists the direct children of the object "sound", not what lies below them. Without that object
// there are no names.
Lines sounds() {
    Lines names;
    if (Ref<SceneObject> holder = SceneObject::find("sound"))
        for (std::int32_t i = 0; i < holder->transform().childCount(); ++i)
            names.push_back(holder->transform().child(i)->sceneObject().name());
    return names;
}

// In an editor, a dump at 14:05:09 goes to "gameInfo_14_05_09.txt". The name holds no date, so a
// dump at the same second of another day gets the same name.
std::string dumpPath() {
    if (!Platform::isEditor())
        return PrintProfile::file.empty() ? Folders::persistentData() + "/gameInfo.txt" : PrintProfile::file;
    const std::string& folder = PrintProfile::folder.empty() ? Folders::persistentData() : PrintProfile::folder;
    return folder + "/gameInfo_" + DorvoTimeUtils::getFormat(Clock::localTicks(), "HH_mm_ss") + ".txt";
}

}  // namespace

std::string PrintProfile::getInfos() {
    Lines lines = linesOf({
        {waitingForDisposal(), {}},
        {"----- LuaScriptMgr --- ", {}},
        {"----- LuaDataProxy ----- ", fromScript("LuaDataProxy.log")},
        {"------ DorvoBehaviourManagerLua ------ ", fromScript("DorvoBehaviourManagerLua.Log")},
    });
    // The fixed headings above guarantee a first line. Each further line brings its break in
    // front, so the text doesn't end with one.
    std::string dump = lines.front();
    for (std::size_t i = 1; i < lines.size(); ++i) dump += "\n" + lines[i];
    return dump;
}

void PrintProfile::profile() { DorvoCallLuaTool::callLua("DorvoLuaHooks.showProfiler", getInfos()); }

void PrintProfile::gameInfo() {
    const Ref<ProfilerPanel>& panel = ProfilerPanel::profile;
    // The panel is null until a ProfilerPanel has started. The first section is then only the
    // heading with the time.
    std::vector<Section> sections{{DorvoTimeUtils::getNowFormat("/"), panel ? panel->getGUIStr() : Lines()},
                                  {waitingForDisposal(), {}}};
    // Sections appear in the file in the order of these calls. The lines are taken by value and
    // moved, so a list just made isn't copied.
    auto add = [&](const std::string& title, Lines lines) {
        sections.push_back({"----------------- " + title + "-------------- ", std::move(lines)});
    };
    add("LuaScriptMgr ", {});
    add("ResManager ", ResManager::log());
    add("BundleGroupLoaderTask ", BundleGroupLoaderTask::logs());
    add("cache ", fromScript("DorvoCacheLua.logs"));
    add("theme ", GuiStatistics::logs());
    add("Time ", TimeManager::Instance()->logs());
    add("Time in lua ", fromScript("FrameManager.logs"));
    add("FrameManager in lua ", fromScript("FrameManager.logsf"));
    add("event ", appListeners());
    add("event in lua", fromScript("DorvoCoreConfig.logs"));
    add("camera ", DorvoCamera::logCache());
    add("LuaDataProxy ", fromScript("LuaDataProxy.log"));
    add("DorvoBehaviourManagerLua ", fromScript("DorvoBehaviourManagerLua.Log"));
    add("DorvoPopwinManagerLua ", fromScript("DorvoPopwinManagerLua.Log"));
    add("sound ", sounds());
    DorvoIO::writeLines(linesOf(sections), dumpPath());
    // Follows the writing, so the dump is already done when the folder opens.
    if (Platform::isWindowsPlayer()) DorvoIO::openFole(Folders::persistentData());
}

void PrintProfile::describe(ClassOf<PrintProfile>& it) {
    it.function("getInfos", &PrintProfile::getInfos);
    it.function("profile", &PrintProfile::profile);
    it.function("gameInfo", &PrintProfile::gameInfo);
    it.variable("file", &PrintProfile::file);
    it.variable("folder", &PrintProfile::folder);
    // These names are registered with functions that do nothing, so that a script calling them
    // still finds a function. The plus turns the lambda into a plain function pointer.
    for (const char* idle : {"objects", "memberCache", "luafunc", "luabase"}) it.function(idle, +[] {});
}
DORVO_CLASS(PrintProfile);

}  // namespace dorvo
