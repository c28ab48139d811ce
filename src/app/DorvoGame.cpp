#include "app/DorvoGame.h"

#include "config/DorvoCore.h"

namespace dorvo {

bool DorvoGame::quited = false;

void DorvoGame::onCreated() {
    if (DorvoCore::game) LogError("DorvoGame inited");
    DorvoCore::game = Ref<DorvoGame>(this);
    forceSign = true;
}

void DorvoGame::describe(ClassOf<DorvoGame>& it) {
    it.extends<DorvoBaseLua>();
    it.operation("onCreated", &DorvoGame::onCreated);
    it.variable("quited", &DorvoGame::quited);
}

}  // namespace dorvo
