/*
 * Turns a sculpture or the list of motions into the bytes of a binary glTF model. A Writer holds
 * one model: its constructor makes a node for each bone, then a part or motions are added, and
 * bytes() serializes the result. Numbers go into one buffer through store(), which returns the
 * accessor that meshes, skins and animations refer to. nodeAt() finds nodes by path, so all of
 * these meet on the same bones.
 */
#include "GirlFile.h"

#include <tiny_gltf.h>

#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/type_precision.hpp>
#include <map>
#include <sstream>

#include "engine/scene/Transform.h"

namespace dorvo::girl {
namespace {

constexpr int floats = TINYGLTF_COMPONENT_TYPE_FLOAT, shorts = TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT;

/// The files count z the other way.
Vector3 mirrored(Vector3 vector) { return {vector.x, vector.y, -vector.z}; }

class Writer {
public:
    // A glTF node is placed relative to its parent, while joints holds places in the whole figure,
    // so the parent's place is taken off: the chest at 0.88 above hips at 0.76 gets 0.12.
    Writer() {
        file_.asset.version = "2.0";
        file_.buffers.emplace_back();
        file_.scenes.emplace_back();
        for (int bone = 0; bone < boneCount; ++bone) {
            const Joint& joint = joints[bone];
            const Vector3 place =
                mirrored(joint.position - (joint.parent < 0 ? Vector3(0) : joints[joint.parent].position));
            const int node = nodeAt(pathOf(bone));
            file_.nodes[node].translation = {place.x, place.y, place.z};
        }
    }

    void addPart(const std::string& name, const Sculpture& part) {
        std::vector<Vector3> positions, normals;
        std::vector<Vector2> uvs;
        std::vector<glm::u16vec4> colors, bones;
        std::vector<Vector4> weights;
        // Reversed bounds, which the first vertex replaces. This holds for coordinates between -9
        // and 9.
        Vector3 low(9), high(-9);
        for (std::size_t i = 0; i < part.weights.size(); ++i) {
            const auto& [position, color, uv] = part.mesh.vertices[i];
            const BoneWeight& weight = part.weights[i];
            positions.push_back(mirrored(position));
            low = glm::min(low, positions.back()), high = glm::max(high, positions.back());
            normals.push_back(mirrored(part.mesh.normals[i]));
            uvs.emplace_back(uv.x, 1 - uv.y);
            // glTF takes vertex colours as linear light, so screen values are raised to 2.2: 128
            // of 255 becomes about 0.22, or 14,386 of 65,535. Alpha is written as full, whatever
            // the colour's own is.
            colors.emplace_back(glm::pow(Vector4(color.r, color.g, color.b, 255) / 255.0f, Vector4(2.2f)) * 65535.0f);
            bones.emplace_back(weight.bones[0], weight.weights[1] > 0 ? weight.bones[1] : 0, 0, 0);
            weights.emplace_back(weight.weights[0], weight.weights[1], 0, 0);
        }
        // Indices shrink to 16 bits here, so a part has to keep under 65,536 vertices.
        std::vector<std::uint16_t> corners(part.mesh.indices.begin(), part.mesh.indices.end());
        // Mirroring turns each triangle inside out; swapping two of its corners turns it back.
        for (std::size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i + 1], corners[i + 2]);

        tinygltf::Mesh& mesh = file_.meshes.emplace_back();
        mesh.name = name;
        tinygltf::Primitive& triangles = mesh.primitives.emplace_back();
        triangles.mode = TINYGLTF_MODE_TRIANGLES;
        triangles.indices = store(corners, TINYGLTF_TYPE_SCALAR, shorts);
        triangles.attributes["POSITION"] = store(positions, TINYGLTF_TYPE_VEC3);
        // The bounds belong to the accessor stored last, so they must be set before the next
        // store(). glTF requires them for positions.
        file_.accessors.back().minValues = {low.x, low.y, low.z};
        file_.accessors.back().maxValues = {high.x, high.y, high.z};
        triangles.attributes["NORMAL"] = store(normals, TINYGLTF_TYPE_VEC3);
        triangles.attributes["TEXCOORD_0"] = store(uvs, TINYGLTF_TYPE_VEC2);
        triangles.attributes["COLOR_0"] = store(colors, TINYGLTF_TYPE_VEC4, shorts);
        file_.accessors.back().normalized = true;
        triangles.attributes["JOINTS_0"] = store(bones, TINYGLTF_TYPE_VEC4, shorts);
        triangles.attributes["WEIGHTS_0"] = store(weights, TINYGLTF_TYPE_VEC4);
        const int node = nodeAt(name);
        // Both are number 0 because a writer takes a single part; the skin itself is added by the
        // next call.
        file_.nodes[node].mesh = file_.nodes[node].skin = 0;
        addSkin(part.bonesNeeded());
    }

