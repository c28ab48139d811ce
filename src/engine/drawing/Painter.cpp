/*
 * Draws textured triangles into a picture in memory, row by row. `draw` takes the corners of a
 * mesh to pixels of the target and sorts the triangles: pairs that make an upright rectangle have
 * a quick way of their own, those that reach behind the near plane are cut first, and the rest are
 * filled as they are. Both ways of filling hand runs of colours to `finish`, which lets the shader
 * recolour them, tests their depth and mixes them into the target. They share the row buffers, so
 * one run must be finished before the next is begun. The depths last as long as the painter, so
 * later items are tested against earlier ones.
 */
#include "engine/drawing/Painter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/BuiltInShaders.h"
#include "engine/drawing/PixelRows.h"

namespace dorvo {

// Two that don't meet give one whose right lies before its left, 0 to 10 and 20 to 30 for instance
// 20 to 10, which callers have to test with `isEmpty`.
PixelRect PixelRect::inside(const PixelRect& other) const {
    return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
}
PixelRect PixelRect::with(const PixelRect& other) const {
    // An empty one has edges too, and without these tests they would stretch the result.
    if (isEmpty()) return other;
    if (other.isEmpty()) return *this;
    return {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
            std::max(top, other.top)};
}

Painter::Painter(Picture& target, PixelRect clip)
    : target_(target), clip_(clip.inside({0, 0, target.width(), target.height()})) {
    std::size_t width = target.width();
    u_.resize(width), v_.resize(width), colors_.resize(width);
}

void Painter::fill(PixelRect rect, Color32 color) {
    rect = rect.inside(clip_);
    if (rect.isEmpty()) return;
    for (int y = rect.bottom; y < rect.top; ++y)
        pixels::fill(target_.row(y) + rect.left, color, rect.right - rect.left);
}

namespace {

/// How far a point lies in front of the near plane, in the units of its own distance. Without perspective the depth
/// test does for what lies before it.
float inFront(const Vector4& place) { return place.w == 1 ? 1 : place.z + place.w; }

}  // namespace

// Takes the eight corners of the box around the mesh to the target instead of all vertices, so the
// result may be larger than what is drawn.
PixelRect Painter::bounds(const DrawItem& item) {
    if (!item.mesh || item.mesh->vertices.empty()) return {};
    Vector3 low = item.mesh->vertices.front().position, high = low;
    for (const Vertex& vertex : item.mesh->vertices)
        low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
    for (int corner = 0; corner < 8; ++corner) {
        Vector4 point = item.toClip * Vector4(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y,
                                              corner & 4 ? high.z : low.z, 1);
        // Division by its distance would make no sense here, so the whole view counts.
        if (inFront(point) <= 0) return item.view.inside(item.clip);
        left = std::min(left, point.x / point.w), right = std::max(right, point.x / point.w);
        bottom = std::min(bottom, point.y / point.w), top = std::max(top, point.y / point.w);
    }
    float width = float(item.view.right - item.view.left) / 2, height = float(item.view.top - item.view.bottom) / 2;
    // In a view 200 wide from 0, a left of -0.5 lands on 50 and the edge on 49. The extra pixel on
    // each side leaves room for rounding when drawing.
    PixelRect rect{item.view.left + wholePixel(std::floor((left + 1) * width)) - 1,
                   item.view.bottom + wholePixel(std::floor((bottom + 1) * height)) - 1,
                   item.view.left + wholePixel(std::ceil((right + 1) * width)) + 1,
                   item.view.bottom + wholePixel(std::ceil((top + 1) * height)) + 1};
    return rect.inside(item.clip).inside(item.view);
}

Painter::Corner Painter::cornerAt(const DrawItem& item, Vector4 place, Vector2 uv, Color32 color) {
    float width = float(item.view.right - item.view.left) / 2, height = float(item.view.top - item.view.bottom) / 2;
    // Keeps one over the distance. 0 marks a corner that isn't in front of the near plane: its x
    // and y mean nothing, and `draw` sends its triangle to `drawFrontOf`.
    float w = inFront(place) > 0 ? 1 / place.w : 0;
    pixels::multiply(&color, item.tint, 1);
    float x = item.view.left + (place.x * w + 1) * width, y = item.view.bottom + (place.y * w + 1) * height;
    return {x, y, place.z * w, w, uv.x, uv.y, color};
}

void Painter::draw(const DrawItem& item) {
    if (!item.material || !item.mesh || !item.texture || item.tint.a <= 0) return;
    if (item.texture->picture().isEmpty()) return;
    PixelRect clip = item.clip.inside(item.view).inside(clip_);
    if (clip.isEmpty()) return;

    // The last row of the matrix, which glm keeps by columns, gives the distance. With no x, y or
    // z in it all corners are equally far, as `drawUpright` needs.
    bool flat = item.toClip[0][3] == 0 && item.toClip[1][3] == 0 && item.toClip[2][3] == 0;  // no perspective
    corners_.clear();
    for (const Vertex& vertex : item.mesh->vertices) {
        const Corner& corner =
            corners_.emplace_back(cornerAt(item, item.toClip * Vector4(vertex.position, 1), vertex.uv, vertex.color));
        // Where a scale went wrong, nothing is shown.
        if (!std::isfinite(corner.x + corner.y + corner.z + corner.u + corner.v)) return;
    }
    const Texture* alpha = item.material->isKeywordEnabled(alphaSplitKeyword) ? item.alphaTexture : nullptr;
    if (alpha && alpha->picture().isEmpty()) alpha = nullptr;
    const std::vector<std::uint32_t>& indices = item.mesh->indices;
    auto corner = [&](std::size_t i) -> const Corner& { return corners_[indices[i]]; };
    // A material whose shader wasn't found still shows its texture.
    const Ref<Shader>& shader = item.material->shader() ? item.material->shader() : Material::plain()->shader();
    for (const Shader::Pass& pass : shader->passes()) {
        Brush brush{item, pass, pass.coloring ? pass.coloring(*item.material) : Shader::Coloring(), alpha, clip};
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            // Two triangles make a quad when they are listed as 0 1 2 2 3 0; the fourth corner is
            // then at `i + 4`. A rectangle that was dealt with skips the second triangle too;
            // otherwise both are drawn one after the other.
            bool quad = i + 5 < indices.size() && indices[i + 2] == indices[i + 3] && indices[i + 5] == indices[i];
            if (quad && flat && drawUpright(brush, corner(i), corner(i + 1), corner(i + 2), corner(i + 4))) i += 3;
            else if (corner(i).w == 0 || corner(i + 1).w == 0 || corner(i + 2).w == 0) drawFrontOf(brush, &indices[i]);
            else drawTriangle(brush, corner(i), corner(i + 1), corner(i + 2));
        }
    }
}

