#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/VertexList.h"
#include "engine/object/Callback.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/CanvasRenderer.h"

namespace dorvo {

class Camera;
class Canvas;
class RectMask;

/// Anything that is drawn on a canvas. A subclass fills the mesh; the rest is the same for all.
class Graphic : public Component {
public:
    static void describe(ClassOf<Graphic>& it);

    Color color() const { return color_; }
    void setColor(Color color);
    /// Its own, or else the default one.
    Ref<Material> material() const;
    /// None brings back the default one.
    void setMaterial(const Ref<Material>& material);
    virtual const Ref<Material>& defaultMaterial() const { return Material::plain(); }
    virtual Ref<Texture> mainTexture() const;
    /// Where its transparency lies, when that is apart from its colours.
    virtual Ref<Texture> alphaTexture() const { return nullptr; }

    /// Whether pointers can hit it.
    bool isHitTarget() const { return hitTarget_; }
    void setHitTarget(bool target) { hitTarget_ = target; }
    /// Whether a point of the screen lies on it and no filter on it or above it objects. It doesn't ask whether it is a
    /// hit target. A filter that fails is logged and has no say.
    bool isHit(Vector2 screenPoint, const Camera* camera) const;

    RectTransform& rectTransform() const;
    CanvasRenderer& canvasRenderer() const;
    /// The nearest canvas above; none outside of one.
    Canvas* canvas() const;

    // What changed is made anew in this frame's drawing pass, once, however often it was marked.
    virtual void markVerticesDirty();
    virtual void markLayoutDirty();
    void markAllDirty();
    /// Hears each marking of the vertices. It may change the graphic, which marks them again.
    void listenToDirtyVertices(const Callback<void()>& listener);
    void stopListeningToDirtyVertices(const Callback<void()>& listener);

    /// Fits its rectangle to its picture.
    virtual void setNativeSize() {}

    /// Makes the mesh anew where something was marked or its rectangle has changed. Every frame does so before it is
    /// drawn. False when there was nothing to do.
    bool rebuild();
    /// The same, unless a mask or one above that hides all of it: then it has no mesh until it comes into view.
    bool rebuildIfSeen(const RectMask* mask);
    /// What is drawn, in the coordinates of its object.
    const VertexList& mesh() const { return mesh_; }

    // A subclass that has these hooks too calls them.
    void onEnabled() override;
    void onDisabled() override;
    void dropListeners() override { dirtyListeners_.clear(); }

protected:
    /// Fills the mesh. This one makes a rectangle of its colour.
    virtual void buildMesh(VertexList& mesh);
    /// The mesh no longer serves, though nobody has marked it.
    virtual bool isOutdated() const { return false; }
    /// A rectangle that its mesh won't leave. Only graphics that are costly to build need to tell.
    virtual std::optional<Rect> reach() const { return std::nullopt; }

private:
    bool isHiddenBy(const RectMask* mask) const;

    Color color_;
    Ref<Material> material_;
    bool hitTarget_ = true;
    bool verticesDirty_ = true;
    Rect builtRect_;
    VertexList mesh_;
    std::vector<Callback<void()>> dirtyListeners_;
    mutable Ref<CanvasRenderer> canvasRenderer_;
};

/// A graphic that the masks above it clip.
class MaskableGraphic : public Graphic {
public:
    static void describe(ClassOf<MaskableGraphic>& it);

    bool isMaskable() const { return maskable_; }
    void setMaskable(bool maskable);

private:
    bool maskable_ = true;
};

}  // namespace dorvo
