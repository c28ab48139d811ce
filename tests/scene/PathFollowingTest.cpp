// Roles on their way, over a graph that the tool has made.
#include "../../tools/packing/Graphs.h"
#include "core/DorvoBehaviourCache.h"
#include "engine/data/Compression.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/paths/FunnelModifier.h"
#include "engine/paths/Ground.h"
#include "engine/paths/PathGraph.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "scene/models/FlyToyHelper.h"
#include "scene/paths/DorvoPathFollowControl.h"
#include "scene/paths/DorvoPathProxy.h"
#include "scene/paths/PathFollowerFix.h"
#include "scene/paths/RoleSearchPathQueue.h"
#include "support/Program.h"
#include "support/Things.h"

namespace dorvo {
namespace {

using testing::block, testing::isAt, testing::placed;

/// A yard with two walls to wind around, a pillar, a closed house, and a ramp up to a terrace. Its floor is mirrored.
constexpr std::string_view yard = R"([
    {"name": "floor", "Transform": {"localPosition": [0, -0.5, 0], "localScale": [-40, 1, 40]}, "BoxCollider": {},
     "MeshRenderer": {"mesh": "not/here.mesh"}},
    {"name": "walls", "children": [
        {"name": "a", "Transform": {"localPosition": [-5, 1.5, -5]}, "BoxCollider": {"size": [0.1, 3, 30]}},
        {"name": "b", "Transform": {"localPosition": [5, 1.5, 5]}, "BoxCollider": {"size": [0.1, 3, 30]}},
        {"name": "pillar", "Transform": {"localPosition": [0, 2, 0]}, "CapsuleCollider": {"radius": 1.5, "height": 9}},
        {"name": "house", "Transform": {"localPosition": [-14, 2, 14]}, "BoxCollider": {"size": [6, 4, 6]}}]},
    {"name": "ramp", "Transform": {"localPosition": [15, 0.95, 9], "localRotation": [-0.1602, 0, 0, 0.9871]},
     "BoxCollider": {"size": [4, 0.1, 6.325]}},
    {"name": "terrace", "Transform": {"localPosition": [15, 1, 15]}, "BoxCollider": {"size": [6, 2, 6]}},
    {"name": "mist", "Transform": {"localPosition": [0, 1, 5]}, "BoxCollider": {"size": [40, 4, 1], "isTrigger": true}},
    {"name": "gate", "active": false, "BoxCollider": {"size": [40, 9, 1]}}])";

// A walker at speed 9 with a count of its arrivals. Copies stand for the same walker: the
// component belongs to the scene, and a Role that goes out of scope does not remove it.
struct Role {
    explicit Role(Vector3 position) : control(placed<DorvoPathFollowControl>("role", position)) {
        control->addEventListener("onCompleteEvent", [count = arrivals](DorvoEvent&) { ++*count; }, "test");
        control->forceInit();
        control->setMaxSpeed(9);
    }
    Vector3 position() const { return control->getPosition(); }

    Ref<DorvoPathFollowControl> control;
    // Shared by all copies and by the listener, which may still be called when the Role is gone.
    std::shared_ptr<int> arrivals = std::make_shared<int>(0);
};

class PathFollowingTest : public ::testing::Test {
protected:
    // The yard is turned into the bytes of a graph and loaded from them; `file` is kept for tests
    // that load it again. The step is fixed, so 30 frames are one second.
    PathFollowingTest() {
        registerEngineClasses();
        Clock::setStep(1 / 30.0);
        Screen::setSize(8, 8);
        solids = packing::solidsOf(yard);
        file = packing::graph(solids).write();
        graph->load(file);
    }

    /// Frames until all have arrived. No step may be longer than their speed allows, or lead into a wall.
    void walk(const std::vector<Role>& roles, int frames = 600) {
        auto hasArrived = [](const Role& role) { return role.control->getPathFollowerFixScript()->hasArrived(); };
        // Running out of frames is no failure here, so callers check where the roles are. A role
        // that was never sent has not arrived, and uses up all the frames.
        for (; frames > 0 && !std::ranges::all_of(roles, hasArrived); --frames) {
            std::vector<Vector3> before;
            for (const Role& role : roles) before.push_back(role.position());
            World::frame();
            for (std::size_t i = 0; i < roles.size(); ++i) {
                Vector3 now = roles[i].position();
                // Speed 9 at 30 frames a second is 0.3 a frame, with a little room for rounding.
                // Height is left out, as a role may be falling. Faster roles cannot use `walk`.
                ASSERT_LE(std::hypot(now.x - before[i].x, now.z - before[i].z), 0.301f);
                // Shape 0 is the floor and 1 to 4 are what a role may not touch: walls, pillar and
                // house in the yard. A test that puts other solids here needs at least five
                // shapes. The probe is a ball of radius 0.2, one unit above the feet.
                for (int wall = 1; wall <= 4; ++wall)
                    ASSERT_FALSE(overlap({now + Vector3(0, 1, 0), {}, 0.2f}, solids.shapes[wall]))
                        << Value(now).toText();
            }
        }
    }

