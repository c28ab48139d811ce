// Makes the sample game's girl: her models, her face and its regions, and the pictures on her wardrobe's cards.
#include <iostream>

#include "engine/assets/Resources.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "girl/Face.h"
#include "girl/FaceRegions.h"
#include "girl/GirlFile.h"
#include "girl/Parts.h"
#include "scene/roles/SkinnedMeshCombiner.h"
#include "scene/roles/SkinnedMeshData.h"
#include "scene/roles/SkinnedMeshManifest.h"
#include "script/FrameworkClasses.h"

namespace dorvo::girl {
namespace {

/// The parts of one folder, and how their cards show them: what is worn with them.
struct Kind {
    std::string folder;
    std::vector<Part> parts;
    // As "folder/name" of parts, which are loaded when the cards are drawn.
    std::vector<std::string> wornWith;
};

// Names are relative to the "dressup" folder of the content's resources.
void write(const std::string& name, std::string_view content) {
    Files::write(Folders::packagedAssets() + "/resources/dressup/" + name, content);
}

// Writes three files that refer to each other by path: the mesh, the data with its material and
// bones, and a template that names the data. A changed suffix has to change in all of them and in
// writeCard().
void writePart(const std::string& folder, const Part& part) {
    Sculpture sculpture;
    part.sculpt(sculpture);
    // Each part of the body has a material with its own name; all other folders share one. A hat
    // therefore names "dressup/girl/clothes.mat".
    const std::string name = folder + "/" + part.name, material = folder == "girl" ? part.name : "clothes";
    write(name + "_part.glb", partFile(part.name, sculpture));
    std::string bones;
    // The paths follow the order of Bone, from 0 up to the last bone needed, so a place in this
    // list is the bone's number. Reordering the enum changes what these files say.
    for (int bone = 0; bone < sculpture.bonesNeeded(); ++bone)
        bones += (bone > 0 ? ",\n    \"" : "\"") + pathOf(bone) + "\"";
    write(name + "_part.data", R"({"class": "SkinnedMeshData", "fields": {)"
                               "\n"
                               R"(  "mesh": "dressup/)" +
                                   name + R"(_part.glb", "attributes": 6, "materials": ["dressup/girl/)" + material +
                                   ".mat\"],\n" + R"(  "bonePaths": [)" + bones + "]}}\n");
    // Phones take templates out of patches, with all that they refer to.
    write(name + "_model.template",
          R"({"name": "model", "ModelInfoEditor": {"meshData": "dressup/)" + name + "_part.data\"}}\n");
    std::cout << name << ": " << sculpture.mesh.indices.size() / 3 << " triangles\n";
}

void writePictures() {
    const std::pair<const char*, Picture> pictures[] = {
        {"girl/awake.png", facePicture(Mood::awake)},         {"girl/blinking.png", facePicture(Mood::blinking)},
        {"girl/laughing.png", facePicture(Mood::laughing)},   {"girl/regions.png", makeUpRegions()},
        {"makeup/dot.png", stickerPicture(Sticker::dot)},     {"makeup/star.png", stickerPicture(Sticker::star)},
        {"makeup/heart.png", stickerPicture(Sticker::heart)}, {"girl/stardust.png", starDust()},
    };
    for (const auto& [name, picture] : pictures) write(name, view(picture.toPng()));
}

/// The engine takes the picture, from the files that were just written.
void writeCard(const Kind& kind, const std::string& name) {
    // A copy is dressed and turned, so the loaded skeleton stays as it was for the next card.
    const Ref<SceneObject> body = Resources::load<SceneObject>("dressup/girl/skeleton")->copy();
    // The card's own part comes first, then what is worn with it. Without the latter, as for
    // dresses and shoes, the part is shown alone.
    SkinnedMeshCombiner::Parts parts{Resources::load<SkinnedMeshData>("dressup/" + name + "_part")};
    for (const std::string& other : kind.wornWith)
        parts.push_back(Resources::load<SkinnedMeshData>("dressup/" + other + "_part"));
    Ref<SkinnedMeshManifest> manifest;
    SkinnedMeshCombiner::Combine(body, parts, SkinnedMeshCombineMode::SingleRenderer, manifest);
    body->transform().setLocalEulerAngles({0, 14, 0});

    // Starts inside out, with low above high, so that the first vertex already replaces both. This
    // holds for figures that have vertices below 9 and above -9 on each axis.
    Vector3 low(9), high(-9);
    for (const Vertex& vertex : manifest->MeshRenderer()->sharedMesh->geometry().vertices)
        low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    const Ref<SceneObject> eye = SceneObject::make("camera");
    eye->transform().setLocalEulerAngles({6, 0, 0});
    // Steps back 10 units against its own direction of view, so it still looks at the middle of
    // the height although it is tilted by 6 degrees. From 1.0 to 1.8 that middle is 1.4. The
    // rotation has to be set before forward() is asked for.
    eye->transform().setLocalPosition(Vector3(0, (low.y + high.y) / 2, 0) - eye->transform().forward() * 10.0f);
    const Ref<Camera> camera = eye->add<Camera>();
    camera->orthographic = true;
    // The picture is square, so the larger of width and height decides. An extent of 2 gives 1.1.
    camera->orthographicSize = std::max(high.x - low.x, high.y - low.y) * 0.55f;
    camera->setTarget(create<RenderTexture>(464, 464, 24));
    Screen::draw();
    write(name + ".png", view(camera->target()->reduced(1).toPng()));
    // Both go at once, not at some later time, or this figure would still stand in the next card's
    // picture.
    body->destroyNow(), eye->destroyNow();
}

// Works in two passes. First the skeleton, pictures and parts are written as files; then the
// classes are registered and the cards are drawn from those files through the engine.
void makeAll() {
    const std::vector<Kind> kinds{{"girl", bodyParts()},
                                  {"dress", dresses()},
                                  {"hair", hairs(), {"girl/face"}},
                                  {"hat", hats(), {"girl/face", "hair/bob"}},
                                  {"shoes", shoes()}};
    write("girl/skeleton.glb", skeletonFile());
    writePictures();
    for (const Kind& kind : kinds)
        for (const Part& part : kind.parts) writePart(kind.folder, part);
    registerEngineClasses();
    registerFrameworkClasses();
    writeFaceRegions();
    // Cards need every part to be written already: a hat's card also loads "girl/face" and
    // "hair/bob". The body's own parts get no card.
    for (const Kind& kind : kinds)
        for (const Part& part : kind.parts)
            if (kind.folder != "girl") writeCard(kind, kind.folder + "/" + part.name);
}

}  // namespace
}  // namespace dorvo::girl

int main(int count, char** arguments) {
    using namespace dorvo;
    if (count != 2) return std::cerr << "usage: make_girl CONTENT\n", 2;
    try {
        Folders::set({".", ".", arguments[1], "."});
        girl::makeAll();
        World::end();
        return 0;
    } catch (const std::exception& error) {
        return std::cerr << "make_girl: " << error.what() << "\n", 1;
    }
}
