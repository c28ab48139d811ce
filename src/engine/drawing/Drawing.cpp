/*
 * Draws textures and meshes into a render texture or, where none is given, the screen, and reads
 * pixels back. The drawing methods differ in mesh, matrix and pass, and meet in one helper that
 * builds a single item over the whole target. `changing` picks that target and tells its owner
 * that the picture changes, so all that writes has to go through it.
 */
#include "engine/drawing/Drawing.h"

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/drawing/Screen.h"
#include "engine/drawing/Target.h"

namespace dorvo {
namespace {

/// The target to draw into. One that was destroyed fails: it isn't the screen that was meant.
Target& changing(const Ref<RenderTexture>& texture) {
    if (!texture.behind()) {
        Screen::drawn();
        return Screen::target();
    }
    texture->drawn(false);
    return texture->target();
}

void draw(const VertexList& mesh, const glm::mat4& toClip, const Ref<Texture>& source,
          const Ref<RenderTexture>& texture, const Material* material, const Shader::Pass& pass) {
    // Checked before `changing`, so a refused call leaves the target unmarked. No source at all is
    // allowed, even for the screen.
    if (source && source.get() == texture.get())
        throw ArgumentError("the texture " + source->name() + " can't be drawn into itself");
    Target& target = changing(texture);
    DrawItem item{&mesh, material, source.get()};
    item.toClip = toClip;
    item.view = item.clip = target.all();
    target.draw(item, pass);
}

const Shader::Pass& passOf(const Material& material, int pass) {
    const Ref<Shader>& shader = material.shader();
    // With two passes, 0 and 1 are valid. The result refers into the shader and lasts only as long
    // as its passes do.
    if (!shader || pass < 0 || pass >= int(shader->passes().size()))
        throw ArgumentError("the material " + material.name() + " has no pass " + std::to_string(pass));
    return shader->passes()[pass];
}

}  // namespace

void Drawing::clear(const Ref<RenderTexture>& target, Color color, bool depthToo) {
    changing(target).clear(Color32(color), depthToo);
}

void Drawing::copy(const Ref<Texture>& source, const Ref<RenderTexture>& target) {
    draw(VertexList::wholeView(), glm::mat4(1), source, target, nullptr, {{}, Shader::Blend::replace, false});
}

void Drawing::pass(const Ref<Texture>& source, const Ref<RenderTexture>& target, const Material& material, int pass) {
    // A copy, because the shader's own pass must keep its depth settings for other uses.
    Shader::Pass overAll = passOf(material, pass);
    overAll.depthTest = overAll.depthWrite = false;
    draw(VertexList::wholeView(), glm::mat4(1), source, target, &material, overAll);
}

void Drawing::triangles(const VertexList& mesh, const glm::mat4& toClip, const Ref<RenderTexture>& target,
                        const Material& material, int pass) {
    draw(mesh, toClip, material.texture("_MainTex"), target, &material, passOf(material, pass));
}

void Drawing::texture(const Ref<Texture>& source, const Ref<RenderTexture>& target, Rect fromTop) {
    float width = float(target ? target->width() : Screen::width());
    float height = float(target ? target->height() : Screen::height());
    VertexList mesh;
    // The mesh counts from the bottom. On a target 100 high, a rectangle at 10 from the top and 20
    // high ends at 30, so it starts at 70.
    mesh.addRect({fromTop.x, height - fromTop.top(), fromTop.width, fromTop.height}, {});
    draw(mesh, glm::ortho(0.0f, width, 0.0f, height), source, target, nullptr, {{}, Shader::Blend::alpha, false});
}

Picture Drawing::read(const Ref<RenderTexture>& target, Rect pixels) {
    PixelRect all = (target.behind() ? target->target() : Screen::target()).all();
    PixelRect rect = pixelsBetween(pixels.x, pixels.y, pixels.right(), pixels.top());
    // Refuses the whole request rather than cutting it, so the copying below needs no bounds of
    // its own.
    if (rect.isEmpty() || !all.covers(rect)) throw ArgumentError("the pixels to be read lie outside of the target");
    const Picture& whole = target ? target->picture() : Screen::picture();
    Picture piece(rect.width(), rect.height());
    for (int y = 0; y < rect.height(); ++y)
        std::copy_n(whole.row(rect.bottom + y) + rect.left, rect.width(), piece.row(y));
    return piece;
}

}  // namespace dorvo
