#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/VertexList.h"
#include "engine/text/Font.h"

namespace dorvo {

enum class TextAnchor {
    // clang-format off
    upperLeft, upperCenter, upperRight, middleLeft, middleCenter, middleRight, lowerLeft, lowerCenter, lowerRight
    // clang-format on
};
enum class HorizontalOverflow { wrap, overflow };
enum class VerticalOverflow { truncate, overflow };

/// How a text is to look.
struct TextSettings {
    Ref<Font> font;
    int size = 14;
    FontStyle style = FontStyle::normal;
    Color color;
    float lineSpacing = 1;
    TextAnchor anchor = TextAnchor::upperLeft;
    HorizontalOverflow horizontal = HorizontalOverflow::wrap;
    VerticalOverflow vertical = VerticalOverflow::truncate;
    bool richText = true;
    /// The largest size between the two bounds at which all of it fits.
    bool bestFit = false;
    int minimumSize = 10, maximumSize = 40;
    /// Places what there is to see of the letters, rather than their lines, by the anchor.
    bool byGeometry = false;
    /// The room it has, and the point in it that lies at (0, 0).
    Vector2 extents{0};
    Vector2 pivot{0.5f};
    /// How many pixels of the screen a unit takes. Glyphs are drawn as sharply as that; it changes no measure.
    float pixelsPerUnit = 1;

    bool operator==(const TextSettings&) const = default;
};

/// Sets a text: breaks its lines, reads its tags and places its glyphs. Measures are exact without a window.
///
/// Tags are <b>, <i>, <size=20>, <color=#ff0000> and <color=red>. One that is never closed holds to the end; a closing
/// one without its opening is shown as it stands, and so is whatever is no tag.
class TextGenerator {
public:
    struct Line {
        int start;  // its first character
        float top;  // in the units of the vertices
        float height;
        float width;
        float left;  // where its pen starts
    };

    void generate(std::string_view text, const TextSettings& settings);
    /// The font's texture has grown or started anew since.
    bool isOutdated() const { return font_ && font_->texture()->generation() != generation_; }

    /// Four for each 16-bit unit of the text, those of its tags included, and four at the end. A text that was cut off
    /// ends with its last visible character.
    const std::vector<Vertex>& vertices() const { return vertices_; }
    const std::vector<Line>& lines() const { return lines_; }
    /// The rectangle that its lines take.
    const Rect& box() const { return box_; }
    /// The size that best fit has chosen.
    int fontSize() const { return fontSize_; }
    int visibleCharacters() const { return static_cast<int>(vertices_.size()) / 4 - 1; }

    /// On one line, unless the text itself breaks it.
    static float preferredWidth(std::string_view text, const TextSettings& settings);
    /// Broken at the width of its room.
    static float preferredHeight(std::string_view text, const TextSettings& settings);

private:
    void place(const struct TextLayout& layout, const TextSettings& settings);

    Ref<Font> font_;
    std::uint32_t generation_ = 0;
    std::vector<Vertex> vertices_;
    std::vector<Line> lines_;
    Rect box_;
    int fontSize_ = 0;
};

}  // namespace dorvo
