#pragma once
#include <memory>
#include <string>

#include "engine/object/Math.h"

namespace dorvo {

/// The phone's own player of full-screen movies.
///
/// Until one is installed a stand-in answers. It shows nothing: it logs what it is to play, and returns as late as
/// the native side's file says, `"movie": { "seconds": 12 }`, by moving the clock on.
class MoviePlayer {
public:
    virtual ~MoviePlayer() = default;
    static MoviePlayer& current();
    static void install(std::unique_ptr<MoviePlayer> player);

    enum class Controls { cancelOnTouch, hidden };
    /// Holds the game until the movie is over.
    virtual void play(const std::string& address, Color background, Controls controls) = 0;
    /// The wheel that turns while a movie loads.
    virtual void stopActivityIndicator() = 0;
};

}  // namespace dorvo
