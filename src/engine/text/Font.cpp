/*
 * Opens typefaces with FreeType, measures characters and draws their glyphs on demand into one
 * shared texture. A character belongs to the first face that has it, and that choice is remembered
 * with its width, so measuring draws nothing. Drawn glyphs are remembered by size, style and
 * character together with their place in the texture. When the texture is full, these records and
 * the texture are emptied together and drawing starts over, at half the sharpness if that happens
 * again at once.
 */
#include "engine/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <unordered_map>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// Latin, Chinese, Korean, Thai, emoji, then whatever those lack.
constexpr const char* installedFiles[] = {
    "/usr/share/fonts/truetype/open-sans/OpenSans-Regular.ttf",
    "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf",
    "/usr/share/fonts/truetype/nanum/NanumGothic.ttf",
    "/usr/share/fonts/truetype/tlwg/Loma.ttf",
    "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
};

/// After so many frames of blurred glyphs, sharp ones get another try.
constexpr std::int64_t blurredFrames = 300;

/// Controls, joiners, selectors of a variant, skin tones and tags: they say something about their neighbours.
bool isInvisible(char32_t character) {
    // Both ends belong to a range. Tab and newline fall into the first one, which is why advance()
    // deals with the tab before it looks up a width.
    constexpr std::pair<char32_t, char32_t> ranges[] = {{0, 0x1f},        {0x61c, 0x61c},     {0x200b, 0x200f},
                                                        {0x202a, 0x202e}, {0x2060, 0x2069},   {0xfe00, 0xfe0f},
                                                        {0xfeff, 0xfeff}, {0x1f3fb, 0x1f3ff}, {0xe0000, 0xe0fff}};
    return std::ranges::any_of(ranges, [&](auto one) { return character >= one.first && character <= one.second; });
}

bool isBold(FontStyle style) { return style == FontStyle::bold || style == FontStyle::boldAndItalic; }
bool isItalic(FontStyle style) { return style == FontStyle::italic || style == FontStyle::boldAndItalic; }
/// How much wider a bold stroke is.
float boldness(float size) { return size / 24; }

/// A glyph before it is in the texture.
struct Shape {
    Picture picture;
    // In pixels from the pen, with y upward from the base line.
    Rect box;
};

Shape drawOutline(FT_Face face, char32_t character, float size, FontStyle style) {
    // At 72 dots to the inch a point is a pixel, so the size counts in pixels, given in 64ths.
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(size * 64), 72, 72);
    // Embedded bitmaps are refused because the steps below change the outline, which has to happen
    // before it is rendered.
    if (FT_Load_Char(face, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return {};
    FT_GlyphSlot slot = face->glyph;
    // In 64ths of a pixel: at size 24 the stroke grows by 64 of them, one pixel, the same amount
    // that advance() adds.
    if (isBold(style)) FT_Outline_Embolden(&slot->outline, static_cast<FT_Pos>(boldness(size * 64)));
    if (isItalic(style)) {
        // In 16.16 fixed point 0x3400 is about 0.2, so a point 10 pixels above the base line moves
        // 2 to the right, and the base line stays.
        FT_Matrix slanted{0x10000, 0x3400, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &slanted);
    }
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return {};
    const FT_Bitmap& drawn = slot->bitmap;
    int width = drawn.width, height = drawn.rows;
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)  // its rows start at the top
        for (int x = 0; x < width; ++x)
            picture.at(x, height - 1 - y) = {255, 255, 255, drawn.buffer[y * drawn.pitch + x]};
    // bitmap_top counts from the base line up to the top row: with 12 and a height of 15 the box
    // starts at -3, below the line.
    return {std::move(picture),
            {float(slot->bitmap_left), float(slot->bitmap_top - height), float(width), float(height)}};
}

/// Of an area of pixels that come as blue, green, red and alpha, multiplied with that alpha.
Color32 average(const FT_Bitmap& stored, int left, int top, int right, int bottom) {
    int sums[4] = {};
    // The index starts at a multiple of four, so i % 4 is the channel.
    for (int y = top; y < bottom; ++y)
        for (int i = left * 4; i < right * 4; ++i) sums[i % 4] += stored.buffer[y * stored.pitch + i];
    if (sums[3] == 0) return {0, 0, 0, 0};
    // Dividing by the summed alpha undoes the multiplication and weighs pixels by their opacity:
    // an opaque red one beside a transparent one gives full red at alpha 127, not a dark red.
    auto part = [&](int i) { return std::min(sums[i] * 255 / sums[3], 255); };
    return {part(2), part(1), part(0), sums[3] / ((right - left) * (bottom - top))};
}

