/*
 * Runs the loading screen: it moves the bar, writes the texts, turns the background pictures and
 * lets the player choose a download line. Waking wires the widgets to their handlers and hides
 * what belongs to a download until other launch code asks for it. The picture number, its timer
 * and the texture cache live in GameLoading and the chosen line in Loading1, so this screen shares
 * them with code outside it. A tick in the panel is turned into an index, checked against the
 * server's lines, and passed on to Loading as an address.
 */
#include "launch/UILoading.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "core/DorvoEventEnum.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/Collections.h"
#include "engine/object/Finite.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "ui/DorvoUIRoot.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/DorvoText.h"
#include "ui/widgets/DorvoTextArea.h"
#include "ui/widgets/controls/DorvoCheckBox.h"
#include "ui/widgets/controls/DorvoCheckGroup.h"
#include "ui/widgets/controls/DorvoProgressBar.h"
#include "ui/widgets/images/DorvoImage.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Events = DorvoEventEnum;

/// A template may leave any part out.
template <class T>
void setShown(const Ref<T>& part, bool show) {
    if (!part) return;
    // A SceneObject is switched directly, a widget through the object that owns it. The choice has
    // to be made at compile time, since a plain `if` would need both calls to compile for each T.
    if constexpr (std::is_same_v<T, SceneObject>)
        part->setActive(show);
    else
        part->sceneObject().setActive(show);
}

void listen(const Ref<DorvoBehaviour>& part, const char* event, const DorvoEvent::EventCallback& callback) {
    if (part) part->addEventListener(event, callback);
}

/// Each is "label$address".
std::vector<std::string> lines() { return DorvoCore::httpVersion->cdns.value_or(std::vector<std::string>()); }

// Asks the cache first, then the resources: index 2 reads "res/pic/bg_2". Only a texture that was
// found is stored, so a missing picture is looked for again next time and the answer is null.
Ref<Texture2D> picture(std::int32_t index) {
    const std::string key = std::to_string(index);
    Ref<Texture2D> texture = GameLoading::pic_caches->get(key).as<Texture2D>();
    if (!texture) texture = Resources::load<Texture2D>("res/pic/bg_" + key);
    if (texture) GameLoading::pic_caches->set(key, texture);
    return texture;
}

}  // namespace

UILoading::UILoading() = default;
UILoading::~UILoading() = default;

// Null as well while there is no UI root, so a caller has to test the answer.
Ref<UILoading> UILoading::shown() {
    return DorvoUIRoot::Instance() ? DorvoUIRoot::Instance()->getUILoading() : nullptr;
}

void UILoading::myAwake() {
    DorvoBehaviour::myAwake();
    listen(m_progressBar(), Events::onProgressEvent, {this, &UILoading::onPress});
    listen(m_progressBar(), Events::onCompleteEvent, {this, &UILoading::onPress});  // its last step is no progress
    listen(m_btnXianLu(), Events::onClickEvent, {this, &UILoading::onBtnXianLu});
    listen(m_btnClose(), Events::onClickEvent, {this, &UILoading::onClose});
    listen(m_btnLeft(), Events::onClickEvent, {this, &UILoading::onBtnLeftHandle});
    listen(m_btnRight(), Events::onClickEvent, {this, &UILoading::onBtnRightHandle});
    for (std::int32_t i = 0; i < boxCount; ++i) listen(box(i), Events::onChangeEvent, {this, &UILoading::onCB});
    listenerAppEvent(Events::quitGameEvent, {this, &UILoading::onClose}, "UILoading");
    showLineButton(false);
    hideAllCB();
    if (m_txtCurBanBen()) m_txtCurBanBen()->setText("");
    setShown(m_txtDownLoad(), false);
}

void UILoading::onEnd() {
    // To showPicRound a number above 0 means that a round is running. If the old one stayed, no
    // later screen could start its own.
    GameLoading::pic_set_n = 0;  // the timer ends with this
    DorvoBehaviour::onEnd();
}

// Bar and texts -------------------------------------------------------------------------------------------------------

void UILoading::setProgress(float value, bool tween, float time) {
    if (!m_progressBar() || !isFinite(value)) return;  // none of no files
    if (tween) return m_progressBar()->tweenToVal(value, time);
    m_progressBar()->setValue(value);
}

void UILoading::onPress(DorvoEvent&) {
    // The cast cuts and doesn't round: 0.379 is shown as 37%, and 100% appears only when the bar
    // is full.
    const auto percent = static_cast<std::int32_t>(m_progressBar()->value() * 100);
    if (m_txtProgress()) m_txtProgress()->setText(DorvoLang::s40 + std::to_string(percent) + "%");
}

void UILoading::addInfo(const std::string& text, bool stopTween) {
    setShown(m_txtDownLoad(), true);
    if (m_txtProgress()) m_txtProgress()->setText(text);
    // A tween that went on would raise more progress events, and onPress would write its
    // percentage over this text.
    if (stopTween && m_progressBar()) m_progressBar()->stopTween();
}

void UILoading::showBB() {
    const Ref<VersionListVO>& cached = DorvoCore::clientVersion;
    // A negative resource version counts as 0, so "1.2" with -1 reads "1.2.0".
    const std::string version = cached->APPVERSION + "." + std::to_string(std::max(cached->res_v, 0));
    if (m_txtCurBanBen()) m_txtCurBanBen()->setText(DorvoLang::s41 + version);
}

// Pictures ------------------------------------------------------------------------------------------------------------

