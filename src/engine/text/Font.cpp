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

namespace dorvo {
namespace {

/// Latin, then Chinese, then whatever those two lack.
constexpr const char* installedFiles[] = {
    "/usr/share/fonts/truetype/open-sans/OpenSans-Regular.ttf",
    "/usr/share/fonts/truetype/droid/DroidSansFallbackFull.ttf",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
};

constexpr int textureWidth = 1024, firstHeight = 256, largestHeight = 4096;

bool isBold(FontStyle style) { return style == FontStyle::bold || style == FontStyle::boldAndItalic; }
bool isItalic(FontStyle style) { return style == FontStyle::italic || style == FontStyle::boldAndItalic; }
/// How much wider a bold stroke is.
float boldness(float size) { return size / 24; }

}  // namespace

// The texture ---------------------------------------------------------------------------------------------------------

FontTexture::FontTexture() : Texture(Picture(textureWidth, firstHeight, {255, 255, 255, 0})) {
    setName("Font Texture");
}

Rect FontTexture::add(const std::uint8_t* shape, int width, int height, int pitch) {
    if (width + 2 > textureWidth || height + 2 > largestHeight) return {};
    if (x_ + width + 2 > textureWidth) x_ = 0, y_ += rowHeight_, rowHeight_ = 0;
    if (y_ + height + 2 > picture_.height()) {
        int taller = std::min(picture_.height() * 2, largestHeight);
        while (taller < height + 2) taller *= 2;
        picture_ = Picture(textureWidth, taller, {255, 255, 255, 0});
        x_ = y_ = rowHeight_ = 0;
        ++restarts_;
        changed();
    }
    Rect place{float(x_ + 1), float(y_ + 1), float(width), float(height)};
    for (int y = 0; y < height; ++y) {
        Color32* row = picture_.row(y_ + height - y) + x_ + 1;  // shapes start at the top
        for (int x = 0; x < width; ++x) row[x].a = shape[y * pitch + x];
    }
    x_ += width + 2;
    rowHeight_ = std::max(rowHeight_, height + 2);
    extended();
    return place;
}

void FontTexture::describe(ClassOf<FontTexture>& it) { it.extends<Texture>(); }

// The typeface --------------------------------------------------------------------------------------------------------

struct Font::Faces {
    struct File {
        Bytes content;  // where it isn't read from the disk
        FT_Face face = nullptr;
        ~File() { FT_Done_Face(face); }
    };
    std::vector<std::unique_ptr<File>> files;
    mutable std::unordered_map<char32_t, std::pair<FT_Face, float>> advances;  // the face that has it, and its width
    std::unordered_map<std::uint64_t, Glyph> glyphs;
    std::uint32_t restarts = 0;  // of the texture, as far as the glyphs know

    void add(const std::string& path);
    static FT_Library library() {
        static FT_Library library = [] {
            FT_Library made = nullptr;
            if (FT_Init_FreeType(&made) != 0) throw Error("the font library doesn't start");
            return made;
        }();
        return library;
    }

