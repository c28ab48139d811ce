#pragma once
#include <memory>
#include <vector>

class dtCrowd;
class dtNavMesh;
struct dtCrowdAgent;

namespace dorvo {

/// All who walk on one ground, however many. The library's crowd steers them and keeps them on it. They have no
/// bodies: none pushes another aside, so fifty can get to one point, and none can block a door.
class Crowd {
public:
    explicit Crowd(dtNavMesh& mesh);
    ~Crowd();

    /// One of them, for as long as this lives. It stands until it is told to stride.
    class Member {
    public:
        explicit Member(Crowd& crowd);
        Member(const Member&) = delete;
        ~Member();

        dtCrowdAgent& agent() const { return *agent_; }
        /// In the next step it goes so far towards the next corner of its corridor. Where it sees as far as
        /// `shortcutRange` towards the corner after that, its corridor is straightened.
        void stride(float length, float shortcutRange);

    private:
        Crowd& crowd_;
        dtCrowd* group_ = nullptr;
        int index_ = -1;
        dtCrowdAgent* agent_;
    };

    /// Makes the strides that were asked for.
    void step();

private:
    dtCrowd& addGroup();

    dtNavMesh& mesh_;
    std::vector<std::unique_ptr<dtCrowd>> groups_;  // one of the library's can't grow
    std::vector<dtCrowdAgent*> striding_;
    std::vector<dtCrowd*> stridingGroups_;
};

}  // namespace dorvo