    packing::Solids solids;
    Bytes file;
    Ref<PathGraph> graph = placed<PathGraph>("graph");
};

TEST_F(PathFollowingTest, ARoleGetsAsNearAsItCanAndSaysSoOnce) {
    struct Case {
        const char* name;
        // `end` differs from `to` where the goal cannot be reached. The house spans x -17 to -11,
        // so the role stops outside at -10.4; the floor ends at 20, so it stops at 19.3; from off
        // the graph it does not move at all.
        Vector3 from, to, end;
        float within;
    } cases[] = {
        {"around both walls", {-15, 0, -15}, {15, 0, 0}, {15, 0, 0}, 0.15f},
        {"where it stands", {10, 0, -10}, {10, 0, -10}, {10, 0, -10}, 0.15f},
        {"from close by a wall", {-5.3f, 0, 0}, {-3, 0, 0}, {-3, 0, 0}, 0.15f},
        {"up the ramp", {10, 0, 15}, {15, 2, 16}, {15, 2, 16}, 0.15f},
        {"into the house", {-15, 0, -15}, {-12.5f, 0, 14}, {-10.4f, 0, 14}, 0.4f},
        {"beyond the world", {10, 0, 0}, {500, 0, -10}, {19.3f, 0, -10}, 0.4f},
        {"from beyond the world", {90, 0, 0}, {0, 0, 5}, {90, 0, 0}, 0},
    };
    for (const Case& one : cases) {
        Role role(one.from);
        role.control->moveToPos(one.to);
        walk({role});
        for (int i = 0; i < 5; ++i) World::frame();
        EXPECT_TRUE(isAt(role.position(), one.end, one.within)) << one.name;
        EXPECT_EQ(*role.arrivals, 1) << one.name;
    }
}

TEST_F(PathFollowingTest, FromAGapTooNarrowForTheGraphItNeverStepsThroughAWall) {
    // The walls stand in the world and in the graph alike. Their inner faces are at x -0.25 and
    // 0.25, which leaves a gap of 0.5, open at z -6 and 6.
    for (float x : {-0.3f, 0.3f}) block("wall", {x, 1.5f, 0}, {0.1f, 3, 12});
    graph->load(packing::graph(packing::solidsOf(R"([
        {"name": "floor", "Transform": {"localPosition": [0, -0.5, 0]}, "BoxCollider": {"size": [40, 1, 40]}},
        {"name": "a", "Transform": {"localPosition": [-0.3, 1.5, 0]}, "BoxCollider": {"size": [0.1, 3, 12]}},
        {"name": "b", "Transform": {"localPosition": [0.3, 1.5, 0]}, "BoxCollider": {"size": [0.1, 3, 12]}}])"))
                    .write());
    // One is a single unit from the open end and gets out; the other is six units in and has to
    // stay.
    Role nearItsEnd({0, 0, 5}), deepInside({0, 0, 0});
    for (const Role& role : {nearItsEnd, deepInside}) role.control->moveToPos({5, 0, 0});
    for (int frame = 0; frame < 90; ++frame) {
        World::frame();
        Vector3 now = nearItsEnd.position();
        // Between the wall's ends, x from 0.25 to 0.7 is the wall and the strip behind it; a role
        // that has gone round the end keeps clear of both.
        ASSERT_FALSE(std::abs(now.z) < 6 && now.x > 0.25f && now.x < 0.7f) << Value(now).toText();
    }
    EXPECT_TRUE(isAt(nearItsEnd.position(), {5, 0, 0}, 0.15f));
    EXPECT_EQ(deepInside.position(), Vector3(0));
    EXPECT_EQ(*nearItsEnd.arrivals + *deepInside.arrivals, 2);
}

