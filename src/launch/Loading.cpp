#include "launch/Loading.h"

#include "app/GameMain.h"
#include "script/DorvoLuaBinder.h"

namespace dorvo {

constinit Ref<Loading> Loading::instance_;

const Ref<Loading>& Loading::Instance() {
    if (!instance_) instance_ = create<Loading>();
    return instance_;
}

void Loading::startGame() {
    if (std::exchange(started_, true)) return;
    GameMain::s_StartupManagerStart = true;
    // The remote configuration decides how classes become known to the scripts. Without one: when they are needed, so
    // that the game starts at once.
    DorvoLuaBinder::flag1 = true;
    GameMain::Instance()->StartLuaLoading();
    GameMain::Instance()->loadMainLua();
}

void Loading::describe(ClassOf<Loading>& it) {
    it.extends<Object>();
    it.variable("instance", &instance_);
}
DORVO_CLASS(Loading);

}  // namespace dorvo
