/*
 * Casts rays along z at colliders whose hits can be worked out by hand, and checks what is hit,
 * how far away, with which normal and in which order. One helper puts a collider on an object of
 * its own, the other turns a list of hits into a line of names. No frame runs between a change and
 * the next cast, so a new or withdrawn collider has to count at once.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

template <class T>
Ref<T> place(const std::string& name, Vector3 position) {
    Ref<SceneObject> object = SceneObject::make(name);
    object->transform().setPosition(position);
    return object->add<T>();
}

std::string names(const std::vector<RaycastHit>& hits) {
    std::string text;
    for (const RaycastHit& hit : hits) text += hit.transform->sceneObject().name() + " ";
    return text;
}

TEST(PhysicsTest, EachShapeIsHitWhereItBegins) {
    // Turned by 45 degrees, its nearest edge lies at 10 - 1.41. A ray half a unit beside that edge
    // goes 0.5 deeper.
    auto box = place<BoxCollider>("box", {0, 0, 10});
    box->setSize({2, 4, 2});
    box->transform().setEulerAngles({0, 45, 0});  // an edge looks at the ray
    // The expected radius is 0.5 * 4 = 2, after the largest scale: at height 1 the surface lies
    // sqrt(4 - 1) before the centre.
    place<SphereCollider>("sphere", {10, 0, 10})->transform().setLocalScale({1, 4, 1});
    // The rounding starts 1.5 above the centre. At height 1.8 that is 0.3 up an arc of radius 0.5,
    // so the surface lies 0.4 before the axis, at 9.6.
    auto capsule = place<CapsuleCollider>("capsule", {20, 0, 10});
    capsule->setHeight(4);

    struct Case {
        Vector3 from;
        const char* name;
        float distance;
        Vector3 normal;
    } cases[] = {
        {{0.5f, 1.9f, 0}, "box", 10 - std::sqrt(2.0f) + 0.5f, {std::sqrt(0.5f), 0, -std::sqrt(0.5f)}},
        {{0.5f, 2.1f, 0}, nullptr, 0, {}},
        {{10, 1, 0}, "sphere", 10 - std::sqrt(3.0f), {0, 0.5f, -std::sqrt(0.75f)}},
        {{20, 1.4f, 0}, "capsule", 9.5f, {0, 0, -1}},        // its side
        {{20, 1.8f, 0}, "capsule", 9.6f, {0, 0.6f, -0.8f}},  // its upper end
        {{20, -2.1f, 0}, nullptr, 0, {}},
    };
    for (const Case& one : cases) {
        RaycastHit hit = Physics::raycast({one.from, {0, 0, 5}});  // the length of the direction says nothing
        ASSERT_EQ(hit.transform ? hit.transform->sceneObject().name() : "", one.name ? one.name : "") << one.from.x;
        // Misses are compared as well: they have to leave distance and normal at zero.
        EXPECT_NEAR(hit.distance, one.distance, 1e-4);
        for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(hit.normal[axis], one.normal[axis], 1e-4) << one.from.x;
    }
    EXPECT_FALSE(Physics::raycast({{20, 0, 10}, {0, 0, 1}}).transform);  // from inside
    EXPECT_FALSE(Physics::raycast({{0, 0, 20}, {0, 0, 1}}).transform);   // behind
    EXPECT_FALSE(Physics::raycast({{0, 0, 0}, {0, 0, 0}}).transform);    // nowhere
}

TEST(PhysicsTest, AllHitsComeNearestFirstAsFarAsAskedOnTheLayersAskedFor) {
    // Made out of order, so that the order of creation cannot pass for that of distance.
    for (int i : {3, 1, 4, 2}) place<SphereCollider>(std::to_string(i), {0, 0, 10.0f * i})->sceneObject().setLayer(i);
    Ray ray{{0, 0, 0}, {0, 0, 1}};
    EXPECT_EQ(names(Physics::raycastAll(ray)), "1 2 3 4 ");
    // The third sphere begins at 29.5, the fourth at 39.5.
    EXPECT_EQ(names(Physics::raycastAll(ray, 30)), "1 2 3 ");
    EXPECT_EQ(names(Physics::raycastAll(ray, 1000, ~(1u << 2))), "1 3 4 ");
    SceneObject::find("1")->setActive(false);
    SceneObject::find("2")->get<SphereCollider>()->destroy();
    SceneObject::find("3")->get<SphereCollider>()->setEnabled(false);
    EXPECT_EQ(names(Physics::raycastAll(ray)), "4 ");
    // The destroyed collider must stay away after a whole frame too.
    World::frame();
    EXPECT_EQ(names(Physics::raycastAll(ray)), "4 ");
}

}  // namespace
}  // namespace dorvo
