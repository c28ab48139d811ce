/*
 * Turns the configured dispose times into countdowns in frames by multiplying them with the target
 * frame rate.
 */
#include "resources/IlaterDispose.h"

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {

std::int32_t IlaterDispose::shortestCountdown() { return DorvoEngConfig::targetFrameRate * DorvoCore::disposeTime1; }

std::int32_t IlaterDispose::drawCountdown() {
    const std::int32_t end = DorvoEngConfig::targetFrameRate * DorvoCore::disposeTime2;
    // Without room between the two ends the shortest countdown is used. At 30 frames a second and
    // times of 10 and 20, the draw lies between 300 and 600.
    return end > shortestCountdown() ? Random::whole(shortestCountdown(), end) : shortestCountdown();
}

DORVO_CLASS(IlaterDispose);

}  // namespace dorvo
