/*
 * Shows how the download of an expansion stands. Each state comes as one line of text, which
 * Progress takes apart; present() then shows either the speed and the bar or a failure with the
 * buttons that fit it. A stage can also bring up a failure of its own through offerAnotherCheck(),
 * which takes the same path.
 */
#include "launch/ObbDownloadPopup.h"

#include <cmath>

#include "core/DorvoEventEnum.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/ui/Text.h"
#include "launch/Loading.h"
#include "sdk/SDKEventManager.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/controls/DorvoProgressBar.h"

namespace dorvo {
namespace {

constexpr std::int32_t downloadError = -1;  // the one failure that brings no message
constexpr std::int32_t downloadFailed = -19;

// This and the two helpers below accept a missing widget and then do nothing.
void say(const Ref<Text>& place, const std::string& words) {
    if (place) place->setText(words);
}

void offer(const Ref<DorvoButton>& button, bool isOffered) {
    if (button) button->sceneObject().setActive(isOffered);
}

void listen(const Ref<DorvoButton>& button, const DorvoEvent::EventCallback& onClick) {
    if (!button) return;
    button->setRaycastTarget(true);
    button->addEventListener(DorvoEventEnum::onClickEvent, onClick);
}

}  // namespace

ObbDownloadPopup::Progress::Progress(const std::string& line) {
    std::vector<std::string> fields = text::split(line, "|");
    // Short lines are padded with empty fields, so the indexes below exist even for an empty line.
    fields.resize(7);
    speed = fields[2];
    percentText = text::replace(fields[3], "%", "");
    message = fields[4];
    // "a|b|512.7|40%|x" gives speed "512.7" and percent 40. Failures come in the same field as
    // negative numbers, and text that is no number counts as 0, thus as progress.
    percent = text::to<std::int32_t>(percentText).value_or(0);
}

bool ObbDownloadPopup::Progress::canBeRepeated() const {
    return percent == downloadFailed || percent == -16 || percent == -15;
}

bool ObbDownloadPopup::Progress::isFailure() const {
    return canBeRepeated() || percent == -18 || percent == -17 || percent == -100 || percent == downloadError;
}

ObbDownloadPopup::ObbDownloadPopup() = default;
ObbDownloadPopup::~ObbDownloadPopup() = default;

void ObbDownloadPopup::myAwake() {
    DorvoBehaviour::myAwake();
    listen(btnui(), {this, &ObbDownloadPopup::onQuitButton});
    listen(btnui2(), {this, &ObbDownloadPopup::onCheckAgain});
    listen(btnui3(), {this, &ObbDownloadPopup::onQuitButton});
}

void ObbDownloadPopup::present(const Progress& progress) {
    sceneObject().setActive(true);
    // A final failure offers this button alone, a repeatable one offers the other two, and running
    // progress offers none.
    offer(btnui(), progress.isFailure() && !progress.canBeRepeated());
    offer(btnui2(), progress.canBeRepeated());
    offer(btnui3(), progress.canBeRepeated());
    if (progress.isFailure()) return say(pretxt(), progress.percent == downloadError ? strErrorTips : progress.message);

    // "512.7" is shown as 512k/s; a speed that can't be read leaves the former words standing.
    if (std::optional<double> speed = text::to<double>(progress.speed))
        say(pretxt(), "downloading ... " + text::of(std::floor(*speed)) + "k/s");
    // The bar runs from 0 to 1: 40 becomes 0.4.
    if (progressBar() && Loading::getProgressBool()) progressBar()->setValue(progress.percent / 100.0f);
    say(txtprogress(), progress.percentText + "%");
}

void ObbDownloadPopup::offerAnotherCheck(const std::string& reason) {
    // The empty line gives empty fields; the code set next is a repeatable one, so the button for
    // another check appears with the reason.
    Progress failure("");
    failure.percent = downloadFailed;
    failure.message = reason;
    present(failure);
}

void ObbDownloadPopup::onQuitButton(DorvoEvent&) {
    trace("qqqqqqqqqqqq");
    World::quit();
}

void ObbDownloadPopup::onCheckAgain(DorvoEvent&) { Tolvane::SDKEventManager::DoCheckObb(); }

void ObbDownloadPopup::describe(ClassOf<ObbDownloadPopup>& it) {
    it.extends<DorvoBehaviour>();
    it.field("strErrorTips", &ObbDownloadPopup::strErrorTips);
}
DORVO_CLASS(ObbDownloadPopup);

}  // namespace dorvo
