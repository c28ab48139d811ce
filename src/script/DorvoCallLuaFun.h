#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class DorvoItemRender;
class DorvoScrollTxtBar;

/// Hands freshly made list items and scroll bars to the scripts, whose classes take them over.
class DorvoCallLuaFun {
public:
    // False, without a call, for an item that a script class has already. Each has one from then on, whether the
    // scripts were ready or not. `dataPID` is the proxy id of the item's data.
    static bool registerItemRendererBehaviour(const Ref<DorvoItemRender>& comp, const std::string& itemRendererClassLua,
                                              std::int32_t datIndex, const std::string& bindPop, std::int32_t dataPID);
    static bool registerChatItemRendererBehaviour(const Ref<DorvoItemRender>& comp,
                                                  const std::string& itemRendererClassLua, std::int32_t datIndex,
                                                  const std::string& bindPop, std::int32_t dataPID);
    static void registerScrollBarBehaviour(const Ref<DorvoScrollTxtBar>& comp, const std::string& itemRendererClassLua,
                                           std::int32_t datIndex);
    /// The address of a service, as the scripts know it.
    static std::string getServicesURL(const std::string& key);
};

}  // namespace dorvo
