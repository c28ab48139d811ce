// What a step of the physics costs, by how many roles touch and by how much there is that nobody touches.
#include "engine/physics/Contacts.h"

#include <benchmark/benchmark.h>

#include "engine/drawing/Mesh.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"

using namespace dorvo;

namespace {

class Listener : public Component, public ContactListener {
public:
    static void describe(ClassOf<Listener>& it) { it.extends<Component>(); }
    void onCollision(Phase, const Ref<Collision>&) override { ++told; }
    void onTrigger(Phase, const Ref<Collider>&) override { ++told; }

    static inline std::int64_t told = 0;
};

void addRole(Vector3 place) {
    Ref<SceneObject> role = SceneObject::make();
    role->transform().setPosition(place);
    role->add<CapsuleCollider>();
    role->add<Listener>();
}

void step(benchmark::State& bench) {
    Contacts::step();
    Listener::told = 0;
    for (auto _ : bench) Contacts::step();
    bench.counters["contacts"] = double(Listener::told) / bench.iterations();
    if (Listener::told > 0)
        bench.counters["time for each"] =
            benchmark::Counter(double(Listener::told), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    World::clearScene();
}

/// So many roles on one spot.
void crowd(benchmark::State& bench) {
    for (int i = 0; i < bench.range(0); ++i) addRole({i % 15 * 0.01f, 0, i / 15 * 0.01f});
    step(bench);
}

/// A hundred roles apart from each other, in a town of so many houses that none of them touches.
void town(benchmark::State& bench) {
    Ref<Mesh> house = create<Mesh>();
    VertexList walls;
    for (float x = 0; x < 20; ++x)
        walls.addQuad({Vertex{{x, 0, 0}}, Vertex{{x, 1, 0}}, Vertex{{x, 1, 9}}, Vertex{{x, 0, 9}}});
    house->setGeometry(walls);
    for (int i = 0; i < 100; ++i) addRole({i % 10 * 40 - 5, 0, i / 10 * 40 - 5});
    for (int i = 0; i < bench.range(0); ++i) {
        Ref<MeshCollider> one = SceneObject::make()->add<MeshCollider>();
        one->transform().setPosition({i % 50 * 40, 0, i / 50 * 40});
        one->sharedMesh = house;
    }
    step(bench);
}

BENCHMARK(crowd)->Arg(50)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond);
BENCHMARK(town)->Arg(0)->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int count, char** arguments) {
    registerEngineClasses();
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    World::end();
}
