#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/FontTexture.h"

namespace dorvo {

enum class FontStyle { normal, bold, italic, boldAndItalic };

/// A typeface in all sizes. What it lacks comes from other files, so that Latin, Chinese, Korean, Thai and emoji
/// stand in one text.
class Font : public Asset {
public:
    static void describe(ClassOf<Font>& it);

    /// Made of the fonts that come with the installed packages. The environment's DORVO_FONT names one that goes before
    /// them. None, with a line in the log, when there is no font at all.
    static const Ref<Font>& standard();
    /// From TrueType or OpenType files; what the first lacks comes from the next. None when none can be read.
    static Ref<Font> load(const std::vector<std::string>& paths);
    /// From the bytes of such a file; what it lacks comes from the installed fonts. None when it can't be read.
    static Ref<Font> load(Bytes file);

    ~Font() override;

    // Measures are whole numbers and need no picture.
    /// How far a character moves the pen. A tab is as wide as four spaces.
    float advance(char32_t character, int size, FontStyle style = FontStyle::normal) const;
    /// From one base line to the next, and from the top of a line to its base line.
    float lineHeight(int size) const;
    float ascent(int size) const;

    /// The picture of a character, in pixels from the pen, which stands on the base line.
    struct Glyph {
        Rect box;                // empty when there is nothing to see
        Rect place;              // in the texture, in pixels; may be smaller than the box
        bool hasColors = false;  // of its own, as an emoji has
    };
    /// Drawn when it is first asked for, at any size in pixels. When more are needed at once than the texture
    /// holds, they are drawn at half the size for a while, and stretched.
    Glyph glyph(char32_t character, float size, FontStyle style = FontStyle::normal);
    /// Draws characters ahead, so that they show at once later on.
    void prepare(std::string_view characters, int size, FontStyle style = FontStyle::normal);

    const Ref<FontTexture>& texture() const { return texture_; }

    void releaseHeld() override { texture_ = nullptr; }

private:
    struct Faces;
    Font(std::unique_ptr<Faces> faces, const std::string& name);
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    void forgetGlyphs(float sharpness);

    Ref<FontTexture> texture_;
    std::unique_ptr<Faces> faces_;
    float sharpness_ = 1;                  // pixels of the texture to one of the screen
    std::optional<std::int64_t> wasFull_;  // the last frame in which the texture was
};

}  // namespace dorvo
