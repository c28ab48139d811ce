#pragma once
#include <string>

namespace dorvo {

/// The texts of the framework's own screens, which show before any script runs. Each is named after its key in the
/// string table of the build.
class DorvoLang {
public:
    /// Fills them, once, as the first step of the start.
    static void Init();

    static inline std::string s1, s2, s3, s4, s5, s6, s7, s8, s88, s9, s10, s11, s12, s13, s14, s15, s16, s17, s18;
    static inline std::string s19, s20, s21, s22, s23, s24, s25, s26, s27, s28, s29, s30, s31, s311, s32, s33, s34;
    static inline std::string s35, s36, s37, s38, s39, s40, s41, s89, s90, s91, s92, s200, s77, s203, s204, s703;
    static inline std::string s701, s702, s700;
};

}  // namespace dorvo
