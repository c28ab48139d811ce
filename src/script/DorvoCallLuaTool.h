#pragma once
#include "engine/script/ScriptCall.h"

namespace dorvo {

/// The gate through which the framework calls script functions by their dotted global name. Nothing is called before
/// the scripts are ready, after quit, or when there is no such function: then the answer is the empty one. A script
/// error, or an answer of the wrong kind, reaches the caller as a `ScriptError`.
///
///     DorvoCallLuaTool::callLua("DorvoLuaHooks.buttonClick", soundId);
///
/// Numbers, flags, texts, objects and values arrive in the scripts in this order. Owner tags and scene names don't
/// belong here: scripts never see them.
class DorvoCallLuaTool {
public:
    template <class... A>
    static void callLua(std::string_view name, const A&... arguments) {
        if (ScriptCall call(scripts(), name); call) run(call, arguments...);
    }
    template <class... A>
    static bool callLuaReBool(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call && run(call, arguments...).flag();
    }
    /// Empty when nothing was called; none when the scripts answered nil.
    template <class... A>
    static std::optional<std::string> callLuaReStr(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call ? run(call, arguments...).text() : "";
    }
    template <class... A>
    static std::int32_t callLuaReInt(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call ? run(call, arguments...).int32() : 0;
    }
    template <class... A>
    static std::int64_t callLuaReLong(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call ? run(call, arguments...).int64() : 0;
    }
    template <class... A>
    static float callLuaReFloat(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call ? run(call, arguments...).single() : 0;
    }
    /// An object of class `T`; none when the scripts answered nil.
    template <class T, class... A>
    static Ref<T> callLuaReObject(std::string_view name, const A&... arguments) {
        ScriptCall call(scripts(), name);
        return call ? Ref<T>(static_cast<T*>(run(call, arguments...).object(classOf<T>()).behind())) : nullptr;
    }

    /// The function itself; none while nothing may be called, or when there is none.
    static Ref<ScriptFunction> cacheFun(std::string_view name) {
        ScriptState* state = scripts();
        return state ? state->function(name) : nullptr;
    }

    /// Tells the scripts that a callback, which they gave by proxy id, is dropped. Ids from 0 down stand for none.
    static void removeByIdFromCS(std::int32_t pid) {
        if (pid > 0) callLua("LuaDataProxy.removeByIdFromCS", pid);
    }

private:
    /// None while nothing may be called.
    static ScriptState* scripts();
    template <class... A>
    static ScriptCall& run(ScriptCall& call, const A&... arguments) {
        (call.push(arguments), ...);
        call.run();
        return call;
    }
};

}  // namespace dorvo
