/*
 * Saves and loads the shape of a head through RoleHeadData, using a small skeleton and region
 * files in a test folder. The fixture points Folders there and writes the built-in files before
 * any test reads them. Face files name a bone by its index in a separate list of paths, so the two
 * must agree for a shape to land on the right bone.
 */
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "scene/roles/PinchFaceRecords.h"
#include "scene/roles/RoleHeadData.h"
#include "support/WorldFixture.h"

namespace dorvo {
namespace {

struct ShapedFacesTest : testing::WorldFixture {
    ShapedFacesTest() {
        Folders::set({folder / "data", folder / "files", folder.path(), folder / "settings"});
        const std::string prefix = RoleHeadData::bonePath_prefix;
        // Two regions name the lip, so it stands twice in the gathered list and is saved under
        // both 0 and 2.
        for (auto [region, bone] : {std::pair{"chunchi", "lip"}, {"lianxing", "jaw"}, {"meimu", "lip"}})
            Files::write(builtIn + "face_" + region + ".json", R"({"bonePathsInAll": [")" + prefix + bone + "\"]}");
        Files::write(builtIn + "face_shanting.json", region);
        // No bone is made for horn; it holds index 3 for the check on unknown bones.
        Files::write(builtIn + "face_head_bonepath.json", R"({"path": ["lip", "jaw", "lip", "horn"]})");
        Files::write(builtIn + "buildin001.json", R"({"list": [{"a": 1, "c": {"x": 7, "y": 0, "z": 0}}]})");

        Ref<Transform> above = &head->transform();
        for (const std::string& name : text::split(prefix + "lip", "/")) {
            lip = &SceneObject::make(name)->transform();
            // exchange hands over the old parent while above moves down to the new object, so the
            // loop builds a chain and leaves lip at its end.
            lip->setParent(std::exchange(above, lip));
        }
        jaw->setParent(lip->parent());
    }

    /// As the artists' tools write it, with its details and the limits of their sliders.
    static constexpr const char* region =
        R"({"partName":"shanting","animationName":"frown","bonePathsInAll":[],"partDetailNames":["brow"],)"
        R"("partIconNames":["brow_icon"],"list":[{"index":"1","partDetailName":"brow","desNames":"low,high",)"
        R"("control":"slider","bonePaths":["browL","browR"],"boneInfos":[{"path":"browL","axis":["y","z"],)"
        R"("minValue":[-0.5,-0.25],"maxValue":[0.5,0.25],"defaultValue":[0.125,0.75]}]}]})";
    const std::string builtIn = folder / "resources/assets/game/data/json/", saved = folder / "faces/";
    Ref<SceneObject> head = SceneObject::make("head");
    Ref<Transform> lip, jaw = &SceneObject::make("jaw")->transform();
};

TEST_F(ShapedFacesTest, AFaceIsWrittenAndReadBack) {
    lip->setLocalScale({1, 0.1f, 2});
    jaw->setLocalPosition({0.5f, 0, -3});
    RoleHeadData::SaveBoneTransData(saved, *head, {0.25f}, {7, 8}, {{1, 2, 3, 4}});
    EXPECT_EQ(Files::readText(saved + "face_head_bonepath.json"), R"({"path":["lip","jaw","lip"]})");
    // Whole numbers are written as 1.0, and dropping the .0 keeps the expected text short.
    EXPECT_EQ(text::replace(Files::readText(saved + "face_head_buildin.json"), ".0", ""),
              R"({"list":[{"a":0,"b":{"x":1,"y":0.1,"z":2},"c":{"x":0,"y":0,"z":0}},)"
              R"({"a":1,"b":{"x":1,"y":1,"z":1},"c":{"x":0.5,"y":0,"z":-3}},)"
              R"({"a":2,"b":{"x":1,"y":0.1,"z":2},"c":{"x":0,"y":0,"z":0}}],)"
              R"("sliderValues":[0.25],"makeUpItems":[7,8],"makeUpHsvs":[{"x":1,"y":2,"z":3,"w":4}]})");

    lip->setLocalScale(Vector3(9));
    RoleHeadData::LoadBoneTransData(saved, "absent", *head);
    EXPECT_EQ(lip->localScale(), Vector3(9));
    RoleHeadData::LoadBoneTransData(saved, "face_head_buildin", *head);
    EXPECT_EQ(lip->localScale(), Vector3(1, 0.1f, 2));
    std::vector<std::vector<Vector4>> heard;
    // The callback has to run for the absent file too, with empty colours.
    for (const char* name : {"face_head_buildin", "absent"})
        RoleHeadData::LoadSettingsData(saved, name, [&](auto&, auto&, auto& colors) { heard.push_back(colors); });
    EXPECT_EQ(heard, (std::vector<std::vector<Vector4>>{{{1, 2, 3, 4}}, {}}));
}

TEST_F(ShapedFacesTest, ARegionsFileIsReadWithAllItsDetails) {
    Ref<RolePinchFaceInfoList> part = create<RolePinchFaceInfoList>();
    json::fill(*part, json::parse(region));
    EXPECT_EQ(part->list.at(0)->boneInfos.at(0)->maxValue, (std::vector{0.5f, 0.25f}));
    EXPECT_EQ(json::write(part), region);
}

TEST_F(ShapedFacesTest, BuiltInFacesAreFoundAndUnknownBonesPassedOver) {
    // The path differs in case from the folder the fixture wrote, and the file must still be
    // found.
    RoleHeadData::LoadBoneTransData("assets/Game/Data/json/", "buildin001", *head);
    EXPECT_EQ(jaw->localPosition().x, 7);
    // -1 and 4 lie outside the four paths, null is no entry and 3 names a bone that does not
    // exist. The last entry must still be applied after all of these.
    Files::write(saved + "odd.json",
                 R"({"list": [{"a": -1}, {"a": 4}, null, {"a": 3, "c": {"x": 1}}, {"a": 1, "c": {"x": 2}}]})");
    RoleHeadData::LoadBoneTransData(saved, "odd", *head);
    EXPECT_EQ(jaw->localPosition().x, 2);
}

}  // namespace
}  // namespace dorvo
