/*
 * Turns a model's plain lists into engine assets: a whole template object with renderers and an
 * animator, or a single mesh or clip. For a template, the objects of the nodes are built first,
 * then those that show a shape get renderers, and the clips come last. The renderers' meshes,
 * materials and textures are kept in maps by number, so nodes of one template share them. The
 * single assets come from the same helpers as the template's, without any object around them.
 */
#include "engine/models/Model.h"

#include <map>

#include "engine/animation/Animator.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/shaders/BuiltInShaders.h"
#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {
namespace {

// Bind poses come separately, because they belong to the node that shows the shape and not to the
// shape itself.
Ref<Mesh> meshOf(const Model::Shape& shape, const std::vector<Matrix>& bindPoses) {
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setName(shape.name);
    mesh->setGeometry(shape.vertices, shape.subMeshes);
    mesh->setSkin({shape.weights, bindPoses});
    mesh->setBlendShapes(shape.blendShapes);
    return mesh;
}

Ref<AnimationClip> clipOf(const Model::Clip& plain) {
    Ref<SkeletonClip> clip = create<SkeletonClip>();
    clip->setName(plain.name);
    clip->loops = plain.loops;
    clip->channels = plain.channels;
    return clip;
}

/// Gives nodes their renderers. What several of them show is made once.
class Furnishing {
public:
    // Keeps references to both, so the model and the places must outlive it.
    Furnishing(const Model& model, const std::vector<Ref<Transform>>& places) : model_(model), places_(places) {}

    void furnish(const Model::Node& node, SceneObject& object) {
        const Model::Shape& shape = model_.shapes[node.shape];
        // Blend shapes alone are enough: a face without bones still needs the renderer that can
        // bend it.
        const bool bends = !node.bones.empty() || !shape.blendShapes.empty();
        std::vector<Ref<Material>> materials;
        for (int look : shape.looks) materials.push_back(material(look, bends));
        if (!bends) {
            Ref<MeshRenderer> renderer = object.add<MeshRenderer>();
            renderer->setMesh(mesh(node));
            return renderer->setSharedMaterials(materials);
        }
        Ref<SkinnedMeshRenderer> renderer = object.add<SkinnedMeshRenderer>();
        // The mesh has to be set before the weights, since setBlendShapeWeight ignores an index
        // that the current mesh lacks.
        renderer->sharedMesh = mesh(node);
        // Keeps the order of the node's bones, as the renderer pairs them with the bind poses by
        // index.
        for (int bone : node.bones) renderer->bones.push_back(places_[bone]);
        for (std::int32_t i = 0; float weight : node.blendShapeWeights) renderer->setBlendShapeWeight(i++, weight);
        renderer->setSharedMaterials(materials);
    }

private:
    /// A shape has one skeleton: that of the first node which shows it.
    Ref<Mesh> mesh(const Model::Node& node) {
        Ref<Mesh>& made = meshes_[node.shape];
        return made ? made : made = meshOf(model_.shapes[node.shape], node.bindPoses);
    }

    Ref<Material> material(int number, bool forRole) {
        // The key holds both values because forRole picks the family of shaders: look 2 on a
        // bending shape and on a rigid one becomes two materials. Number -1 has entries of its
        // own, made from a default Look.
        Ref<Material>& made = materials_[{number, forRole}];
        if (made) return made;
        const Model::Look look = number < 0 ? Model::Look() : model_.looks[number];
        const std::string family = forRole ? "dorvo/DorvoRoleShader" : "dorvo/DorvoSceneShader";
        made = create<Material>(Shader::find(family + (look.isSeeThrough ? "AlphaBlend" : "")));
        made->setName(look.name);
        made->set("_Color", look.color);
        if (look.isTwoSided) made->enableKeyword(twoSidedKeyword);
        if (look.image < 0) return made;
        made->set("_MainTex", texture(look.image));
        // The first two numbers are the scale, the last two the offset: {2, 2, 0.5, 0} gives (2,
        // 2) and (0.5, 0).
        made->setTextureScale("_MainTex", Vector2(look.scaleOffset));
        made->setTextureOffset("_MainTex", {look.scaleOffset.z, look.scaleOffset.w});
        return made;
    }

    Ref<Texture2D> texture(int number) {
        // Looks that differ only in color, say, find the same texture here.
        Ref<Texture2D>& made = textures_[number];
        if (made) return made;
        const Model::Image& image = model_.images[number];
        made = create<Texture2D>(image.picture);
        made->setWrap(image.repeats ? Texture::Wrap::repeat : Texture::Wrap::clamp);
        made->setFilter(image.isSmooth ? Texture::Filter::linear : Texture::Filter::point);
        return made;
    }

    const Model& model_;
    const std::vector<Ref<Transform>>& places_;
    std::map<int, Ref<Mesh>> meshes_;
    std::map<std::pair<int, bool>, Ref<Material>> materials_;
    std::map<int, Ref<Texture2D>> textures_;
};

}  // namespace

std::string Model::pathOf(int node) const {
    // Climbs to the top node and joins the names on the way back: Hand below Arm below Hips gives
    // "Hips/Arm/Hand". The object that makeTemplate puts above all nodes is no part of it.
    return nodes[node].parent < 0 ? nodes[node].name : pathOf(nodes[node].parent) + "/" + nodes[node].name;
}

Ref<SceneObject> Model::makeTemplate() const {
    SceneObject::Assembly assembly;
    Ref<SceneObject> root = SceneObject::make("model");
    std::vector<Ref<Transform>> places;
    for (const Node& node : nodes) {
        Ref<Transform> place(&SceneObject::make(node.name)->transform());
        // The parent's place exists by now, because parents stand before their children in the
        // list.
        place->setParent(node.parent < 0 ? Ref<Transform>(&root->transform()) : places[node.parent]);
        place->setLocalPosition(node.position);
        place->setLocalRotation(node.rotation);
        place->setLocalScale(node.scale);
        places.push_back(place);
    }
    // Needs a second pass: a node's bones may stand behind it in the list, and furnish looks them
    // up in places.
    Furnishing furnishing(*this, places);
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i].shape >= 0) furnishing.furnish(nodes[i], places[i]->sceneObject());
    if (!clips.empty()) {
        Ref<Animator> animator = root->add<Animator>();
        for (const Clip& clip : clips) animator->addState(clip.name, clipOf(clip));
    }
    root->becomeTemplate();
    return root;
}

Ref<Mesh> Model::makeFirstMesh() const {
    if (shapes.empty()) throw FormatError("the model has no mesh");
    // The front shape has number 0. The first node that shows it lends its bind poses, the same
    // choice as in a template; without such a node the mesh gets none.
    auto shown = std::ranges::find(nodes, 0, &Node::shape);
    return meshOf(shapes.front(), shown == nodes.end() ? std::vector<Matrix>() : shown->bindPoses);
}

Ref<AnimationClip> Model::makeFirstClip() const {
    if (clips.empty()) throw FormatError("the model has no clip");
    return clipOf(clips.front());
}

}  // namespace dorvo
