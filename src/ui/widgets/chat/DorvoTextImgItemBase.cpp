/*
 * Lays a message out row by row with one cursor, `positionX` and `positionY`, which text and faces
 * share. `setMsg` clears the last message, cuts the new one into pieces and places them until
 * `maxLine` is reached; both kinds of piece reach the next row through `wrap`. Labels and faces
 * come from the idle lists, and the next `resetUI` puts them back, so a template is instantiated
 * only when its list is empty.
 */
#include "ui/widgets/chat/DorvoTextImgItemBase.h"

#include "core/DorvoEventEnum.h"
#include "effects/motions/DorvoMotion.h"
#include "engine/object/Text.h"
#include "engine/ui/Text.h"
#include "resources/DorvoLoader.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/DorvoText.h"
#include "ui/widgets/chat/ChatFaceManager.h"
#include "ui/widgets/chat/ChatMarkup.h"

namespace dorvo {
namespace {

constexpr std::int32_t tightening = 8;  // lines of text stand closer than rows with faces
constexpr float faceLift = 3;
constexpr std::int32_t faceFps = 15;

// Space, tab to carriage return, and the ideographic space. `fillLine` may swallow these at the
// end of a line.
bool isBlank(char32_t character) {
    return character == ' ' || (character >= '\t' && character <= '\r') || character == 0x3000;
}

/// Half of a pair shows as the replacement character, and must be measured as that.
char32_t nextCharacter(std::string_view text, std::size_t& position) {
    const char32_t character = text::next(text, position);
    return character >= 0xd800 && character < 0xe000 ? 0xfffd : character;
}

void putAway(SceneObject& object) {
    object.rectTransform()->setAnchoredPosition(Vector2(0));
    if (auto* motion = object.get<DorvoMotion>()) motion->stop();
    object.setActive(false);
}

bool isGone(const Ref<SceneObject>& object) { return !object || object->isDying(); }
bool isGone(const Ref<Text>& label) { return !label || isGone(label->owner()); }

/// What scripts have destroyed is forgotten.
template <class T>
void recycle(std::vector<Ref<T>>& used, std::vector<Ref<T>>& idle) {
    // Appended at the back while reuse takes from the front, so those idle longest are used first.
    idle.insert(idle.end(), used.begin(), used.end());
    used.clear();
    std::erase_if(idle, [](const Ref<T>& one) { return isGone(one); });
}

void play(DorvoMotion& motion, const ChatFaceData& face) {
    Ref<ResTempData> request = DorvoUITools::createResData();
    request->url = face.faceAtlasPath;
    request->setAtlas(face.faceAtlasName);
    motion.animSign = face.faceName;
    motion.loadFromChat(request);
    motion.setFps(faceFps);
    motion.play();
    // Without a sprite it would be a white square. It shows itself when its frames come.
    if (motion.getTotalFrames() == 0) motion.forceHide();
}

// Gives scripts a list as a count and an entry by index. An index outside the list answers null.
template <auto list>
void describeList(ClassOf<DorvoTextImgItemBase>& it, const char* entry, const char* count) {
    it.operation(count, +[](DorvoTextImgItemBase& self) { return static_cast<std::int32_t>((self.*list).size()); });
    it.operation(
        entry, +[](DorvoTextImgItemBase& self, std::int32_t index) -> Ref<Object> {
            if (index < 0 || index >= std::ssize(self.*list)) return nullptr;
            return (self.*list)[index];
        });
    it.holds(list);
}

}  // namespace

void DorvoTextImgItemBase::onStart() {
    DorvoComponent::onStart();
    startBeh();
}

// One `markup` serves all the text pieces, so its state runs on across faces and rows. Once the
// rows are full, the remaining pieces are left out.
void DorvoTextImgItemBase::setMsg(const std::string& message) {
    if (hasEnded()) return;
    resetUI();
    ChatMarkup markup;
    for (const ChatMarkup::Piece& piece : ChatMarkup::cut(message)) {
        if (isFull()) break;
        if (piece.isFace)
            createFace(std::string(piece.text));
        else
            createTextLabel(piece.text, markup);
    }
    // `positionX` includes the left margin: a margin of 10 and a single row of 80 give a width of
    // 90.
    setWidth(static_cast<float>(currLine > 0 ? maxWidth : positionX));
    // Only lengths: the log is uploaded.
    if (droppedGlyphs_ > 0) trace("errrrrrrrr,", droppedGlyphs_, message.size(), maxWidth);
}

// Starts the size at one row of `cellHeight`, to which `wrap` adds. `positionY` starts negative
// because y grows upwards.
void DorvoTextImgItemBase::resetUI() {
    if (hasEnded()) return;
    positionX = offPositionX;
    positionY = -offPositionY;
    currLine = droppedGlyphs_ = 0;
    setSize(Vector2(maxWidth, cellHeight));
    // Recycling comes before the loops below: it drops what scripts have destroyed, which
    // `putAway` must not touch.
    recycle(labelCur, labelCaches);
    recycle(templateCur, templateCeches);
    for (const Ref<Text>& label : labelCaches) putAway(label->sceneObject());
    for (const Ref<SceneObject>& face : templateCeches) putAway(*face);
    setAllChildVisible(false);
}

// `down` moves the cursor and `growth` adds to the height. They differ at the first wrap of text:
// with a `lineHeight` of 30 the second row begins 30 lower but adds only 22, and later rows take
// 22 for both.
void DorvoTextImgItemBase::wrap(std::int32_t down, std::int32_t growth) {
    positionX = offPositionX;
    positionY -= down;
    setHeight(height() + static_cast<float>(growth));
    // Done once, when the second row begins. With a `maxLine` of 1 no such row follows, and the
    // first stays where it is.
    if (++currLine == 1 && !isFull()) makeRoomForSecondRow();
}

/// The second row begins `lineHeight` below the top, where a first one that is much higher has its middle.
void DorvoTextImgItemBase::makeRoomForSecondRow() {
    // With a `cellHeight` of 60 and a `lineHeight` of 30 this is 15, and the first row is lifted
    // by that, which centres it as in a row 30 high. With 40 and 30 it is 5, within the
    // tightening, and nothing moves.
    const float sunk = static_cast<float>(cellHeight - lineHeight) / 2;
    if (sunk <= tightening) return;
    auto lift = [&](RectTransform& place) { place.setAnchoredPosition(place.anchoredPosition() + Vector2(0, sunk)); };
    for (const Ref<Text>& label : labelCur) lift(label->rectTransform());
    for (const Ref<SceneObject>& face : templateCur) lift(*face->rectTransform());
}

Ref<SceneObject> DorvoTextImgItemBase::instantiate(const std::string& path) {
    Ref<DorvoLoader> loader = create<DorvoLoader>();
    Ref<SceneObject> made = loader->getSceneObjectFromBundle(path);
    // Disposed of before the check, so that it also happens when no template came.
    loader->Dispose();
    if (!made) throw Error("there is no template " + path);
    addChild(made);
    putAway(*made);
    return made;
}

// Text ----------------------------------------------------------------------------------------------------------------

void DorvoTextImgItemBase::createTextLabel(std::string_view piece, ChatMarkup& markup) {
    // Trimmed before `space` is replaced, so that spaces written with the marker survive at the
    // ends: "`hi " becomes " hi".
    std::string text = text::trim(piece);
    if (!space.empty()) text = text::replace(text, space, " ");
    // `rest` is a view into `text`, which must stay unchanged during the loop.
    for (std::string_view rest = text; !rest.empty() && !isFull();) {
        rest = fillLine(rest, *idleLabel(), markup);
        // Empty when not even the first character fitted, for example just after a face at the
        // right edge. Then there is only a wrap.
        if (!markup.isEmpty()) placeLabel(markup.takeLabel());
        if (!rest.empty()) wrap(currLine == 0 ? lineHeight : lineHeight - tightening, lineHeight - tightening);
    }
}

/// Writes what there is room for. Answers the text from the first character of the next line on; empty when only white
/// space and tags were left.
std::string_view DorvoTextImgItemBase::fillLine(std::string_view rest, const Text& label, ChatMarkup& markup) {
    float room = static_cast<float>(maxWidth - positionX);
    // A closed line takes no more characters, but blanks and tags after it are still consumed, so
    // the next line doesn't begin with blanks.
    bool isClosed = false, hasBroken = false;
    while (!rest.empty()) {
        // A tag takes no room. A length of 0 means that an ordinary character stands here, and
        // `nextCharacter` then sets the length.
        std::size_t length = markup.readTag(rest, label);
        if (length == 0) {
            char32_t character = nextCharacter(rest, length);
            if (character == '\n' && bLineFeed) {
                // The second break stays in `rest` and closes the next line before anything is
                // written. Given enough rows, "a", two breaks and "b" thus make a row with "a", an
                // empty one and one with "b".
                if (std::exchange(hasBroken, true)) break;  // the next line is empty
                isClosed = true;
            }
            if (character == '\n') character = ' ';
            const float advance = markup.advance(character, label);
            // With a `maxWidth` of 200 and the cursor at 150 there is room for two characters 20
            // wide; the third begins the next line.
            if (!isClosed && advance <= room && !markup.isFull()) {
                markup.write(character);
                room -= advance;
            } else if (isBlank(character)) {
                isClosed = true;
            } else if (advance > static_cast<float>(maxWidth - offPositionX)) {
                // Too wide even for an empty row. It is skipped and counted, as otherwise it would
                // be carried from row to row, without end when `maxLine` is 0.
                ++droppedGlyphs_;
            } else {
                break;
            }
        }
        rest.remove_prefix(length);
    }
    return rest;
}

/// The one that is placed next. Its font measures the text before that.
Ref<Text> DorvoTextImgItemBase::idleLabel() {
    if (!labelCaches.empty()) return labelCaches.front();
    Ref<SceneObject> object = instantiate(chatLabel);
    Ref<Text> label(object->get<Text>());
    // `fillLine` has already chosen the line's text, so the label must not wrap it again.
    label->setHorizontalOverflow(HorizontalOverflow::overflow);
    if (auto* widget = object->get<DorvoText>(); widget && enabledTextLink) {
        widget->forceInit();
        // Added when the label is made, not when it is placed, so reuse for later messages adds no
        // second listener.
        widget->addEventListener(DorvoEventEnum::onTextLinkEvent,
                                 {this, &DorvoTextImgItemBase::_textItemTextLinkHandle});
    }
    return labelCaches.emplace_back(label);
}

void DorvoTextImgItemBase::placeLabel(const std::string& text) {
    // Takes the front label, the same one that measured the text. A newly made one is also at the
    // front, as the list was empty.
    Ref<Text> label = labelCur.emplace_back(idleLabel());
    labelCaches.erase(labelCaches.begin());
    if (_textColor) label->setColor(*_textColor);
    label->setText(text);
    // Read after the text is set, since the preferred size depends on it.
    const Vector2 size(label->preferredWidth(), label->preferredHeight());
    label->rectTransform().setSizeDelta(size);
    // Centres the label in its row: one 22 high in a row of 30 sits 4 below the top.
    label->rectTransform().setAnchoredPosition(Vector2(positionX, positionY) - Vector2(0, (rowHeight() - size.y) / 2));
    label->sceneObject().setActive(true);
    // The fraction is cut off: a label 57.8 wide moves the cursor by 57.
    positionX += static_cast<std::int32_t>(size.x);
}

// Sends a label's link event on as one from this message, with its data and its original target.
void DorvoTextImgItemBase::_textItemTextLinkHandle(DorvoEvent& event) {
    Ref<DorvoEvent> own = create<DorvoEvent>(DorvoEventEnum::onTextLinkEvent, event.data, event.data2);
    own->data3 = event.data3;
    own->target = event.target;
    dispatchEvent(own);
}

// Faces ---------------------------------------------------------------------------------------------------------------

void DorvoTextImgItemBase::createFace(const std::string& token) {
    // Taken before it is known to fit, because the size may have to come from the template. If no
    // row is left it stays hidden, and the next reset makes it idle again.
    Ref<SceneObject> face = takeFace();
    RectTransform& place = *face->rectTransform();
    // The size is read from the first face only, and then holds for the later ones too.
    if (faceWidth == -1) {
        faceWidth = static_cast<std::int32_t>(place.rect().width);
        faceHeight = static_cast<std::int32_t>(place.rect().height);
    }
    place.setSizeDelta(Vector2(faceWidth, faceHeight));
    // A face may end exactly at the edge: at 160, one 40 wide still fits into 200.
    if (positionX + faceWidth > maxWidth) wrap(lineHeight, lineHeight);
    if (isFull()) return;
    // Centres the face in its row and raises it by `faceLift`: a face 40 high in a row of 30 goes
    // up by 3 + 5 = 8.
    const float lift = faceLift - (rowHeight() - static_cast<float>(faceHeight)) / 2;
    place.setAnchoredPosition(Vector2(positionX, positionY) + Vector2(0, lift));
    positionX += faceWidth;
    face->setActive(true);
    if (auto* motion = face->get<DorvoMotion>()) play(*motion, ChatFaceManager::getFacePath(token));
}

Ref<SceneObject> DorvoTextImgItemBase::takeFace() {
    if (templateCeches.empty()) return templateCur.emplace_back(instantiate(chatFace));
    templateCur.push_back(templateCeches.front());
    templateCeches.erase(templateCeches.begin());
    return templateCur.back();
}

void DorvoTextImgItemBase::describe(ClassOf<DorvoTextImgItemBase>& it) {
    using Self = DorvoTextImgItemBase;
    it.extends<DorvoComponent>();
    it.operation("onStart", &Self::onStart);
    // A script that passes no text gets the empty message.
    it.operation("setMsg", +[](Self& self, std::optional<std::string> message) { self.setMsg(message.value_or("")); });
    it.operation("resetUI", &Self::resetUI);
    it.operation("check_ColorStandard", +[](Self&, std::string text) { return ChatMarkup::hasBalancedColors(text); });
    describeList<&Self::labelCaches>(it, "get_labelCaches", "get_labelCaches_num");
    describeList<&Self::labelCur>(it, "get_labelCur", "get_labelCur_num");
    describeList<&Self::templateCeches>(it, "get_templateCeches", "get_templateCeches_num");
    describeList<&Self::templateCur>(it, "get_templateCur", "get_templateCur_num");
    it.field("maxLine", &Self::maxLine);
    it.field("maxWidth", &Self::maxWidth);
    it.field("cellHeight", &Self::cellHeight);
    it.field("lineHeight", &Self::lineHeight);
    it.field("offPositionX", &Self::offPositionX);
    it.field("offPositionY", &Self::offPositionY);
    it.field("faceWidth", &Self::faceWidth);
    it.field("faceHeight", &Self::faceHeight);
    it.field("chatLabel", &Self::chatLabel);
    it.field("chatFace", &Self::chatFace);
    it.field("space", &Self::space);
    it.field("bLineFeed", &Self::bLineFeed);
    it.field("enabledTextLink", &Self::enabledTextLink);
    it.property("textColor", &Self::textColor, &Self::setTextColor);
}
DORVO_CLASS(DorvoTextImgItemBase);

}  // namespace dorvo
