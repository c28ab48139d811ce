#include "ui/DorvoClickUI.h"

#include "effects/motions/DorvoMotion.h"
#include "scene/DorvoCameraUtils.h"
#include "ui/DorvoPanel.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {

constinit Ref<DorvoClickUI> DorvoClickUI::instance;

void DorvoClickUI::startLoad() {
    if (std::exchange(inited_, true)) return;
    GuiStatistics::addCommonAtlas("clickAtlas");
    if (panel()) panel()->depth = panel()->sortingOrder = depth_n;
}

void DorvoClickUI::showClick() {
    for (const Ref<DorvoMotion>& motion : swfs) {
        if (!motion || motion->isRunning()) continue;
        motion->setPosition(DorvoCameraUtils::getMousePosInUI());
        motion->depth = depth_n;
        return motion->play();
    }
}

void DorvoClickUI::hideAll() {
    for (const Ref<DorvoMotion>& motion : swfs)
        if (motion) motion->stop();
}

void DorvoClickUI::describe(ClassOf<DorvoClickUI>& it) {
    it.extends<DorvoBehaviour>();
    it.field("swfs", &DorvoClickUI::swfs);
    it.variable("instance", &instance);
}
DORVO_CLASS(DorvoClickUI);

}  // namespace dorvo