// Upright rectangles --------------------------------------------------------------------------------------------------

/// False when the four corners make something else.
bool Painter::drawUpright(const Brush& brush, const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    auto same = [](float one, float other) { return std::abs(one - other) < 0.02f; };  // as close as nobody can see
    auto meets = [&](const Corner& corner, const Corner& across, const Corner& up) {
        return same(corner.x, across.x) && same(corner.y, up.y) && corner.u == across.u && corner.v == up.v;
    };
    // Both ways round count: from the first corner the order may go up first or sideways first.
    if (!(meets(b, a, c) && meets(d, c, a)) && !(meets(b, c, a) && meets(d, a, c))) return false;
    if (a.color != b.color || a.color != c.color || a.color != d.color) return false;
    if (std::abs(a.z) > 1 && std::abs(c.z) > 1) return true;  // outside of the camera's range
    // A run here has a single depth, so a slanted rectangle goes to the triangles when depth
    // matters.
    if (usesDepth(brush) && !(a.z == b.z && a.z == c.z)) return false;
    if (a.color.a == 0) return true;

    float left = std::min(a.x, c.x), right = std::max(a.x, c.x), bottom = std::min(a.y, c.y), top = std::max(a.y, c.y);
    if (left >= right || bottom >= top) return true;
    // In a mirrored rectangle the left u is the larger one. The number of columns is then
    // negative, which rules out the sharp way.
    float uLeft = a.x < c.x ? a.u : c.u, uRight = a.x < c.x ? c.u : a.u;
    float vBottom = a.y < c.y ? a.v : c.v, vTop = a.y < c.y ? c.v : a.v;
    const Picture& picture = brush.item.texture->picture();
    float columns = (uRight - uLeft) * picture.width(), rows = (vTop - vBottom) * picture.height();

    // Shown in its own size it stays sharp: it stands on whole pixels, whatever fraction it has moved by.
    int column = int(std::lround(uLeft * picture.width())), row = int(std::lround(vBottom * picture.height()));
    // The sharp way reads straight from the texture's rows, without wrapping, so the whole piece
    // must lie inside it.
    bool sharp = std::abs(right - left - columns) < 0.05f && std::abs(top - bottom - rows) < 0.05f && column >= 0 &&
                 row >= 0 && column + int(std::lround(columns)) <= picture.width() &&
                 row + int(std::lround(rows)) <= picture.height();
    PixelRect place{pixelAfter(left), pixelAfter(bottom), pixelAfter(right), pixelAfter(top)};
    // Measured from the rounded left and bottom, for two edges rounded apart could drop or double
    // a column.
    if (sharp) place.right = place.left + int(std::lround(columns)), place.top = place.bottom + int(std::lround(rows));
    PixelRect seen = place.inside(brush.clip);
    if (seen.isEmpty()) return true;

    float uStep = (uRight - uLeft) / (right - left), vStep = (vTop - vBottom) / (top - bottom);
    auto runAt = [&](int y) {
        // Sampled in the middle of each pixel, hence the halves.
        return Run{seen.left, y, seen.right - seen.left, uLeft + (seen.left + 0.5f - left) * uStep,
                   vBottom + (y + 0.5f - bottom) * vStep, uStep, a.z, 0};
    };
    bool plain = picture.width() == 1 && picture.height() == 1 && !brush.alphaTexture;
    Color32 tint = a.color;
    // Multiplied once for the whole area; `finish` then gets no tint, lest it count twice.
    if (plain) pixels::multiply(&tint, picture.at(0, 0), 1);
    else if (!sharp) reader_.start(*brush.item.texture, uLeft, uRight, vBottom, vTop, runAt(0), vStep);
    if (brush.alphaTexture) alphaReader_.start(*brush.alphaTexture, uLeft, uRight, vBottom, vTop, runAt(0), vStep);
    for (int y = seen.bottom; y < seen.top; ++y) {
        Run run = runAt(y);
        if (brush.coloring)
            for (int i = 0; i < run.count; ++i) u_[i] = run.u + i * run.uStep, v_[i] = run.v;
        if (plain) {
            pixels::fill(colors_.data(), tint, run.count);
            finish(brush, run, colors_.data(), {});
            continue;
        }
        const Color32* colors = sharp ? picture.row(row + y - place.bottom) + column + seen.left - place.left
                                      : reader_.read(run.v);
        if (brush.alphaTexture) {
            const Color32* alphas = alphaReader_.read(run.v);
            // Red carries the alpha. The texture's own row must not be written to, so the mix goes
            // into the buffer.
            for (int i = 0; i < run.count; ++i) colors_[i] = {colors[i].r, colors[i].g, colors[i].b, alphas[i].r};
            colors = colors_.data();
        }
        finish(brush, run, colors, tint);
    }
    return true;
}

