#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "engine/threads/Worker.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
    dorvo::Worker::joinAll(5);
    dorvo::World::end();  // closes script states too, whose memory the leak checker can't look into
    return result;
}
