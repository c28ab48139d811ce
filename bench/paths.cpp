// A frame in which 200 roles walk between 64 pillars, beside one in which they are only moved.
#include <benchmark/benchmark.h>

#include "../tools/packing/Graphs.h"
#include "engine/paths/PathGraph.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "scene/paths/DorvoPathFollowControl.h"
#include "scene/paths/PathFollowerFix.h"

using namespace dorvo;

namespace {

// Builds a floor with 64 pillars, computes a path graph from their shapes and sets 200 roles on
// it. Both benchmarks make a fresh town for each run, and the fixed seed gives them the same
// starting places. One shifts the roles by hand, the other lets them find their way, so the
// difference is the cost of following paths. The blocks must stand before the graph is made, and
// the roles come after it, so they are no obstacles in it.
struct Town {
    Town() {
        Clock::setStep(1 / 30.0);
        Random::seed(1);
        // The box is 1 high around y = -0.5, so its upper side lies at 0, where the roles and
        // pillars stand.
        block({0, -0.5f, 0}, {100, 1, 100});
        // Eight rows of eight, 12 apart, from -42 to 42. Pillar 10 is in column 2 of row 1 and
        // stands at x = -18, z = -30.
        for (int i = 0; i < 64; ++i) block({i % 8 * 12 - 42, 2, i / 8 * 12 - 42}, {2, 4, 2});
        SceneObject::make()->add<PathGraph>()->load(packing::graph(solids).write());
        for (int i = 0; i < 200; ++i) {
            Ref<SceneObject> role = SceneObject::make();
            // All start on the line z = 0, which runs between the pillar rows at -6 and 6, so none
            // begins inside a pillar.
            role->transform().setPosition({Random::between(-45, 45), 0, 0});
            role->add<CapsuleCollider>()->setCenter({0, 1, 0});
            roles.push_back(role->add<DorvoPathFollowControl>());
        }
        World::frame();
    }
    ~Town() { World::clearScene(); }

    void block(Vector3 position, Vector3 size) {
        Ref<BoxCollider> box = SceneObject::make()->add<BoxCollider>();
        box->transform().setPosition(position);
        box->setSize(size);
        // Taken last, when position and size are set.
        solids.shapes.push_back(box->shape());
    }

    packing::Solids solids;
    std::vector<Ref<DorvoPathFollowControl>> roles;
};

void onlyMoved(benchmark::State& bench) {
    Town town;
    for (const auto& role : town.roles) role->stopMoveByJoystick();
    for (auto _ : bench) {
        // At 30 frames a second, 0.1 a frame makes a speed of 3.
        for (const auto& role : town.roles) role->setPosition(role->getPosition() + Vector3(0, 0, 0.1f));
        World::frame();
    }
}

/// The argument is their gravity: with it each looks for the floor among the colliders of the town.
void walking(benchmark::State& bench) {
    Town town;
    auto send = [](DorvoPathFollowControl& role) {
        role.moveToPos({Random::between(-45, 45), 0, Random::between(-45, 45)});
    };
    for (const auto& role : town.roles) {
        role->setMaxSpeed(5);
        role->setPathFollowerFixGravy({0, -bench.range(0), 0});
        send(*role);
    }
    // Whoever has arrived is sent off again, so that the roles don't come to rest one by one and
    // make later frames cheaper. Choosing the new goal is part of the measured time.
    for (auto _ : bench) {
        World::frame();
        for (const auto& role : town.roles)
            if (role->getPathFollowerFixScript()->hasArrived()) send(*role);
    }
}

}  // namespace

BENCHMARK(onlyMoved)->Unit(benchmark::kMicrosecond);
BENCHMARK(walking)->Arg(0)->Arg(10)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
