#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// Joins and lower-cases texts. Main thread only.
class StringConcat {
public:
    using Parts = std::vector<Value>;

    static std::string concat1(const Parts& parts);
    static std::string concat2(const Parts& parts);
    /// Without white space at both ends.
    static std::string concat3(const Parts& parts);
    static std::string_view GarbageFreeString(const std::string& builder) { return builder; }
    static std::string concat5(const Parts& parts);
    /// Joins afresh, too: that is faster than finding a join that was made before.
    static std::string concat6(const Parts& parts) { return concat1(parts); }
    /// Remembers what it lower-cased.
    static std::string ToLower(const std::string& text);
    static std::size_t rememberedCount() { return tolower_cache().size(); }

    static inline bool flag3 = true;  // whether ToLower remembers

private:
    static inline std::string builder;
    static inline std::string my_stringbuilder;
    static std::unordered_map<std::string, std::string>& tolower_cache();
};

}  // namespace dorvo
