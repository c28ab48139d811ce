/*
 * Logs the links clicked in its text, and at the start passes the font of its sample text to
 * DorvoLuaIO before calling FixBrokenWord. The pointer events it hooks up on waking lead to an
 * empty handler. Listening to links lasts from onEnabled to onDisabled, which share links_.
 */
#include "ui/DorvoGuiPre.h"

#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/DorvoTextLink.h"

namespace dorvo {

void DorvoGuiPre::myAwake() {
    DorvoComponent::myAwake();
    addEventTrigger();
    for (auto name : {DorvoEventEnum::onClickEvent, DorvoEventEnum::onMouseDownEvent, DorvoEventEnum::onMouseUpEvent})
        addEventListener(name, {this, &DorvoGuiPre::onTestClickHandle});
}

void DorvoGuiPre::onStart() {
    // Without the sample text neither the font nor the characters are touched.
    if (!sample()) return;
    DorvoLuaIO::sysFont = sample()->font();
    DorvoUITools::FixBrokenWord();
}

void DorvoGuiPre::onEnabled() {
    links_ = Ref<DorvoTextLink>(sceneObject().get<DorvoTextLink>());
    if (links_) links_->onHrefClick()->add({this, &DorvoGuiPre::OnHrefClick});
}

void DorvoGuiPre::onDisabled() {
    // Matches the listener added in onEnabled by object and method, so enabling again doesn't
    // leave two.
    if (links_) links_->onHrefClick()->remove({this, &DorvoGuiPre::OnHrefClick});
}

void DorvoGuiPre::OnHrefClick(const Value& href) { log::information("点击了 " + href.toText()); }

void DorvoGuiPre::describe(ClassOf<DorvoGuiPre>& it) {
    it.extends<DorvoComponent>();
    it.holds(&DorvoGuiPre::links_);
}
DORVO_CLASS(DorvoGuiPre);

}  // namespace dorvo
