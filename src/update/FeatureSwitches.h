#pragma once

namespace dorvo {

class VersionListVO;

/// How the server tunes the framework: each number in `func_open` of "clientConf.json" stands for a static somewhere,
/// or is asked for where it counts. "docs/switches.md" says what each does.
class FeatureSwitches {
public:
    /// Sets all of them, whatever they were. Fails, and sets none, when the list holds something that is no number.
    static void apply(VersionListVO& remote);
};

}  // namespace dorvo