namespace {

/// How often to halve a texture that is drawn with this many of its pixels to one of the target's.
int halvingsFor(float pixels) { return pixels >= 2 ? std::min(int(std::log2(pixels)), 10) : 0; }

/// The place between the centres of two pixels: the lower one, and in 256 parts how far it is to the next.
struct Between {
    // May be -1 in a repeating texture; readers take that to the last pixel.
    int at;
    std::uint32_t weight;
};
Between between(float place, int size, bool repeat, bool point, int low, int high) {
    // Written as a negation so that NaN fails it too; it also keeps the conversions to `int` in
    // range.
    if (!(std::abs(place) < 1e6f)) place = 0;  // no sensible coordinate, or none at all
    // In 64 pixels place 70 becomes 6 and -3 becomes 61.
    if (repeat) place = std::clamp(place - std::floor(place / size) * size, 0.0f, float(size));
    if (point) return {std::clamp(int(std::floor(place)), low, high), 0};
    // Centres lie at halves: place 3 is 2.5 from the first centre, so pixel 2 with weight 128,
    // half of 2 and half of 3.
    place -= 0.5f;
    if (!repeat) place = std::clamp(place, float(low), float(high));
    auto at = std::floor(place);
    return {int(at), static_cast<std::uint32_t>((place - at) * 256)};
}

}  // namespace

