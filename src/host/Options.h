#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Error.h"
#include "engine/platform/Platform.h"

namespace dorvo {

/// What the program was asked for on its command line.
struct Options {
    std::string content, data, scripts;
    Platform::Kind platform = Platform::Kind::windowsPlayer;
    bool headless = false;
    double step = 0;  // 0: real time
    std::optional<std::int64_t> seed;
    std::int64_t frames = 0;    // 0: until somebody quits
    int width = 0, height = 0;  // 0: what the game wants
    std::string screenshot, input, sdk;
    bool living = false;
    bool help = false;

    /// Fails with a line that says which option is wrong, and why.
    static Options read(const std::vector<std::string>& arguments);
    static const char* helpText();
};

class OptionError : public Error {
public:
    using Error::Error;
};

}  // namespace dorvo
