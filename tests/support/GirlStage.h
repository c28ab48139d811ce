/*
 * Sets up a dressed character and a camera for tests that draw her. Making a Girl loads and copies
 * the model, collects the parts of one outfit and combines them into its body; dress() can combine
 * the same parts again in another mode. stageCamera() makes a separate orthographic camera aimed
 * at a chosen point.
 */
#pragma once
#include "engine/assets/Resources.h"
#include "engine/drawing/Camera.h"
#include "scene/models/ModelInfoEditor.h"
#include "scene/roles/DorvoRoleMaterial.h"
#include "scene/roles/SkinnedMeshCombiner.h"
#include "scene/roles/SkinnedMeshData.h"
#include "scene/roles/SkinnedMeshManifest.h"

namespace dorvo::testing {

/// The sample game's girl on a holder of her own, dressed, with her shadow. She is on layer 1.
struct Girl {
    static inline const std::vector<std::string> outfits[] = {{"dress/sailor", "hair/tails", "shoes/trainers"},
                                                              {"dress/qipao", "hair/bob", "shoes/flats", "hat/bow"},
                                                              {"dress/sun", "hair/long", "shoes/boots", "hat/straw"},
                                                              {"dress/gown", "hair/long", "shoes/flats", "hat/crown"}};

    // `outfit` is an index into `outfits`, 0 to 3, and isn't checked. The members below are ready
    // before this body runs.
    explicit Girl(Vector3 place = Vector3(0), int outfit = 0) {
        holder->transform().setLocalPosition(place);
        for (const char* part : {"girl/face", "girl/limbs"}) add(part);
        for (const std::string& part : outfits[outfit]) add(part);
        dress(SkinnedMeshCombineMode::SingleRenderer);
        model->get<ModelInfoEditor>()->setEnableRoleShadow(true);
    }
    void dress(SkinnedMeshCombineMode mode) {
        SkinnedMeshCombiner::Combine(body, parts, mode, manifest);
        // Follows each combining, so that the look is reset on the body as it now is.
        look->resetEffect(true);
    }

    // The order of these members matters, as each initializer uses the one before: the model hangs
    // below the holder, the body is found in the model, and the look below the body.
    Ref<SceneObject> holder = SceneObject::make("holder");
    Ref<SceneObject> model = Resources::load<SceneObject>("dressup/girl/girl")->copy(&holder->transform());
    Ref<SceneObject> body = model->transform().find("body")->owner();
    Ref<DorvoRoleMaterial> look = body->getBelow<DorvoRoleMaterial>().at(0);
    SkinnedMeshCombiner::Parts parts;
    Ref<SkinnedMeshManifest> manifest;

private:
    void add(const std::string& part) {
        // "hair/bob" becomes "dressup/hair/bob_part".
        parts.push_back(Resources::load<SkinnedMeshData>("dressup/" + part + "_part"));
    }
};

/// Looks down a little at a place, without perspective, and sees so much from bottom to top.
inline Ref<Camera> stageCamera(Vector3 middle, float height) {
    Ref<Camera> camera = SceneObject::make("stage camera")->add<Camera>();
    camera->orthographic = true;
    // The size is half of the visible height: 3 units from bottom to top need 1.5.
    camera->orthographicSize = height / 2;
    camera->background = {0.98f, 0.9f, 0.93f, 1};
    camera->transform().setLocalEulerAngles({15, 0, 0});
    // Needs the angles set above, because it steps back 30 units along the view. At 15 degrees
    // that puts the camera about 7.8 units above the middle.
    camera->transform().setLocalPosition(middle - camera->transform().forward() * 30.0f);
    return camera;
}

}  // namespace dorvo::testing
