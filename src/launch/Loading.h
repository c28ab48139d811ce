#pragma once
#include "launch/Loading1.h"

namespace dorvo {

/// The launch: from the app's start to the first line of the game's scripts.
class Loading : public Object {
public:
    static void describe(ClassOf<Loading>& it);
    static const Ref<Loading>& Instance();

    /// Once. There are no stages yet that fetch configuration and packages, so the game is entered at once.
    void startGame();
    void onLoginUIOK() { log::notBuiltYet("Loading::onLoginUIOK"); }
    static void removeAllCache() { log::notBuiltYet("Loading::removeAllCache"); }

    Ref<Loading1> ld1 = create<Loading1>();
    static inline bool isFirstInstall = false;

private:
    static Ref<Loading> instance_;
    bool started_ = false;
};

}  // namespace dorvo
