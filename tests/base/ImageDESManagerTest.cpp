/*
 * Checks that enciphered pictures become textures, from bytes in memory and from a local HTTP
 * server. The plain data is a width and a height followed by an image file, enciphered with DES
 * under the key and vector that SetUp puts into the shared configuration. Results arrive through a
 * callback while frames run, so the tests drive the frames themselves before they look at the
 * outcome.
 */
#include <gtest/gtest.h>

#include "../../tools/serving/HttpServer.h"
#include "base/ImageDESManager.h"
#include "config/PackConfig.h"
#include "engine/data/Des.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"
#include "support/Frames.h"

namespace dorvo {
namespace {

class ImageDESManagerTest : public ::testing::Test {
protected:
    void SetUp() override {
        // These two must equal the ones enciphered() uses, or nothing could be read back.
        PackConfig::GetInstance()->Picture_Key = "8 letter";
        PackConfig::GetInstance()->Picture_Vector = "another8";
        manager = SceneObject::make("pictures")->add<ImageDESManager>();
    }

    /// An image behind its width and height.
    static Bytes enciphered(std::int32_t width, std::int32_t height, const Bytes& image) {
        std::string plain;
        // Four bytes each, the lowest first: 3 becomes 3, 0, 0, 0, and -1 becomes four times 0xFF.
        for (std::int32_t number : {width, height})
            for (int i = 0; i < 4; ++i) plain += static_cast<char>(number >> 8 * i);
        plain.append(image.begin(), image.end());
        return des::encrypt(plain, "8 letter", "another8");
    }
    /// "3x2" for a picture of that size, "none", or "" while nobody was called.
    std::string deciphered(const Bytes& bytes) {
        std::string size;
        manager->DecryptStringFromBytes(bytes, [&](Ref<Texture2D> texture) {
            size = texture ? std::to_string(texture->width()) + "x" + std::to_string(texture->height()) : "none";
        });
        // The callback writes to the local size, so the frames have to run before it is returned.
        for (int i = 0; i < 3; ++i) World::frame();
        return size;
    }

    Ref<ImageDESManager> manager;
    Bytes png = create<Texture2D>(3, 2)->toPng();
};

TEST_F(ImageDESManagerTest, TheDecodedSizeHolds) {
    EXPECT_EQ(deciphered(enciphered(3, 2, png)), "3x2");
    // The size named in front gives way to that of the decoded image.
    EXPECT_EQ(deciphered(enciphered(7, 7, png)), "3x2");
    EXPECT_EQ(deciphered(enciphered(5, 4, {1})), "5x4");  // no image: an empty texture of the size that was named
    // Refused data still calls back, with no texture; "none" tells this apart from a callback that
    // never came. The sizes named "absurd" would multiply to 2 to the power of 60 pixels.
    struct {
        const char* why;
        Bytes bytes;
    } refused[] = {{"no image", enciphered(1, 1, {})},
                   {"no size", enciphered(0, 4, png)},
                   {"below 0", enciphered(-1, 4, png)},
                   {"absurd", enciphered(1 << 30, 1 << 30, png)},
                   {"not enciphered", png},
                   {"empty", {}}};
    for (auto& [why, bytes] : refused) EXPECT_EQ(deciphered(bytes), "none") << why;
}

TEST_F(ImageDESManagerTest, AFailedFetchCallsNobody) {
    dorvo::testing::HttpServer server;
    Bytes picture = enciphered(3, 2, png);
    server.answer("/picture", {.body = {picture.begin(), picture.end()}});
    std::vector<Ref<Texture2D>> loaded;
    manager->loadImg(server.url("/missing"), [&](Ref<Texture2D> texture) { loaded.push_back(texture); });
    // Waits until the first request has reached the server, so the two requests can't overtake
    // each other.
    ASSERT_TRUE(dorvo::testing::framesUntil([&] { return server.questions().size() == 1; }));
    manager->loadImg(server.url("/picture"), [&](Ref<Texture2D> texture) { loaded.push_back(texture); });
    ASSERT_TRUE(dorvo::testing::framesUntil([&] { return !loaded.empty(); }));
    // One texture for two requests: the failed one didn't call back, not even with an empty
    // texture.
    ASSERT_EQ(loaded.size(), 1u);
    EXPECT_EQ(loaded[0]->width(), 3);
}

}  // namespace
}  // namespace dorvo
