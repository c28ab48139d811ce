/*
 * Measures the program and its scripts, and draws the result as an overlay. onUpdate drives it
 * all: it renews memory and objects_n at intervals, then lets draw show the corner button and, if
 * that is open, the window of drawlog. With a ProfilerUpload present the counters are sent there
 * instead of being drawn. getGUIStr mixes both sorts of figures: memory and objects_n are as old
 * as the last measurement, the others are read at the call.
 */
#include "diagnostics/ProfilerPanel.h"

#include <set>

#include "base/FrameRate.h"
#include "base/StringConcat.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoTimeUtils.h"
#include "core/EventDispatcher.h"
#include "core/GC.h"
#include "core/TimeManager.h"
#include "core/WriteLog.h"
#include "diagnostics/ProfilerRecord.h"
#include "diagnostics/ProfilerUpload.h"
#include "engine/drawing/Camera.h"
#include "engine/object/Text.h"
#include "engine/panels/Panel.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/time/Profiler.h"
#include "net/download/DownloadThreadPool.h"
#include "net/messages/ByteArrayBuffer.h"
#include "net/messages/ByteDataBase.h"
#include "net/socket/DorvoSocketManager.h"
#include "resources/BundleLoadQueue.h"
#include "resources/ResManager.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"
#include "services/DorvoLuaIO.h"
#include "services/NetUtils.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"

