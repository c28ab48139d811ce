/*
 * Holds one string shared program-wide, "ch" until it is overwritten.
 */
#pragma once
#include <string>

namespace dorvo {

class DorvoLocale {
public:
    static inline std::string locale = "ch";
};

}  // namespace dorvo
