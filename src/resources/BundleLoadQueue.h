#pragma once
#include "resources/IDorvoLoader.h"

namespace dorvo {

/// Spreads the steps that block over the frames. There are five lines, and each frame serves the first of each. Who
/// joins a line again goes to its end.
class BundleLoadQueue {
public:
    /// To open a package: `startLoad`.
    static void addLoader(const Ref<IDorvoLoader>& loader) { add(0, loader); }
    /// To take the asset out of it: `laterLoad2`.
    static void addLoader2(const Ref<IDorvoLoader>& loader) { add(1, loader); }
    /// To copy a template: `laterLoad`.
    static void addGameLoader(const Ref<IDorvoLoader>& loader) { add(2, loader); }
    /// To take a named asset out of a package: `__load22`.
    static void addGameLoader2(const Ref<IDorvoLoader>& loader) { add(3, loader); }
    /// To load a built-in resource: `__load23`.
    static void addGameLoader3(const Ref<IDorvoLoader>& loader) { add(4, loader); }
    /// From all five.
    static void removeLoader(const Ref<IDorvoLoader>& loader);

    static void Update();

    static inline bool immCall = false;  // nobody waits: each step runs at once

private:
    static void add(std::size_t line, const Ref<IDorvoLoader>& loader);
};

}  // namespace dorvo
