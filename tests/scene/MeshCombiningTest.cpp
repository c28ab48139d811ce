/*
 * Merges small hand-made skinned meshes under one skeleton and checks the renderers, indices,
 * bones and bind poses that result. The fixture has a role with the bones hips and hips/head, and
 * two parts whose bind poses carry different marks, so that a result shows which part it came
 * from. The manifest starts null and is filled by combining; later calls in the same test pass it
 * again and so meet the renderers made before.
 */
#include <glm/ext/matrix_transform.hpp>

#include "scene/roles/SkinnedMeshCombiner.h"
#include "scene/roles/SkinnedMeshData.h"
#include "scene/roles/SkinnedMeshManifest.h"
#include "support/WorldFixture.h"

namespace dorvo {
namespace {

using Mode = SkinnedMeshCombineMode;
using Indices = std::vector<std::uint32_t>;

struct MeshCombiningTest : testing::WorldFixture {
    /// A triangle for each material, all on the last of its bones, whose bind poses move by `mark` along x.
    static Ref<SkinnedMeshData> part(const std::string& name, std::vector<Ref<Material>> materials,
                                     std::vector<std::string> bones, float mark = 0) {
        VertexList vertices;
        std::vector<SubMesh> subMeshes;
        // Indices count from the base vertex: the second material's triangle is again 0, 1, 2 but
        // lies on vertices 3 to 5.
        for (std::uint32_t i = 0; i < materials.size(); ++i) subMeshes.push_back({{0, 1, 2}, i * 3});
        vertices.vertices.resize(materials.size() * 3);
        Ref<SkinnedMeshData> data = create<SkinnedMeshData>();
        data->setName(name);
        data->mesh = create<Mesh>();
        data->mesh->setGeometry(vertices, subMeshes);
        // Each vertex hangs wholly on the last bone, so `bones` must not be empty: its size less
        // one would wrap around.
        data->mesh->setSkin({std::vector(vertices.vertices.size(), BoneWeight{{std::uint32_t(bones.size() - 1)}, {1}}),
                             std::vector(bones.size(), glm::translate(Matrix(1), {mark, 0, 0}))});
        data->materials = materials;
        data->bonePaths = bones;
        return data;
    }
    bool combine(const SkinnedMeshCombiner::Parts& parts, Mode mode) {
        return SkinnedMeshCombiner::Combine(root, parts, mode, manifest);
    }

