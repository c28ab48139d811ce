// Overlaps, the steps of the physics, and the character controller.
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <span>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Collision.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/FixedStep.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Things.h"

namespace dorvo {
namespace {

using testing::block, testing::isAt, testing::placed;

Shape sphere(Vector3 center, float radius) { return {center, {}, radius}; }
// The axis runs from center - half to center + half with a radius of 0.5 around it, so a half of
// (0, 0.5, 0) gives a capsule 2 high whose lowest point lies 1 below its center.
Shape capsule(Vector3 center, Vector3 half) { return {center, {half}, 0.5f}; }
Shape box(Vector3 center, Vector3 halves) {
    return {center, {Vector3(halves.x, 0, 0), Vector3(0, halves.y, 0), Vector3(0, 0, halves.z)}};
}

TEST(ContactTest, EveryPairOfShapesIsPushedApartTheShortWay) {
    Shape floor = box({0, -0.5f, 0}, {500, 0.5f, 500});
    // The normal is the way a must move to leave b, so swapping the two turns it round, as in the
    // floor's view. For the spheres the centers are 1.5 apart and the radii add up to 2, which
    // leaves a depth of 0.5 along (0.9, 1.2) / 1.5. At the edge the nearest point of the box is
    // (1, 1, 0.5), 0.5 from the center of a sphere of 0.6. Past the corner the distance is the
    // root of 0.75, about 0.87, which is more than 0.8 although the extents overlap on each axis.
    // A depth of 0 stands for no overlap.
    struct Case {
        const char* name;
        Shape a, b;
        float depth;
        Vector3 normal;
    } cases[] = {
        {"spheres", sphere({0.9f, 1.2f, 0}, 1), sphere({0, 0, 0}, 1), 0.5f, {0.6f, 0.8f, 0}},
        {"far out on a floor", capsule({480, 0.9f, -300}, {0, 0.5f, 0}), floor, 0.1f, {0, 1, 0}},
        {"the floor's view", floor, sphere({100, 0.8f, 7}, 1), 0.2f, {0, -1, 0}},
        {"an edge", sphere({1.3f, 1.4f, 0.5f}, 0.6f), box({0, 0, 0}, {1, 1, 1}), 0.1f, {0.6f, 0.8f, 0}},
        {"crossed capsules", capsule({1, 2, 0.7f}, {0, 3, 0}), capsule({0, 0, 0}, {3, 0, 0}), 0.3f, {0, 0, 1}},
        {"boxes", box({0, 1.75f, 0}, {1, 1, 1}), box({0, 0, 0}, {1, 1, 1}), 0.25f, {0, 1, 0}},
        {"past a corner", sphere({1.5f, 1.5f, 1.5f}, 0.8f), box({0, 0, 0}, {1, 1, 1}), 0, {}},
        {"above the floor", capsule({3, 1.01f, 0}, {0, 0.5f, 0}), floor, 0, {}},
    };
    for (const Case& one : cases) {
        std::optional<Overlap> found = overlap(one.a, one.b);
        ASSERT_EQ(found.has_value(), one.depth > 0) << one.name;
        if (!found) continue;
        EXPECT_NEAR(found->depth, one.depth, 0.005) << one.name;
        EXPECT_TRUE(isAt(found->normal, one.normal, 0.03f)) << one.name;
    }
    // Equal centers give no direction to push along, so only the overlap itself is asked for, not
    // its normal.
    EXPECT_TRUE(overlap(sphere({0, 0, 0}, 1), sphere({0, 0, 0}, 1)));
    // This sphere lies wholly within the floor, which reaches from y = -1 to 0, so it touches none
    // of the faces and must still be found.
    EXPECT_TRUE(overlap(sphere({5, -0.5f, 0}, 0.1f), floor));
}

// Writes down what the physics tells a component: the length of each fixed step it takes part in,
// and each contact or trigger as a short word in the order heard.
class Probe : public Component, public ContactListener {
public:
    static void describe(ClassOf<Probe>& it) { it.extends<Component>(); }
    void onStart() override { FixedStep::listen(this, &Probe::step); }
    void step() { deltas.push_back(Clock::delta()); }
    void onCollision(Phase phase, const Ref<Collision>& collision) override { note("hit", phase, collision->collider); }
    void onTrigger(Phase phase, const Ref<Collider>& other) override { note("in", phase, other); }
    // A word is the kind, a sign and the other's name, as in "hit+wall ". The sign is picked by
    // the number of the phase, so the order of Phase matters: 0 begins, 1 goes on, 2 ends. A
    // collider that was destroyed meanwhile has no name left to ask for and is written as "gone".
    void note(const char* kind, Phase phase, const Ref<Collider>& other) {
        heard += kind + std::string(1, "+=-"[int(phase)]) + (other ? other->sceneObject().name() : "gone") + " ";
    }

