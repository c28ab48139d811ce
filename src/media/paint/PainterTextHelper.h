#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/MeshModifier.h"

namespace dorvo {
class Font;
class Material;
class Mesh;
class Text;
class Texture;
}  // namespace dorvo

namespace dorvo::Tolvane {

/// Beside a text that is to be painted onto a photo: keeps a copy of its letters. Outlines and shadows are painted too
/// when their components come before this one.
class PainterTextHelper : public Component, public MeshModifier {
public:
    static void describe(ClassOf<PainterTextHelper>& it);

    /// None until the text has been built once.
    const Ref<Mesh>& GetPainterTextMesh() const { return PainterTextMesh; }
    /// Builds the text anew if it or its font's texture has changed since the last frame.
    void catchUp();
    // None without a text.
    Ref<Texture> GetTextMainTexture2D() const;
    Ref<Material> GetMaterial() const;
    Ref<Font> GetFont() const;

    void modifyMesh(VertexList& mesh) override;
    void onEnabled() override;
    void onDestroyed() override { PainterTextMesh = nullptr; }

private:
    Text* text() const;

    Ref<Mesh> PainterTextMesh;
};

}  // namespace dorvo::Tolvane
