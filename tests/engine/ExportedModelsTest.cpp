// What 3D programs write beside meshes and bones: materials, pictures, matrices, and files that lie next to the model.
#include <thread>

#include "engine/data/Base64.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/models/Gltf.h"
#include "engine/object/Text.h"
#include "support/WorldFixture.h"

namespace dorvo {
namespace {

/// A square as a strip, with its positions and texture coordinates in turn, and a line that nobody draws. Its second
/// picture, of bumps, is of a kind that we can't read.
const std::string sign = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0, 1]}],
  "extensionsRequired": ["KHR_materials_unlit", "KHR_texture_transform"],
  "nodes": [{"name": "sign", "mesh": 0}, {"name": "Camera", "camera": 0}],
  "cameras": [{"type": "perspective", "perspective": {"yfov": 0.4, "znear": 0.1}}],
  "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "TEXCOORD_0": 1}, "mode": 5, "material": 0},
                             {"attributes": {"POSITION": 0}, "mode": 1}]}],
  "materials": [{"name": "paint", "normalTexture": {"index": 1},
                 "pbrMetallicRoughness": {"metallicFactor": 0, "baseColorTexture": {"index": 0}}}],
  "textures": [{"source": 0, "sampler": 0}, {"source": 1}], "samplers": [{"magFilter": 9728}],
  "images": [{"mimeType": "image/png", "uri": "../Pictures/four%20colours.png"}, {"uri": "bumps.webp"}],
  "accessors": [{"bufferView": 0, "componentType": 5126, "count": 4, "type": "VEC3"},
                {"bufferView": 0, "byteOffset": 12, "componentType": 5126, "count": 4, "type": "VEC2"}],
  "bufferViews": [{"buffer": 0, "byteLength": 80, "byteStride": 20}],
  "buffers": [{"uri": "sign.bin", "byteLength": 80}]})";

// Copies the numbers as they lie in memory. glTF data is little-endian, so the result fits only on
// a little-endian machine, and T must be a plain number type.
template <class T>
std::string bytesOf(const std::vector<T>& numbers) {
    return {reinterpret_cast<const char*>(numbers.data()), numbers.size() * sizeof(T)};
}

// Sets up a camera in front of which the sign fills the screen, so that one letter for each
// quarter tells how a model came out. The tests alter the sign's text, load it in one form or
// another and compare those letters, or look at the model's numbers directly.
struct ExportedModelsTest : testing::WorldFixture {
    ExportedModelsTest() {
        // The third folder is the one for packaged files. Here it is the temporary folder itself,
        // so Resources finds what the tests write to resources/ inside it.
        Folders::set({folder / "data", folder / "files", folder.path(), folder / "settings"});
        Picture four(2, 2);
        // Rows run from the bottom: blue and white below, red and green above. White's alpha is 60
        // / 255 = 0.24, which lies under the default mask limit of 0.5 and over the 0.1 tried
        // below.
        four.pixels = {{0, 0, 255}, {255, 255, 255, 60}, {255, 0, 0}, {0, 255, 0}};
        picture = view(four.toPng());
        Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
        camera->orthographic = true, camera->orthographicSize = 1;
        camera->background = {0, 0, 0, 1};
        // Loading negates the file's z, so the sign, which faces +z there, turns its front to this
        // camera at -5.
        camera->transform().setLocalPosition({0, 0, -5});
    }

    /// The sign with all of its data and its picture inside.
    Bytes binary(std::string description) const {
        // The corners are 20 floats, 80 bytes, so the picture starts at offset 80, as the second
        // buffer view below says.
        std::string data = corners + picture;
        const std::pair<std::string, std::string> changes[] = {
            {R"("uri": "../Pictures/four%20colours.png")", R"("bufferView": 1)"},
            {"20}]", R"(20}, {"buffer": 0, "byteOffset": 80, "byteLength": )" + std::to_string(picture.size()) + "}]"},
            {R"("uri": "sign.bin", "byteLength": 80)", R"("byteLength": )" + std::to_string(data.size())}};
        // The old texts must match the sign's wording letter for letter, spaces included, so the
        // two have to change together.
        for (const auto& [old, now] : changes) description = text::replace(description, old, now);
        // Chunks of this format are multiples of four bytes long, so 81 bytes become 84: spaces
        // fill up the text, zeros the data. The buffer's length above stays unpadded, while the
        // sizes written below must be the padded ones.
        description.resize((description.size() + 3) / 4 * 4, ' '), data.resize((data.size() + 3) / 4 * 4);
        auto number = [](std::size_t value) { return bytesOf(std::vector{std::uint32_t(value)}); };
        // The 28 are the file header of 12 bytes and two chunk headers of 8 each. The type of the
        // second chunk ends in a zero byte, which is added as a character because it would be lost
        // at the end of a literal.
        const std::string file = "glTF" + number(2) + number(28 + description.size() + data.size()) +
                                 number(description.size()) + "JSON" + description + number(data.size()) + "BIN" +
                                 '\0' + data;
        return {file.begin(), file.end()};
    }