TEST_F(PathFollowingTest, TheJoystickStopsItAndItIsSentOn) {
    Role role({-15, 0, -15});
    role.control->moveToPos({-15, 0, 5});
    walk({role}, 30);
    EXPECT_TRUE(isAt(role.position(), {-15, 0, -6}, 0.15f));
    role.control->stopMoveByJoystick();
    role.control->setPosition(Vector3(0, 0, -10));
    walk({role}, 30);
    EXPECT_EQ(role.position(), Vector3(0, 0, -10));
    role.control->moveToPos({-15, 0, 5});
    walk({role}, 10);
    role.control->setPosition(Vector3(-8, 0, 5));  // put elsewhere in mid-step
    walk({role});
    EXPECT_TRUE(isAt(role.position(), {-15, 0, 5}, 0.15f));
    EXPECT_TRUE(isAt(role.control->transform().forward(), {-1, 0, 0}, 0.01f));
    EXPECT_EQ(*role.arrivals, 1);
}

TEST_F(PathFollowingTest, TwoHundredRolesAllArrive) {
    Random::seed(3);
    // The numbers in braces are drawn from left to right, so the seed settles each place.
    auto anywhere = [](float side) { return Vector3{side * Random::between(6, 19), 0, Random::between(-19, 4)}; };
    std::vector<Role> roles;
    for (int i = 0; i < 200; ++i) {
        float side = i % 2 ? 1 : -1;
        DorvoPathFollowControl& control = *roles.emplace_back(anywhere(side)).control;
        // Every second pair goes without the funnel, so each side has roles with it and without.
        control.sceneObject().get<FunnelModifier>()->setEnabled(i % 4 < 2);
        control.moveToPos(i < 50 ? Vector3(0, 0, 10) : anywhere(-side));
    }
    walk(roles);
    for (const Role& role : roles) {
        EXPECT_TRUE(isAt(role.position(), role.control->getPathFollowerFixScript()->destination(), 0.3f));
        EXPECT_EQ(*role.arrivals, 1);
    }
}

TEST_F(PathFollowingTest, NeitherTheSlowNorTheFastAreCaughtAtACorner) {
    for (float speed : {0.1f, 0.4f, 2.0f, 31.0f, 4000.0f})
        for (bool followsAnother : {false, true}) {
            SCOPED_TRACE(std::to_string(speed) + (followsAnother ? ", to a new place in each frame" : ""));
            Role role({-5.7f, 0, 10.2f});  // round the end of a wall, and back along its other side
            role.control->setMaxSpeed(speed);
            role.control->moveToPos({-4.3f, 0, 10.2f});
            int frames = 0;
            for (; frames < 900 && *role.arrivals == 0; ++frames) {
                // A goal that shifts by 0.01 in each frame must not hold the role up.
                if (followsAnother) role.control->moveToPos({-4.3f, 0, frames % 2 ? 10.2f : 10.21f});
                World::frame();
            }
            // The way round the end of the wall is taken as at most 2.4 long. At speed 0.1 that
            // allows 721 frames, within the limit of 900, and at 4000 just one.
            EXPECT_LE(frames, 2.4f / speed * 30 + 1);
            EXPECT_TRUE(isAt(role.position(), {-4.3f, 0, 10.2f}, 0.2f));
        }
}

TEST_F(PathFollowingTest, WaysAlongTheEdgesOfPolygonsNeitherTurnBackNorJump) {
    struct Case {
        std::array<Vector2, 4> pillars;
        Vector3 from, to;
    } cases[] = {
        {{{{-5, -3}, {5, 5}, {6, 1}, {3, 7}}}, {7, 0, 2}, {-6, 0, -2}},
        {{{{-2, -6}, {3, -4}, {-6, 0}, {-8, -4}}}, {-2, 0, -1}, {-6, 0, -6}},
        {{{{-4, 3}, {1, 1}, {3, -8}, {6, -5}}}, {-9, 0, 6}, {1, 0, 0}},
    };
    for (const Case& one : cases) {
        // A floor of 20 by 20 with its top at 0. The whole list is replaced, which drops the
        // pillars of the case before, and the four new ones become the shapes 1 to 4 that `walk`
        // looks at.
        solids = {{{{0, -0.5f, 0}, {Vector3(10, 0, 0), Vector3(0, 0.5f, 0), Vector3(0, 0, 10)}}}};
        for (Vector2 pillar : one.pillars) solids.shapes.push_back({{pillar.x, 2, pillar.y}, {Vector3(0, 4, 0)}, 1});
        graph->load(packing::graph(solids).write());
        Role role(one.from);
        role.control->moveToPos(one.to);
        walk({role}, 100);
        EXPECT_EQ(*role.arrivals, 1) << Value(one.from).toText();
    }
}

