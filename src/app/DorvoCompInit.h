#pragma once
#include <string>
#include <vector>

#include "diagnostics/trials/TestRecords.h"

namespace dorvo {

/// The lists of objects whose widgets are due to be set up. They stay empty: each widget sets itself up when it is
/// first used.
class DorvoCompInit {
public:
    DorvoCompInit() = delete;
    static void describe(ClassOf<DorvoCompInit>& it);

    static void initComp() {}

    static inline std::vector<std::string> comps;
    static inline std::vector<compData> initComps;
    static inline std::int32_t init_index = 0, tmp_index = 0;
};

}  // namespace dorvo
