/*
 * Makes a QR code of a text in three steps: the library encodes the UTF-8 bytes, `draw` paints the
 * modules into a white square, and the texture takes the picture over. All checks come before the
 * texture is touched. The listeners are told last, when the new picture is in place.
 */
#include "media/QRCodeEncode.h"

#include <qrencode.h>

#include <algorithm>
#include <memory>

#include "engine/drawing/Texture2D.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

constexpr int smallestSide = 128, largestSide = 1024;
constexpr int quietModules = 4;          // of white all round
constexpr unsigned utf8Charset = 26;     // tells readers what the bytes mean
constexpr std::size_t mostBytes = 2953;  // that any code holds

using Code = std::unique_ptr<QRcode, decltype(&QRcode_free)>;

/// None when the text is too long.
Code encode(const std::string& text) {
    // Version 0 lets the library pick the smallest code that fits, and level L leaves the most
    // room for text.
    std::unique_ptr<QRinput, decltype(&QRinput_free)> input(QRinput_new2(0, QR_ECLEVEL_L), QRinput_free);
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    // The size is checked before it is cast to int. The header takes room too, so the library can
    // still refuse a text just under the limit.
    const bool isTaken = input && text.size() <= mostBytes && QRinput_appendECIheader(input.get(), utf8Charset) == 0 &&
                         QRinput_append(input.get(), QR_MODE_8, static_cast<int>(text.size()), bytes) == 0;
    return {isTaken ? QRcode_encodeInput(input.get()) : nullptr, QRcode_free};
}

/// In the middle, each module as many whole pixels as there is room for.
Picture draw(const QRcode& code, int side) {
    // With a side of 256 and 25 modules, 256 / 33 gives 7 pixels each, an extent of 175 and a
    // margin of 40. If there is no room for the full white border, the scale stays 1 and the
    // border shrinks.
    const int scale = std::max(side / (code.width + 2 * quietModules), 1);
    const int extent = code.width * scale, margin = (side - extent) / 2;
    Picture picture(side, side, {255, 255, 255});
    // The lowest bit of a module's byte says black. Rows count from the top in the code, so y is
    // turned over for the picture.
    for (int y = 0; y < extent; ++y)
        for (int x = 0; x < extent; ++x)
            if (code.data[y / scale * code.width + x / scale] & 1)
                picture.at(margin + x, side - 1 - margin - y) = {0, 0, 0};
    return picture;
}

}  // namespace

void QRCodeEncode::Encode(const std::string& text, std::int32_t width, std::int32_t height) {
    const std::string content = text::replace(text::replace(text, "http://", ""), "https://", "");
    if (content.empty()) throw ArgumentError("a QR code needs a text");
    const int side = texture_ ? texture_->width() : std::clamp(std::min(width, height), smallestSide, largestSide);
    const Code code = encode(content);
    // Each module needs at least one pixel: a code of 177 modules fails at a side of 128 and fits
    // at 256.
    if (!code || code->width > side) throw ArgumentError("the text is too long for a QR code of this size");
    if (!texture_) texture_ = create<Texture2D>();
    texture_->load(draw(*code, side));
    // Goes through a copy, so that a listener may change the list while it is called.
    for (const QREncodeFinished& listener : std::vector(onQREncodeFinished)) listener(texture_);
}

void QRCodeEncode::describe(ClassOf<QRCodeEncode>& it) {
    it.extends<Component>();
    it.holds(&QRCodeEncode::texture_, &QRCodeEncode::onQREncodeFinished);
}
DORVO_CLASS(QRCodeEncode);

}  // namespace dorvo
