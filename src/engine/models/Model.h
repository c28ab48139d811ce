#pragma once
#include <optional>

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Picture.h"
#include "engine/models/SkeletonClip.h"

namespace dorvo {

class SceneObject;

/// What a model's file holds, in the engine's coordinates. Plain data: a worker reads it, and the main thread makes
/// assets of it. All numbers that refer to something are valid, or -1 for none.
struct Model {
    struct Node {
        std::string name;  // no sibling has the same
        int parent = -1;   // it stands before its children
        Vector3 position{0}, scale{1};
        Quaternion rotation{1, 0, 0, 0};
        int shape = -1;
        std::vector<int> bones;  // nodes, one for each bind pose
        std::vector<glm::mat4> bindPoses;
        std::vector<float> blendShapeWeights;  // from 0 to 100
    };
    struct Shape {
        std::string name;
        VertexList vertices;
        std::vector<SubMesh> subMeshes;
        std::vector<int> looks;  // one for each sub-mesh
        std::vector<BoneWeight> weights;
        std::vector<BlendShape> blendShapes;
    };
    struct Look {
        std::string name;
        Color color;
        int image = -1;
        Vector4 scaleOffset{1, 1, 0, 0};  // of that
        bool isSeeThrough = false, isTwoSided = false;
    };
    struct Image {
        Picture picture;
        bool repeats, isSmooth;
    };
    struct Clip {
        std::string name;
        bool loops = true;
        std::vector<BoneChannel> channels;
    };

    std::vector<Node> nodes;
    std::vector<Shape> shapes;
    std::vector<Look> looks;
    std::vector<Image> images;
    std::vector<Clip> clips;

    /// The names from the top down, joined by "/".
    std::string pathOf(int node) const;

    /// All nodes below one object, with their renderers. Its animator has a state for each clip, and plays the first.
    Ref<SceneObject> makeTemplate() const;
    // Each fails with a `FormatError` when there is none.
    Ref<Mesh> makeFirstMesh() const;
    Ref<AnimationClip> makeFirstClip() const;
};

}  // namespace dorvo
