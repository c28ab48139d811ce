#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace dorvo {

class Text;

/// What the symbols of a text in bracket markup have switched on so far.
struct MarkupState {
    std::vector<Color>* colors = nullptr;  // a stack; without one, colour symbols are only passed over
    bool premultiply = false;              // colours that are pushed are multiplied by their alpha
    std::int32_t sub = 0;                  // 1: subscript, 2: superscript
    bool bold = false, italic = false, underline = false, strike = false, ignoreColor = false;
};

/// Helpers for hierarchy paths, the clipboard, colour codes, bracket markup and emoji. Positions count 16-bit units.
class GuiTools : public Object {
public:
    static void describe(ClassOf<GuiTools>& it) { it.extends<Object>(); }

    // The tree.
    /// On the nearest object from here upwards.
    template <class T>
    static Ref<T> FindInParents(const Ref<Transform>& from) {
        return from ? Ref<T>(from->sceneObject().getAbove<T>()) : nullptr;
    }
    /// Drawn last among its siblings.
    static void BringForward(const Ref<SceneObject>& object) { object->transform().moveToLast(); }
    /// The names from the root down, joined by a backslash; empty for none.
    static std::string GetHierarchy(const Ref<SceneObject>& object);
    // The order of the tree is the depth, and the engine notices changes by itself: these have nothing to do.
    static void AdjustDepth(const Ref<SceneObject>& object, std::int32_t by) {}
    static void SetDirty(const Ref<Transform>& transform) {}
    static void UpdateWidgetCollider(const Ref<SceneObject>& object) {}

    static std::string clipboard();
    static void setClipboard(const std::string& text);

    // Colour codes. A packed colour has red in its top byte and alpha in its lowest.
    static bool IsHex(char16_t character);
    /// 15 for what is no digit.
    static std::int32_t HexToDecimal(char16_t character);
    static std::int32_t ColorToInt(Color color);
    static Color IntToColor(std::int32_t packed);
    // From RRGGBB and RRGGBBAA at an offset. A text that ends too early is an error.
    static Color ParseColor24(std::u16string_view text, std::size_t offset);
    static Color ParseColor32(std::u16string_view text, std::size_t offset);
    static std::string DecimalToHex24(std::int32_t number);
    static std::string DecimalToHex32(std::int32_t number);
    static std::string EncodeColor24(Color color);
    static std::string EncodeColor32(Color color);

    /// Reads the symbol at `index`, such as "[b]", "[ff0000]" or "[url=…]", and moves behind it. False, with nothing
    /// changed, when there is none.
    static bool ParseSymbol(std::u16string_view text, std::size_t& index, MarkupState& state);

    // Texts.
    /// In the font, size and style of a text component, on one line.
    static std::int32_t calcTextWidth(const Text& component, std::string_view text);
    static std::int32_t getTextFontSize(const Text& component);
    /// For what players type: it can't place pictures any more. Emoji stay.
    static std::string replaceIllegalTextWithoutEmoji(std::string_view text);
    /// The same, and they go.
    static std::string replaceIllegalText(std::string_view text);
    /// Without its characters of two units.
    static std::string filterEmoji(std::string_view text);
    static bool containsEmoji(std::string_view text);
    /// Of a unit and the one behind it, where `isTwoChat` says that there is one.
    static bool isEmojiCharacter(char16_t hs, char16_t ls, bool isTwoChat);
    static bool IS_IN(std::int32_t value, std::int32_t min, std::int32_t max) { return min <= value && value <= max; }
};

}  // namespace dorvo
