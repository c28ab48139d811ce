#include "script/DorvoLuaBinderOne.h"

#include <set>

#include "core/DorvoDebug.h"
#include "script/DorvoLuaBinder.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

std::set<std::string> ignoreLuaBinds, registerd_code;

/// Classes that are made for the scripts only all at once.
bool isLazy(const std::string& cls) {
    static const std::set<std::string> others{"VoiceChatManager", "AnimationEditor", "TextureDiyManager",
                                              "PinchFacePlayEffect"};
    return !others.contains(cls);
}

}  // namespace

bool DorvoLuaBinderOne::registerCode(const std::string& cls) {
    if (!DorvoLuaBinder::flag1 || ignoreLuaBinds.contains(cls)) return false;
    if (cls == "DorvoInput") registerCode("InputField");
    if (registerd_code.contains(cls)) return true;
    const ClassInfo* info = ClassRegistry::find(cls == "GuideHighlightMask" ? "HighlightMask" : cls);
    if (!info || !isLazy(cls)) {
        DorvoDebug::LogError("not find ", cls);
        return false;
    }
    if (Ref<LuaState> state = LuaScriptMgr::Instance->getLuaStateNew()) state->registerClass(*info);
    registerd_code.insert(cls);
    return true;
}

void DorvoLuaBinderOne::addIgnoreLuaBind(const std::string& cls) { ignoreLuaBinds.insert(cls); }

/// Scripts don't notice that a class wasn't there: it comes when they name it, or with the first of its objects.
void DorvoLuaBinderOne::bindOnDemand(LuaState& state) {
    state.registerWithObjects();
    Ref<ScriptFunction> prepare = state.compile(R"(
        local moduleOf = ...
        Engine = Engine or {}
        setmetatable(Engine, { __index = function(_, name)
            local module = moduleOf(name)
            if module then return rawget(module == "" and _G or _G[module], name) end
        end })
    )", "=bindOnDemand");
    prepare->call({state.native("moduleOf", +[](Value name) -> std::optional<std::string> {
        const ClassInfo* info = ClassRegistry::find(name.text());
        if (!info || ignoreLuaBinds.contains(info->name) || !registerCode(info->name)) return std::nullopt;
        return info->module;
    })});
}

void DorvoLuaBinderOne::preBind() {
    if (Ref<LuaState> state = LuaScriptMgr::Instance->getLuaStateNew()) bindOnDemand(*state);
    for (const char* cls : {"DorvoLuaIO", "DorvoBaseLua", "DorvoGame", "GameMain"}) registerCode(cls);
    for (const char* cls : {"Animator", "DorvoCheckGroup", "DorvoModelShowComp", "DorvoHBoxExtendScroll"})
        addIgnoreLuaBind(cls);
}

}  // namespace dorvo
