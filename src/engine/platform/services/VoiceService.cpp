#include "engine/platform/services/VoiceService.h"

#include <utility>

#include "engine/platform/services/VoiceStandIn.h"

namespace dorvo {
namespace {

std::unique_ptr<VoiceService> installed;

}  // namespace

VoiceService& VoiceService::current() {
    if (!installed) install(std::make_unique<VoiceStandIn>());
    return *installed;
}

void VoiceService::install(std::unique_ptr<VoiceService> service) {
    static bool isEndSeenTo = false;
    if (!std::exchange(isEndSeenTo, true)) Object::atEnd([] { installed = nullptr; });  // it may hold lists
    installed = std::move(service);
}

}  // namespace dorvo
