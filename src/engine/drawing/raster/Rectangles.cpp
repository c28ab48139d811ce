/*
 * Paints an upright rectangle by producing one row of colours at a time. The row comes straight
 * from the texture when it is shown in its own size, from a `RowReader` when it is scaled, or from
 * a constant list when the texture is one colour; `withAlphas` may then replace its alpha. It ends
 * either in the surface through `pixels::layOver` or in the queue through `queueRow`. A reader
 * must be started for a rectangle before its rows are read, and its lists are reused by the next
 * one.
 */
#include "engine/drawing/raster/Rectangles.h"

#include <bit>
#include <cmath>
#include <optional>

#include "engine/drawing/raster/PixelRows.h"

namespace dorvo {
namespace {

using namespace lanes;
using Corner = Figure::Corner;
using Side = Rectangles::Side;

Side sideOf(float a, float aInTexture, float c, float cInTexture) {
    // The texture's ends are swapped along with the corners, so a mirrored side runs backwards: 30
    // at 0 and 10 at 1 become low 10, high 30, from 1, to 0.
    return a < c ? Side{a, c, aInTexture, cInTexture} : Side{c, a, cInTexture, aInTexture};
}

/// The pixels of a texture that a side shows, where it shows them in their own size.
struct Texels {
    int first, count;
};
std::optional<Texels> ownSize(const Side& side, int size) {
    float first = side.from * size, count = (side.to - side.from) * size;
    // Written as a negation so that NaN also ends here, before the conversions to int. A mirrored
    // side has a negative count and fails too. In a texture of 64, a side from 0.25 to 0.5 that is
    // 16 pixels long gives texels 16 up to 32.
    if (!(std::abs(side.high - side.low - count) < 0.05f && first > -0.5f && first + count < size + 1)) return {};
    Texels texels{int(first + 0.5f), int(count + 0.5f)};
    return texels.first + texels.count <= size ? std::optional(texels) : std::nullopt;
}

/// The depth over a rectangle, which may lean away from a camera without perspective.
struct Depth {
    Depth(const Corner& a, const Corner& b, const Corner& c) : origin(a) {
        // Corner b lies either above or below a, or beside it. That decides which of the two
        // edges, a to b or b to c, tells how depth changes by column and which by row.
        bool upFirst = std::abs(b.x - a.x) < std::abs(b.x - c.x);
        perColumn = (upFirst ? c.z - b.z : b.z - a.z) / (c.x - a.x);
        perRow = (upFirst ? b.z - a.z : c.z - b.z) / (c.y - a.y);
    }
    Corner origin;
    float perColumn, perRow;
};

/// A row on its way into the queue.
struct Row {
    int left, right, y;
    const Color32* colors;
    Color32 tint;
    float v;
};

DORVO_LANES void queueRow(PixelQueue& queue, const Row row, const Side across, const Depth depth) {
    float z = depth.origin.z + (row.y + coveredAt - depth.origin.y) * depth.perRow, uPerPixel = across.perPixel();
    for (int x = row.left; x < row.right; x += lanes::count) {
        // `add` may flush and set `queue.count` back to 0, so the position is taken anew for every
        // group.
        int count = std::min(row.right - x, lanes::count), at = queue.count;
        Floats columns = floats(numbers + x);
        auto colors = load<Colors>(row.colors + (x - row.left), count);
        store(queue.colors + at, times(colors, Colors{} + std::bit_cast<std::uint32_t>(row.tint)));
        store(queue.z + at, z + (columns + (coveredAt - depth.origin.x)) * depth.perColumn);
        if (queue.figure->coloring) {
            store(queue.u + at, across.from + (columns + (0.5f - across.low)) * uPerPixel);
            store(queue.v + at, Floats{} + row.v);
            store(queue.x + at, numbers + x);
            store(queue.y + at, Ints{} + row.y);
        }
        queue.add(x, row.y, count, PixelQueue::textured);
    }
}

/// The place between the centres of two pixels: the lower one, and in 256 parts how far it is to the next.
struct Between {
    int at;
    std::uint32_t weight;
};
Between between(float coordinate, int size, bool repeats, bool smooth, int low, int high) {
    if (!std::isfinite(coordinate)) coordinate = 0;
    // Repeating keeps only the fraction: 2.25 and -0.75 both become 0.25.
    float place = (repeats ? coordinate - std::floor(coordinate) : coordinate) * size;
    if (!smooth) return {int(std::clamp(place, float(low), float(high))), 0};
    // Pixel centres lie at halves: 0.5 in a size of 4 is place 2, less 0.5 is 1.5, so pixel 1 with
    // weight 128.
    place = repeats ? place - 0.5f : std::clamp(place - 0.5f, float(low), float(high));
    // Rounds down for places from -1 on, where a plain conversion would turn -0.5 into 0. A
    // repeating texture can thus yield -1, which the reader wraps to the far end.
    int at = int(place + 1) - 1;
    return {at, static_cast<std::uint32_t>(std::max(place - at, 0.0f) * 256)};
}

}  // namespace

void Rectangles::paint(PixelQueue& queue, const Figure::Shape& rectangle, const PixelRect& clip) {
    const Figure& figure = *queue.figure;
    const Corner &a = figure.corners[rectangle.a], &c = figure.corners[rectangle.c];
    // Without a shader or replacing, alpha 0 shows nothing. Corner a's colour serves for the whole
    // rectangle.
    if (a.color.a == 0 && !figure.coloring && figure.blend != Shader::Blend::replace) return;
    Side across = sideOf(a.x, a.u, c.x, c.u), up = sideOf(a.y, a.v, c.y, c.v);
    const Sampler& texture = figure.texture;
    bool plain = texture.isOneColor();  // then it is in the corners' colour

    // Shown in its own size it stays sharp: it stands on whole pixels, whatever fraction it has moved by.
    std::optional<Texels> columns = ownSize(across, texture.width()), rows = ownSize(up, texture.height());
    bool sharp = columns && rows && !plain;
    PixelRect place = pixelsBetween(across.low, up.low, across.high, up.high);
    // The size comes from the texels and not from the rounded corners, so one texel meets exactly
    // one pixel.
    if (sharp) place.right = place.left + columns->count, place.top = place.bottom + rows->count;
    PixelRect seen = place.inside(clip);
    if (seen.isEmpty()) return;

    // Serves as the constant row of a plain texture and as the room `withAlphas` writes into; its
    // size is also that loop's length.
    if (plain || figure.splitsAlpha) row_.assign(seen.width(), Color32());
    if (!plain && !sharp) reader_.start(texture, across, up, seen);
    if (figure.splitsAlpha) alphaReader_.start(figure.alphaTexture, across, up, seen);
    bool straight = figure.blend == Shader::Blend::alpha && queue.surface->channels == Surface::Channels::rgb &&
                    !figure.coloring && !queue.testsDepth && !queue.writesDepth;
    // Earlier shapes of this figure may still wait in the queue, and would otherwise land on top
    // of this rectangle.
    if (straight) queue.flush();
    Depth depth(a, figure.corners[rectangle.b], c);
    for (int y = seen.bottom; y < seen.top; ++y) {
        const Color32* colors = row_.data();
        // Skips what `clip` cut off: with first texel 16, `place.left` 10 and `seen.left` 14 the
        // row begins at texel 20.
        if (sharp)
            colors = texture.row(rows->first + y - place.bottom) + columns->first + (seen.left - place.left);
        else if (!plain)
            colors = reader_.read(up.at(y));
        if (figure.splitsAlpha) colors = withAlphas(colors, up.at(y));
        if (straight)
            pixels::layOver(queue.surface->picture.row(y) + seen.left, colors, a.color, seen.width());
        else
            queueRow(queue, {seen.left, seen.right, y, colors, a.color, up.at(y)}, across, depth);
    }
}

const Color32* Rectangles::withAlphas(const Color32* colors, float v) {
    const Color32* alphas = alphaReader_.read(v);
    // `colors` may be `row_` itself. That works because an entry is read before it is replaced and
    // its red, green and blue stay the same from row to row.
    for (std::size_t i = 0; i < row_.size(); ++i) row_[i] = {colors[i].r, colors[i].g, colors[i].b, alphas[i].r};
    return row_.data();
}

void Rectangles::RowReader::start(const Sampler& texture, const Side& across, const Side& up, const PixelRect& seen) {
    // Texels per pixel in the denser direction, handed on squared: 512 texels over 128 pixels are
    // 4, so 16.
    float dense = std::max(std::abs(across.perPixel()) * texture.width(), std::abs(up.perPixel()) * texture.height());
    texture_ = texture.reduced(texture.halvingsFor(dense * dense));
    int width = texture_.width(), height = texture_.height();
    auto [uLow, uHigh] = std::minmax(across.from, across.to);
    auto [vLow, vHigh] = std::minmax(up.from, up.to);
    // Only a rectangle that really leaves the texture wraps around; the small tolerance keeps
    // rounding at 0 or 1 from blending in the opposite edge.
    repeats_ = texture.repeats() && (uLow < -1e-4f || vLow < -1e-4f || uHigh > 1.0001f || vHigh > 1.0001f);
    // What lies beside it in the texture, such as another sprite, doesn't show through.
    auto within = [](float pixel, int size) { return int(std::clamp(pixel, 0.0f, size - 1.0f)); };
    auto low = [&](float place, int size) { return repeats_ ? 0 : within(place * size + 0.01f, size); };
    auto high = [&](float place, int size) { return repeats_ ? size - 1 : within(place * size - 0.01f, size); };
    // With 64 columns, a side from 0.25 to 0.5 may read 16 to 31: the 0.01 keeps 32, the
    // neighbour's first, out. At least one column remains.
    lowColumn_ = low(uLow, width), highColumn_ = std::max(high(uHigh, width), lowColumn_);
    lowRow_ = low(vLow, height), highRow_ = std::max(high(vHigh, height), lowRow_);

    columns_.resize(seen.width()), weights_.resize(seen.width()), picked_.resize(seen.width());
    mixed_.resize(highColumn_ - lowColumn_ + 3);
    for (int i = 0; i < seen.width(); ++i) {
        Between place = between(across.at(seen.left + i), width, repeats_, texture.isSmooth(), lowColumn_, highColumn_);
        // A place may be one column before the lowest when the texture repeats, and the pick reads
        // one to the right, hence the two spare entries.
        columns_[i] = place.at - lowColumn_ + 1;  // one is kept free on either side
        weights_[i] = place.weight;
    }
}

const Color32* Rectangles::RowReader::read(float v) {
    int rows = texture_.height(), count = highColumn_ - lowColumn_ + 1;
    Between place = between(v, rows, repeats_, texture_.isSmooth(), lowRow_, highRow_);
    // Adding `rows` first turns -1 into the last row, where the remainder alone would stay
    // negative.
    int first = repeats_ ? (place.at + rows) % rows : place.at;
    int second = repeats_ ? (place.at + 1) % rows : std::min(place.at + 1, highRow_);
    pixels::mixRows(mixed_.data() + 1, texture_.row(first) + lowColumn_, texture_.row(second) + lowColumn_,
                    place.weight, count);
    // The spare entries continue the row: with the opposite end where it repeats, otherwise with
    // the edge pixel once more.
    mixed_.front() = repeats_ ? mixed_[count] : mixed_[1];
    mixed_.back() = repeats_ ? mixed_[1] : mixed_[count];
    pixels::pickColumns(picked_.data(), mixed_.data(), columns_.data(), weights_.data(), int(columns_.size()));
    // The list is overwritten by the next `read`, so a row must be used before then. Colours and
    // alphas have separate readers and can be held together.
    return picked_.data();
}

}  // namespace dorvo
