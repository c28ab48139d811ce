/*
 * Builds a binary tree of boxes over a mesh's triangles and walks it without recursion. The
 * constructor gathers the triangles, then addNode reorders them in place while it splits them, so
 * that each node owns one unbroken range. Nodes lie in depth-first order, which lets search run
 * forward through one array and jump over whatever a refused box holds.
 */
#include "engine/physics/FacetTree.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <span>

#include "engine/drawing/VertexList.h"
#include "engine/object/Finite.h"

namespace dorvo {
namespace {

constexpr std::size_t mostInLeaf = 4;

FacetTree::Box boxAround(std::span<const Facet> triangles) {
    FacetTree::Box box{triangles[0].corners[0], triangles[0].corners[0]};
    for (const Facet& triangle : triangles)
        for (Vector3 corner : triangle.corners) box = {glm::min(box.lowest, corner), glm::max(box.highest, corner)};
    return box;
}

int longestAxis(Vector3 size) { return size.x >= std::max(size.y, size.z) ? 0 : size.y >= size.z ? 1 : 2; }

}  // namespace

FacetTree::FacetTree(const VertexList& mesh) {
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        auto corner = [&](std::size_t which) { return mesh.vertices.at(mesh.indices[i + which]).position; };
        Vector3 a = corner(0), b = corner(1), c = corner(2), across = glm::cross(b - a, c - a);
        // The cross product is zero for corners on one line and not finite for corners that
        // aren't; neither gives a plane to hit.
        if (isFinite(across) && across != Vector3(0)) triangles_.push_back({{a, b, c}});
    }
    if (!triangles_.empty()) addNode(0, triangles_.size());
}

void FacetTree::addNode(std::size_t first, std::size_t count) {
    std::span<Facet> own = std::span(triangles_).subspan(first, count);
    // Kept as an index, since the calls below push more nodes and may move the whole array.
    std::size_t index = nodes_.size(), half = count / 2;
    Box box = boxAround(own);
    // A count of 0 marks a node with halves, so that search visits triangles in leaves only.
    nodes_.push_back({box, first, count <= mostInLeaf ? count : 0});
    if (count > mostInLeaf) {
        int axis = longestAxis(box.highest - box.lowest);
        // Sums of three corners order the triangles as their centers would. Only the middle has to
        // be right: 5 triangles become 2 and 3.
        std::ranges::nth_element(own, own.begin() + static_cast<std::ptrdiff_t>(half), {}, [&](const Facet& one) {
            return one.corners[0][axis] + one.corners[1][axis] + one.corners[2][axis];
        });
        addNode(first, half);
        addNode(first + half, count - half);
    }
    // With 10 triangles the first half is node 1, its own halves are 2 and 3, and its next is 4.
    nodes_[index].next = nodes_.size();
}

void FacetTree::search(const std::function<bool(const Box&)>& wanted,
                       const std::function<void(const Facet&)>& visit) const {
    for (std::size_t index = 0; index < nodes_.size();) {
        const Node& node = nodes_[index];
        if (!wanted(node.box)) {
            index = node.next;
            continue;
        }
        for (const Facet& triangle : std::span(triangles_).subspan(node.first, node.count)) visit(triangle);
        ++index;
    }
}

}  // namespace dorvo
