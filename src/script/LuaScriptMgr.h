#pragma once
#include "engine/scene/Component.h"
#include "engine/script/ScriptCall.h"
#include "script/LuaState.h"

namespace dorvo {

class LuaFileUtils;
class ScriptLooper;

/// The host of the scripts: it makes their state, starts it, calls into it and ends it at quit. There are two script
/// loaders with a state each, and `DorvoCore::useNewLuaLoader` says which one is active; everything here works on that.
class LuaScriptMgr : public Component {
public:
    static void describe(ClassOf<LuaScriptMgr>& it);
    void onCreated() override;
    void onUpdate() override;
    void onQuit() override;
    void onDestroyed() override { Destroy(); }
    void releaseHeld() override;

    // The active state, made when there is none yet. None after quit.
    Ref<LuaState> getLuaState();
    Ref<LuaState> getLuaStateNew();
    lua_State* GetL();
    /// A worker has the state. Starting the scripts fails until it is back, and can be tried again.
    bool isLent() const;
    /// The active state as it is: none when nobody made it, or when there are two.
    LuaState* active() const;

    /// False when it was done before.
    bool Init();
    bool InitNew();
    virtual Ref<LuaFileUtils> InitLoader();
    /// Once: starts the active state and its looper.
    void loadLuas();
    virtual void LoadLuaFiles();
    /// Ends the states. One that a worker still has ends when it comes back.
    void Destroy();

    // Calls of script functions by dotted global name. Without a state or a function of that name nothing happens, and
    // the answer is the empty one. A script error reaches the caller as a `ScriptError`.
    template <class... A>
    void CallLuaFunction(std::string_view name, const A&... arguments) {
        if (ScriptCall call(active(), name); call) {
            (call.push(arguments), ...);
            call.run();
        }
    }
    void CallLuaFunction2(std::string_view name, const Value& argument) { CallLuaFunction(name, argument); }
    std::string CallLuaFunction2(std::string_view name, std::int32_t first, std::int32_t second);
    std::int32_t CallLuaFunction3(std::string_view name);
    Ref<ScriptFunction> GetLuaFunction(const std::string& name);

    // Nothing happens without a state.
    void DoString(std::string_view chunk, const std::string& chunkName);
    void DoFile(const std::string& fileName);
    /// The scripts run their own collection.
    void LuaGC() { CallLuaFunction("DorvoLuaHooks.luagc"); }

    // For script developers, in the editor alone.
    void OpenLuaSocket();
    void OpenZbsDebugger(const std::string& ip);

    // Hand-over points that keep nothing.
    void collectObject(const Ref<Object>& object) {}
    void disposeByDomain(const std::string& domain) {}

    static Ref<LuaScriptMgr> Instance;
    static inline bool luaDestroyBool = false;  // quitting: no state is made any more

protected:
    virtual void OpenLibs();
    virtual void Bind();
    virtual void OnLoadFinished();

private:
    Ref<LuaState> luaState_;
    Ref<LuaState> luaStateNew_;
    Ref<ScriptLooper> loop_;
    bool inited_ = false;
    bool loadLuas_ = false;
};

}  // namespace dorvo
