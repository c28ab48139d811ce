#include "engine/drawing/Picture.h"

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>

#include "engine/data/Compression.h"
#include "engine/object/Error.h"

namespace dorvo {
namespace {

/// A progressive JPEG has a dozen. Each costs a pass over the whole picture, also one of ten bytes.
constexpr int mostScans = 100;

constexpr std::size_t signatureSize = 8, frameSize = 12;  // around a PNG's chunk: length, kind and checksum

/// With its kind and all its bytes. It stops before a chunk that claims more than is there.
void eachChunk(const Bytes& file, const auto& visit) {
    for (std::string_view rest = view(file).substr(signatureSize); rest.size() >= frameSize;) {
        std::size_t size = frameSize + png_get_uint_32(reinterpret_cast<png_const_bytep>(rest.data()));
        if (size > rest.size()) break;
        visit(rest.substr(4, 4), rest.substr(0, size));
        rest.remove_prefix(size);
    }
}

/// A PNG file without its packed texts, each of which the library would unpack to megabytes and keep.
Bytes withoutPackedTexts(const Bytes& file) {
    Bytes kept(file.begin(), file.begin() + signatureSize);
    kept.reserve(file.size());
    eachChunk(file, [&](std::string_view kind, std::string_view chunk) {
        if (kind != "zTXt" && kind != "iTXt") kept.insert(kept.end(), chunk.begin(), chunk.end());
    });
    return kept;
}

/// The library unpacks all that follows the last row, a gigabyte for a megabyte, only to throw it away. Counting means
/// unpacking twice, so it is spared the files that are too small to do harm.
bool hasSurplusPixels(const Bytes& file, std::size_t width, std::size_t height) {
    constexpr std::size_t harmlessFile = 128 << 10, harmlessSurplus = 1 << 20, largestPixel = 8;
    if (file.size() <= harmlessFile) return false;
    std::string packed;
    eachChunk(file, [&](std::string_view kind, std::string_view chunk) {
        if (kind == "IDAT") packed += chunk.substr(8, chunk.size() - frameSize);
    });
    return compression::inflatesBeyond(packed, width * height * largestPixel + harmlessSurplus);
}

std::optional<Picture> decodePng(const Bytes& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    std::unique_ptr<png_image, decltype(&png_image_free)> ending(&image, png_image_free);
    if (!Picture::fits(image.width, image.height)) return std::nullopt;
    if (hasSurplusPixels(file, image.width, image.height)) return std::nullopt;
    image.format = PNG_FORMAT_RGBA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // unless the file says otherwise, as 3D programs mean it
    Picture picture(image.width, image.height);
    int stride = -static_cast<int>(image.width) * 4;  // files start at the top
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), stride, nullptr)) return std::nullopt;
    picture.spreadColors();
    return picture;
}

struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf jump;
    bool cutShort = false;
};

void useErrors(JpegErrors& errors) {
    jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr info) { std::longjmp(static_cast<JpegErrors*>(info->err)->jump, 1); };
    errors.emit_message = [](j_common_ptr info, int) {
        if (info->err->msg_code == JWRN_JPEG_EOF) static_cast<JpegErrors*>(info->err)->cutShort = true;
    };
}

void limitScans(j_common_ptr info) {
    if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number > mostScans) info->err->error_exit(info);
}

/// The library leaves by a jump when a file is broken: everything with a destructor lives outside of it.
bool readJpeg(const Bytes& file, Picture& picture) {
    JpegErrors errors;
    jpeg_progress_mgr progress{};
    jpeg_decompress_struct info{};
    std::unique_ptr<jpeg_decompress_struct, decltype(&jpeg_destroy_decompress)> ending(&info, jpeg_destroy_decompress);
    useErrors(errors);
    info.err = &errors;
    if (setjmp(errors.jump)) return false;
    jpeg_create_decompress(&info);
    progress.progress_monitor = limitScans;
    info.progress = &progress;
    jpeg_mem_src(&info, file.data(), file.size());
    jpeg_read_header(&info, TRUE);
    if (!Picture::fits(info.image_width, info.image_height)) return false;  // starting a progressive one reads it all
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    picture = Picture(info.output_width, info.output_height);
    while (info.output_scanline < info.output_height && !errors.cutShort) {
        auto* row = reinterpret_cast<JSAMPROW>(picture.row(picture.height() - 1 - info.output_scanline));
        jpeg_read_scanlines(&info, &row, 1);
    }
    if (!errors.cutShort) jpeg_finish_decompress(&info);
    return !errors.cutShort;
}

