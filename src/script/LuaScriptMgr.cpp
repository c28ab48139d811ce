/*
 * Makes the script state on first demand, starts it, passes calls into it and closes it at the
 * end. `Init` or `InitNew` prepares the loader and the driver looper; `loadLuas` then goes through
 * `LoadLuaFiles` to `OnLoadFinished`, which starts the state and gives it a looper for its frames.
 * Calls take the state from `active`, which makes none, so they do nothing before one exists. Each
 * loader has a slot of its own, and once both are filled `active` answers none and calls stop.
 */
#include "script/LuaScriptMgr.h"

#include <lua.hpp>

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/files/Files.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptLooper.h"
#include "launch/UILoading.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaConst.h"
#include "script/LuaFileUtils.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {
namespace {

/// On an object of its own: on the UI root, routines would end and frames go unheard whenever that is hidden.
Ref<ScriptLooper> makeLooper(const std::string& name) {
    Ref<SceneObject> object = SceneObject::make(name);
    object->keepAcrossScenes();
    return object->add<ScriptLooper>();
}

}  // namespace

// `constinit` has the pointer null before any dynamic initialisation runs, so static initialisers
// elsewhere can already test it.
constinit Ref<LuaScriptMgr> LuaScriptMgr::Instance;

void LuaScriptMgr::onCreated() {
    Instance = Ref<LuaScriptMgr>(this);
    atEnd([] { DorvoLuaInit::luacacheNew.clear(); });
}

// Both slots fill only when `useNewLuaLoader` changes between two calls of `getLuaState`. From
// then on this logs at each update and hides the loading UI.
void LuaScriptMgr::onUpdate() {
    if (!luaState_ || !luaStateNew_) return;
    DorvoDebug::LogError("luastate mult");
    if (const Ref<DorvoUIRoot>& root = DorvoUIRoot::Instance(); root && root->getUILoading())
        root->getUILoading()->sceneObject().setActive(false);
}

void LuaScriptMgr::onQuit() {
    // Set before `Destroy`, so that a later `getLuaState` can't fill the emptied slot with a fresh
    // state.
    luaDestroyBool = true;
    Destroy();
}

// Only lets go of the references. Closing the states and destroying the loopers' objects is the
// work of `Destroy`.
void LuaScriptMgr::releaseHeld() {
    luaState_ = luaStateNew_ = nullptr;
    loop_ = nullptr;
}

LuaState* LuaScriptMgr::active() const {
    if (luaState_ && luaStateNew_) return nullptr;  // which one is right?
    return (DorvoCore::useNewLuaLoader() ? luaStateNew_ : luaState_).get();
}

Ref<LuaState> LuaScriptMgr::getLuaState() {
    bool isNew = DorvoCore::useNewLuaLoader();
    // A reference to the member, so the assignment below fills the slot itself.
    Ref<LuaState>& state = isNew ? luaStateNew_ : luaState_;
    if (!state && !luaDestroyBool) {
        state = dorvo::create<LuaState>();
        DorvoDebug::Log(isNew ? "getLuaStateNew" : "getLuaState");
    }
    return state;
}
Ref<LuaState> LuaScriptMgr::getLuaStateNew() { return getLuaState(); }

bool LuaScriptMgr::isLent() const { return active() && active()->isLent(); }

lua_State* LuaScriptMgr::GetL() {
    Ref<LuaState> state = getLuaState();
    return state ? state->handle() : nullptr;
}

// Start ---------------------------------------------------------------------------------------------------------------

bool LuaScriptMgr::Init() {
    // `Init` and `InitNew` hand over to each other when the flag isn't theirs, and share
    // `inited_`. So one of them does the work, once, and a later change of loader brings no second
    // round.
    if (DorvoCore::useNewLuaLoader()) return InitNew();
    if (std::exchange(inited_, true)) return false;
    DorvoDebug::Log("lua init");
    InitLoader();
    Bind();
    return true;
}

bool LuaScriptMgr::InitNew() {
    if (!DorvoCore::useNewLuaLoader()) return Init();
    if (std::exchange(inited_, true)) return false;
    DorvoDebug::Log("lua init new");
    InitLoader();
    // The libraries need a state, so it is made here. `Init` leaves that to the first
    // `getLuaState`.
    if (getLuaStateNew()) OpenLibs();
    Bind();
    return true;
}