// Settles what all rows have in common: the halving, the columns and their weights. `read` then
// needs only v, and the texture must outlive the reading.
void Painter::RowReader::start(const Texture& texture, float uLow, float uHigh, float vLow, float vHigh, const Run& run,
                               float vPerRow) {
    if (uLow > uHigh) std::swap(uLow, uHigh);
    if (vLow > vHigh) std::swap(vLow, vHigh);
    point = texture.filter() == Texture::Filter::point;
    // 256 pixels of a texture on 64 of the target are 4 to one, which asks for two halvings. The
    // denser direction decides.
    float dense = std::max(std::abs(run.uStep) * texture.width(), std::abs(vPerRow) * texture.height());
    picture = &texture.reduced(point ? 0 : halvingsFor(dense));
    int width = picture->width(), height = picture->height();
    repeat = texture.wrap() == Texture::Wrap::repeat &&
             (uLow < -1e-4f || vLow < -1e-4f || uHigh > 1.0001f || vHigh > 1.0001f);
    // What lies beside it in the texture, such as another sprite, doesn't show through.
    auto low = [](float place, int size) { return std::clamp(int(std::floor(place * size + 0.01f)), 0, size - 1); };
    // From 0.25 to 0.5 of 256 pixels the range is 64 to 127.
    auto high = [](float place, int size) { return std::clamp(int(std::ceil(place * size - 0.01f)) - 1, 0, size - 1); };
    lowColumn = repeat ? 0 : low(uLow, width);
    highColumn = repeat ? width - 1 : std::max(high(uHigh, width), lowColumn);
    lowRow = repeat ? 0 : low(vLow, height);
    highRow = repeat ? height - 1 : std::max(high(vHigh, height), lowRow);

    columns.resize(run.count), weights.resize(run.count), picked.resize(run.count);
    mixed.resize(highColumn - lowColumn + 3);
    for (int i = 0; i < run.count; ++i) {
        Between place = between((run.u + i * run.uStep) * width, width, repeat, point, lowColumn, highColumn);
        columns[i] = place.at - lowColumn + 1;  // one is kept free on either side
        weights[i] = place.weight;
    }
}

// Mixes two rows first and then picks the columns from the mix, so the weights across serve for
// each row. The result lasts until the next call.
const Color32* Painter::RowReader::read(float v) {
    Between place = between(v * picture->height(), picture->height(), repeat, point, lowRow, highRow);
    int rows = picture->height(), count = highColumn - lowColumn + 1;
    int first = repeat ? (place.at + rows) % rows : place.at;
    int second = repeat ? (place.at + 1) % rows : std::min(place.at + 1, highRow);
    pixels::mixRows(mixed.data() + 1, picture->row(first) + lowColumn, picture->row(second) + lowColumn, place.weight,
                    count);
    // The free entries take the neighbours beyond the edges: the opposite column where the texture
    // repeats, otherwise the edge itself.
    mixed.front() = repeat ? mixed[count] : mixed[1];
    mixed.back() = repeat ? mixed[1] : mixed[count];
    pixels::pickColumns(picked.data(), mixed.data(), columns.data(), weights.data(), int(columns.size()));
    return picked.data();
}

// Triangles -----------------------------------------------------------------------------------------------------------

namespace {

/// Bilinear, anywhere in a texture.
Color32 texel(const Texture& texture, const Picture& picture, float u, float v) {
    bool repeat = texture.wrap() == Texture::Wrap::repeat, point = texture.filter() == Texture::Filter::point;
    int width = picture.width(), height = picture.height();
    Between x = between(u * width, width, repeat, point, 0, width - 1);
    Between y = between(v * height, height, repeat, point, 0, height - 1);
    int left = (x.at + width) % width, right = repeat ? (x.at + 1) % width : std::min(x.at + 1, width - 1);
    const Color32* below = picture.row((y.at + height) % height);
    const Color32* above = picture.row(repeat ? (y.at + 1) % height : std::min(y.at + 1, height - 1));
    // Weights add up to 256 in each direction, hence the shift by 16: 0 and 200 with an across
    // weight of 64 give 50. The largest sum, 255 * 65536, fits in 32 bits.
    auto part = [&](std::uint8_t Color32::*channel) {
        std::uint32_t low = below[left].*channel * (256 - x.weight) + below[right].*channel * x.weight;
        std::uint32_t high = above[left].*channel * (256 - x.weight) + above[right].*channel * x.weight;
        return int((low * (256 - y.weight) + high * y.weight) >> 16);
    };
    return {part(&Color32::r), part(&Color32::g), part(&Color32::b), part(&Color32::a)};
}
std::uint8_t times(int a, int b) { return static_cast<std::uint8_t>((a * b + 127) / 255); }

}  // namespace