    /// The colours of its quarters, as one reads: a letter for each, "." for nothing and "~" for little.
    static std::string seen(const Ref<SceneObject>& model) {
        // A copy is shown and removed at once, so the model given stays as it was and the next
        // picture doesn't show this one.
        const Ref<SceneObject> shown = model->copy();
        const Picture screen = drawn();
        shown->destroyNow();
        std::string letters;
        // Upper left, upper right, lower left, lower right. Each channel above 128 sets a bit, red
        // 1, green 2 and blue 4, so (255, 255, 0) gives 3, "Y". A grey of 60 sets none but isn't
        // black, so it gives "~".
        for (Color32 one : {screen.at(30, 90), screen.at(90, 90), screen.at(30, 30), screen.at(90, 30)})
            letters +=
                one == Color32(0, 0, 0) ? '.' : "~RGYBMCW"[(one.r > 128) + (one.g > 128) * 2 + (one.b > 128) * 4];
        return letters;
    }

    // For each corner x, y, z, u, v: 20 bytes, with u and v from byte 12 on. v is 0 at the upper
    // edge.
    const std::string corners = bytesOf<float>({-1, 1, 0, 0, 0, -1, -1, 0, 0, 1, 1, 1, 0, 1, 0, 1, -1, 0, 1, 1});
    std::string picture;
};

TEST_F(ExportedModelsTest, DataAndPicturesLieInsideOrBesideIt) {
    auto embedded = [](const std::string& type, const std::string& bytes) {
        return "data:" + type + ";base64," + base64::encode(Bytes(bytes.begin(), bytes.end()));
    };
    const std::string resources = folder / "resources/";
    Files::write(resources + "models/packed.glb", view(binary(sign)));
    Files::write(resources + "models/embedded.gltf",
                 text::replace(text::replace(sign, "sign.bin", embedded("application/octet-stream", corners)),
                               "../Pictures/four%20colours.png", embedded("image/png", picture)));
    // Both need the two files written next. For that "%20" must become a space, and the path may
    // climb out of models because it stays within resources.
    for (const char* name : {"spread", "later"}) Files::write(resources + "models/" + name + ".gltf", sign);
    Files::write(resources + "models/sign.bin", corners);
    Files::write(resources + "Pictures/four colours.png", picture);
    // The contents are right, so only the place outside resources can keep the two models below
    // from loading.
    Files::write(folder / "secret.bin", corners);
    Files::write(resources + "models/above.gltf", text::replace(sign, "sign.bin", "../../secret.bin"));
    Files::write(resources + "models/anywhere.gltf", text::replace(sign, "sign.bin", folder / "secret.bin"));

    const Ref<AssetRequest> request = Resources::loadLater("models/later", classOf<SceneObject>());
    // Runs frames while it waits. After 20000 rounds, at least 20 seconds, it gives up, so a
    // request that hangs fails the test instead of blocking it.
    for (int i = 0; i < 20000 && !request->isDone(); ++i)
        frames(1), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(seen(as<SceneObject>(request->asset())), "RGBW");
    for (const std::string name : {"packed", "embedded", "spread"})
        EXPECT_EQ(seen(Resources::load<SceneObject>("models/" + name)), "RGBW") << name;
    for (const std::string name : {"above", "anywhere"})
        EXPECT_FALSE(Resources::load<SceneObject>("models/" + name)) << name;
}

