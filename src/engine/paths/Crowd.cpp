#include "engine/paths/Crowd.h"

#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <new>

namespace dorvo {
namespace {

constexpr int groupSize = 64;
constexpr float largestRadius = 0.5f;  // the library lays out its grid of neighbours by it

/// Without a height it meets nobody, and without inertia it isn't carried beyond a corner.
constexpr dtCrowdAgentParams bodiless{
    .radius = 0.001f, .height = 0, .maxAcceleration = 1e9f, .collisionQueryRange = 0.001f};

/// The library passes over an agent that is in this state.
constexpr unsigned char standing = DT_CROWDAGENT_STATE_INVALID;

}  // namespace

Crowd::Crowd(dtNavMesh& mesh) : mesh_(mesh) {}
Crowd::~Crowd() = default;

dtCrowd& Crowd::addGroup() {
    auto group = std::make_unique<dtCrowd>();
    if (!group->init(groupSize, largestRadius, &mesh_)) throw std::bad_alloc();
    return *groups_.emplace_back(std::move(group));
}

void Crowd::step() {
    for (dtCrowd* group : stridingGroups_) group->update(1, nullptr);  // so a speed is the length of a stride
    for (dtCrowdAgent* agent : striding_) agent->state = standing;
    stridingGroups_.clear();
    striding_.clear();
}

Crowd::Member::Member(Crowd& crowd) : crowd_(crowd) {
    constexpr float anywhere[3] = {};  // its corridor will say where it is
    for (std::size_t i = 0; index_ < 0; ++i) {
        group_ = i < crowd.groups_.size() ? crowd.groups_[i].get() : &crowd.addGroup();
        index_ = group_->addAgent(anywhere, &bodiless);
    }
    agent_ = group_->getEditableAgent(index_);
    agent_->state = standing;
}

Crowd::Member::~Member() { group_->removeAgent(index_); }

void Crowd::Member::stride(float length, float shortcutRange) {
    agent_->state = DT_CROWDAGENT_STATE_WALKING;
    agent_->params.maxSpeed = length;
    agent_->params.pathOptimizationRange = shortcutRange;
    agent_->params.updateFlags = shortcutRange > 0 ? DT_CROWD_OPTIMIZE_VIS : 0;
    crowd_.striding_.push_back(agent_);
    if (std::ranges::count(crowd_.stridingGroups_, group_) == 0) crowd_.stridingGroups_.push_back(group_);
}

}  // namespace dorvo
