/*
 * Registers single classes by name in lazy mode. Two sets shared by all callers steer it: refused
 * names are turned away first, and names already registered are answered without work. `preBind`
 * registers the startup classes and then adds its own refusals.
 */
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
    // The result isn't used: `DorvoInput` goes on even if `InputField` is refused or unknown.
    if (cls == "DorvoInput") registerCode("InputField");
    if (registerd_code.contains(cls)) return true;
    if (cls == "RealTimeVoice") return true;  // gone, and still asked for
    // The alias serves the lookup alone. The set below remembers the name that was asked for.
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

void DorvoLuaBinderOne::preBind() {
    for (const char* cls : {"DorvoLuaIO", "DorvoBaseLua", "DorvoGame", "GameMain"}) registerCode(cls);
    for (const char* cls : {"Animator", "DorvoCheckGroup", "DorvoModelShowComp", "DorvoHBoxExtendScroll"})
        addIgnoreLuaBind(cls);
}

}  // namespace dorvo