/// Emoji are stored as pictures of one size.
Shape drawStored(FT_Face face, char32_t character, float size) {
    if (FT_Load_Char(face, character, FT_LOAD_COLOR) != 0) return {};
    const FT_Bitmap& stored = face->glyph->bitmap;
    int across = stored.width, down = stored.rows;
    if (stored.pixel_mode != FT_PIXEL_MODE_BGRA || across == 0 || down == 0) return {};
    // From the face's own pixel size to the wanted one: with a y_ppem of 100, a picture 120 pixels
    // wide becomes 24 wide at size 20.
    auto scaled = [&](int pixels) { return std::round(pixels * size / face->size->metrics.y_ppem); };
    Rect box{scaled(face->glyph->bitmap_left), scaled(face->glyph->bitmap_top - down), scaled(across), scaled(down)};
    // The picture is only ever shrunk; a box larger than the stored one is filled by stretching
    // when it is shown. So an area handed to average() has at least one pixel: 136 columns made
    // into 20 give columns 0 to 5, then 6 to 12.
    int width = std::min(int(box.width), across), height = std::min(int(box.height), down);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.at(x, height - 1 - y) = average(stored, x * across / width, y * down / height,
                                                    (x + 1) * across / width, (y + 1) * down / height);
    picture.spreadColors();
    return {std::move(picture), box};
}

/// As a fraction of the size.
float widthOf(FT_Face face, char32_t character) {
    bool isOutline = FT_IS_SCALABLE(face);
    // Unscaled measures don't depend on the size that was last set for drawing. Faces of pictures
    // have no such units, so their advance comes in 64ths of a pixel and is divided by y_ppem *
    // 64.
    FT_Int32 measureOnly = isOutline ? FT_LOAD_NO_SCALE : FT_LOAD_COLOR | FT_LOAD_BITMAP_METRICS_ONLY;
    if (isInvisible(character) || FT_Load_Char(face, character, measureOnly) != 0) return 0;
    return float(face->glyph->metrics.horiAdvance) / (isOutline ? face->units_per_EM : face->size->metrics.y_ppem * 64);
}

}  // namespace

struct Font::Faces {
    struct File {
        // FreeType reads from these bytes as long as the face is open. The destructor closes the
        // face before the members go, so they outlive it.
        Bytes content;  // where it isn't read from the disk
        FT_Face face = nullptr;
        ~File() { FT_Done_Face(face); }
    };
    std::vector<std::unique_ptr<File>> files;
    mutable std::unordered_map<char32_t, std::pair<FT_Face, float>> advances;  // the face that has it, and its width
    std::unordered_map<std::uint64_t, Glyph> glyphs;

    void add(const std::string& path);
    static FT_Library library() {
        // Shared by the faces of all fonts and made at the first use. If that throws, the next
        // call tries again.
        static FT_Library library = [] {
            FT_Library made = nullptr;
            if (FT_Init_FreeType(&made) != 0) throw Error("the font library doesn't start");
            return made;
        }();
        return library;
    }

    /// The first face that has the character, and its width as a fraction of the size.
    const std::pair<FT_Face, float>& find(char32_t character) const {
        // The answer stays as it is, so files have to be added before the first search. There must
        // be at least one.
        auto [found, added] = advances.try_emplace(character);
        if (!added) return found->second;
        // When no file has the character, the first face shows its sign for a missing glyph.
        FT_Face face = files.front()->face;
        for (const auto& file : files)
            if (FT_Get_Char_Index(file->face, character)) {
                face = file->face;
                break;
            }
        return found->second = {face, widthOf(face, character)};
    }
};

// The faces must hold at least one file, and the first must be scalable, since line measures are
// taken from it; both load() functions see to that.
Font::Font(std::unique_ptr<Faces> faces, const std::string& name)
    : Asset(name), texture_(create<FontTexture>()), faces_(std::move(faces)) {}
Font::~Font() = default;

void Font::Faces::add(const std::string& path) {
    auto file = std::make_unique<File>();
    // A face of pictures needs one of its fixed sizes selected, because drawStored() and widthOf()
    // divide by the y_ppem of that size.
    bool isOpen = FT_New_Face(library(), path.c_str(), 0, &file->face) == 0;
    // The first one measures the lines, so it can't be one of pictures.
    if (isOpen && (FT_IS_SCALABLE(file->face) || (!files.empty() && FT_Select_Size(file->face, 0) == 0)))
        files.push_back(std::move(file));
    else
        log::warning("there is no font in " + path);
}

Ref<Font> Font::load(const std::vector<std::string>& paths) {
    auto faces = std::make_unique<Faces>();
    std::string name;
    for (const std::string& path : paths) {
        faces->add(path);
        // The name comes from the first file that could be opened, which needn't be the first
        // path.
        if (faces->files.size() == 1 && name.empty()) name = std::filesystem::path(path).stem();
    }
    if (faces->files.empty()) return nullptr;
    return create<Font>(std::move(faces), name);
}

Ref<Font> Font::load(Bytes content) {
    auto faces = std::make_unique<Faces>();
    auto file = std::make_unique<Faces::File>();
    // The bytes move into the File before FreeType gets their address, as it keeps pointing to
    // them.
    file->content = std::move(content);
    if (FT_New_Memory_Face(Faces::library(), file->content.data(), static_cast<FT_Long>(file->content.size()), 0,
                           &file->face) != 0 ||
        !FT_IS_SCALABLE(file->face))
        return nullptr;
    faces->files.push_back(std::move(file));
    for (const char* path : installedFiles)
        if (std::filesystem::exists(path)) faces->add(path);
    return create<Font>(std::move(faces), "");
}

