#include "engine/drawing/Painter.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/BuiltInShaders.h"

namespace dorvo {

PixelRect PixelRect::inside(const PixelRect& other) const {
    return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right), std::min(top, other.top)};
}
PixelRect PixelRect::with(const PixelRect& other) const {
    if (isEmpty()) return other;
    if (other.isEmpty()) return *this;
    return {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right), std::max(top, other.top)};
}

/// A vertex on the target. Everything but its place is divided by its distance, so that it can be stepped evenly.
struct Painter::Corner {
    float x, y, z, w;
    float u, v;
    float r, g, b, a;
};

struct Painter::Brush {
    const DrawItem& item;
    const Shader::Pass& pass;
    Shader::Coloring coloring;
    bool alphaApart;
    PixelRect clip;
};

Painter::Painter(Picture& target, PixelRect clip)
    : target_(target), clip_(clip.inside({0, 0, target.width(), target.height()})) {
    std::size_t width = target.width();
    u_.resize(width), v_.resize(width), z_.resize(width), colors_.resize(width);
}

void Painter::fill(PixelRect rect, Color32 color) {
    rect = rect.inside(clip_);
    for (int y = rect.bottom; y < rect.top; ++y)
        if (rect.left < rect.right) std::fill(target_.row(y) + rect.left, target_.row(y) + rect.right, color);
}

void Painter::clearDepth() { std::fill(depth_.begin(), depth_.end(), 1.0f); }

PixelRect Painter::bounds(const DrawItem& item) {
    if (!item.mesh || item.mesh->vertices.empty()) return {};
    Vector3 low = item.mesh->vertices.front().position, high = low;
    for (const Vertex& vertex : item.mesh->vertices) low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
    for (int corner = 0; corner < 8; ++corner) {
        Vector4 point = item.toClip * Vector4(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z, 1);
        if (point.w <= 1e-6f) return item.view.inside(item.clip);
        left = std::min(left, point.x / point.w), right = std::max(right, point.x / point.w);
        bottom = std::min(bottom, point.y / point.w), top = std::max(top, point.y / point.w);
    }
    float width = float(item.view.right - item.view.left) / 2, height = float(item.view.top - item.view.bottom) / 2;
    auto pixel = [](float value) { return int(std::clamp(value, -1e6f, 1e6f)); };
    PixelRect rect{item.view.left + pixel(std::floor((left + 1) * width)) - 1, item.view.bottom + pixel(std::floor((bottom + 1) * height)) - 1,
                   item.view.left + pixel(std::ceil((right + 1) * width)) + 1, item.view.bottom + pixel(std::ceil((top + 1) * height)) + 1};
    return rect.inside(item.clip).inside(item.view);
}

void Painter::draw(const DrawItem& item) {
    if (!item.material || !item.material->shader() || !item.mesh || item.tint.a <= 0) return;
    PixelRect clip = item.clip.inside(item.view).inside(clip_);
    if (clip.isEmpty()) return;
    std::vector<Corner> corners;
    corners.reserve(item.mesh->vertices.size());
    float width = float(item.view.right - item.view.left) / 2, height = float(item.view.top - item.view.bottom) / 2;
    for (const Vertex& vertex : item.mesh->vertices) {
        Vector4 at = item.toClip * Vector4(vertex.position, 1);
        float w = at.w > 1e-6f ? 1 / at.w : 0;
        const Color32& color = vertex.color;
        const Color& tint = item.tint;
        corners.push_back({item.view.left + (at.x * w + 1) * width, item.view.bottom + (at.y * w + 1) * height, at.z * w, w,
                           vertex.uv.x * w, vertex.uv.y * w, color.r * w * tint.r, color.g * w * tint.g,
                           color.b * w * tint.b, color.a * w * tint.a});
    }
    bool alphaApart = item.alphaTexture && item.material->isKeywordEnabled(alphaSplitKeyword);
    for (const Shader::Pass& pass : item.material->shader()->passes()) {
        Brush brush{item, pass, pass.coloring ? pass.coloring(*item.material) : Shader::Coloring(), alphaApart, clip};
        const std::vector<std::uint32_t>& indices = item.mesh->indices;
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
            drawTriangle(brush, corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]);
    }
}