void Painter::drawTriangle(const Brush& brush, const Corner& a, const Corner& b, const Corner& c) {
    if (std::abs(a.z) > 1 && std::abs(b.z) > 1 && std::abs(c.z) > 1) return;
    // Twice the area, with the sign of the winding. The sign cancels out in the slopes, so
    // triangles are drawn from both sides; one without area would divide by 0.
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-6f) return;

    // Everything that changes over the triangle runs evenly over the target once it is divided by the distance.
    enum { depth, nearness, across, up, red, green, blue, alpha, parts };
    struct Even {
        float at[parts];
    };
    auto even = [](const Corner& corner) {
        const Color32& color = corner.color;
        float w = corner.w;
        return Even{{corner.z, w, corner.u * w, corner.v * w, color.r * w, color.g * w, color.b * w, color.a * w}};
    };
    Even start = even(a), toB = even(b), toC = even(c), perColumn, perRow;
    for (int i = 0; i < parts; ++i) {
        float ab = toB.at[i] - start.at[i], ac = toC.at[i] - start.at[i];
        // Solves for the slope from two edges: with corners at 0, 0 and 10, 0 and 0, 10 and a
        // value that is 1 only at the second, it is (1 * 10 - 0 * 0) / 100, or 0.1 a column.
        perColumn.at[i] = (ab * (c.y - a.y) - ac * (b.y - a.y)) / area;
        perRow.at[i] = (ac * (b.x - a.x) - ab * (c.x - a.x)) / area;
    }
    bool oneColor = a.color == b.color && a.color == c.color;
    const Texture& texture = *brush.item.texture;
    // How many pixels of the texture lie between two of the target's, at a place on the triangle.
    auto density = [&](const Even& value) {
        // The slope of a quotient: u itself isn't even, only u over the distance and one over the
        // distance are. The last division by nearness follows below.
        auto change = [&](int part) {
            float at = value.at[part] / value.at[nearness];
            return std::hypot(perColumn.at[part] - at * perColumn.at[nearness],
                              perRow.at[part] - at * perRow.at[nearness]);
        };
        return std::max(change(across) * texture.width(), change(up) * texture.height()) / value.at[nearness];
    };

    int bottom = std::max(brush.clip.bottom, pixelAfter(std::min({a.y, b.y, c.y})));
    int top = std::min(brush.clip.top, pixelAfter(std::max({a.y, b.y, c.y})));
    for (int y = bottom; y < top; ++y) {
        float center = y + 0.5f, left = 1e9f, right = -1e9f;
        const Corner* edges[3][2] = {{&a, &b}, {&b, &c}, {&c, &a}};
        for (auto [from, to] : edges) {
            if (from->y > to->y) std::swap(from, to);  // so that both triangles at an edge come to the same place
            // The upper end belongs to the next edge, so no row counts a corner twice. A level
            // edge never gets past this line, which keeps the division below from 0.
            if (y < pixelAfter(from->y) || y >= pixelAfter(to->y)) continue;
            float x = from->x + std::clamp(y + coveredAt - from->y, 0.0f, to->y - from->y) * (to->x - from->x) /
                                    (to->y - from->y);
            left = std::min(left, x), right = std::max(right, x);
        }
        // Both ends are rounded alike, so triangles that share an edge neither overlap nor leave a
        // gap.
        int first = std::max(brush.clip.left, pixelAfter(left));
        int count = std::min(brush.clip.right, pixelAfter(right)) - first;
        if (count <= 0) continue;
        Even value;
        for (int i = 0; i < parts; ++i)
            value.at[i] = start.at[i] + (first + 0.5f - a.x) * perColumn.at[i] + (center - a.y) * perRow.at[i];
        Run run{first, y, count, 0, 0, 0, value.at[depth], perColumn.at[depth]};
        // Chosen once a row, by its first pixel.
        const Picture& picture =
            texture.reduced(texture.filter() == Texture::Filter::point ? 0 : halvingsFor(density(value)));
        for (int i = 0; i < count; ++i) {
            float distance = 1 / value.at[nearness];
            u_[i] = value.at[across] * distance, v_[i] = value.at[up] * distance;
            Color32 color = texel(texture, picture, u_[i], v_[i]);
            if (brush.alphaTexture) color.a = texel(*brush.alphaTexture, brush.alphaTexture->picture(), u_[i], v_[i]).r;
            if (!oneColor) {
                auto part = [&](int at) { return int(std::clamp(value.at[at] * distance + 0.5f, 0.0f, 255.0f)); };
                color = {times(color.r, part(red)), times(color.g, part(green)), times(color.b, part(blue)),
                         times(color.a, part(alpha))};
            }
            colors_[i] = color;
            for (int at = 0; at < parts; ++at) value.at[at] += perColumn.at[at];
        }
        // Varying colours are multiplied in already, so only a single one is left for `finish`.
        finish(brush, run, colors_.data(), oneColor ? a.color : Color32());
    }
}

