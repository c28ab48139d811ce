/*
 * Holds triangles with their skin and blend shapes, and cuts from the whole the smaller vertex
 * list with which each of several sub-meshes is drawn. Versions tie the parts together: a change
 * gives the geometry a new one, and bounds and pieces are worked out again when theirs is older.
 * The triangles have a version apart, so that moving vertices alone doesn't cost a new cutting.
 */
#include "engine/drawing/Mesh.h"

#include <glm/geometric.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// The chosen entries of a list that has one for each vertex; none of any other.
template <class T>
void pick(const std::vector<T>& all, const std::vector<std::uint32_t>& chosen, std::size_t vertexCount,
          std::vector<T>& some) {
    // A list such as the normals has one entry for each vertex or counts as missing, and then
    // stays empty in the result.
    some.resize(all.size() == vertexCount ? chosen.size() : 0);
    for (std::size_t i = 0; i < some.size(); ++i) some[i] = all[chosen[i]];
}

/// The vertices that triangles use, in the order of their first use. The triangles count those from then on.
std::vector<std::uint32_t> renumber(std::vector<std::uint32_t>& indices, std::uint32_t base, std::size_t vertexCount) {
    // With base 10 the corners 5, 3, 5 become 0, 1, 0, with origins 15 and 13. Base and corner
    // together must lie below the vertex count, which isn't tested here.
    constexpr std::uint32_t unused = UINT32_MAX;
    std::vector<std::uint32_t> origins, places(vertexCount, unused);
    for (std::uint32_t& index : indices) {
        std::uint32_t& place = places[base + index];
        if (place == unused) place = static_cast<std::uint32_t>(origins.size()), origins.push_back(base + index);
        index = place;
    }
    return origins;
}

void pickVertices(const VertexList& from, const std::vector<std::uint32_t>& origins, VertexList& to) {
    std::size_t count = from.vertices.size();
    pick(from.vertices, origins, count, to.vertices);
    pick(from.normals, origins, count, to.normals);
    pick(from.tangents, origins, count, to.tangents);
    pick(from.secondUvs, origins, count, to.secondUvs);
}

}  // namespace

Ref<Mesh> Mesh::plane() {
    VertexList floor;
    floor.addQuad({Vertex{{-5, 0, -5}, {}, {0, 0}}, Vertex{{-5, 0, 5}, {}, {0, 1}}, Vertex{{5, 0, 5}, {}, {1, 1}},
                   Vertex{{5, 0, -5}, {}, {1, 0}}});
    floor.normals.assign(4, {0, 1, 0});
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setName("Plane");
    mesh->setGeometry(std::move(floor));
    return mesh;
}

Ref<Mesh> Mesh::combine(const std::vector<Instance>& instances) {
    VertexList all;
    std::vector<SubMesh> subMeshes;
    Skin skin;
    for (const auto& [mesh, number] : instances) {
        if (number >= mesh->subMeshes_.size()) throw ArgumentError(mesh->name() + " has no such sub-mesh");
        SubMesh subMesh = mesh->subMeshes_[number];
        // Only the vertices this sub-mesh uses are brought along, and its corners then count from
        // 0, so the place that `append` returns becomes their base.
        std::vector<std::uint32_t> origins = renumber(subMesh.indices, subMesh.baseVertex, mesh->vertexCount());
        VertexList own;
        pickVertices(mesh->geometry_, origins, own);
        subMesh.baseVertex = all.append(own);

        // Empty weights stand in for earlier vertices without a skin, so that weights and vertices
        // keep in step.
        skin.weights.resize(subMesh.baseVertex);
        std::vector<BoneWeight> weights;
        pick(mesh->skin_.weights, origins, mesh->vertexCount(), weights);
        for (BoneWeight weight : weights) {
            // Behind 2 bones of earlier meshes, bone 1 becomes 3. The bind poses must therefore be
            // added only after this loop.
            for (std::uint32_t& bone : weight.bones) bone += static_cast<std::uint32_t>(skin.bindPoses.size());
            skin.weights.push_back(weight);
        }
        skin.bindPoses.insert(skin.bindPoses.end(), mesh->skin_.bindPoses.begin(), mesh->skin_.bindPoses.end());
        subMeshes.push_back(std::move(subMesh));
    }
    skin.weights.resize(all.vertices.size());
    Ref<Mesh> combined = create<Mesh>();
    combined->setGeometry(std::move(all), std::move(subMeshes));
    combined->setSkin(std::move(skin));
    return combined;
}

