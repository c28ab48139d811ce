#pragma once
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Spreads the clean-up of memory over time, so that no frame pays for all of it: the scripts' own collection, the
/// release of assets that nothing uses, and what the engine can give back. The first two wait while a 3D scene shows.
class GC : public Object {
public:
    static void describe(ClassOf<GC>& it);

    /// Once a frame.
    static void startCheck();
    /// 0: everything now; 1: the assets now; any other number: everything after so many frames.
    static void runNow(std::int32_t n);
    /// Releases unused assets: at once, or at every third call. Whether the caller may take it as done.
    static bool resGC(bool force);
    static void gc1();  // the scripts
    static void gc2();  // the engine's memory
    static void gc3();  // the assets

    static bool gc_enabled;
    static std::int32_t luagc_total;  // unforced releases done
    static bool lua_Gc;               // the scripts' collection waits while a scene camera is on
    static bool lua_Gc2;              // assets are released only after a frame in time
    static bool lua_Gc3;              // the scripts' periodic collection happens at all

private:
    static std::int32_t check_n, check_n2, check_n3, update_n, calls_;
};

}  // namespace dorvo
