/*
 * Lets a player edit a text by keys, pointer and input method, and shows the part of it that fits.
 * Positions count 16-bit units, while text_ is a std::string that is converted on the way in and
 * out. Typed and pasted characters are filtered by type(); edits then meet in write(), which cuts
 * to the limit, places the caret, redraws through show() and tells listeners. While the field is
 * focused, onUpdateSelected() feeds it strokes, drags and the caret's blinking. The shown part
 * begins at first_, so positions are shifted by it on the way to and from caretGraphic_.
 */
#include "engine/ui/controls/InputField.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/Application.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/TextCaret.h"
#include "engine/ui/events/EventSystem.h"

namespace dorvo {
namespace {

bool isDigit(char32_t character) { return character >= U'0' && character <= U'9'; }
// Setting bit 0x20 turns a capital into its small letter, 'A' 0x41 into 0x61, so one range covers
// both. Letters beyond ASCII don't count.
bool isAlphanumeric(char32_t character) {
    return isDigit(character) || ((character | 0x20) >= U'a' && (character | 0x20) <= U'z');
}
// In UTF-16 a character above 0xffff takes two units, and the second lies in this range. A caret
// or a cut must not come just before it.
bool isSecondHalf(char16_t unit) { return unit >= 0xdc00 && unit < 0xe000; }

}  // namespace

// The text ------------------------------------------------------------------------------------------------------------

void InputField::setText(const std::string& text) {
    std::u16string before = text::toUnits(text_), now = text::toUnits(text);
    // The caret stays before the same characters, as when a listener takes out what was just typed.
    std::u16string_view behind = std::u16string_view(before).substr(std::min<std::size_t>(caret_, before.size()));
    // With "ab1cd" and the caret at 3, "cd" lies behind it; the new text "abcd" ends the same way,
    // so the caret goes to 4 - 2 = 2. A text with another ending gets the caret at its end.
    int caret = static_cast<int>(now.ends_with(behind) ? now.size() - behind.size() : now.size());
    write(std::move(now), caret);
}

// Marks nothing afterwards, as both ends go to the caret. Listeners hear of it only if the text
// differs from before.
void InputField::write(std::u16string units, int caret) {
    if (limit_ > 0 && units.size() > std::size_t(limit_)) {
        // units[limit_] is the first unit to go. If it is a second half, its first half goes too:
        // with a limit of 3, a text of two letters and a pair is cut to 2 units, not 3.
        units.resize(isSecondHalf(units[limit_]) ? limit_ - 1 : limit_);
    }
    caret_ = mark_ = std::clamp(caret, 0, static_cast<int>(units.size()));
    std::string text = text::fromUnits(units);
    bool isNew = text != text_;
    text_ = std::move(text);
    show();
    // Comes last, when text, caret and looks agree, because a listener may call setText() from
    // here.
    if (isNew) onValueChanged_->raise(text_);
}

// Needs from <= to, both within the text; the limit is applied by write(), but no character is
// checked against the content type.
void InputField::replace(int from, int to, const std::u16string& text) {
    std::u16string units = text::toUnits(text_);
    units.replace(from, to - from, text);
    write(std::move(units), from + static_cast<int>(text.size()));
}

// Works on a copy without the marked text, and tests each character against what the copy holds by
// then. Characters that aren't allowed are left out and the rest goes in: "1a2" typed into an
// empty integer field gives "12".
void InputField::type(std::string_view typed) {
    std::u16string units = text::toUnits(text_);
    int at = std::min(caret_, mark_), start = at;
    units.erase(at, std::max(caret_, mark_) - at);
    for (std::size_t i = 0; i < typed.size();) {
        std::size_t begin = i;
        char32_t character = text::next(typed, i);
        std::u16string one = text::toUnits(typed.substr(begin, i - begin));
        // Goes on rather than stopping at the limit, since a pair may not fit where a later single
        // unit still does.
        if (!allows(character, units, at) || (limit_ > 0 && units.size() + one.size() > std::size_t(limit_))) continue;
        units.insert(at, one);
        at += static_cast<int>(one.size());
    }
    // If nothing was accepted, the field isn't written, and the marked text stays.
    if (at > start) write(std::move(units), at);
}

// Expects the text without its marked part, so a marked sign can be replaced by the same sign.
bool InputField::allows(char32_t character, std::u16string_view text, int at) const {
    // A sign that may occur once: it is refused if the text has it already.
    auto isFirst = [&](char16_t sign) { return sign == character && text.find(sign) == text.npos; };
    bool isNumber = content_ == Content::integerNumber || content_ == Content::decimalNumber;
    // Nothing goes in front of a minus: a 3 typed at the start of "-5" would make "3-5".
    if (isNumber && at == 0 && text.starts_with(u'-')) return false;
    switch (content_) {
        case Content::integerNumber: return isDigit(character) || (at == 0 && isFirst(u'-'));
        case Content::decimalNumber: return isDigit(character) || (at == 0 && isFirst(u'-')) || isFirst(u'.');
        case Content::alphanumeric: return isAlphanumeric(character);
        case Content::emailAddress:
            return isAlphanumeric(character) || isFirst(u'@') ||
                   std::u32string_view(U"._-+").find(character) != std::u32string_view::npos;
        case Content::pin: return isDigit(character);
        // Control characters are refused, but for the line break in a field of several lines.
        default: return character == U'\n' ? multiLine_ : character >= U' ' && character != 0x7f;
    }
}

// Keys ----------------------------------------------------------------------------------------------------------------

void InputField::onUpdateSelected(BaseEventData& event) {
    if (!focused_) return;
    event.used = true;
    if (!isInteractable()) return unfocus();
    // A composition lives in the input method until it is finished, so a change in it is noticed
    // by comparing with the last one shown.
    if (!readOnly && composed_ != Input::composition()) {
        composed_ = Input::composition();
        show();
    }
    // Goes through a copy, since a stroke can run listeners while the loop is under way. One
    // stroke may also end the focus, as Enter does, and those after it are then dropped.
    for (const Stroke& stroke : std::vector(Input::strokes()))
        if (focused_) take(stroke);
    if (marking_ && !marking_->isDragging) marking_ = nullptr;
    // Repeated on each update, so that a finger held still beyond the edge goes on drawing text
    // in.
    if (marking_ && focused_) markTo(*marking_);
    if (caretGraphic_) {
        // Each second since the last show() has a visible half and a hidden half: 0.7 s after a
        // move the caret is hidden. It stays visible while text is marked or being composed.
        double phase = std::fmod(Clock::realTime() - caretMoved_, 1);
        caretGraphic_->canvasRenderer().setAlpha(phase < 0.5 || caret_ != mark_ || !composed_.empty() ? 1 : 0);
        placeCaret();
    }
}

void InputField::take(const Stroke& stroke) {
    if (!stroke.text.empty()) {
        if (!readOnly) type(stroke.text);
        return;
    }
    if (stroke.control) return takeShortcut(stroke.key);
    // The marked range in order, as the caret may stand at either end of it.
    int from = std::min(caret_, mark_), to = std::max(caret_, mark_), end = static_cast<int>(text::length(text_));
    switch (stroke.key) {
        case Key::backspace:
        case Key::erase:
            if (readOnly) break;
            // With nothing marked, the range grows by one character to the side of the key:
            // backspace at 3 removes 2 to 3. At the start of the text it stays empty and nothing
            // happens.
            if (from == to)
                (stroke.key == Key::backspace ? from : to) = beside(caret_, stroke.key == Key::backspace ? -1 : 1);
            if (from < to) replace(from, to, {});
            break;
        case Key::left:
        case Key::right: {
            bool goesLeft = stroke.key == Key::left;
            // Without shift, an arrow only leaves the marked text, at the end it points to, and
            // moves no further.
            if (from != to && !stroke.shift)
                moveCaret(goesLeft ? from : to, false);
            else
                moveCaret(beside(caret_, goesLeft ? -1 : 1), stroke.shift);
            break;
        }
        // A single line has no line above or below, so these two go to its start and its end.
        case Key::up: moveCaret(multiLine_ ? onNextLine(-1) : 0, stroke.shift); break;
        case Key::down: moveCaret(multiLine_ ? onNextLine(1) : end, stroke.shift); break;
        case Key::home: moveCaret(0, stroke.shift); break;
        case Key::end: moveCaret(end, stroke.shift); break;
        case Key::enter:
            if (multiLine_ && !readOnly)
                type("\n");
            else
                unfocus();
            break;
        case Key::escape: unfocus(); break;
        default: break;
    }
}

void InputField::takeShortcut(Key key) {
    int from = std::min(caret_, mark_), to = std::max(caret_, mark_);
    bool isSecret = inputType_ == InputType::password;
    switch (static_cast<char>(key)) {
        case 'a': setCaret(static_cast<int>(text::length(text_)), 0); break;
        case 'c':
        case 'x':
            // What a password field hides can't be copied out of it either.
            if (from == to || isSecret) break;
            Application::setClipboard(text::cut(text_, from, to - from));
            // In a read-only field, cutting only copies.
            if (key == Key('x') && !readOnly) replace(from, to, {});
            break;
        case 'v':
            // Goes through type(), so pasted text obeys the content type and the limit.
            if (!readOnly) type(Application::clipboard());
            break;
    }
}

int InputField::beside(int position, int direction) const {
    std::u16string units = text::toUnits(text_);
    int end = static_cast<int>(units.size()), next = std::clamp(position + direction, 0, end);
    // Landing inside a pair, it takes one more step the same way: from 1 in a letter followed by a
    // pair, 2 is the second half, so the answer is 3.
    return next < end && isSecondHalf(units[next]) ? std::clamp(next + direction, 0, end) : next;
}

int InputField::onNextLine(int direction) const {
    if (!caretGraphic_) return caret_;
    Rect at = caretGraphic_->caretAt(caret_ - first_);
    // Aims at the middle of the neighbouring line, with y pointing up from the caret's foot. For a
    // caret at y 100 and 20 high, that is 130 above and 90 below.
    return first_ + caretGraphic_->positionAt({at.x, at.y + at.height * (direction < 0 ? 1.5f : -0.5f)});
}

// Focus ---------------------------------------------------------------------------------------------------------------

void InputField::focus() {
    if (focused_ || !isInteractable() || !isRunning()) return;
    EventSystem::select(owner());
    // The field that had the focus has told its listeners, which may have given it to another, or hidden this one.
    if (focused_ || !isRunning() || EventSystem::selected() != owner()) return;
    // Must be set before setCaret(), whose show() turns the caret on only in a focused field.
    focused_ = true;
    if (!caretGraphic_ && shown_) caretGraphic_ = TextCaret::over(shown_);
    int end = static_cast<int>(text::length(text_));
    setCaret(end, end);
    TouchKeyboard::hidesInput = hidesPhoneField;
    TouchKeyboard::show();
}

void InputField::unfocus() {
    if (!focused_) return;
    // Cleared first, so that a second call that comes in through a listener returns at once and
    // onEndEdit is raised once.
    focused_ = false;
    marking_ = nullptr;
    TouchKeyboard::hide();
    composed_.clear();
    // What was still being composed is typed now rather than lost. It is taken from the input
    // method even in a read-only field, which then throws it away.
    if (std::string begun = Input::takeComposition(); !readOnly) type(begun);
    // Needed although type() may have shown the field already: it does nothing if no character was
    // accepted.
    show();
    onEndEdit_->raise(text_);
}

// Both ends are clamped to the text, so callers may pass positions beyond it.
void InputField::setCaret(int caret, int mark) {
    int end = static_cast<int>(text::length(text_));
    caret_ = std::clamp(caret, 0, end);
    mark_ = std::clamp(mark, 0, end);
    show();
}

bool InputField::handles(EventKind kind) const {
    switch (kind) {
        case EventKind::click:
        case EventKind::submit:
        case EventKind::updateSelected:
        case EventKind::deselect: return true;
        case EventKind::drag: return focused_;  // a finger marks text; before that it may scroll what is above
        default: return Selectable::handles(kind);
    }
}

int InputField::positionAt(const PointerEventData& event) const {
    // Where no position can be worked out, the caret's own is given, which leaves it in place.
    if (!shown_ || !caretGraphic_) return caret_;
    std::optional<Vector2> point = shown_->rectTransform().toLocalPoint(event.position, event.pressCamera.get());
    return point ? first_ + caretGraphic_->positionAt(*point) : caret_;
}
void InputField::onPointerDown(PointerEventData& event) {
    Selectable::onPointerDown(event);
    if (focused_) moveCaret(positionAt(event), false);
}
void InputField::onPointerClick(PointerEventData& event) {
    // In a focused field the press has placed the caret already, and placing it again would undo
    // what a drag has marked.
    if (focused_) return;
    focus();
    if (focused_) moveCaret(positionAt(event), false);
}
void InputField::onDrag(PointerEventData& event) {
    if (!focused_) return;
    // Kept so that onUpdateSelected() can go on marking between the finger's moves.
    marking_ = Ref<PointerEventData>(&event);
    markTo(event);
}

/// Beyond either end of what is in view, a finger draws what is hidden there in, one character at a time.
void InputField::markTo(const PointerEventData& event) {
    if (!shown_ || !caretGraphic_) return;
    std::optional<Vector2> point = shown_->rectTransform().toLocalPoint(event.position, event.pressCamera.get());
    if (!point) return;
    Rect room = shown_->rectTransform().rect();
    int to = positionAt(event);
    // Several lines are left at the top or bottom, a single one at the sides. One character before
    // first_ is enough: moving the caret there makes inView() shift the text.
    if (multiLine_ ? point->y > room.top() : point->x < room.x) to = beside(first_, -1);
    if (multiLine_ ? point->y < room.y : point->x > room.right())
        to = beside(first_ + shown_->generator().visibleCharacters(), 1);
    // The other end of the marking stays. An unmoved caret is left alone, or its blinking would
    // start anew on each update.
    if (to != caret_) moveCaret(to, true);
}

void InputField::onEnabled() {
    Selectable::onEnabled();
    show();
}
void InputField::onDisabled() {
    Selectable::onDisabled();
    unfocus();
}
void InputField::dropListeners() {
    onValueChanged_->clear();
    onEndEdit_->clear();
}

// Looks ---------------------------------------------------------------------------------------------------------------

void InputField::show() {
    if (placeholder_) placeholder_->setEnabled(text_.empty() && composed_.empty());
    if (!shown_) return;
    std::u16string units = text::toUnits(text_), composed = text::toUnits(composed_);
    int caret = caret_, mark = mark_;
    if (!composed.empty()) {  // it is marked, in place of what was
        mark = std::min(caret_, mark_);
        // Only the shown copy changes, not text_. With 1 to 3 marked in "abcd" and "xy" composed,
        // it shows "axyd", mark 1 and caret 3.
        units.replace(mark, std::max(caret_, mark_) - mark, composed);
        caret = mark + static_cast<int>(composed.size());
    }
    // One asterisk for each unit keeps positions valid. It comes after the composition, to hide
    // that too, and before inView(), which must measure the asterisks.
    if (inputType_ == InputType::password) units.assign(units.size(), u'*');
    if (!focused_) first_ = 0;
    // Must run before the caret is placed, since inView() may change first_.
    shown_->setText(text::fromUnits(focused_ ? inView(units, caret) : units));
    if (!caretGraphic_) return;
    caretGraphic_->sceneObject().setActive(focused_);
    caretGraphic_->place(caret - first_, mark - first_);
    caretMoved_ = Clock::realTime();
}

void InputField::placeCaret() const {
    Canvas* canvas = caretGraphic_->canvas();
    Ref<Camera> camera = canvas ? canvas->root().camera() : nullptr;
    // The start of the marked range, which is also where composed text begins.
    Rect caret = caretGraphic_->caretAt(std::min(caret_, mark_) - first_);
    auto onScreen = [&](float y) {
        Vector3 point = caretGraphic_->transform().toWorld({caret.x, y, 0});
        return camera ? camera->worldToScreen(point) : point;
    };
    Vector3 foot = onScreen(caret.y), head = onScreen(caret.top());
    Input::caret = {foot.x, foot.y, 0, head.y - foot.y};
}

// Sets first_ and returns the text from there on. Without a font or any room there is nothing to
// measure by, and the text is returned whole.
std::u16string InputField::inView(const std::u16string& units, int caret) {
    Rect room = shown_->rectTransform().rect();
    if (!shown_->font() || room.width <= 0 || room.height <= 0) return units;
    if (multiLine_) {
        TextSettings settings = shown_->generationSettings({room.width, room.height});
        // Lays out the lines below the room as well, or the caret's line might be missing.
        settings.vertical = VerticalOverflow::overflow;
        TextGenerator all;
        all.generate(text::fromUnits(units), settings);
        const std::vector<TextGenerator::Line>& lines = all.lines();
        if (lines.empty()) return units;
        // The last line that starts at or before the position.
        auto lineOf = [&](int position) {
            std::size_t line = lines.size() - 1;
            while (line > 0 && lines[line].start > position) --line;
            return line;
        };
        auto fits = [&](std::size_t from, std::size_t to) {
            return lines[from].top - lines[to].top + lines[to].height <= room.height;
        };
        // Starts no lower than the caret's line, goes down until that line fits, then back up
        // while all the rest still fits, so that deleted lines leave no gap at the bottom.
        std::size_t top = std::min(lineOf(first_), lineOf(caret));
        while (top < lineOf(caret) && !fits(top, lineOf(caret))) ++top;
        while (top > 0 && fits(top - 1, lines.size() - 1)) --top;
        first_ = lines[top].start;
        return units.substr(first_);
    }
    std::vector<float> pens = TextCaret::pens(units, *shown_);
    int end = static_cast<int>(units.size());
    // The same in one line, by the pen's place before each unit. With 8 units of 10 in a room of
    // 50 and the caret at 8, first_ goes from 0 to 3. If the caret then moves to 2, first_ follows
    // to 2.
    first_ = std::min({first_, caret, end});
    while (first_ < caret && pens[caret] - pens[first_] > room.width) ++first_;
    while (first_ > 0 && pens[end] - pens[first_ - 1] <= room.width) --first_;
    // The end is cut where the room ends, here at 7, but not before the caret.
    int last = end;
    while (last > caret && pens[last] - pens[first_] > room.width) --last;
    return units.substr(first_, last - first_);
}

void InputField::setTextComponent(const Ref<Text>& component) {
    shown_ = component;
    // The old caret was laid over the old text; the next focus() makes another.
    caretGraphic_ = nullptr;
    if (shown_) shown_->setRichText(false);
    show();
}
void InputField::setPlaceholder(const Ref<Graphic>& placeholder) {
    placeholder_ = placeholder;
    show();
}
void InputField::setCharacterLimit(std::int32_t limit) {
    limit_ = limit;
    // Writes the text again, so that a lower limit cuts it at once and listeners hear of it.
    write(text::toUnits(text_), caret_);
}
// Text that is already there isn't checked against the new type.
void InputField::setContentType(Content content) {
    content_ = content;
    setInputType(content == Content::password || content == Content::pin ? InputType::password : InputType::standard);
}
void InputField::setInputType(InputType type) {
    inputType_ = type;
    show();
}
void InputField::setMultiLine(bool multiLine) {
    multiLine_ = multiLine;
    show();
}

// Fields with a setter redraw or cut at once. The plain ones are read when needed: readOnly at
// each stroke, hidesPhoneField when the focus is gained.
void InputField::describe(ClassOf<InputField>& it) {
    it.extends<Selectable>();
    it.field("textComponent", &InputField::textComponent, &InputField::setTextComponent);
    it.field("placeholder", &InputField::placeholder, &InputField::setPlaceholder);
    it.field("characterLimit", &InputField::characterLimit, &InputField::setCharacterLimit);
    it.field("contentType", &InputField::contentType, &InputField::setContentType);
    it.field("inputType", &InputField::inputType, &InputField::setInputType);
    it.field("multiLine", &InputField::isMultiLine, &InputField::setMultiLine);
    it.field("readOnly", &InputField::readOnly);
    it.field("shouldHideMobileInput", &InputField::hidesPhoneField);
    it.field("text", &InputField::text, &InputField::setText);
    it.property("isFocused", &InputField::isFocused);
    // Moves both ends, so nothing stays marked.
    it.property("caretPosition", &InputField::caret, +[](InputField& self, int to) { self.setCaret(to, to); });
    it.property("onValueChanged", +[](InputField& self) { return self.onValueChanged_; });
    it.property("onEndEdit", +[](InputField& self) { return self.onEndEdit_; });
    it.operation("ActivateInputField", &InputField::focus);
    it.operation("DeactivateInputField", &InputField::unfocus);
}
DORVO_CLASS(InputField);

}  // namespace dorvo
