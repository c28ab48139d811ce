/*
 * Turns gathered pixels into finished ones in three steps: `readTextures` multiplies the texture
 * into the colours, `runColoring` hands them to the figure's shader, and `write` tests depth,
 * blends and stores. `begin` binds the queue to a surface and a figure, and `flush` runs the steps
 * over the shared lists and empties them. Spans say where on the surface the pixels belong, and
 * stretches say which size of the texture they read.
 */
#include "engine/drawing/raster/PixelQueue.h"

#include <span>

namespace dorvo {
namespace {

using namespace lanes;
using Blend = Shader::Blend;

constexpr std::uint32_t fullAlpha = 0xff000000;

DORVO_INLINE Colors overOpaque(Colors under, Colors colors) {
    // The two weights add up to 255, so a channel's sum is at most 255 * 255 = 65025, which fits
    // into 16 bits.
    Pairs alpha = twice(colors >> 24), rest = 255 - alpha;
    return joined(part(redBlue(colors) * alpha + redBlue(under) * rest),
                  part(greenAlpha(colors) * alpha + greenAlpha(under) * rest));
}

/// Each lends as much of its colour as is seen of it: half-transparent white over nothing stays white.
DORVO_INLINE Colors overTransparent(Colors under, Colors colors) {
    Floats upper = channel(colors, 3), alpha = upper + channel(under, 3) * (1 - upper * (1 / 255.0f));
    // The lower bound of 1 keeps the division finite where both pixels are empty. Alpha 128 over
    // alpha 255 gives 128 + 127 = 255 and a share of about 0.5.
    Floats share = upper / larger(alpha, Floats{} + 1);
    Colors mixed = asChannel(alpha, 3);
#pragma GCC unroll 3
    for (int i = 0; i < 3; ++i)
        mixed |= asChannel(channel(under, i) + (channel(colors, i) - channel(under, i)) * share, i);
    return mixed;
}

DORVO_INLINE Pairs saturated(Pairs sum) { return sum < 255 ? sum : Pairs{} + 255; }
DORVO_INLINE Colors addedToOpaque(Colors under, Colors colors) {
    Pairs alpha = twice(colors >> 24);
    return joined(saturated(redBlue(under) + part(redBlue(colors) * alpha)),
                  saturated(greenAlpha(under) + part(greenAlpha(colors) * alpha)));
}

/// Light on a transparent pixel gets just the alpha that shows it.
DORVO_INLINE Colors addedToTransparent(Colors under, Colors colors) {
    // Laying the pixel over black first weighs its colour by its alpha, so that light can simply
    // be added.
    Colors light = addedToOpaque(overOpaque(Colors{}, under), colors);
    Floats alpha = larger(larger(channel(under, 3), channel(light, 0)), larger(channel(light, 1), channel(light, 2)));
    // Undoes that weighing. Red 255 with alpha 128 on an empty pixel becomes light 128 and alpha
    // 128, and a gain of about 2 brings the red back to 255.
    Floats gain = 255 / larger(alpha, Floats{} + 1);
    return asChannel(channel(light, 0) * gain, 0) | asChannel(channel(light, 1) * gain, 1) |
           asChannel(channel(light, 2) * gain, 2) | asChannel(alpha, 3);
}

DORVO_INLINE Colors blended(Colors under, Colors colors, Blend blend, bool opaque) {
    if (blend == Blend::alpha)
        colors = opaque ? overOpaque(under, colors) : overTransparent(under, colors);
    else if (blend == Blend::additive)
        colors = opaque ? addedToOpaque(under, colors) : addedToTransparent(under, colors);
    return opaque || blend == Blend::opaque ? colors | fullAlpha : colors;
}

/// Lanes beyond a span write back what they have read. They stay in its row, and a row is one thread's.
DORVO_LANES void write(const PixelQueue& queue, std::span<const PixelQueue::Span> spans) {
    Surface& surface = *queue.surface;
    Color32* pixels = surface.picture.row(0);
    float* depths = surface.depth.data();
    const Blend blend = queue.figure->blend;
    const bool testsDepth = queue.testsDepth, writesDepth = queue.writesDepth;
    const Surface::Channels channels = surface.channels;
    int width = surface.picture.width(), at = 0;
    for (const PixelQueue::Span span : spans) {
        std::size_t place = std::size_t(span.y) * width + span.x;
        int room = width - span.x;
        auto colors = load<Colors>(queue.colors + at);
        Ints drawn = numbers < span.count;
        // An invisible pixel must not leave its depth behind either, or it would hide what comes
        // later.
        if (blend != Blend::replace) drawn &= colors >> 24 != 0;
        if (testsDepth || writesDepth) {
            auto z = load<Floats>(queue.z + at), nearest = load<Floats>(depths + place, room);
            // Equal depths pass, so of two shapes at the same depth the later one wins.
            if (testsDepth) drawn &= z <= nearest;
            if (writesDepth) store(depths + place, drawn ? z : nearest, room);
        }
        if (channels != Surface::Channels::none) {
            auto under = load<Colors>(pixels + place, room);
            colors = blended(under, colors, blend, channels == Surface::Channels::rgb);
            store(pixels + place, drawn ? colors : under, room);
        }
        at += span.count;
    }
}

/// The lists have room for whole lanes.
DORVO_LANES void multiply(Color32* colors, const Color32* texels, const Color32* alphas, int count) {
    for (int i = 0; i < count; i += lanes::count) {
        auto own = load<Colors>(colors + i), texel = load<Colors>(texels + i);
        if (alphas) texel = (texel & ~fullAlpha) | load<Colors>(alphas + i) << 24;
        // Lanes past `count` may already hold colours of the next stretch, which its own call
        // multiplies; here they keep their value.
        store(colors + i, numbers < count - i ? times(own, texel) : own);
    }
}

}  // namespace

void PixelQueue::begin(Surface& into, const Figure& from, bool tests) {
    surface = &into, figure = &from;
    testsDepth = tests, writesDepth = from.depthWrite && into.hasDepth;
    // The samplers kept from the figure before are now stale. An `error` is left alone, so it
    // outlasts the figure that caused it.
    knownHalvings_ = 0;
    count = spanCount_ = lastStretch_ = 0;
}

void PixelQueue::flush() noexcept {
    if (count == 0) return;
    try {
        // Stretch 0 keeps its initial start of 0 and `textured`, since `add` writes from 1 on; it
        // is empty when the first pixels need a texture. A stretch ends where the next begins, the
        // last at `count`.
        for (int i = 0; i <= lastStretch_; ++i)
            readTextures(stretches_[i].first, i < lastStretch_ ? stretches_[i + 1].first : count,
                         stretches_[i].halvings);
        if (figure->coloring) runColoring();
        write(*this, {spans_, std::size_t(spanCount_)});
    } catch (...) {
        // An exception skips `write`, so the whole batch stays unpainted. Later errors don't
        // replace the first.
        if (!error) error = std::current_exception();
    }
    count = spanCount_ = lastStretch_ = 0;
}

void PixelQueue::readTextures(int first, int end, int halvings) {
    bool plain = figure->texture.isOneColor();  // then it is in the corners' colours
    // `textured` is -1 and must leave here, before it is used as a shift or an index.
    if (halvings == textured || (plain && !figure->splitsAlpha)) return;
    if (!(knownHalvings_ >> halvings & 1)) {
        textures_[halvings] = plain ? Sampler() : figure->texture.reduced(halvings);
        alphaTextures_[halvings] = figure->alphaTexture.reduced(halvings);
        knownHalvings_ |= 1u << halvings;
    }
    // Rounded up to whole lanes: with eight lanes, 13 pixels read 16. The spare room at the end of
    // the lists takes the surplus.
    int wholeLanes = (end - first + lanes::count - 1) / lanes::count * lanes::count;
    textures_[halvings].read(u + first, v + first, wholeLanes, texels_);
    if (figure->splitsAlpha) alphaTextures_[halvings].read(u + first, v + first, wholeLanes, alphas_);
    multiply(colors + first, texels_, figure->splitsAlpha ? alphas_ : nullptr, end - first);
}

void PixelQueue::runColoring() {
    const float* lists[Shading::mostValues];
    for (int i = 0; i < Shading::mostValues; ++i) lists[i] = values[i];
    figure->coloring({count, surface->picture.width(), surface->picture.height(), x, y, u, v, lists, colors});
}

}  // namespace dorvo