void Painter::drawTriangle(const Brush& brush, const Corner& a, const Corner& b, const Corner& c) {
    if (a.w == 0 || b.w == 0 || c.w == 0) return;  // behind the camera
    if ((std::abs(a.z) > 1 && std::abs(b.z) > 1 && std::abs(c.z) > 1)) return;
    float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-6f) return;
    auto step = [&](float Corner::*part, float& right, float& up) {
        float ab = b.*part - a.*part, ac = c.*part - a.*part;
        right = (ab * (c.y - a.y) - ac * (b.y - a.y)) / area;
        up = (ac * (b.x - a.x) - ab * (c.x - a.x)) / area;
    };
    constexpr float Corner::*parts[] = {&Corner::z, &Corner::w, &Corner::u, &Corner::v, &Corner::r, &Corner::g, &Corner::b, &Corner::a};
    float right[8], up[8];
    for (int i = 0; i < 8; ++i) step(parts[i], right[i], up[i]);

    int bottom = std::max(brush.clip.bottom, int(std::ceil(std::min({a.y, b.y, c.y}) - 0.5f)));
    int top = std::min(brush.clip.top, int(std::ceil(std::max({a.y, b.y, c.y}) - 0.5f)));
    for (int y = bottom; y < top; ++y) {
        float center = y + 0.5f, left = 1e9f, end = -1e9f;
        const Corner* edges[3][2] = {{&a, &b}, {&b, &c}, {&c, &a}};
        for (auto& [from, to] : edges) {
            if ((from->y <= center) == (to->y <= center)) continue;
            float x = from->x + (center - from->y) * (to->x - from->x) / (to->y - from->y);
            left = std::min(left, x), end = std::max(end, x);
        }
        int first = std::max(brush.clip.left, int(std::ceil(left - 0.5f)));
        int last = std::min(brush.clip.right, int(std::ceil(end - 0.5f)));
        if (first >= last) continue;
        float value[8];
        for (int i = 0; i < 8; ++i) value[i] = a.*parts[i] + (first + 0.5f - a.x) * right[i] + (center - a.y) * up[i];
        for (int i = 0; i < last - first; ++i) {
            float w = 1 / (value[1] + i * right[1]);
            z_[i] = value[0] + i * right[0];
            u_[i] = (value[2] + i * right[2]) * w;
            v_[i] = (value[3] + i * right[3]) * w;
            auto part = [&](int at) { return int(std::clamp((value[at] + i * right[at]) * w + 0.5f, 0.0f, 255.0f)); };
            colors_[i] = {part(4), part(5), part(6), part(7)};
        }
        drawRun(brush, first, y, last - first);
    }
}

namespace {

int wrapped(float place, int size, Texture::Wrap wrap) {
    if (wrap == Texture::Wrap::repeat) place -= std::floor(place);
    return std::clamp(int(place * size), 0, size - 1);
}
int times(int a, int b) { return (a * b + 127) / 255; }

}  // namespace

void Painter::drawRun(const Brush& brush, int x, int y, int count) {
    const Texture& texture = *brush.item.texture;
    const Picture& picture = texture.picture();
    if (picture.isEmpty()) return;
    for (int i = 0; i < count; ++i) {
        int column = wrapped(u_[i], picture.width(), texture.wrap()), row = wrapped(v_[i], picture.height(), texture.wrap());
        Color32 texel = picture.at(column, row);
        Color32& color = colors_[i];
        if (brush.alphaApart) {
            const Picture& alpha = brush.item.alphaTexture->picture();
            texel.a = alpha.at(column * alpha.width() / picture.width(), row * alpha.height() / picture.height()).r;
        }
        color = {times(color.r, texel.r), times(color.g, texel.g), times(color.b, texel.b), times(color.a, texel.a)};
    }
    if (brush.coloring) brush.coloring({x, y, count, target_.width(), target_.height(), u_.data(), v_.data(), colors_.data()});
    Color32* under = target_.row(y) + x;
    for (int i = 0; i < count; ++i) {
        Color32 color = colors_[i];
        int rest = 255 - color.a;
        under[i] = {times(color.r, color.a) + times(under[i].r, rest), times(color.g, color.a) + times(under[i].g, rest),
                    times(color.b, color.a) + times(under[i].b, rest), color.a + times(under[i].a, rest)};
    }
}

}  // namespace dorvo
