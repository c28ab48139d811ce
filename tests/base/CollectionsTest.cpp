/*
 * Pins down how the containers and number conversions of base/ behave at their edges: ties of
 * letter case in sorting, empty queues, duplicate keys, numbers too large for their type. Every
 * test builds its own objects, so the tests share no state and can run in any order. Within a test
 * the steps build on each other, since each removal or draw changes what the next line sees.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/ConvertUtils.h"
#include "base/Deque.h"
#include "base/DorvoArray.h"
#include "base/DorvoHashMap.h"
#include "base/DorvoRandom.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

class Player : public Object {
public:
    Player(std::string name, std::int32_t level) : name(std::move(name)), level(level) {}
    static void describe(ClassOf<Player>& it) {
        it.property("name", &Player::name);
        it.property("level", &Player::level);
    }
    std::string name;
    std::int32_t level;
};

TEST(DorvoArrayTest, SortsByAPropertyAndIsAQueue) {
    DorvoArray players;
    // The levels tell number order from text order: as numbers they sort 9, 10, 100, as text they
    // would sort 10, 100, 9.
    for (auto [name, level] : {std::pair{"b", 10}, {"B", 9}, {"a", 100}}) players.Add(create<Player>(name, level));
    auto names = [&] {
        std::string all;
        for (std::int32_t i = 0; i < players.Count(); ++i) all += players.GetItem(i).as<Player>()->name;
        return all;
    };
    players.Sort("level");
    EXPECT_EQ(names(), "Bba");
    players.Sort("name");
    // Names don't sort by character code, which would put "B" first; the small letter comes before
    // its capital.
    EXPECT_EQ(names(), "abB");
    EXPECT_THROW(players.Sort("size"), ArgumentError);
    // Three items are held, so index 3 is the first one out of range.
    EXPECT_THROW(players.RemoveByIndex(3), ArgumentError);
    EXPECT_EQ(players.shift().as<Player>()->name, "a");
    players.RemoveByIndex(1);
    EXPECT_EQ(names(), "b");
    players.Clear();
    EXPECT_TRUE(players.shift().isNone());
}

TEST(DorvoRandomTest, NothingIsDrawnTwice) {
    DorvoRandom pool(5);
    std::vector<std::int32_t> drawn = pool.getRandom(4), last = pool.getRandom(3);
    EXPECT_EQ(drawn.size(), 4u);
    ASSERT_EQ(last.size(), 1u);  // no more is left
    drawn.push_back(last.front());
    EXPECT_EQ(std::set<std::int32_t>(drawn.begin(), drawn.end()), (std::set<std::int32_t>{0, 1, 2, 3, 4}));
    // An emptied pool answers with as many -1 as were asked for, while a pool that runs short
    // answers with a shorter list.
    EXPECT_EQ(pool.getRandom(5), std::vector<std::int32_t>(5, -1));
    // Asking for the whole pool at once gives the numbers in order, not shuffled.
    EXPECT_EQ(DorvoRandom(3).getRandom(3), (std::vector<std::int32_t>{0, 1, 2}));
}

TEST(DequeTest, BothEnds) {
    Deque<int> steps;
    steps.PushBack(2);
    steps.PushBack(3);
    steps.PushFront(1);
    EXPECT_EQ(steps.PopFront(), 1);
    EXPECT_EQ(steps.PopBack(), 3);
    steps.Clear();
    EXPECT_EQ(steps.Count(), 0);
    EXPECT_THROW(steps.PopBack(), ArgumentError);
}

TEST(DorvoHashMapTest, AKeyIsAddedOnce) {
    DorvoHashMap map;
    map.Add("a", 1);
    EXPECT_THROW(map.Add("a", 2), ArgumentError);
    map.Remove("nothing");
    EXPECT_EQ(map.toArray(), std::vector<Value>{1});
}

TEST(ConvertUtilsTest, Numbers) {
    using C = ConvertUtils;
    // The byte is read as signed: 255 - 256 = -1.
    EXPECT_EQ(C::byteToInt(255), -1);
    EXPECT_EQ(C::byteToInt(127), 127);
    EXPECT_EQ(C::Ceiling(2.000001f), 3);
    EXPECT_EQ(C::floatToint(-0.5f), 0);
    EXPECT_EQ(C::longToInt(INT32_MIN), INT32_MIN);
    EXPECT_THROW(C::longToInt(2147483648), ArgumentError);
    EXPECT_EQ(C::GetBytes<std::int32_t>(1), (Bytes{1, 0, 0, 0}));
    EXPECT_EQ(C::GetBytes<std::int16_t>(-2), (Bytes{0xFE, 0xFF}));
    EXPECT_EQ(C::GetBytes(1.0f), (Bytes{0, 0, 0x80, 0x3F}));
    EXPECT_EQ(C::GetBytes(1.0).size(), 8u);
    EXPECT_EQ(C::arrayToString({"", "a", "b"}, "|"), "|a|b");
    // 0xFF can't occur in UTF-8 and becomes U+FFFD, which takes three bytes; with the "a" and the
    // kept zero that makes 5. The length is given because the literal would otherwise end at the
    // zero.
    EXPECT_EQ(C::byteArrayToString({'a', 0xFF, 0}), std::string("a\uFFFD\0", 5));
}

}  // namespace
}  // namespace dorvo
