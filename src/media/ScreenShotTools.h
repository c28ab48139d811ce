/*
 * Offers the calls of a screen capture, each of which only reports its own name to the log.
 * Callers get no picture.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Texture2D;

/// Captures the screen.
class ScreenShotTools {
public:
    static ScreenShotTools& Instance() {
        // Made at the first call and shared by all callers from then on.
        static ScreenShotTools tools;
        return tools;
    }
    // The result is null, so a caller must check it before use.
    Ref<Texture2D> getSpecialScreenTex() {
        log::notBuiltYet("ScreenShotTools::getSpecialScreenTex");
        return nullptr;
    }
    void genScreenTex() { log::notBuiltYet("ScreenShotTools::genScreenTex"); }
    void genFullScreenTex() { log::notBuiltYet("ScreenShotTools::genFullScreenTex"); }
    void saveScreenTexFile(const std::string& path, std::int32_t quality, bool toPhoto) {
        log::notBuiltYet("ScreenShotTools::saveScreenTexFile");
    }
    void destoryScreenTex() { log::notBuiltYet("ScreenShotTools::destoryScreenTex"); }
    Rect shotRect;
};

}  // namespace dorvo