struct JpegOutput {
    unsigned char* data = nullptr;
    unsigned long size = 0;
    ~JpegOutput() { std::free(data); }
};

bool writeJpeg(const Picture& picture, int quality, JpegOutput& output) {
    JpegErrors errors;
    jpeg_compress_struct info;
    useErrors(errors);
    info.err = &errors;
    if (setjmp(errors.jump)) {
        jpeg_destroy_compress(&info);
        return false;
    }
    jpeg_create_compress(&info);
    jpeg_mem_dest(&info, &output.data, &output.size);
    info.image_width = picture.width();
    info.image_height = picture.height();
    info.input_components = 4;
    info.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, quality, TRUE);
    jpeg_start_compress(&info, TRUE);
    while (info.next_scanline < info.image_height) {
        const Color32* line = picture.row(picture.height() - 1 - info.next_scanline);
        auto* row = reinterpret_cast<JSAMPROW>(const_cast<Color32*>(line));
        jpeg_write_scanlines(&info, &row, 1);
    }
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    return true;
}

}  // namespace

Picture::Picture(int width, int height, Color32 fill)
    : pixels(std::size_t(std::max(width, 0)) * std::max(height, 0), fill),
      width_(std::max(width, 0)),
      height_(std::max(height, 0)) {}

void Picture::spreadColors() {
    std::vector<std::uint8_t> visible(width_ + 2);  // in three rows, column by column, with a free one on each side
    for (int y = 0; y < height_; ++y) {
        int below = std::max(y - 1, 0), above = std::min(y + 1, height_ - 1);
        for (int x = 0; x < width_; ++x) visible[x + 1] = row(below)[x].a | row(y)[x].a | row(above)[x].a;
        for (int x = 0; x < width_; ++x) {
            if (row(y)[x].a > 0 || !(visible[x] | visible[x + 1] | visible[x + 2])) continue;
            int r = 0, g = 0, b = 0, count = 0;
            for (int up = below; up <= above; ++up)
                for (int across = std::max(x - 1, 0); across <= std::min(x + 1, width_ - 1); ++across)
                    if (Color32 beside = at(across, up); beside.a > 0)
                        r += beside.r, g += beside.g, b += beside.b, ++count;
            at(x, y) = {r / count, g / count, b / count, 0};
        }
    }
}

std::optional<Picture> Picture::decode(const Bytes& file) {
    if (file.size() > 8 && file[0] == 0x89 && file[1] == 'P') return decodePng(withoutPackedTexts(file));
    Picture picture;
    if (file.size() > 3 && file[0] == 0xff && file[1] == 0xd8 && readJpeg(file, picture)) return picture;
    return std::nullopt;
}

Bytes Picture::toPng() const {
    if (isEmpty()) throw ArgumentError("a picture without pixels can't be written");
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width_;
    image.height = height_;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    Bytes file(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), -width_ * 4, nullptr))
        throw Error(std::string("a picture could not be written: ") + image.message);
    file.resize(size);
    return file;
}

Bytes Picture::toJpeg(int quality) const {
    if (isEmpty()) throw ArgumentError("a picture without pixels can't be written");
    JpegOutput output;
    if (!writeJpeg(*this, std::clamp(quality, 1, 100), output)) throw Error("a picture could not be written as JPEG");
    return Bytes(output.data, output.data + output.size);
}

}  // namespace dorvo
