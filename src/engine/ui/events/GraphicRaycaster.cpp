#include "engine/ui/events/GraphicRaycaster.h"

#include "engine/object/ClassOf.h"
#include "engine/panels/Panels.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace dorvo {
namespace {

/// Nothing is hit where nothing is drawn: what hides far away stays out of reach.
bool isInView(const Graphic& graphic, Vector2 point, const Camera* camera) {
    std::optional<Vector3> place = graphic.rectTransform().toWorldPoint(point, camera);
    if (!place) return false;
    Matrix toClip = camera ? camera->projection() * camera->worldToCamera() : Canvas::screenProjection();
    Vector4 clip = toClip * Vector4(*place, 1);
    return std::abs(clip.z) <= clip.w;
}

struct Candidate {
    Ref<Graphic> graphic;
    Ref<Camera> camera;
};

/// The hit targets whose rectangles lie under a point, front to back. They are held, since the filters that are asked
/// next may change the tree.
std::vector<Candidate> under(Vector2 point) {
    std::vector<Candidate> found;
    const std::vector<Canvas::Shown>& shown = Canvas::touchable();
    for (std::size_t i = shown.size(); i-- > 0;) {
        Graphic& graphic = *shown[i].graphic;
        Camera* camera = shown[i].ground->camera;
        if (!graphic.isHitTarget() || graphic.sceneObject().isDying()) continue;
        if (camera && !camera->sees(shown[i].ground->canvas->sceneObject())) continue;
        if (graphic.rectTransform().contains(point, camera) && isInView(graphic, point, camera))
            found.push_back({Ref<Graphic>(&graphic), Ref<Camera>(camera)});
    }
    return found;
}

}  // namespace

std::vector<GraphicRaycaster::Hit> GraphicRaycaster::find(Vector2 point, const GraphicRaycaster* through,
                                                          bool firstOnly) {
    std::vector<Hit> hits;
    if (Panels::covers(point)) return hits;
    for (auto& [graphic, camera] : under(point)) {
        if (!graphic || !graphic->isHit(point, camera.get()) || !graphic) continue;  // a filter may have ended it
        auto* raycaster = graphic->sceneObject().getAbove<GraphicRaycaster>();
        if (!raycaster || !raycaster->isRunning() || (through && raycaster != through)) continue;
        hits.push_back({graphic->owner(), camera});
        if (firstOnly) break;
    }
    return hits;
}

GraphicRaycaster::Hit GraphicRaycaster::firstHit(Vector2 point) {
    std::vector<Hit> hits = find(point, nullptr, true);
    return hits.empty() ? Hit() : hits.front();
}

void GraphicRaycaster::describe(ClassOf<GraphicRaycaster>& it) { it.extends<Component>(); }
DORVO_CLASS(GraphicRaycaster);

}  // namespace dorvo