    Ref<SceneObject> root =
        build(R"({"name": "role", "children": [{"name": "hips", "children": [{"name": "head"}]}]})");
    Ref<Material> skin = create<Material>(*Material::plain()), cloth = create<Material>(*Material::plain());
    // These read the materials above, which must stay declared before them. The last bone is hips
    // in both, at index 0 in the body and 1 in the hat.
    Ref<SkinnedMeshData> body = part("body", {skin, cloth}, {"hips"}, 1),
                         hat = part("hat", {cloth}, {"hips/head", "hips"}, 2);
    Ref<SkinnedMeshManifest> manifest;
};

TEST_F(MeshCombiningTest, PartsShareSubMeshesAndBonesAndTheFirstBindPoseHolds) {
    ASSERT_TRUE(combine({hat, body}, Mode::SingleRenderer));
    const SkinnedMeshRenderer& renderer = *manifest->MeshRenderer();
    const Mesh& mesh = *renderer.sharedMesh;
    EXPECT_EQ(renderer.sharedMaterials(), std::vector({cloth, skin}));
    // The hat gets vertices 0 to 2 and the body 3 to 8, the last three being its cloth, so both
    // cloth triangles share a sub-mesh.
    EXPECT_EQ(mesh.subMeshes().at(0).indices, Indices({0, 1, 2, 6, 7, 8}));
    EXPECT_EQ(mesh.subMeshes().at(1).indices, Indices({0, 1, 2}));
    EXPECT_EQ(mesh.subMeshes().at(1).baseVertex, 3u);
    EXPECT_EQ(renderer.bones, std::vector({root->transform().find("hips/head"), root->transform().find("hips")}));
    // The body's bone 0 is hips, which the hat already brought as bone 1; its bind pose stays the
    // hat's, moved by 2 and not by 1.
    EXPECT_EQ(mesh.skin().weights.at(8).bones[0], 1u);
    EXPECT_EQ(mesh.skin().bindPoses.at(1)[3].x, 2);
    EXPECT_EQ(Vector2(manifest->VertexCount, manifest->TriangleCount), Vector2(9, 3));
    EXPECT_EQ(renderer.sceneObject().layer(), 16);
}

TEST_F(MeshCombiningTest, RenderersAreUsedAgainOrRemoved) {
    combine({body, hat, hat}, Mode::MultipleRenderers);
    const auto first = manifest->MeshRenderers;
    first[0]->sceneObject().destroy();
    combine({hat}, Mode::MultipleRenderers);
    EXPECT_EQ(manifest->MeshRenderers, std::vector({first[1]}));
    combine({body, hat}, Mode::MultipleRenderers);
    EXPECT_EQ(first[1]->sceneObject().name(), "body");
    combine({body, hat}, Mode::SingleRendererEngineImpl);
    frames(1);
    EXPECT_EQ(root->getBelow<SkinnedMeshRenderer>(), std::vector({first[1]}));
    EXPECT_EQ(first[1]->sceneObject().name(), "CombinedMesh");
    // Bones are not shared in this mode: hips comes once for each of the body's two sub-meshes,
    // then the hat's two, so 1 + 1 + 2 = 4 and the hat's last bone is 3.
    EXPECT_EQ(first[1]->bones.size(), 4u);
    EXPECT_EQ(first[1]->sharedMesh->skin().weights.at(8).bones[0], 3u);
}

TEST_F(MeshCombiningTest, BonesAreThoseOfTheNewGroupsWhichFollowTheirSiblings) {
    Ref<BoneGroupInfo> group = create<BoneGroupInfo>();
    group->templateRoot = &build(R"({"name": "chain", "children": [{"name": "tip"}]})")->transform();
    group->path = "hips", group->name = "head_BoneGroup";
    hat->additionalBoneGroups = {group};
    // The ribbon names a bone that exists only through the hat's group, and it comes first, so the
    // groups have to be made before bones are looked up.
    Ref<SkinnedMeshData> ribbon = part("ribbon", {cloth}, {"hips/head_BoneGroup/tip"});
    // Each mode runs twice, so that the second run meets the group of the first and must not add
    // another beside it.
    for (Mode mode : {Mode::SingleRenderer, Mode::SingleRenderer, Mode::MultipleRenderers, Mode::MultipleRenderers}) {
        combine({ribbon, hat}, mode);
        const Vector3 moved = root->transform().find("hips/head")->position() + Vector3(1, 2, 3);
        root->transform().find("hips/head")->setPosition(moved);
        frames(1);
        ASSERT_TRUE(manifest->MeshRenderer()->bones.at(0));
        EXPECT_EQ(manifest->MeshRenderer()->bones[0]->position(), moved);
        EXPECT_EQ(root->transform().find("hips")->childCount(), 2);
    }
}

TEST_F(MeshCombiningTest, WhatDoesNotFitIsSaidAndChangesNothing) {
    // Without parts the mode is not objected to; with one, the same mode throws.
    EXPECT_FALSE(combine({}, Mode::Invalid));
    EXPECT_THROW(combine({body}, Mode::Invalid), ArgumentError);
    EXPECT_THROW(combine({body, nullptr}, Mode::MultipleRenderers), ArgumentError);
    hat->attributes = MeshAttributes::Normal;
    EXPECT_FALSE(combine({body, hat}, Mode::SingleRenderer));
    EXPECT_EQ(root->transform().childCount(), 1);
    EXPECT_TRUE(combine({part("tail", {skin}, {"hips/tail"})}, Mode::SingleRenderer));
    EXPECT_EQ(std::exchange(errors, ""),
              "Skinned meshes to be combined must have same attribute\nCan not find bone hips/tail\n");
}

TEST_F(MeshCombiningTest, ACloneHangsAnotherMeshOnTheSameBones) {
    Ref<Mesh> other = part("other", {cloth}, {"hips"})->mesh;
    Ref<SkinnedMeshData> clone = hat->CloneWithMeshMapping(*other);
    EXPECT_EQ(clone->mesh, other);
    EXPECT_EQ(clone->bonePaths, hat->bonePaths);
    EXPECT_EQ(other->skin().weights, hat->mesh->skin().weights);
    hat->CloneWithMeshMapping(*other, body->mesh);
    EXPECT_EQ(other->skin().bindPoses, body->mesh->skin().bindPoses);
}

}  // namespace
}  // namespace dorvo