const Ref<Font>& Font::standard() {
    static Ref<Font> font;
    static bool sought = false;
    // A failed search counts too: later calls get the empty reference without searching or logging
    // again.
    if (std::exchange(sought, true)) return font;
    std::vector<std::string> files;
    // Not checked for existence, so a wrong path gets its warning from add().
    if (const char* chosen = std::getenv("DORVO_FONT")) files.push_back(chosen);
    for (const char* file : installedFiles)
        if (std::filesystem::exists(file)) files.push_back(file);
    font = load(files);
    if (!font) log::warning("there is no font: texts stay invisible");
    // Clearing both lets a later call search anew.
    atEnd([] { font = nullptr, sought = false; });
    return font;
}

float Font::advance(char32_t character, int size, FontStyle style) const {
    if (character == U'\t') return 4 * advance(U' ', size, style);
    float width = faces_->find(character).second * size;
    // Characters without width stay so in bold. At size 20 a width of 0.55 gives 11, and in bold
    // 11.83, rounded to 12.
    if (width > 0 && isBold(style)) width += boldness(size);
    return std::round(width);
}

float Font::lineHeight(int size) const {
    FT_Face face = faces_->files.front()->face;
    // With a height of 2400 units and 2000 to the em, size 16 gives 19.2, rounded to 19.
    return std::round(float(face->height) * size / face->units_per_EM);
}
float Font::ascent(int size) const {
    FT_Face face = faces_->files.front()->face;
    return std::round(float(face->ascender) * size / face->units_per_EM);
}

Font::Glyph Font::glyph(char32_t character, float size, FontStyle style) {
    // Written so that NaN becomes 1 as well.
    size = size > 1 ? std::min(size, 1000.0f) : 1;
    // The size in 64ths fills the upper half, the style starts at bit 24, and a character needs at
    // most 21 bits below it. Sizes 16 and 16.01 both give 1024 and share a glyph.
    std::uint64_t key = static_cast<std::uint64_t>(size * 64) << 32 | std::uint64_t(style) << 24 | character;
    if (auto found = faces_->glyphs.find(key); found != faces_->glyphs.end()) return found->second;
    if (isInvisible(character)) return {};
    // wasFull_ has a value here, since sharpness_ falls below 1 only right after it was set.
    // Remembered glyphs return earlier, so it takes a new one to bring the sharpness back.
    if (sharpness_ < 1 && Clock::frame() > *wasFull_ + blurredFrames) forgetGlyphs(1);

    FT_Face face = faces_->find(character).first;
    bool isStored = !FT_IS_SCALABLE(face);
    // At a sharpness of 0.5, size 40 is drawn at 20 and its box stretched by 2, while its place
    // keeps the drawn size.
    float drawn = std::max(size * sharpness_, 1.0f), stretch = size / drawn;
    auto [picture, box] = isStored ? drawStored(face, character, drawn) : drawOutline(face, character, drawn, style);
    std::optional<Rect> place = texture_->add(picture);
    if (!place) {
        // Most of what fills it is no longer shown. If it is full again at once, all of it was.
        bool isTooSmall = wasFull_ && Clock::frame() <= *wasFull_ + 1;
        wasFull_ = Clock::frame();
        forgetGlyphs(isTooSmall ? sharpness_ / 2 : sharpness_);
        // This goes one level deep: a shape that doesn't fit even an empty texture gets an empty
        // place from add(), not none.
        return glyph(character, size, style);
    }
    if (place->width == 0) box = {};
    box = {box.x * stretch, box.y * stretch, box.width * stretch, box.height * stretch};
    // Empty glyphs are remembered too, so a space isn't loaded again.
    return faces_->glyphs[key] = {box, *place, isStored};
}

// The three belong together: glyphs hold places that restart() makes void, and their key doesn't
// contain the sharpness they were drawn at.
void Font::forgetGlyphs(float sharpness) {
    sharpness_ = sharpness;
    faces_->glyphs.clear();
    texture_->restart();
}

void Font::prepare(std::string_view characters, int size, FontStyle style) {
    // The step lies in text::next, which moves the index past the character it reads.
    for (std::size_t at = 0; at < characters.size();) glyph(text::next(characters, at), float(size), style);
}

void Font::describe(ClassOf<Font>& it) {
    it.extends<Asset>();
    it.abstract();
    it.operation(
        "RequestCharactersInTexture",
        +[](Font& self, std::string characters, std::optional<int> size, std::optional<FontStyle> style) {
            self.prepare(characters, size.value_or(16), style.value_or(FontStyle::normal));
        });
}
DORVO_CLASS(Font);

}  // namespace dorvo
