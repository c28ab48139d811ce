/*
 * Copies a text's letters into a mesh of its own: enabling marks the vertices dirty, and the
 * rebuild that follows hands the geometry to `modifyMesh`, which makes the mesh once and refills
 * it after that.
 */
#include "media/paint/PainterTextHelper.h"

#include "engine/drawing/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Font.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace Tolvane {

Text* PainterTextHelper::text() const { return sceneObject().get<Text>(); }

Ref<Texture> PainterTextHelper::GetTextMainTexture2D() const { return text() ? text()->mainTexture() : nullptr; }
Ref<Material> PainterTextHelper::GetMaterial() const { return text() ? text()->material() : nullptr; }
Ref<Font> PainterTextHelper::GetFont() const { return text() ? Ref<Font>(text()->font()) : nullptr; }

void PainterTextHelper::catchUp() {
    if (text()) text()->rebuild();
}

void PainterTextHelper::modifyMesh(VertexList& mesh) {
    if (!PainterTextMesh) PainterTextMesh = create<Mesh>();
    PainterTextMesh->setGeometry(mesh);
}

// The mesh is filled only in `modifyMesh`, so a text that was built earlier has to be built again.
void PainterTextHelper::onEnabled() {
    if (text()) text()->markVerticesDirty();
}

void PainterTextHelper::describe(ClassOf<PainterTextHelper>& it) {
    it.extends<Component>();
    it.holds(&PainterTextHelper::PainterTextMesh);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::PainterTextHelper);

}  // namespace dorvo
