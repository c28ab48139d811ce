/*
 * Pairs a picture that can be drawn into with the `Target` that draws on it, and keeps a pool of
 * such textures for reuse. Pixels exist only from the first `target()` until `releasePixels()`, so
 * a texture that was merely made costs little. `temporary` takes a fitting one out of the pool or
 * makes it, `giveBack` puts it in, and each `dropUnused` ages what waits there. Pool and active
 * texture are shared by the whole program, without a lock.
 */
#include "engine/drawing/RenderTexture.h"

#include <algorithm>

#include "engine/drawing/Target.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

// With 30, the 31st `dropUnused` after its return removes a texture.
constexpr int framesInPool = 30;

struct Pooled {
    Ref<RenderTexture> texture;
    int idleFrames = 0;
};
struct Statics {
    std::vector<Pooled> pool;
    Ref<RenderTexture> active;
};
Statics& statics() {
    static Statics all = [] {
        // Registered once, on first use; it lets go of the pool and the active texture together.
        Object::atEnd([] { statics() = {}; });
        return Statics();
    }();
    return all;
}

Target::Channels channelsOf(RenderTexture::Format format) {
    if (format == RenderTexture::Format::depth) return Target::Channels::none;
    return format == RenderTexture::Format::rgb565 ? Target::Channels::rgb : Target::Channels::rgba;
}

}  // namespace

RenderTexture::RenderTexture(int width, int height, int depthBits, Format format)
    : width_(std::max(width, 1)),
      height_(std::max(height, 1)),
      depthBits_(depthBits),
      format_(format),
      target_(std::make_unique<Target>(picture_, channelsOf(format), depthBits > 0 || format == Format::depth)) {
    // Checked with the sides already raised to 1, while the message names what was asked for. No
    // pixels have been allocated by then.
    if (!Picture::fits(width_, height_))
        throw ArgumentError("a render texture can't be " + std::to_string(width) + " by " + std::to_string(height));
}

RenderTexture::~RenderTexture() = default;

Target& RenderTexture::target() {
    requireAlive();
    // Assigned to the same member that the target was made on, so the target needn't be made anew.
    // Without an alpha channel the picture starts opaque.
    if (!hasPixels()) picture_ = Picture(width_, height_, {0, 0, 0, format_ == Format::rgb565 ? 255 : 0});
    return *target_;
}

void RenderTexture::drawn(bool byCameras) {
    if (byCameras && target_->channels() == Target::Channels::rgba) picture_.spreadColors();
    changed();
}

void RenderTexture::releasePixels() {
    picture_ = {};
    // The target must also forget the steps it has shown, or the next drawing would count them as
    // still there and leave their areas empty.
    target_->reset();
    changed();
}

Ref<RenderTexture> RenderTexture::temporary(int width, int height, int depthBits, Format format) {
    std::vector<Pooled>& pool = statics().pool;
    // From the back, so that what was returned last is used first and the surplus in front grows
    // old. Sides are compared as the constructor stores them: 0 finds a texture of 1.
    auto found = std::find_if(pool.rbegin(), pool.rend(), [&](const Pooled& one) {
        const RenderTexture* texture = one.texture.get();
        return texture && texture->width_ == std::max(width, 1) && texture->height_ == std::max(height, 1) &&
               texture->depthBits_ == depthBits && texture->format_ == format;
    });
    if (found == pool.rend()) return create<RenderTexture>(width, height, depthBits, format);
    Ref<RenderTexture> texture = found->texture;
    // `base()` of a reverse iterator is one place further on: for the last of three it is the end,
    // and one less is index 2.
    pool.erase(found.base() - 1);
    texture->setName({});
    texture->setWrap(Wrap::clamp);
    texture->setFilter(Filter::linear);
    return texture;
}

void RenderTexture::giveBack(const Ref<RenderTexture>& texture) {
    std::vector<Pooled>& pool = statics().pool;
    // A second return of the same texture is ignored, or two callers would later be handed one
    // texture.
    if (texture && std::ranges::find(pool, texture, &Pooled::texture) == pool.end()) pool.push_back({texture});
}

void RenderTexture::dropUnused() {
    std::vector<Pooled>& pool = statics().pool;
    for (Pooled& one : pool) ++one.idleFrames;
    std::erase_if(pool, [](const Pooled& one) { return one.idleFrames > framesInPool; });
}

const Ref<RenderTexture>& RenderTexture::active() { return statics().active; }
void RenderTexture::setActive(const Ref<RenderTexture>& texture) { statics().active = texture; }

DepthSampler::DepthSampler(const Texture* texture) {
    auto* drawnInto = dynamic_cast<const RenderTexture*>(texture);
    if (!drawnInto || drawnInto->target_->depth().empty()) return;
    // Points into the target's own depths, so it serves only until these are released or replaced.
    depths_ = drawnInto->target_->depth().data(), pile_ = drawnInto->target_->pile();
    width_ = drawnInto->width(), height_ = drawnInto->height();
}

float DepthSampler::unpiled(float depth) const {
    // Undoes the shift and scale that `pileUp` in Target.cpp gives each step. With a pile of 0.1,
    // a depth of 0.3 on the sheet with `above` 2 lies at -1.95 sheets: 0.05 from the nearest whole
    // one, times 4, plus 0.1 is 0.3 again. What is on no sheet lies around `gap`, many sheets
    // away, and was only halved.
    const float sheets = depth / Target::sheet;
    return *pile_ + (std::abs(sheets) < 1e4f ? (sheets - std::round(sheets)) * 4 : (depth - Target::gap) * 2);
}

void RenderTexture::describe(ClassOf<RenderTexture>& it) {
    it.extends<Texture>();
    it.constructor<int, int, int>();
    it.constructor<int, int, int, Format>();
    it.staticProperty("active", &RenderTexture::active, &RenderTexture::setActive);
    it.function(
        "GetTemporary", +[](int width, int height, std::optional<int> depthBits, std::optional<Format> format) {
            return temporary(width, height, depthBits.value_or(0), format.value_or(Format::argb32));
        });
    it.function("ReleaseTemporary", &RenderTexture::giveBack);
    it.property("depth", &RenderTexture::depthBits);
    it.property("format", &RenderTexture::format);
    it.operation("Release", &RenderTexture::releasePixels);
    it.operation("IsCreated", &RenderTexture::hasPixels);
}

DORVO_CLASS(RenderTexture);

}  // namespace dorvo
