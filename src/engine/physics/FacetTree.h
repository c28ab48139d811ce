#pragma once
#include <functional>
#include <vector>

#include "engine/physics/Shape.h"

namespace dorvo {

class VertexList;

/// The triangles of a mesh in boxes within boxes, so that a search looks at few of them.
class FacetTree {
public:
    FacetTree() = default;
    /// Those without an area are left out.
    explicit FacetTree(const VertexList& mesh);

    struct Box {
        Vector3 lowest{0}, highest{0};
    };
    Box bounds() const { return nodes_.empty() ? Box() : nodes_.front().box; }
    const std::vector<Facet>& triangles() const { return triangles_; }
    /// Visits those all of whose boxes are wanted.
    void search(const std::function<bool(const Box&)>& wanted, const std::function<void(const Facet&)>& visit) const;

private:
    /// Its two halves follow it; one without them has triangles.
    struct Node {
        Box box;
        std::size_t first = 0, count = 0;  // its own triangles
        std::size_t next = 0;              // the node after all that is within it
    };
    void addNode(std::size_t first, std::size_t count);

    std::vector<Facet> triangles_;
    std::vector<Node> nodes_;
};

}  // namespace dorvo
