#pragma once
#include <string>

namespace dorvo {

/// Makes single classes known to the scripts, by name, when somebody asks for them. Only in lazy mode. Scripts needn't
/// ask: a class also comes when they name it, or with the first of its objects.
class DorvoLuaBinderOne {
public:
    /// Whether the class is known now. False in spread mode, for ignored names, and for unknown ones, with an error.
    static bool registerCode(const std::string& cls);
    /// The name is refused from now on.
    static void addIgnoreLuaBind(const std::string& cls);
    /// The classes without which the main script can't start.
    static void preBind();
};

}  // namespace dorvo