void UILoading::showBG(bool show, bool pic) {
    trace("showBG", show, pic);
    setShown(m_bg(), show);
    if (!pic) return;
    setShown(m_bg2(), show);
    setShown(m_btnLeft(), show);
    setShown(m_btnRight(), show);
}

void UILoading::showPicture(std::int32_t index) {
    // The upper limit is applied first, so that with a total of 0 the index still ends at 1. At
    // either end the arrow buttons therefore stay where they are, while the timer wraps round.
    GameLoading::pic_index = std::max(std::min(index, GameLoading::pic_total), 1);
    if (m_bg()) m_bg()->setTexture(picture(GameLoading::pic_index));
    showBG(true, true);
}

void UILoading::showPicRound() {
    trace("showPicRound", GameLoading::pic_set_n, GameLoading::pic_total, GameLoading::pic_index);
    if (GameLoading::pic_set_n > 0 || GameLoading::pic_total == 0) return trace("showPicRound1");
    if (GameLoading::pic_index == 1) return trace("showPicRound2");
    showPicture(1);
    trace("showPicRound");
    // The number serves twice: stopPicRound needs it to end the timer, and the test above takes it
    // as the sign of a running round.
    GameLoading::pic_set_n = setInterval({this, &UILoading::drawImage}, GameLoading::pic_time, "UILoading");
}

void UILoading::drawImage(const Arguments&) {
    // With a total of 3 the order is 1, 2, 3, 1.
    showPicture(GameLoading::pic_index < GameLoading::pic_total ? GameLoading::pic_index + 1 : 1);
}

void UILoading::onBtnLeftHandle(DorvoEvent&) { showPicture(GameLoading::pic_index - 1); }
void UILoading::onBtnRightHandle(DorvoEvent&) { showPicture(GameLoading::pic_index + 1); }

void UILoading::stopPicRound() {
    trace("stopPicRound");
    showBG(false, true);
    // The number is reset in the same step, so the test for a running round doesn't hold on to a
    // timer that has ended.
    clearInterval(std::exchange(GameLoading::pic_set_n, 0));
}

void UILoading::clearPicCache() {
    for (auto& [key, cached] : GameLoading::pic_caches->entries)
        if (Ref<Texture2D> texture = cached.as<Texture2D>()) texture->destroy();
    // The old dictionary still holds the destroyed textures. Without a new one, picture() would
    // hand them out again.
    GameLoading::pic_caches = dorvo::create<Dictionary>();
}

// Download lines ------------------------------------------------------------------------------------------------------

Ref<DorvoCheckBox> UILoading::box(std::int32_t index) {
    if (index == 0) return m_DorvoCheckBox1();
    if (index == 1) return m_DorvoCheckBox2();
    return index == 2 ? m_DorvoCheckBox3() : nullptr;
}

void UILoading::showLineButton(bool show) {
    setShown(m_btnXianLu(), show);
    // The panel is opened by this button, so it goes when the button goes. Showing the button
    // leaves the panel as it was.
    if (!show) hideXianLu();
}

bool UILoading::isLineButtonShown() { return m_btnXianLu() && m_btnXianLu()->sceneObject().isActive(); }

void UILoading::hideAllCB() {
    for (std::int32_t i = 0; i < boxCount; ++i) setShown(box(i), false);
}

void UILoading::showCB(std::int32_t index) { setShown(box(index), true); }

void UILoading::hideXianLu() { setShown(m_panelXianLu(), false); }

void UILoading::onBtnXianLu(DorvoEvent&) {
    const std::vector<std::string> all = lines();
    if (all.empty()) return;
    // "A$host" is labelled "A", and a line without the mark is its own label. Lines beyond the
    // third have no box and are passed over.
    for (std::int32_t i = 0; i < std::ssize(all); ++i)
        if (box(i)) box(i)->setLabel(all[i].substr(0, all[i].find('$')));
    RefreshXianLuPanel();
    setShown(m_panelXianLu(), true);
}

/// A box that is ticked by code raises no event, so the download goes on.
void UILoading::RefreshXianLuPanel() {
    // A line in use wins over the choice remembered here. With neither, the first box is ticked
    // but the index stays -1, as nobody has chosen yet.
    if (Loading1::cdn_index >= 0) m_selectIndex = Loading1::cdn_index;
    if (Ref<DorvoCheckBox> current = box(std::max(m_selectIndex, 0))) current->setSelected(true);
}

void UILoading::onCB(DorvoEvent& event) {
    // Only a box that becomes ticked is a choice; losing the tick changes nothing.
    if (!event.data.flag(false)) return;
    for (std::int32_t i = 0; i < boxCount; ++i)
        if (box(i) == event.target.as<DorvoCheckBox>()) m_selectIndex = i;
    resetSelectCDN();
}

void UILoading::resetSelectCDN() {
    const std::vector<std::string> all = lines();
    // There may be fewer lines than boxes: with two lines, index 2 stops here and the download
    // keeps its line.
    if (m_selectIndex < 0 || m_selectIndex >= std::ssize(all)) return;
    Loading1::cdn_index = m_selectIndex;
    const std::string& line = all[m_selectIndex];
    const std::size_t mark = line.find('$');
    // "A$host" passes on "host". The shared index is set before this call, so whatever runs from
    // here already sees the new choice.
    Loading::Instance()->changeDomain(mark == line.npos ? line : line.substr(mark + 1));
}

void UILoading::describe(ClassOf<UILoading>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(UILoading);

}  // namespace dorvo