    /// The first face that has the character, and its width as a fraction of the size.
    const std::pair<FT_Face, float>& find(char32_t character) const {
        auto [found, added] = advances.try_emplace(character);
        if (!added) return found->second;
        FT_Face face = files.front()->face;
        for (const auto& file : files)
            if (FT_Get_Char_Index(file->face, character)) {
                face = file->face;
                break;
            }
        FT_UInt index = FT_Get_Char_Index(face, character);
        float width = 0;
        if (character >= 0x20 && FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0)
            width = float(face->glyph->metrics.horiAdvance) / face->units_per_EM;
        return found->second = {face, width};
    }
};

Font::Font(std::unique_ptr<Faces> faces, const std::string& name)
    : Asset(name), texture_(create<FontTexture>()), faces_(std::move(faces)) {}
Font::~Font() = default;

void Font::Faces::add(const std::string& path) {
    auto file = std::make_unique<File>();
    if (FT_New_Face(library(), path.c_str(), 0, &file->face) == 0 && FT_IS_SCALABLE(file->face))
        files.push_back(std::move(file));
    else
        log::warning("there is no font in " + path);
}

Ref<Font> Font::load(const std::vector<std::string>& paths) {
    auto faces = std::make_unique<Faces>();
    std::string name;
    for (const std::string& path : paths) {
        faces->add(path);
        if (faces->files.size() == 1 && name.empty()) name = std::filesystem::path(path).stem();
    }
    if (faces->files.empty()) return nullptr;
    return create<Font>(std::move(faces), name);
}

Ref<Font> Font::load(Bytes content) {
    auto faces = std::make_unique<Faces>();
    auto file = std::make_unique<Faces::File>();
    file->content = std::move(content);
    if (FT_New_Memory_Face(Faces::library(), file->content.data(), static_cast<FT_Long>(file->content.size()), 0,
                           &file->face) != 0 || !FT_IS_SCALABLE(file->face))
        return nullptr;
    faces->files.push_back(std::move(file));
    for (const char* path : installedFiles)
        if (std::filesystem::exists(path)) faces->add(path);
    return create<Font>(std::move(faces), "");
}

const Ref<Font>& Font::standard() {
    static Ref<Font> font;
    static bool sought = false;
    if (std::exchange(sought, true)) return font;
    std::vector<std::string> files;
    if (const char* chosen = std::getenv("DORVO_FONT")) files.push_back(chosen);
    for (const char* file : installedFiles)
        if (std::filesystem::exists(file)) files.push_back(file);
    font = load(files);
    if (!font) log::warning("there is no font: texts stay invisible");
    atEnd([] { font = nullptr, sought = false; });
    return font;
}

float Font::advance(char32_t character, int size, FontStyle style) const {
    float width = faces_->find(character).second * size;
    if (width > 0 && isBold(style)) width += boldness(size);
    return std::round(width);
}

float Font::lineHeight(int size) const {
    FT_Face face = faces_->files.front()->face;
    return std::round(float(face->height) * size / face->units_per_EM);
}
float Font::ascent(int size) const {
    FT_Face face = faces_->files.front()->face;
    return std::round(float(face->ascender) * size / face->units_per_EM);
}

Font::Glyph Font::glyph(char32_t character, float size, FontStyle style) {
    auto scaled = static_cast<std::uint64_t>(std::clamp(size, 1.0f, 1000.0f) * 64);
    std::uint64_t key = scaled << 32 | std::uint64_t(style) << 24 | character;
    if (auto found = faces_->glyphs.find(key); found != faces_->glyphs.end()) return found->second;

    Glyph glyph;
    FT_Face face = faces_->find(character).first;
    FT_UInt index = FT_Get_Char_Index(face, character);
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(scaled), 72, 72);
    if (character > 0x20 && FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) == 0) {
        FT_GlyphSlot slot = face->glyph;
        if (isBold(style)) FT_Outline_Embolden(&slot->outline, static_cast<FT_Pos>(boldness(scaled)));
        if (isItalic(style)) {
            FT_Matrix slanted{0x10000, 0x3400, 0, 0x10000};
            FT_Outline_Transform(&slot->outline, &slanted);
        }
        if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) == 0 && slot->bitmap.width > 0) {
            const FT_Bitmap& shape = slot->bitmap;
            glyph.place = texture_->add(shape.buffer, shape.width, shape.rows, shape.pitch);
            glyph.box = {float(slot->bitmap_left), float(slot->bitmap_top) - float(shape.rows), glyph.place.width,
                         glyph.place.height};
        }
    }
    if (faces_->restarts != texture_->restarts()) {
        faces_->restarts = texture_->restarts();
        faces_->glyphs.clear();
    }
    return faces_->glyphs[key] = glyph;
}

void Font::prepare(std::string_view characters, int size, FontStyle style) {
    for (std::size_t at = 0; at < characters.size();) glyph(text::next(characters, at), float(size), style);
}

void Font::describe(ClassOf<Font>& it) {
    it.extends<Asset>();
    it.abstract();
    it.operation("RequestCharactersInTexture",
                 +[](Font& self, std::string characters, std::optional<int> size, std::optional<FontStyle> style) {
                     self.prepare(characters, size.value_or(16), style.value_or(FontStyle::normal));
                 });
}
DORVO_CLASS(FontTexture);
DORVO_CLASS(Font);

}  // namespace dorvo