Ref<LuaFileUtils> LuaScriptMgr::InitLoader() { return LuaFileUtils::Instance(); }

void LuaScriptMgr::OpenLibs() {
    if (LuaConst::openLuaSocket) OpenLuaSocket();
    if (LuaConst::openLuaDebugger) OpenZbsDebugger("127.0.0.1");
}

void LuaScriptMgr::OpenLuaSocket() {
    if (!ToolUtils::isEditor()) return;
    LuaConst::openLuaSocket = true;
    if (lua_State* script = GetL()) preloadSockets(script);
}

void LuaScriptMgr::OpenZbsDebugger(const std::string& ip) {
    if (!ToolUtils::isEditor()) return;
    if (!LuaConst::openLuaSocket) OpenLuaSocket();
    lua_State* script = GetL();
    if (!script || !Files::isFolder(LuaConst::zbsDir())) return;
    // Push and set balance, so the Lua stack ends as it was. The address is merely left in a
    // global for scripts to read.
    lua_pushlstring(script, ip.data(), ip.size());
    lua_setglobal(script, "DebugServerIp");
}

void LuaScriptMgr::Bind() { ScriptLooper::driver = makeLooper("Script routines"); }

void LuaScriptMgr::loadLuas() {
    // Thrown before `loadLuas_` is set, which is what lets a later call try again.
    if (isLent()) throw Error("the scripts can't be loaded while their state is lent to a worker");
    if (!std::exchange(loadLuas_, true)) LoadLuaFiles();
}
void LuaScriptMgr::LoadLuaFiles() { OnLoadFinished(); }

void LuaScriptMgr::OnLoadFinished() {
    if (loop_) return;
    getLuaState();
    // Asked through `active`, since `getLuaState` answers a state even when both slots are filled.
    Ref<LuaState> state = active();
    if (!state) return;
    state->Start();
    // Made after `Start`, so a state whose bootstrap script threw gets no frames.
    loop_ = makeLooper("Script frames");
    loop_->follow(*state);
}

// May run twice, from `onQuit` and from `onDestroyed`. The second run finds the slots and loopers
// empty and does nothing more.
void LuaScriptMgr::Destroy() {
    // Each slot is emptied before its state closes, so whatever runs during `close` no longer
    // finds that state here.
    for (Ref<LuaState>* state : {&luaState_, &luaStateNew_})
        if (Ref<LuaState> ended = std::exchange(*state, nullptr)) ended->close();
    if (loop_) loop_->sceneObject().destroy();
    loop_ = nullptr;
    if (Ref<Component> driver = std::exchange(ScriptLooper::driver, nullptr)) driver->sceneObject().destroy();
    // Last, because this may drop the final reference to the object itself.
    Instance = nullptr;
}

// Calls ---------------------------------------------------------------------------------------------------------------

std::string LuaScriptMgr::CallLuaFunction2(std::string_view name, std::int32_t first, std::int32_t second) {
    ScriptCall call(active(), name);
    if (!call) return {};
    call.push(first);
    call.push(second);
    call.run();
    // A function that answers no text looks the same to the caller as one that doesn't exist.
    return call.text().value_or("");
}

std::int32_t LuaScriptMgr::CallLuaFunction3(std::string_view name) {
    ScriptCall call(active(), name);
    if (!call) return 0;
    call.run();
    // A 0 can be the function's own result or the answer for a missing function.
    return call.int32();
}

Ref<ScriptFunction> LuaScriptMgr::GetLuaFunction(const std::string& name) {
    LuaState* state = active();
    return state ? state->GetFunction(name) : nullptr;
}

void LuaScriptMgr::DoString(std::string_view chunk, const std::string& chunkName) {
    // The local reference holds the state while the chunk runs, even if the chunk leads to
    // `Destroy`.
    if (Ref<LuaState> state = active()) state->DoString(chunk, chunkName);
}
void LuaScriptMgr::DoFile(const std::string& fileName) {
    if (Ref<LuaState> state = active()) state->DoFile(fileName);
}

void LuaScriptMgr::describe(ClassOf<LuaScriptMgr>& it) { it.extends<Component>(); }
DORVO_CLASS(LuaScriptMgr);

}  // namespace dorvo