void Painter::drawFrontOf(const Brush& brush, const std::uint32_t* indices) {
    std::vector<Corner> front;
    for (int i = 0; i < 3; ++i) {
        // Starts from the mesh again, since a corner that isn't in front has lost its place in
        // `corners_`.
        const Vertex& from = brush.item.mesh->vertices[indices[i]];
        const Vertex& to = brush.item.mesh->vertices[indices[(i + 1) % 3]];
        Vector4 start = brush.item.toClip * Vector4(from.position, 1);
        Vector4 end = brush.item.toClip * Vector4(to.position, 1);
        float before = inFront(start), after = inFront(end);
        // Walking round the three edges keeps the corners in front and adds one where an edge
        // crosses the plane, which leaves none, three or four in order.
        if (before > 0) front.push_back(cornerAt(brush.item, start, from.uv, from.color));
        if ((before > 0) == (after > 0)) continue;
        constexpr float just = 1e-4f;  // past the plane, so that the new corner counts
        // From 1 before to -1 after it is 0.49995 of the way.
        float part = (just - before) / (after - before);
        auto mix = [&](std::uint8_t a, std::uint8_t b) { return int(a + (b - a) * part); };
        Color32 color(mix(from.color.r, to.color.r), mix(from.color.g, to.color.g), mix(from.color.b, to.color.b),
                      mix(from.color.a, to.color.a));
        front.push_back(cornerAt(brush.item, start + (end - start) * part, from.uv + (to.uv - from.uv) * part, color));
    }
    // A fan: four corners give 0 1 2 and 0 2 3.
    for (std::size_t i = 2; i < front.size(); ++i) drawTriangle(brush, front[0], front[i - 1], front[i]);
}

// Pixels --------------------------------------------------------------------------------------------------------------

void Painter::finish(const Brush& brush, const Run& run, const Color32* colors, Color32 tint) {
    Color32* under = target_.row(run.y) + run.x;
    // Plain mixing goes straight from the source. All else works in the buffer, since colouring
    // and the depth test write to the colours, which may be a texture's own row.
    if (brush.coloring || usesDepth(brush) || brush.pass.blend != Shader::Blend::alpha) {
        if (colors != colors_.data()) std::copy_n(colors, run.count, colors_.begin());
        pixels::multiply(colors_.data(), tint, run.count);
        if (brush.coloring)
            brush.coloring(
                {run.x, run.y, run.count, target_.width(), target_.height(), u_.data(), v_.data(), colors_.data()});
        // After the colouring, so that pixels it made transparent leave no depth behind.
        if (usesDepth(brush)) testDepth(brush, run);
        colors = colors_.data();
        tint = {};
    }
    switch (brush.pass.blend) {
        case Shader::Blend::alpha: pixels::layOver(under, colors, tint, run.count); break;
        case Shader::Blend::additive: pixels::add(under, colors, run.count); break;
        // Pixels that the depth test has turned down carry alpha 0 and leave the target as it is.
        case Shader::Blend::none:
            for (int i = 0; i < run.count; ++i)
                if (colors[i].a > 0) under[i] = {colors[i].r, colors[i].g, colors[i].b};
            break;
    }
}

void Painter::testDepth(const Brush& brush, const Run& run) {
    // Made when a pass first needs it; 1 is the far end of the range.
    if (depth_.empty()) depth_.assign(target_.pixels.size(), 1);
    float* nearest = depth_.data() + std::size_t(run.y) * target_.width() + run.x;
    for (int i = 0; i < run.count; ++i) {
        float z = run.z + i * run.zStep;
        // Only what lies farther is turned down: against 0.3 a depth of 0.5 fails, while 0.3
        // passes, so a second pass can draw over the first.
        if (z < -1 || z > 1 || (brush.pass.depthTest && z > nearest[i])) colors_[i].a = 0;
        else if (brush.pass.depthWrite && colors_[i].a > 0) nearest[i] = z;
    }
}

}  // namespace dorvo
