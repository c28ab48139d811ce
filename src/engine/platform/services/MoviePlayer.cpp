#include "engine/platform/services/MoviePlayer.h"

#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/object/Collections.h"
#include "engine/platform/NativeSide.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

class StandIn : public MoviePlayer {
    void play(const std::string& address, Color, Controls controls) override {
        log::information("movie player: " + secrets::address(address) +
                         (controls == Controls::cancelOnTouch ? ", until a touch" : ""));
        if (double seconds = NativeSide::toldOf("movie")->get("seconds").real(); seconds > 0) Clock::skip(seconds);
    }
    void stopActivityIndicator() override {}
};

std::unique_ptr<MoviePlayer> installed;

}  // namespace

MoviePlayer& MoviePlayer::current() {
    if (!installed) installed = std::make_unique<StandIn>();
    return *installed;
}

void MoviePlayer::install(std::unique_ptr<MoviePlayer> player) { installed = std::move(player); }

}  // namespace dorvo