TEST_F(PathFollowingTest, AWayOfMorePolygonsThanTheCrowdHoldsIsWalkedToItsEnd) {
    packing::Solids lane{{{{150, -0.5f, 0}, {Vector3(152, 0, 0), Vector3(0, 0.5f, 0), Vector3(0, 0, 3)}}}};
    // Barriers at every third unit leave an opening now on one side, now on the other: at x 3 only
    // below z -0.5, at x 6 only above 0.5.
    for (int i = 1; i < 100; ++i)
        lane.shapes.push_back(
            {{i * 3, 1, i % 2 ? 1.5f : -1.5f}, {Vector3(0.1f, 0, 0), Vector3(0, 1, 0), Vector3(0, 0, 2)}});
    GraphFile winding = packing::graph(lane);
    Ground ground(winding);
    ASSERT_GT(ground.search(*ground.placeAt({0, 0, 0}), *ground.placeAt({300, 0, 0})).size(), 256u);
    graph->load(winding.write());
    Role role({0, 0, 0});
    role.control->setMaxSpeed(150);
    role.control->moveToPos({300, 0, 0});
    // 120 frames at 5 units each are 600, twice the straight distance, as the way winds. `walk`
    // would object to such steps.
    for (int i = 0; i < 120; ++i) World::frame();
    EXPECT_TRUE(isAt(role.position(), {300, 0, 0}, 0.15f));
    EXPECT_EQ(*role.arrivals, 1);
}

TEST_F(PathFollowingTest, AWalkDoesNotDependOnWhoElseIsAbout) {
    auto track = [&](int others) {
        std::vector<Role> roles;
        for (int i = 0; i <= others; ++i) roles.emplace_back(Vector3(-15, 0, -15)).control->moveToPos({15, 0, 0});
        std::vector<Vector3> points;
        for (int i = 0; i < 150; ++i) World::frame(), points.push_back(roles.back().position());
        // They belong to the scene and would still be about in the next track.
        for (const Role& role : roles) role.control->sceneObject().destroyNow();
        return points;
    };
    std::vector<Vector3> alone = track(0);
    // Compared exactly: seventy others on the same way may not shift it at all.
    EXPECT_EQ(track(70), alone);
}

TEST_F(PathFollowingTest, GravityKeepsItOnTheGroundOfItsLayers) {
    block("floor", {0, -0.5f, 0}, {40, 1, 40});
    block("carpet", {12, 0.15f, -10}, {4, 0.3f, 4})->sceneObject().setLayer(3);
    Role role({12, 3, -10}), below({12, 0, -10});
    // A mask of 1 has the bit of layer 0 only, so this role does not see the carpet on layer 3,
    // whose top is at 0.3.
    below.control->setPathFollowerFixGroundMask(1);
    walk({role}, 15);
    // Half a second of falling from 3, so about 1.3 lower.
    EXPECT_NEAR(role.position().y, 1.7, 0.1);
    walk({role}, 15);
    EXPECT_NEAR(role.position().y, 0.3, 1e-4);
    EXPECT_NEAR(below.position().y, 0, 1e-4);
    role.control->moveToPos({12, 0, -15});
    walk({role});
    EXPECT_NEAR(role.position().y, 0, 1e-4);
}

TEST_F(PathFollowingTest, ARoleWaitsForAGraphAndOutlivesIt) {
    Role role({-15, 0, -15});
    role.control->moveToPos({15, 0, 0});
    walk({role}, 10);
    graph->sceneObject().destroyNow();
    Vector3 stopped = role.position();
    walk({role}, 10);
    EXPECT_EQ(role.position(), stopped);
    // The goal outlasts the graph: with the next one loaded the role walks on without being sent
    // again.
    placed<PathGraph>("next")->load(file);
    walk({role});
    EXPECT_EQ(*role.arrivals, 1);
}

TEST_F(PathFollowingTest, ScenesThatGoInMidStepLeaveNothingBehind) {
    auto living = [] {
        std::size_t count = 0;
        for (const LivingCount& one : livingObjects()) count += one.count;
        return count;
    };
    // The first scene may make things that stay for good, so the later ones are measured against
    // what is left after it.
    std::size_t afterFirst = 0;
    for (int scene = 0; scene < 24; ++scene) {
        placed<PathGraph>("graph")->load(file);
        block("floor", {0, -0.5f, 0}, {40, 1, 40});
        // The Role is gone at the end of this line, but its walker stays in the scene and is under
        // way when that is cleared.
        Role({-15, 0, -15}).control->moveToPos({15, 0, 0});
        placed<FlyToyHelper>("toy", {0, 1, 0});  // in contact with the floor
        for (int i = 0; i < 3; ++i) World::frame();
        World::clearScene();
        for (int i = 0; i < 3; ++i) DorvoBehaviourCache::Update(), World::frame();
        if (scene == 0) afterFirst = living();
    }
    EXPECT_EQ(living(), afterFirst);
    EXPECT_FALSE(PathGraph::current());
}