namespace dorvo {
namespace {

/// "name:1/2/3"
std::string line(const char* name, std::initializer_list<Value> values) {
    std::string text = name;
    // The first value is recognised by its address, not by what it holds, so equal values don't
    // confuse the separators. Without values only the name remains.
    for (const Value& value : values) text += (&value == values.begin() ? ":" : "/") + value.toText();
    return text;
}

// A camera that doesn't exist counts as off.
bool isOn(const Ref<Camera>& camera) { return camera && camera->isEnabled(); }

// Counts direct children only. A missing interface root or container gives 0, the same as an empty
// one.
std::int32_t childrenOf(const std::string& container) {
    Ref<Transform> found = DorvoCore::uiRoot ? DorvoCore::uiRoot->transform().find(container) : nullptr;
    return found ? found->childCount() : 0;
}

}  // namespace

// constinit has it set up at compile time, so it doesn't depend on the order in which the statics
// of other source files are initialised.
constinit Ref<ProfilerPanel> ProfilerPanel::profile;

// What it knows -------------------------------------------------------------------------------------------------------

std::vector<std::string> ProfilerPanel::getGUIStr() const {
    // memory has to stay first: drawlog leaves out the first entry because the button already
    // shows it. A line put before it would vanish from the window.
    return {
        line("memory", {memory}),
        line("framerate", {FrameRate::measured()}),
        line("targetFrameRate", {DorvoEngConfig::targetFrameRate}),
        line("timeScale", {float(Clock::scale()), EventDispatcherCache::getCount(), StringConcat::rememberedCount(),
                           ByteDataBase::getTotal()}),
        line("getMin", {DorvoTimeUtils::getMin()}),
        line("camera", {isOn(DorvoCore::battleMiddleCam), isOn(DorvoCore::popSceneCam)}),
        line("renderCams", {getRenderCams()}),
        line("luagc", {GC::luagc_total}),
        line("timeCount", {TimeManager::Instance()->liveCount()}),
        line("resAssets", {ResManager::resAssets.size()}),
        line("immCall", {BundleLoadQueue::immCall, ResManager::laterDisposeResBool}),
        line("objects", {objects_n}),
        line("behs", {DorvoBehaviourCache::monos.size()}),
        line("gc_enabled", {GC::gc_enabled}),
        line("renderLevel", {DorvoCore::renderLevel}),
        line("task", {TaskManager::playingTask}),
        line("thread", {DownloadThreadPool::getIdleThread(), DownloadThreadPool::downs.size()}),
        line("ByteArray", {ByteArrayBuffer::idleCount(), DorvoSocketManager::cacheRecSockets.size(),
                           DorvoSocketManager::cacheSendSockets.size()}),
        line("lua out", {DorvoLuaIO::profilerLuaStr}),
        line("uiChilds", {DorvoUITools::sceneobjectTotal}),
        line("popTr", {childrenOf("popwinContainer"), childrenOf("topContainer"), childrenOf("confirmPopContainer")}),
    };
}

std::vector<std::string> ProfilerPanel::getCurrentHierarchy() {
    std::set<std::string> names;
    for (const Ref<SceneObject>& root : World::roots()) names.insert(root->name());
    return {names.begin(), names.end()};
}

std::int32_t ProfilerPanel::getRenderCams() {
    // Each answer adds 0 or 1, so two enabled cameras out of three give 2.
    return isOn(DorvoCore::renderCam1) + isOn(DorvoCore::renderCam2) + isOn(DorvoCore::renderCam3);
}

// Without running scripts it returns early and leaves the old figures. At the beginning memory
// then stays empty, which makes onUpdate try again in each frame.
void ProfilerPanel::measureMemory() {
    LuaState* scripts = LuaScriptMgr::Instance ? LuaScriptMgr::Instance->active() : nullptr;
    if (!scripts || !DorvoEngConfig::scriptsStarted) return;
    // The shift by 20 divides by 1,048,576 and drops the remainder: 300,000,000 bytes read as 286.
    memory = text::of(Profiler::allocatedBytes() >> 20) + "/" +
             std::to_string(DorvoCallLuaTool::callLuaReInt("LuaToolUtils.getMem"));
    objects_n = static_cast<std::int32_t>(scripts->heldObjects().size());
}

// The detour through text filters out fractions: 0.5 becomes "50" and is stored, while a text such
// as "12.3" is no whole number and leaves the previous value standing.
void ProfilerPanel::onPress(float progress) {
    if (std::optional<std::int32_t> percent = text::to<std::int32_t>(text::of(progress * 100)))
        uploadProValue = *percent;
}

void ProfilerPanel::hideObj(const std::string& path) {
    Ref<SceneObject> object = SceneObject::find(path);
    if (!object) object = SceneObject::find(path + " ");
    if (object) object->setActive(false);
}

// What it shows -------------------------------------------------------------------------------------------------------

void ProfilerPanel::onUpdate() {
    // Counts frames, not time: at a target of 30 it measures every 60th frame, about two seconds
    // if the target is met and longer if not. A target of zero or less measures in each frame. The
    // wider type keeps the doubling from overflowing.
    if (++UpdateGameInfo_n >= 2 * std::int64_t(DorvoEngConfig::targetFrameRate)) {
        UpdateGameInfo_n = 0;
        measureMemory();
    } else if (memory.empty()) {
        measureMemory();  // as soon as there are scripts
    }
    if (isDrawn) draw();
}

void ProfilerPanel::draw() {
    Panel corner({10, 10, 100, 100});
    cpu = corner.toggle(cpu, "cpu", 50);
    // Set again at each drawing, so a value given to it elsewhere lasts only until the next one.
    // To change it while the overlay is drawn, change cpu.
    DorvoDebug::enabled = !cpu;
    // A click flips the window between open and closed; without one the xor changes nothing.
    showPanel ^= corner.button(memory + "/" + std::to_string(FrameRate::measured()), 100);
    if (showPanel) drawlog();
    // Counts drawn frames and acts on the 100th, the 200th and so on. If there is no interface
    // root just then, it waits for the next hundredth.
    if (++draw_n % 100 == 0 && DorvoCore::uiRoot) DorvoUITools::statisticsSceneObject(DorvoCore::uiRoot->owner());
}

void ProfilerPanel::drawlog() {
    Panel window(windowRect, "log");
    window.color = {1, 0.25f, 0.25f, 1};
    window.fontSize = 20;
    Ref<ProfilerUpload> sender = ProfilerUpload::instance;
    // With a sender the window shows no counters, as they are sent below. On a phone without one
    // they are neither drawn nor sent.
    if (!sender && !ToolUtils::isPhone()) {
        std::vector<std::string> lines = getGUIStr();
        for (std::size_t i = 1; i < lines.size(); ++i) window.label(lines[i]);  // the first stands on the button
    }
    // The increment comes first in the condition, so frames with the window open count even while
    // there is no sender. Messages then go out at every 30th.
    if (++dragLog_n % 30 == 0 && sender) {
        sender->sendMsg(ProfilerUpload::counters, getGUIStr());
        sender->sendMsg(ProfilerUpload::roots, getCurrentHierarchy());
    }
    drawButtons(window);
    window.label(line("upload", {uploadProValue}));
}

void ProfilerPanel::drawButtons(Panel& window) {
    auto isClicked = [&](const char* text) { return window.button(text, 100, 50); };
    window.beginRow();
    if (isClicked("gc")) {
        GC::runNow(0);
        DorvoCallLuaTool::callLua("DorvoLuaHooks.leftBtnClick2");
        ByteDataBase::log();
    }
    if (isClicked("disabled")) switchOff();
    window.endRow();
    window.beginRow();
    if (isClicked("upload")) {
        // Set before the upload begins, so that onPress hears its progress from the first report
        // on.
        NetUtils::mCachedCallback = &ProfilerPanel::onPress;
        NetUtils::uploadLog(false);
    }
    // A click during a recording finds the component already there and starts no second one.
    if (isClicked("profier")) getOrAdd<ProfilerRecord>(sceneObject());
    window.endRow();
}

// Disabling the panel is what makes the first line last: a further draw would set the log back to
// !cpu.
void ProfilerPanel::switchOff() {
    DorvoDebug::enabled = false;
    setEnabled(false);
    WriteLog::unRegisterLogCallback();
}

// Unlike getCurrentHierarchy, it keeps the order of the roots and repeats names that occur more
// than once.
void ProfilerPanel::printTopUI(Panel& window) {
    window.color = {1, 1, 1, 1};
    window.fontSize = 15;
    for (const Ref<SceneObject>& root : World::roots()) window.label(root->name());
}

void ProfilerPanel::describe(ClassOf<ProfilerPanel>& it) {
    it.extends<Component>();
    it.variable("profile", &ProfilerPanel::profile);
    it.variable("isDrawn", &ProfilerPanel::isDrawn);
    it.variable("uploadProValue", &ProfilerPanel::uploadProValue);
    it.variable("windowRect", &ProfilerPanel::windowRect);
    it.staticProperty("framerate", &FrameRate::measured);
    it.function("getFps", &FrameRate::current);
    it.function("getCurrentHierarchy", &ProfilerPanel::getCurrentHierarchy);
    it.function("getRenderCams", &ProfilerPanel::getRenderCams);
    it.function("hideObj", &ProfilerPanel::hideObj);
    it.function("onPress", &ProfilerPanel::onPress);
    it.operation("getGUIStr", &ProfilerPanel::getGUIStr);
    it.property("cpu", &ProfilerPanel::cpu);
    it.property("showPanel", &ProfilerPanel::showPanel);
    it.readOnly("memory", &ProfilerPanel::memory);
    it.readOnly("objects_n", &ProfilerPanel::objects_n);
}
DORVO_CLASS(ProfilerPanel);

}  // namespace dorvo