    // Samples the motion at 49 even moments with both ends, so the walk of 0.9 seconds gets a key
    // every 0.01875 seconds. All channels share one list of times. The bones of the face get no
    // channel.
    void addMotion(const Motion& motion) {
        constexpr int steps = 48;
        tinygltf::Animation& clip = file_.animations.emplace_back();
        clip.name = motion.name;
        clip.extras = tinygltf::Value(tinygltf::Value::Object{{"loop", tinygltf::Value(motion.loops)}});
        auto keys = [](auto at) {
            std::vector<decltype(at(0.0f))> values;
            for (int i = 0; i <= steps; ++i) values.push_back(at(float(i) / steps));
            return values;
        };
        const int times = store(keys([&](float part) { return part * motion.seconds; }), TINYGLTF_TYPE_SCALAR);
        file_.accessors.back().minValues = {0};
        file_.accessors.back().maxValues = {motion.seconds};
        auto addChannel = [&](int bone, const char* moves, int values) {
            tinygltf::AnimationChannel& channel = clip.channels.emplace_back();
            channel.sampler = int(clip.samplers.size()), channel.target_node = nodeAt(pathOf(bone)),
            channel.target_path = moves;
            clip.samplers.emplace_back().input = times;
            clip.samplers.back().output = values;
        };
        // An animated translation replaces the node's own, so the hips' resting place has to be in
        // it.
        auto risen = [&](float part) { return mirrored(joints[hips].position + Vector3(0, motion.rise(part), 0)); };
        addChannel(hips, "translation", store(keys(risen), TINYGLTF_TYPE_VEC3));
        for (int bone = 0; bone < firstOfFace; ++bone) {
            auto turned = [&](float part) {
                const Quaternion turn = fromEulerAngles(motion.turn(Bone(bone), part));
                // Mirroring z reverses turns about x and y and keeps those about z.
                return Vector4(-turn.x, -turn.y, turn.z, turn.w);
            };
            addChannel(bone, "rotation", store(keys(turned), TINYGLTF_TYPE_VEC4));
        }
    }

    std::string bytes() const {
        std::ostringstream stream;
        if (!tinygltf::TinyGLTF().WriteGltfSceneToStream(&file_, stream, false, true))
            throw Error("a model can't be written");
        return stream.str();
    }

private:
    /// Made when it is first asked for, with those above it.
    int nodeAt(const std::string& path) {
        if (nodes_.contains(path)) return nodes_[path];
        const std::size_t slash = path.rfind('/');
        // The parent comes first, as making it adds nodes and so changes the size read next. For
        // hips/chest in an empty file the hips take 0 and the chest 1.
        const int parent = slash == path.npos ? -1 : nodeAt(path.substr(0, slash)), node = int(file_.nodes.size());
        (parent < 0 ? file_.scenes[0].nodes : file_.nodes[parent].children).push_back(node);
        file_.nodes.emplace_back().name = path.substr(slash + 1);
        return nodes_[path] = node;
    }

    // Lists the joints in the order of the bone numbers, which the vertices' indices rely on.
    // Bones rest without rotation, so undoing the rest pose is just a shift back by the bone's
    // place.
    void addSkin(int bones) {
        tinygltf::Skin& skin = file_.skins.emplace_back();
        std::vector<Matrix> bindPoses;
        for (int bone = 0; bone < bones; ++bone) {
            skin.joints.push_back(nodeAt(pathOf(bone)));
            bindPoses.push_back(glm::translate(Matrix(1), -mirrored(joints[bone].position)));
        }
        skin.inverseBindMatrices = store(bindPoses, TINYGLTF_TYPE_MAT4);
    }

    // Copies the entries as they lie in memory, so T must match the given type and numbers without
    // padding.
    template <class T>
    int store(const std::vector<T>& entries, int type, int numbers = floats) {
        std::vector<unsigned char>& data = file_.buffers[0].data;
        // Starts each list at a multiple of 4 bytes: after 18 bytes the next one starts at 20.
        data.resize((data.size() + 3) / 4 * 4);
        tinygltf::BufferView& view = file_.bufferViews.emplace_back();
        view.buffer = 0, view.byteOffset = data.size(), view.byteLength = entries.size() * sizeof(T);
        const auto* first = reinterpret_cast<const unsigned char*>(entries.data());
        data.insert(data.end(), first, first + view.byteLength);
        tinygltf::Accessor& list = file_.accessors.emplace_back();
        list.bufferView = int(file_.bufferViews.size()) - 1;
        list.type = type, list.componentType = numbers, list.count = entries.size();
        return int(file_.accessors.size()) - 1;
    }

    tinygltf::Model file_;
    std::map<std::string, int> nodes_;  // by their paths
};

}  // namespace

std::string skeletonFile() {
    Writer writer;
    for (const Motion& motion : motions()) writer.addMotion(motion);
    return writer.bytes();
}

std::string partFile(const std::string& name, const Sculpture& part) {
    Writer writer;
    writer.addPart(name, part);
    return writer.bytes();
}

}  // namespace dorvo::girl
