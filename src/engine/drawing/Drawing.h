#pragma once
#include <glm/mat4x4.hpp>

#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// Draws at once, without a camera: for filters, painting and merging textures.
///
/// A target of none is the screen, which the next frame paints anew. Source and target are never the same: copy first.
/// A material gives its shader and its properties; its colour, offset and scale count only where a pass asks for them.
class Drawing {
public:
    Drawing() = delete;

    /// Its depth stays unless that is asked for too.
    static void clear(const Ref<RenderTexture>& target, Color color = {0, 0, 0, 0}, bool depthToo = false);
    /// Stretched over the whole target, its alpha too. In the same size it is copied to the very pixel.
    static void copy(const Ref<Texture>& source, const Ref<RenderTexture>& target);
    /// The same through a numbered pass, which gets the source as its item's texture; none is white. It costs what the
    /// pass says it `touches`, or where its vertex step moves the four corners, which lie at -1 and 1.
    static void pass(const Ref<Texture>& source, const Ref<RenderTexture>& target, const Material& material, int pass);
    /// Triangles with the material's main texture. `toClip` takes them to the cube from -1 to 1 over the target.
    static void triangles(const VertexList& mesh, const glm::mat4& toClip, const Ref<RenderTexture>& target,
                          const Material& material, int pass);
    /// Lays a texture upright over a rectangle, in pixels from the top left of the target.
    static void texture(const Ref<Texture>& source, const Ref<RenderTexture>& target, Rect fromTop);

    /// A rectangle of a target, from its bottom left. One that reaches outside fails with an `ArgumentError`.
    static Picture read(const Ref<RenderTexture>& target, Rect pixels);
};

}  // namespace dorvo