TEST_F(ExportedModelsTest, MaterialsAndNodesLookAsTheFileSays) {
    const std::string material = R"("name": "paint")", node = R"("name": "sign")", use = R"({"index": 0)";
    const std::string turned = R"("rotation": [0, 1, 0, 0])";
    // Without BLEND or MASK alpha is ignored, so a factor with alpha 0 hides nothing. The factor
    // is linear: half of green shows as about 188 and still counts as "G", white turns yellow and
    // blue black. The first texture transform takes the upper left quarter's middle from (0.25,
    // 0.25) to (0.75, 0.125), green; the upper right one lands at u = 1.25 and wraps round to red.
    // In the second, the upper left falls on white, and clamping holds the others at that corner.
    const struct {
        std::vector<std::pair<std::string, std::string>> additions;
        const char* seen;
    } cases[] = {
        {{{material, R"("alphaMode": "BLEND")"}}, "RGB~"},
        {{{material, R"("alphaMode": "MASK")"}}, "RGB."},
        {{{material, R"("alphaMode": "MASK", "alphaCutoff": 0.1)"}}, "RGBW"},
        {{{R"("metallicFactor": 0)", R"("baseColorFactor": [1, 0.5, 0, 0])"}}, "RG.Y"},
        {{{use, R"("extensions": {"KHR_texture_transform": {"offset": [0.5, 0], "scale": [1, 0.5]}})"}}, "GRGR"},
        {{{use, R"("extensions": {"KHR_texture_transform": {"offset": [0.5, 0.5]}})"},
          {"9728", R"("wrapS": 33071, "wrapT": 33071)"}},
         "WWWW"},
        {{{node, turned}}, "...."},
        {{{node, turned}, {material, R"("doubleSided": true)"}}, "GRWB"},
        {{{node, R"("matrix": [0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 1, 0, 1, 0, 0, 1])"}}, ".G.R"},
        {{{node, R"("matrix": [-1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1])"}}, "GRWB"},
    };
    // A half turn about y shows the back, which is drawn only when double-sided, and then
    // mirrored. A matrix that mirrors x reverses the order of the corners too, yet the front must
    // stay visible. The quarter turn brings green to the upper left and red to the lower left, and
    // the move by 1 puts that half on the right of the screen.
    for (const auto& one : cases) {
        std::string description = sign;
        for (const auto& [after, more] : one.additions)
            description = text::replace(description, after, after + ", " + more);
        EXPECT_EQ(seen(readGltf(binary(description)).makeTemplate()), one.seen) << one.additions.back().second;
    }
    // An extension that the file requires and the reader doesn't know makes the whole file fail.
    EXPECT_THROW(readGltf(binary(text::replace(sign, "KHR_materials_unlit", "EXT_packed_meshes"))), FormatError);
}

TEST_F(ExportedModelsTest, AFanTurnsAboutItsFirstCorner) {
    const Model fan = readGltf(binary(text::replace(sign, R"("mode": 5)", R"("mode": 6)")));
    // In the file's order the triangles are 0, 1, 2 and 0, 2, 3. Negating z turns them inside out,
    // so the last two corners of each are swapped.
    EXPECT_EQ(fan.shapes.at(0).subMeshes.at(0).indices, std::vector<std::uint32_t>({0, 2, 1, 0, 3, 2}));
}

TEST_F(ExportedModelsTest, AMatrixIsMirroredWithTheRest) {
    // Scaled by (2, 3, 4), turned by a quarter about y, moved by (1, 2, 3): the file's (1, 1, 1) comes to (5, 5, 1).
    const std::string matrix = R"("mesh": 0, "matrix": [0, 0, -2, 0, 0, 3, 0, 0, 4, 0, 0, 0, 1, 2, 3, 1])";
    const Ref<SceneObject> model = readGltf(binary(text::replace(sign, R"("mesh": 0)", matrix))).makeTemplate();
    // z is negated on the way in and on the way out. If only the translation were mirrored, x
    // would come to 4 * -1 + 1 = -3 instead of 5.
    const Vector3 place = model->transform().find("sign")->localToWorld() * Vector4(1, 1, -1, 1);
    EXPECT_LT(glm::distance(place, Vector3(5, 5, -1)), 1e-4f);
}

}  // namespace
}  // namespace dorvo
