/*
 * Reads glTF models built in memory and checks what becomes of them: mirrored meshes, bones,
 * clips, blend shapes, drawing and refusals. flag() writes one small valid file, and most tests
 * either pose the model the fixture makes from it or replace a piece of its text before reading
 * it. Poses are judged by baking the skin into a plain mesh and comparing single corners. Because
 * the replacements search for exact text, a change to flag() has to be carried into them.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/data/Base64.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/models/Gltf.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/Text.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

/// A triangle that faces the file's z, as a 3D program would write it. Its top hangs on the bone "tip", which a clip
/// turns by a quarter about x; the blend shape "wide" moves its second corner, and is stored sparsely.
std::string flag() {
    // The sine and cosine of 45 degrees, half the turn, as a quaternion wants them.
    const float quarter = std::sqrt(0.5f);
    // The comments give byte offsets, which the accessors below repeat; a number added in the
    // middle shifts all that follow. Everything is a float, bone numbers and the sparse index too,
    // so one array can be the whole buffer. The second bind pose moves by (0, -1, -1), undoing the
    // place of "tip". The shape moves corner 1 by (3, 0, 1).
    const std::vector<float> numbers{0, 0, 1, 1, 0,       1, 0, 2,       1,                         // 0: positions
                                     0, 0, 0, 0, 0,       0, 0, 0,       1, 0, 0, 0,                // 36: bones
                                     1, 0, 0, 0, 1,       0, 0, 0,       1, 0, 0, 0,                // 84: weights
                                     1, 0, 0, 0, 0,       1, 0, 0,       0, 0, 1, 0, 0, 0,  0,  1,  // 132: bind poses
                                     1, 0, 0, 0, 0,       1, 0, 0,       0, 0, 1, 0, 0, -1, -1, 1, 0, 2,  // 260: times
                                     0, 0, 0, 1, quarter, 0, 0, quarter,                                  // 268: turns
                                     1, 3, 0, 1};  // 300: the shape
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(numbers.data());
    // The last accessor has no buffer view: it is zero everywhere except at the sparse entry. The
    // 79 floats make 316 bytes, one more than a multiple of three, so the base64 ends in "==",
    // which a later test searches for.
    return R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0, 2]}],
      "nodes": [{"name": "root", "children": [1]}, {"name": "tip", "translation": [0, 1, 1]},
                {"name": "cloth", "mesh": 0, "skin": 0}],
      "skins": [{"joints": [0, 1], "inverseBindMatrices": 3}],
      "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2},
                                  "targets": [{"POSITION": 6}]}], "extras": {"targetNames": ["wide"]}}],
      "animations": [{"name": "nod", "samplers": [{"input": 4, "output": 5}],
                      "channels": [{"sampler": 0, "target": {"node": 1, "path": "rotation"}}]}],
      "accessors": [
        {"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
        {"bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 3, "type": "VEC4"},
        {"bufferView": 0, "byteOffset": 84, "componentType": 5126, "count": 3, "type": "VEC4"},
        {"bufferView": 0, "byteOffset": 132, "componentType": 5126, "count": 2, "type": "MAT4"},
        {"bufferView": 0, "byteOffset": 260, "componentType": 5126, "count": 2, "type": "SCALAR"},
        {"bufferView": 0, "byteOffset": 268, "componentType": 5126, "count": 2, "type": "VEC4"},
        {"componentType": 5126, "count": 3, "type": "VEC3", "sparse": {"count": 1,
         "indices": {"bufferView": 0, "byteOffset": 300, "componentType": 5126},
         "values": {"bufferView": 0, "byteOffset": 304}}}],
      "bufferViews": [{"buffer": 0, "byteLength": 316}],
      "buffers": [{"byteLength": 316, "uri": "data:application/octet-stream;base64,)" +
           base64::encode(Bytes(bytes, bytes + numbers.size() * sizeof(float))) + "\"}]}";
}

Model modelOf(const std::string& text) { return readGltf({text.begin(), text.end()}); }

// A fresh model for each test. The members are built in the order they stand in, and skin and nod
// are looked up in model, so it has to come first.
struct ModelsTest : ::testing::Test {
    ::testing::AssertionResult cornerIsAt(int corner, Vector3 expected) {
        // Bakes anew at each call, so the answer follows whatever was last done to bones, weights
        // or quality. at() throws for a corner that is not there.
        skin->bake(*baked);
        const Vector3 at = baked->geometry().vertices.at(corner).position;
        if (glm::distance(at, expected) < 1e-4f) return ::testing::AssertionSuccess();
        return ::testing::AssertionFailure() << "it is at " << Value(at).toText();
    }

    Ref<SceneObject> model = modelOf(flag()).makeTemplate()->copy();
    Ref<SkinnedMeshRenderer> skin = model->getBelow<SkinnedMeshRenderer>().at(0);
    Ref<AnimationClip> nod = model->get<Animator>()->clips().at(0);
    Ref<Mesh> baked = create<Mesh>();
};

TEST_F(ModelsTest, MeshBonesAndClipsAreMirroredTogether) {
    // Moving the whole model must not show in the baked corners.
    model->transform().setLocalPosition({5, 6, 7});
    model->transform().setLocalEulerAngles({10, 20, 30});
    // The file has this corner at (0, 2, 1); reading flips z.
    EXPECT_TRUE(cornerIsAt(2, {0, 2, -1}));
    EXPECT_EQ(nod->length(), 2);
    // The corner lies (0, 1, 0) from the tip. A quarter turn about x makes that (0, 0, 1) in the
    // file, so it lands at (0, 1, 2), flipped to (0, 1, -2). Corner 1 hangs on the root and stays.
    nod->apply(*model, 2);
    EXPECT_TRUE(cornerIsAt(2, {0, 1, -2}));
    EXPECT_TRUE(cornerIsAt(1, {1, 0, -1}));
    // A weight of one half mixes the clip's start into the present pose: halfway from 90 degrees
    // to 0 is 45.
    nod->apply(*model, 0, 0.5f);
    EXPECT_TRUE(cornerIsAt(2, {0, 1 + std::sqrt(0.5f), -1 - std::sqrt(0.5f)}));
    // A third of the way through two seconds is 30 degrees, with cosine sqrt(0.75) and sine 0.5.
    nod->apply(*model, 2.0f / 3);
    EXPECT_TRUE(cornerIsAt(2, {0, 1 + std::sqrt(0.75f), -1.5f}));

    // Weights are percentages: half of (3, 0, 1) is added to (1, 0, 1) before the flip.
    skin->setBlendShapeWeight(skin->blendShapeIndex("wide"), 50);
    EXPECT_TRUE(cornerIsAt(1, {2.5f, 0, -1.5f}));
    // A corner whose bone is gone falls back to its place in the unposed mesh.
    skin->bones[1]->sceneObject().destroyNow();
    EXPECT_TRUE(cornerIsAt(2, {0, 2, -1}));
}

TEST_F(ModelsTest, KeysAreSteppedMixedOrCurvedAlsoForBlendShapes) {
    // Half a second is a quarter of the way. Linear, the scale goes from 1 to 2 of 5 and lifts the
    // top from 2 to 3. A cubic key is slope in, value, slope out; the outer slopes, all 9, must
    // not matter. With slopes multiplied by the two seconds, x is 32 * 0.15625 = 5, y is 1 - 64 *
    // 0.046875 = -2 and z is 1 + 64 * 0.140625 = 10. The top stands one above that tip, at (5, -1,
    // 10), then flipped.
    const struct {
        std::string moves, between;
        std::vector<float> keys;  // at 0 and 2 seconds
        Vector3 second, third;    // the corners after half a second
    } cases[] = {
        {"translation", "STEP", {0, 2, 1, 0, 9, 1}, {1.75f, 0, -1.25f}, {0, 3, -1}},
        {"scale", "LINEAR", {1, 1, 1, 1, 5, 1}, {1.75f, 0, -1.25f}, {0, 3, -1}},
        // Each between the slope before it and the one behind.
        {"translation",
         "CUBICSPLINE",
         {9, 9, 9, 0, 1, 1, 0, 0, 32, 0, 32, 0, 32, 1, 1, 9, 9, 9},
         {1.75f, 0, -1.25f},
         {5, -1, -10}},
        // Two shapes in turn, which both move the second corner by (3, 0, 1).
        {"weights", "LINEAR", {0, 1, 4, 1}, {7, 0, -3}, {0, 2, -1}},
        {"weights", "CUBICSPLINE", {9, 9, 0, 1, 0, 0, 0, 0, 6.4f, 1, 9, 9}, {7, 0, -3}, {0, 2, -1}},
    };
    for (const auto& one : cases) {
        const bool ofShapes = one.moves == "weights";
        const auto* bytes = reinterpret_cast<const std::uint8_t*>(one.keys.data());
        const std::string size = std::to_string(one.keys.size() * sizeof(float));
        // Adds a second shape that shares the first one's data and rests at 0.25, which explains
        // the 1.75 in the cases that move bones. The keys go into a buffer, view and accessor of
        // their own. Weights are plain scalars on the mesh's node 2, so their accessor counts
        // every float; the others count threes on node 1.
        const std::pair<std::string, std::string> changes[] = {
            {R"({"POSITION": 6}]}],)", R"({"POSITION": 6}, {"POSITION": 6}]}], "weights": [0, 0.25],)"},
            {R"("output": 5)", R"("output": 7, "interpolation": ")" + one.between + '"'},
            {R"(1, "path": "rotation)", (ofShapes ? "2" : "1") + (R"(, "path": ")" + one.moves)},
            {"304}}}", R"(304}}}, {"bufferView": 1, "componentType": 5126, "count": )" +
                           std::to_string(one.keys.size() / (ofShapes ? 1 : 3)) + R"(, "type": ")" +
                           (ofShapes ? "SCALAR" : "VEC3") + "\"}"},
            {"316}]", R"(316}, {"buffer": 1, "byteLength": )" + size + "}]"},
            {"==\"}]}", R"(=="}, {"byteLength": )" + size + R"(, "uri": "data:application/octet-stream;base64,)" +
                            base64::encode(Bytes(bytes, bytes + one.keys.size() * sizeof(float))) + "\"}]}"}};
        std::string file = flag();
        for (const auto& [old, now] : changes) file = text::replace(file, old, now);
        model = modelOf(file).makeTemplate()->copy();
        skin = model->getBelow<SkinnedMeshRenderer>().at(0);
        model->get<Animator>()->clips().at(0)->apply(*model, 0.5f);
        EXPECT_TRUE(cornerIsAt(1, one.second)) << one.moves << one.between;
        EXPECT_TRUE(cornerIsAt(2, one.third)) << one.moves << one.between;
    }
}

TEST_F(ModelsTest, AClipLoopsUnlessItsSwitchIsOff) {
    // Any number but zero switches looping on, while a string does not, even "1". The first pair
    // is spelled out because the list's type is taken from it.
    for (auto [loop, loops] : {std::pair("true", true),
                               {"false", false},
                               {"1", true},
                               {"0.5", true},
                               {"0", false},
                               {"0.0", false},
                               {R"("1")", false}}) {
        const std::string extras = R"("name": "nod", "extras": {"loop": )" + std::string(loop) + "}";
        EXPECT_EQ(modelOf(text::replace(flag(), R"("name": "nod")", extras)).clips.at(0).loops, loops) << loop;
    }
}

TEST_F(ModelsTest, ALowerQualityKeepsTheStrongestBones) {
    using Quality = SkinnedMeshRenderer::Quality;
    skin->bones.clear();
    for (float x : {10.0f, 20.0f, 30.0f, 40.0f})
        skin->bones.emplace_back(&SceneObject::make("bone")->transform())->setLocalPosition({x, 0, 0});
    // All four bones give 2 + 9 + 1.5 + 12 = 24.5. The two strongest are the second and the
    // fourth, not the first two, and their weights are scaled up to sum to one: (9 + 12) / 0.75 =
    // 28.
    skin->sharedMesh->setSkin({{{{0, 1, 2, 3}, {0.2f, 0.45f, 0.05f, 0.3f}}}, std::vector(4, Matrix(1))});
    for (auto [quality, x] : {std::pair(Quality::automatic, 24.5f),
                              {Quality::twoBones, 28},
                              {Quality::oneBone, 20},
                              {Quality::fourBones, 24.5f}}) {
        skin->quality = quality;
        EXPECT_TRUE(cornerIsAt(0, {x, 0, -1})) << int(quality);
    }
}

TEST_F(ModelsTest, ABakeFollowsItsRendererToAnotherMesh) {
    skin->bake(*baked);
    skin->sharedMesh = Mesh::plane();
    // The target still holds the triangle, so its indices have to be replaced along with its
    // vertices.
    skin->bake(*baked);
    EXPECT_EQ(baked->geometry().indices, skin->sharedMesh->geometry().indices);
}

TEST_F(ModelsTest, ItsFrontIsSeenWhereverItsBonesTakeItAndItsBackIsNot) {
    Screen::setSize(40, 40);
    Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
    camera->transform().setLocalPosition({100.2f, 0.3f, -3});
    // Only the bones go to x = 100; the renderer's own object stays behind. Visibility must be
    // judged by the posed corners, or the picture would be skipped.
    model->transform().find("root")->setLocalPosition({100, 0, 0});
    auto isSeen = [] { return Screen::draw(), Screen::picture().at(20, 20).r > 200; };
    EXPECT_TRUE(isSeen());
    // From the other side and turned round, the same spot shows the triangle's back.
    camera->transform().setLocalPosition({100.2f, 0.3f, 3});
    camera->transform().setLocalEulerAngles({0, 180, 0});
    EXPECT_FALSE(isSeen());
}

TEST_F(ModelsTest, APoseIsSkinnedOnceForAllWhoLook) {
    Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
    // The version tells one skinning from another. Drawing and baking the same pose must share it,
    // and a moved bone must change it.
    const std::uint64_t first = skin->parts(*camera).at(0).mesh->version;
    skin->bake(*baked);
    EXPECT_EQ(baked->geometry().version, first);
    EXPECT_EQ(skin->parts(*camera).at(0).mesh->version, first);
    nod->apply(*model, 1);
    EXPECT_NE(skin->parts(*camera).at(0).mesh->version, first);
}

TEST_F(ModelsTest, ASmallFileMakesNoHugeModel) {
    auto times = [](int count, const std::string& entry) {
        std::string list = "[" + entry;
        while (--count > 0) list += "," + entry;
        return list + "]";
    };
    // An accessor without a buffer view reads as zeros, so a few characters can ask for millions
    // of values.
    auto zeros = [](int count, const std::string& type) {
        return R"("accessors": [{"componentType": 5126, "type": ")" + type + R"(", "count": )" + std::to_string(count) +
               "}],";
    };
    auto parts = [&](int count) {
        return R"("meshes": [{"primitives": )" + times(count, R"({"attributes": {"POSITION": 0}})") + "}]";
    };
    std::string roots = "0";
    for (int i = 1; i < 2100; ++i) roots += "," + std::to_string(i);
    // An empty picture packs into a small PNG but unfolds to 2048 by 2048 pixels, here for seven
    // textures that share it.
    const std::string picture = base64::encode(Picture(2048, 2048).toPng());
    std::string looks;
    for (int i = 0; i < 7; ++i)
        looks += R"({"pbrMetallicRoughness": {"baseColorTexture": {"index": )" + std::to_string(i) + "}}},";

    // Each file is short for what it asks. In the third, 2100 nodes share one mesh of 2100 parts,
    // which would make 4.41 million parts of three corners. The materials in `looks` each end in a
    // comma, hence the "{}" that closes their list.
    const std::pair<std::string, std::string> cases[] = {
        {zeros(1'000'000, "VEC3") + parts(1), "the model is too large"},
        {zeros(3'000'000, "SCALAR") + R"("nodes": [{}], "scenes": [{"nodes": [0]}], "animations": [{"samplers":
            [{"input": 0, "output": 0}], "channels": [{"sampler": 0, "target": {"node": 0, "path": "weights"}}]}])",
         "the model is too large"},
        {zeros(3, "VEC3") + parts(2100) + R"(, "nodes": )" + times(2100, R"({"mesh": 0})") +
             R"(, "scenes": [{"nodes": [)" + roots + "]}]",
         "the model is too large"},
        {R"("materials": )" + times(30'000, "{}"), "the model is too large"},
        {R"("animations": )" + times(3000, "{}"), "the model has too many clips"},
        {R"("images": [{"uri": "data:image/png;base64,)" + picture + R"("}], "textures": )" +
             times(7, R"({"source": 0})") + R"(, "materials": [)" + looks + "{}]",
         "the model's pictures are too large"},
    };
    for (const auto& [content, refusal] : cases) {
        // Stays empty if nothing is thrown, which fails the comparison; another kind of exception
        // fails the test as well.
        std::string said;
        try {
            modelOf(R"({"asset": {"version": "2.0"}, )" + content + "}");
        } catch (const FormatError& error) {
            said = error.what();
        }
        EXPECT_EQ(said, refusal) << content.substr(0, 100);
    }
}

TEST_F(ModelsTest, AFileThatLiesIsRefused) {
    testing::TemporaryFolder folder;
    // As long as the buffer claims to be, so its length cannot be the reason for refusing it.
    Files::write(folder / "secret", std::string(316, '\0'));
    // Some lies are less plain than others. Offset 304 makes the sparse index a 3, one past the
    // last corner. "children": [0] closes a circle between root and tip. Three joints have only
    // two bind poses. Output 0 offers positions where turns are due. The last one nests lists
    // 100000 deep, which must end in a FormatError and not exhaust the stack.
    const std::pair<std::string, std::string> lies[] = {
        {R"("count": 3, "type": "VEC3"})", R"("count": 30, "type": "VEC3"})"},
        {R"("count": 3, "type": "VEC3", "sparse")", R"("count": 4000000000, "type": "VEC3", "sparse")"},
        {R"("buffer": 0, "byteLength": 316)", R"("buffer": 0, "byteOffset": 8, "byteLength": 316)"},
        {R"("byteOffset": 300)", R"("byteOffset": 304)"},
        {R"("name": "tip",)", R"("name": "tip", "children": [0],)"},
        {R"("joints": [0, 1])", R"("joints": [0, 7])"},
        {R"("joints": [0, 1])", R"("joints": [0, 1, 2])"},
        {R"("mesh": 0)", R"("mesh": 1)"},
        {R"("output": 5)", R"("output": 0)"},
        {R"("targets")", R"("indices": 9, "targets")"},
        {R"("targets")", R"("material": 0, "targets")"},
        {R"("uri": ")", R"("uri": ")" + folder / "secret" + R"(", "name": ")"},
        {R"(["wide"])", std::string(100000, '[') + std::string(100000, ']')},
    };
    for (const auto& [truth, lie] : lies)
        EXPECT_THROW(modelOf(text::replace(flag(), truth, lie)), FormatError) << lie.substr(0, 80);

    // Every cut must be noticed, whether in the header or in the data. The steps grow by a third,
    // as in 0, 1, 2, 3, 5, 7, 10, so short beginnings are tried closely and a long file still
    // takes few rounds.
    const Bytes whole = Files::read(testing::contentFolder() + "/resources/dressup/hat/bow_part.glb");
    for (std::size_t length = 0; length < whole.size(); length += length / 3 + 1)
        EXPECT_THROW(readGltf({whole.begin(), whole.begin() + length}), FormatError) << length;
}

}  // namespace
}  // namespace dorvo