TEST_F(PathFollowingTest, ADamagedGraphIsRefusedOrHarmless) {
    log::setPrinting(false);
    Random::seed(5);
    Bytes content = compression::gunzip(view(file));
    EXPECT_FALSE(graph->load({}));
    EXPECT_FALSE(graph->load(Bytes(file.begin(), file.end() - 9)));
    // Packed properly but one byte short, so unpacking succeeds and the reader has to notice.
    EXPECT_FALSE(graph->load(compression::gzip(view(content).substr(0, content.size() - 1))));
    GraphFile twisted = GraphFile::read(view(file)), circular = twisted;  // on either a search might never end
    std::swap(twisted.corners.front(), twisted.corners.back());
    circular.polygons[0].neighbours[0] = 0;
    EXPECT_THROW(twisted.write(), FormatError);
    EXPECT_THROW(circular.write(), FormatError);
    Role role({-15, 0, -15});
    role.control->setMaxSpeed(300);
    int refused = 0;
    for (int i = 0; i < 80; ++i) {
        Bytes damaged = content;
        // Flips single bits of the unpacked content, which is then packed anew, so its checksum is
        // right and the damage reaches the reader.
        for (int k = 0; k < 3; ++k) damaged[Random::whole(0, damaged.size())] ^= 1 << Random::whole(0, 8);
        refused += !graph->load(compression::gzip(view(damaged)));
        role.control->moveToPos({i % 2 ? 15 : -15, 0, 0});
        World::frame(), World::frame();
    }
    // How many are refused is left open, as a flipped bit may do no harm; the rest have passed by
    // being walked on without a crash or an endless search.
    EXPECT_GT(refused, 0);
}

using PathScriptTest = testing::UiTest;

TEST_F(PathScriptTest, AScriptLoadsWhatTheToolWroteAndSendsARole) {
    Files::write(game.folder / "yard.scene", Bytes(yard.begin(), yard.end()));
    ASSERT_EQ(testing::runTool("make_graph", {game.folder / "yard.scene", game.folder / "yard.graph"}).status, 0);
    Ref<DorvoPathFollowControl> role = placed<DorvoPathFollowControl>("role", {-8, 0, 0});
    give("role", role), give("proxy", placed<DorvoPathProxy>("graph")), give("path", game.folder / "yard.graph");
    // Before its first frame the role has no follower yet, but can be sent already.
    EXPECT_EQ(lua("role:moveToPos(Vector3(-15, 0, 0)) return tostring(role:getAIPathFixScript())"), "nil");
    frames(1);
    // Each arrival sends the role on from within its own event. The way leads round the end of
    // wall a at z 10, about 30 units in all, or a second at speed 30.
    EXPECT_EQ(lua(R"(
        proxy:addRraphData(DorvoIO.readFileByte(path))
        stops = {Vector3(-3, 0, 0), Vector3(-3, 0, -8)}
        role:addEventListener('onCompleteEvent', function(event)
            if #stops > 0 then event.target:moveToPos(table.remove(stops, 1)) end
        end)
        role:setMaxSpeed(30)
        role:setAIPathFixGravy(Vector3(0, 0, 0))
        role:moveToPos(Vector3(-8, 0, 1)))"),
              "");
    frames(45);
    EXPECT_TRUE(isAt(role->getPosition(), {-3, 0, -8}, 0.15f));
}

class Searcher : public Object, public IDorvoRoleBase {
public:
    static void describe(ClassOf<Searcher>& it) { it.extends<Object>(); }
};

TEST(RoleSearchPathQueueTest, OneSearchesAtATime) {
    Ref<IDorvoRoleBase> a = create<Searcher>(), b = create<Searcher>(), stranger = create<Searcher>();
    for (const auto& role : {a, b, b}) RoleSearchPathQueue::add(role);
    // While `b` waits, the end of a role that is not running changes nothing.
    RoleSearchPathQueue::runEnd(stranger);
    EXPECT_EQ(RoleSearchPathQueue::currRunRole, a);
    RoleSearchPathQueue::runEnd(a);
    EXPECT_EQ(RoleSearchPathQueue::currRunRole, b);
    // Now nobody waits behind `b`, and the same call leaves no role running.
    RoleSearchPathQueue::runEnd(stranger);
    EXPECT_FALSE(RoleSearchPathQueue::currRunRole);
}

}  // namespace
}  // namespace dorvo