void Mesh::setGeometry(VertexList geometry) {
    geometry_ = std::move(geometry);
    geometry_.changed();
    trianglesAsOf_ = geometry_.version;
    subMeshes_ = {{geometry_.indices}};
    pieces_.clear();
}

void Mesh::setGeometry(VertexList vertices, std::vector<SubMesh> subMeshes) {
    vertices.indices.clear();
    for (const SubMesh& subMesh : subMeshes) {
        if (subMesh.indices.size() % 3 != 0) throw ArgumentError("a triangle has three corners");
        for (std::size_t index : subMesh.indices) {
            // A throw here leaves the mesh as it was, since only the list handed in has been
            // touched.
            if (index + subMesh.baseVertex >= vertices.vertices.size())
                throw ArgumentError("a triangle has a corner that its mesh lacks");
            vertices.indices.push_back(static_cast<std::uint32_t>(index + subMesh.baseVertex));
        }
    }
    // Comes first, because it puts down a single sub-mesh, which the next line replaces.
    setGeometry(std::move(vertices));
    subMeshes_ = std::move(subMeshes);
}

// The pieces keep their corners and origins, which hold only while the number of vertices stays
// the same.
void Mesh::reshape(const std::function<void(VertexList&)>& change) {
    change(geometry_);
    geometry_.changed();
}

void Mesh::copyGeometry(const Mesh& other) {
    // A copy takes over the version too, so equal versions mean equal geometry.
    if (geometry_.version == other.geometry_.version) return;
    const VertexList& from = other.geometry_;
    geometry_.vertices = from.vertices, geometry_.normals = from.normals, geometry_.tangents = from.tangents;
    geometry_.secondUvs = from.secondUvs, geometry_.version = from.version;
    // The same triangles as before: a mesh that was only reshaped costs no new cutting.
    if (std::exchange(trianglesAsOf_, other.trianglesAsOf_) == other.trianglesAsOf_) return;
    geometry_.indices = from.indices;
    subMeshes_ = other.subMeshes_;
    pieces_.clear();
}

void Mesh::cutPieces() const {
    for (const SubMesh& subMesh : subMeshes_) {
        Piece& piece = pieces_.emplace_back();
        piece.list.indices = subMesh.indices;
        piece.origins = renumber(piece.list.indices, subMesh.baseVertex, vertexCount());
    }
}

const VertexList& Mesh::piece(std::size_t subMesh) const {
    if (subMeshes_.size() == 1) return geometry_;
    if (pieces_.empty()) cutPieces();
    Piece& piece = pieces_.at(subMesh);
    // A piece starts at 0, and its vertices are picked when the version has moved on; its corners
    // stay.
    if (std::exchange(piece.asOf, geometry_.version) != geometry_.version) {
        pickVertices(geometry_, piece.origins, piece.list);
        piece.list.changed();
    }
    return piece.list;
}

// Half the diagonal of the box around all vertices: from -5, 0, -5 to 5, 0, 5 that makes about
// 7.07. Without vertices it is a point at the origin.
const BoundingSphere& Mesh::bounds() const {
    if (std::exchange(boundsAsOf_, geometry_.version) == geometry_.version) return bounds_;
    Vector3 low = geometry_.vertices.empty() ? Vector3(0) : geometry_.vertices.front().position, high = low;
    for (const Vertex& vertex : geometry_.vertices)
        low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    return bounds_ = {(low + high) / 2.0f, glm::distance(low, high) / 2};
}

// Counts as a change although no vertex moves, so that whoever compares versions notices the new
// skin.
void Mesh::setSkin(Skin skin) {
    skin_ = std::move(skin);
    geometry_.changed();
}

void Mesh::setBlendShapes(std::vector<BlendShape> shapes) {
    blendShapes_ = std::move(shapes);
    geometry_.changed();
}

void Mesh::describe(ClassOf<Mesh>& it) {
    it.extends<Asset>();
    it.property("vertexCount", +[](Mesh& self) { return int(self.vertexCount()); });
    it.property("subMeshCount", +[](Mesh& self) { return int(self.subMeshes().size()); });
    it.property("blendShapeCount", +[](Mesh& self) { return int(self.blendShapes().size()); });
}
DORVO_CLASS(Mesh);

}  // namespace dorvo
