#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace dorvo {

/// The named layers that renderers are sorted by, before their sorting order counts.
class SortingLayers {
public:
    /// Back to front. Whatever isn't named among them lies where "Default" does.
    static void setNames(std::vector<std::string> names);
    static int rank(std::string_view name);
};

}  // namespace dorvo