    std::vector<double> deltas;
    std::string heard;
};

TEST(ContactTest, StepsKeepTheirOwnPace) {
    Clock::setStep(1 / 30.0);
    Ref<Probe> probe = placed<Probe>("probe");
    // 30 frames of 1/30 s make one second, which holds 50 steps of 0.02 s. Clock::delta() gives
    // the length of the step inside a step and that of the frame outside.
    for (int i = 0; i < 30; ++i) World::frame();
    EXPECT_EQ(probe->deltas, std::vector(50, 0.02));
    EXPECT_DOUBLE_EQ(Clock::delta(), 1 / 30.0);
    EXPECT_DOUBLE_EQ(Clock::fixedTime(), 1);
    // An hour would be 180000 steps of 0.02 s. One frame must not try to catch up with them all,
    // so fewer than 100 may run.
    Clock::skip(3600);
    World::frame();
    EXPECT_LT(std::exchange(probe->deltas, {}).size(), 100u);
    probe->setEnabled(false);
    World::frame();
    EXPECT_TRUE(probe->deltas.empty());
}

TEST(ContactTest, BothHearOfAContactFromItsBeginningToItsEnd) {
    // With frames as long as a fixed step each frame makes one step, so each height below gives at
    // most one phase.
    Clock::setStep(Clock::fixedStep);
    Ref<SphereCollider> ball = placed<SphereCollider>("ball", {0, 5, 0});
    Ref<BoxCollider> wall = block("wall", {0, 0, 0}, {2, 2, 2});
    Ref<Probe> a = ball->sceneObject().add<Probe>(), b = wall->sceneObject().add<Probe>();
    // The top of the wall is at y = 1. The ball is clear of it at 5, touches at 1.4, still touches
    // at 1.2 and has left at 1.6; the second frame at 1.6 must add nothing.
    for (float height : {5.0f, 1.4f, 1.2f, 1.6f, 1.6f}) ball->transform().setPosition({0, height, 0}), World::frame();
    EXPECT_EQ(a->heard, "hit+wall hit=wall hit-wall ");
    EXPECT_EQ(std::exchange(b->heard, {}), "hit+ball hit=ball hit-ball ");

    ball->isTrigger = true;
    ball->transform().setPosition({0, 0, 0});
    World::frame();
    // The probe on the ball goes with it, so only the wall's can tell of the end. Two frames
    // follow to show that the end is told once and not repeated.
    ball->sceneObject().destroyNow();
    World::frame();
    World::frame();
    EXPECT_EQ(b->heard, "in+ball in-gone ");
}

// Compares what the probes hear with a plain test of each pair by overlap(), over three random
// arrangements. The seed is fixed, so a failure can be repeated.
TEST(ContactTest, EachListenerHearsOfAllThatOverlapsItAndOfNothingElse) {
    Clock::setStep(Clock::fixedStep);
    Random::seed(4);
    auto anywhere = [] { return Vector3{Random::between(-9, 9), Random::between(-1, 1), Random::between(-9, 9)}; };
    std::vector<Ref<Collider>> colliders{block("floor", {0, -1, 0}, {500, 0.2f, 500})};
    for (int i = 0; i < 90; ++i) {
        std::string name = std::to_string(i);
        // Odd numbers are spheres and even ones boxes, while each third collider listens, so both
        // shapes are found among the listeners. The floor has no probe but counts as something to
        // be heard of.
        colliders.push_back(i % 2 ? Ref<Collider>(placed<SphereCollider>(name)) : block(name, {}, {1, 3, 0.5f}));
        if (i % 3 == 0) colliders.back()->sceneObject().add<Probe>();
    }
    for (int step = 0; step < 3; ++step) {
        for (const Ref<Collider>& one : std::span(colliders).subspan(1)) {
            one->transform().setPosition(anywhere());
            one->transform().setEulerAngles({0, Random::between(0, 180), 0});
        }
        World::frame();
        for (const Ref<Collider>& own : colliders) {
            Probe* probe = own->sceneObject().get<Probe>();
            if (!probe) continue;
            std::string wanted, heard = std::exchange(probe->heard, {});
            // The names are gathered in the order of creation and compared as one text, so the
            // contacts must also be reported in that order.
            for (const Ref<Collider>& other : colliders)
                if (other != own && overlap(own->shape(), other->shape())) wanted += other->sceneObject().name() + " ";
            std::string found;
            // Cuts the log into words and passes over contacts that ended, as they belong to the
            // arrangement before. The offsets rely on the three letters of "hit": in "hit+12 " the
            // sign is at 3, and substr(4, 3) gives "12 " with its space.
            for (std::size_t at = 0, end; (end = heard.find(' ', at)) != heard.npos; at = end + 1)
                if (heard[at + 3] != '-') found += heard.substr(at + 4, end - at - 3);
            EXPECT_EQ(found, wanted);
        }
    }
}

TEST(ContactTest, AFloorWithoutAnyThicknessStopsRaysAndFeet) {
    Ref<Mesh> cube = create<Mesh>();
    VertexList corners;
    // Makes the faces across y and across x but none across z. Whichever of the two axes is
    // flattened, one pair of faces still has an area.
    for (float side : {-0.5f, 0.5f}) {
        auto at = [&](float x, float z) { return Vertex{{x, side, z}}; };
        corners.addQuad({at(-0.5f, -0.5f), at(-0.5f, 0.5f), at(0.5f, 0.5f), at(0.5f, -0.5f)});
        auto beside = [&](float y, float z) { return Vertex{{side, y, z}}; };
        corners.addQuad({beside(-0.5f, -0.5f), beside(-0.5f, 0.5f), beside(0.5f, 0.5f), beside(0.5f, -0.5f)});
    }
    cube->setGeometry(corners);
    for (bool ofTriangles : {false, true})
        for (Vector3 turn : {Vector3(0), Vector3(0, 0, 90), Vector3(20, 0, 0)}) {
            SCOPED_TRACE(Value(turn).toText() + (ofTriangles ? " mesh" : " box"));
            Ref<SceneObject> floor = SceneObject::make("floor");
            if (ofTriangles)
                floor->add<MeshCollider>()->sharedMesh = cube;
            else
                floor->add<BoxCollider>()->setCenter({0, 7, 0});
            floor->transform().setPosition({3, 2, 0});
            floor->transform().setEulerAngles(turn);
            // The scale is 0 along the local axis that points up: y as a rule, but x once the
            // floor is turned by 90 degrees about z. The box's center is moved by 7 along that
            // same axis, and the scale of 0 must take this away again, leaving the surface at y =
            // 2.
            floor->transform().setLocalScale(turn.z == 0 ? Vector3(40, 0, 40) : Vector3(0, 40, 40));
            if (turn.z != 0 && !ofTriangles) floor->get<BoxCollider>()->setCenter({7, 0, 0});
            RaycastHit hit = Physics::raycast({{4, 50, 0}, {0, -1, 0}});
            ASSERT_TRUE(hit.collider);
            EXPECT_TRUE(isAt(hit.point, {4, 2, 0}));
            EXPECT_TRUE(isAt(hit.normal, fromEulerAngles({turn.x, 0, 0}) * Vector3(0, 1, 0)));
            // The floor is 40 wide around x = 3 and ends at 23, so a ray at 40 goes past it.
            EXPECT_FALSE(Physics::raycast({{40, 50, 0}, {0, -1, 0}}).collider);
            // The toy comes to rest with its center 1 above level ground, at 2 + 1 = 3. On the
            // floor tilted by 20 degrees that would be about 3.03, so it is left out.
            if (turn.x == 0) {
                Ref<CharacterController> toy = placed<CharacterController>("toy", {4, 30, 0});
                EXPECT_EQ(toy->move({0, -60, 0}), CharacterController::below);
                EXPECT_NEAR(toy->transform().position().y, 3, 0.02);
                // The next round sends its ray down at the same place and would meet the toy
                // first.
                toy->sceneObject().destroyNow();
            }
            floor->destroyNow();
        }
}

TEST(ContactTest, AControllerIsStoppedAndSlides) {
    block("floor", {0, -0.01f, 0}, {200, 0.02f, 200});
    block("wall", {5, 2, 0}, {0.02f, 4, 40});
    block("side", {0, 2, 15}, {40, 4, 2});
    block("roof", {-5, 4.5f, 0}, {2, 1, 2});
    // The first case passes through this trigger and must not be stopped by it.
    block("mist", {2, 1, 0}, {1, 4, 40})->isTrigger = true;
    block("ramp", {-20, 5, -20}, {10, 0, 10})->transform().setEulerAngles({0, 0, 30});
    Ref<CharacterController> toy = placed<CharacterController>("toy");
    // The wing is a collider that overlaps the toy but hangs below it in the scene, and a
    // controller must not be held up by its own children.
    block("wing", {0, 0, 0}, {3, 1, 1})->transform().setParent(&toy->transform());
    // The flags add up: 1 for the sides, 2 for above, 4 for below, so 5 is a wall and the floor at
    // once. The thin wall has its face at 5 - 0.01, and a radius of 0.5 leaves the center at 4.49.
    // The roof's underside is at 4, so the center stops at 3. On the ramp of 30 degrees the lower
    // round end rests 0.5 from the surface, which is 0.5 / cos 30 straight up.
    struct Case {
        const char* name;
        Vector3 from, motion, to;
        int flags;
    } cases[] = {
        {"free", {0, 3, 0}, {3, 1, 1}, {3, 4, 1}, 0},
        {"fast onto a thin floor", {80, 500, -70}, {0, -2000, 0}, {80, 1, -70}, 4},
        {"along the floor", {0, 1, 0}, {-2, -1, 3}, {-2, 1, 3}, 4},
        {"along a thin wall", {0, 2, 0}, {50, 0, 10}, {4.49f, 2, 10}, 1},
        {"into a corner", {0, 2, 10}, {20, -9, 20}, {4.49f, 1, 13.5f}, 5},
        {"under a roof", {-5, 2, 0}, {0, 9, 0}, {-5, 3, 0}, 2},
        {"onto a slope", {-20, 9, -20}, {0, -9, 0}, {-20, 5.5f + 0.5f / std::sqrt(0.75f), -20}, 4},
    };
    for (const Case& one : cases) {
        toy->transform().setPosition(one.from);
        EXPECT_EQ(toy->move(one.motion), one.flags) << one.name;
        EXPECT_TRUE(isAt(toy->transform().position(), one.to, 0.02f)) << one.name;
    }
}

/// A field of 20 by 20 squares: level where x is below 0, rising by 1 in 2 beyond, and up a cliff from x = 8.
Ref<MeshCollider> land() {
    VertexList mesh;
    // Heights are set at the corners only, so the square between x = 8 and 9 climbs from 4 to 100
    // and forms the cliff.
    auto at = [](float x, float z) { return Vertex{{x, x > 8 ? 100 : std::max(x / 2, 0.0f), z}}; };
    for (float x = -10; x < 10; ++x)
        for (float z = -10; z < 10; ++z) mesh.addQuad({at(x, z), at(x, z + 1), at(x + 1, z + 1), at(x + 1, z)});
    Ref<MeshCollider> collider = placed<MeshCollider>("land");
    collider->sharedMesh = create<Mesh>();
    collider->sharedMesh->setGeometry(std::move(mesh));
    return collider;
}

TEST(ContactTest, RaysHitTheTrianglesOfAMeshAsItStandsNow) {
    Ref<MeshCollider> ground = land();
    auto down = [](float x, float z) { return Physics::raycast({{x, 50, z}, {0, -1, 0}}); };
    EXPECT_TRUE(isAt(down(4.5f, 0.3f).point, {4.5f, 2.25f, 0.3f}));
    EXPECT_TRUE(isAt(down(4.5f, 0.3f).normal, glm::normalize(Vector3(-1, 2, 0))));
    EXPECT_TRUE(down(-3, 7).collider);  // where four squares meet
    EXPECT_FALSE(down(-10.1f, 0).collider);
    // Flies level at y = 1 over the flat half and meets the slope where x / 2 = 1.
    EXPECT_TRUE(isAt(Physics::raycast({{-30, 1, 2.5f}, {1, 0, 0}}).point, {2, 1, 2.5f}));

    // Mirrored and stretched, the world's x = -8 is the mesh's x = 4 with a height of 2, and the
    // slope becomes 1 in 4. The mirroring also reverses the triangles, yet the normal must still
    // point up.
    ground->transform().setLocalScale({-2, 1, 1});
    EXPECT_TRUE(isAt(down(-8, 0).point, {-8, 2, 0}));
    EXPECT_TRUE(isAt(down(-8, 0).normal, glm::normalize(Vector3(1, 4, 0))));
    // The mesh is changed in place while the collider keeps the same reference, so whatever was
    // worked out from the old corners must be renewed: 2 + 3 = 5.
    ground->sharedMesh->reshape([](VertexList& mesh) {
        for (Vertex& vertex : mesh.vertices) vertex.position.y += 3;
    });
    EXPECT_TRUE(isAt(down(-8, 0).point, {-8, 5, 0}));
    ground->sharedMesh->destroy();
    EXPECT_FALSE(down(-8, 0).collider);
}

TEST(ContactTest, AMeshCarriesAndIsTouchedOnlyAtItsTriangles) {
    Clock::setStep(Clock::fixedStep);
    Ref<Probe> ground = land()->sceneObject().add<Probe>();
    Ref<CharacterController> toy = placed<CharacterController>("toy", {-8, 40, 0.2f});
    Ref<Probe> own = toy->sceneObject().add<Probe>();
    // At y = 40 the toy is within the bounds of the land, which reach up to 100, but at no
    // triangle. The log compared below has no word from this frame.
    World::frame();
    EXPECT_EQ(toy->move({0, -2000, 0}), CharacterController::below);
    World::frame();
    EXPECT_EQ(own->heard + ground->heard, "hit+land hit+toy ");
    EXPECT_EQ(toy->move({6, -1, 5}), CharacterController::below);  // no seam holds it up
    EXPECT_TRUE(isAt(toy->transform().position(), {-2, 1, 5.2f}, 0.02f));
    // The slope of about 27 degrees is walked up, the cliff is not. It starts at x = 8, and the
    // radius of 0.5 keeps the center near 7.5.
    EXPECT_EQ(toy->move({50, -1, 0}), CharacterController::below | CharacterController::sides);
    EXPECT_NEAR(toy->transform().position().x, 7.5, 0.05);
}

TEST(ContactTest, AControllerThatIsPutDownInTheGroundComesStraightUp) {
    block("floor", {0, -0.5f, 100}, {40, 1, 40});
    land()->transform().setLocalScale({30, 1, 1});
    Ref<CharacterController> toy = placed<CharacterController>("toy");
    // The height given is that of the center, so each place has the toy sunk by about 1, and twice
    // the center itself is below the surface. The land is 30 times as long here: x = -60 with z =
    // 2 is a corner where squares meet, and x = -45 with z = 0.5 the middle of one.
    const Vector3 places[] = {{7, 0, 110}, {0, -0.05f, 100}, {-45, 0, 0.5f}, {-100, -0.05f, 3.2f}, {-60, 0.3f, 2}};
    for (Vector3 place : places) {
        toy->transform().setPosition(place);
        EXPECT_EQ(toy->move({0.1f, 0, 0}), CharacterController::below) << place.x;
        EXPECT_TRUE(isAt(toy->transform().position(), {place.x + 0.1f, 1, place.z}, 0.02f)) << place.x;
    }
}

/// A cube of 6 around the origin, with thin boxes for walls, or with triangles that have no thickness at all.
Ref<Transform> closedRoom(bool ofTriangles) {
    Ref<Transform> room = &SceneObject::make("room")->transform();
    VertexList mesh;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-3.0f, 3.0f}) {
            Vector3 position(0), size(6);
            position[axis] = side, size[axis] = 0.02f;
            if (!ofTriangles) block("wall", position, size)->transform().setParent(room);
            Vector3 u(0), v(0);
            // u and v span the wall along the two other axes; for axis 0 these are y and z. Three
            // to each side of the position makes the full 6.
            u[(axis + 1) % 3] = v[(axis + 2) % 3] = 3;
            auto at = [&](float a, float b) { return Vertex{position + u * a + v * b}; };
            // Opposite walls list their corners in the same order, so one of them faces inwards
            // and the other outwards, and both must hold.
            mesh.addQuad({at(-1, -1), at(-1, 1), at(1, 1), at(1, -1)});
        }
    if (ofTriangles) (room->sceneObject().add<MeshCollider>()->sharedMesh = create<Mesh>())->setGeometry(mesh);
    return room;
}

TEST(ContactTest, NothingGetsOutOfAClosedRoomHoweverItIsTurned) {
    Random::seed(7);
    Ref<CharacterController> toy = placed<CharacterController>("toy");
    auto any = [](float most) {
        return Vector3{Random::between(-most, most), Random::between(-most, most), Random::between(-most, most)};
    };
    for (int turn = 0; turn < 24; ++turn) {
        Ref<Transform> room = closedRoom(turn % 2);
        room->setEulerAngles(any(180));
        // The toy reaches 1 from its center, so in the middle it is clear of the walls at 3
        // whichever way the room is turned.
        toy->transform().setPosition(Vector3(0));
        for (int move = 0; move < 8; ++move) {
            toy->move(any(12));
            Vector3 inRoom = glm::abs(room->toLocal(toy->transform().position()));
            // The walls are at 3 and the radius is 0.5, so the center can get to about 2.5 in the
            // room's own directions; the rest is tolerance. Moves go up to 12 along each axis,
            // twice the width of the room.
            ASSERT_LT(std::max({inRoom.x, inRoom.y, inRoom.z}), 2.6f) << turn << " " << move;
        }
        room->sceneObject().destroyNow();
    }
}

}  // namespace
}  // namespace dorvo
