/*
 * Checks pictures against their PNG and JPEG files, then the textures and materials that use them.
 * Several tests encode a small picture or put a file together byte by byte, hand it to
 * Picture::decode and look at the optional result, which is empty for a refused file. Textures
 * report misuse with ArgumentError instead, while load() answers false for data it can't read.
 */
#include <gtest/gtest.h>
#include <zlib.h>

#include <random>

#include "engine/data/Compression.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// Every pixel another colour; the bottom row is the darkest.
Picture sample(int width = 24, int height = 17) {
    Picture picture(width, height);
    // Red ends at 23 * 8 = 184 and green at 16 * 12 = 192. Beyond 32 by 22 pixels they would no
    // longer fit into a byte.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.at(x, y) = {x * 8, y * 12, 90, 255 - x};
    return picture;
}

// A PNG chunk: the big-endian length counts the content alone, while the checksum at the end
// covers kind and content.
std::string chunkOf(const std::string& kind, const std::string& content) {
    auto number = [](std::uint32_t n) { return std::string{char(n >> 24), char(n >> 16), char(n >> 8), char(n)}; };
    const std::string checked = kind + content;
    return number(content.size()) + checked +
           number(::crc32(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size()));
}

TEST(TextureTest, OneLimitHoldsForFilesAndMadeTextures) {
    for (auto [width, height, fits] : {std::tuple(8192, 1, true), {8193, 1, false}, {1, 8193, false}}) {
        Picture picture(width, height);
        EXPECT_EQ(Picture::decode(picture.toPng()).has_value(), fits) << width << " by " << height;
        EXPECT_EQ(Picture::decode(picture.toJpeg()).has_value(), fits) << width << " by " << height;
    }
    // The area is limited as well as each side: 8192 * 2048 is 2^24 pixels and fits, 4097 * 4096
    // is 4096 more and doesn't. With INT32_MAX twice, the product must not wrap round to something
    // small.
    EXPECT_TRUE(Picture::fits(8192, 2048));
    EXPECT_THROW(create<Texture2D>(4097, 4096), ArgumentError);
    EXPECT_THROW(create<Texture2D>(INT32_MAX, INT32_MAX), ArgumentError);
}

TEST(TextureTest, AJpegWithScansWithoutEndIsGivenUp) {
    using namespace std::string_literals;
    auto withScans = [](int count) {
        std::string file = "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, '\1');       // how coarse it is
        file += "\xFF\xC2\0\x0B\x08\0\x08\0\x08\x01\x01\x11\0"s;                      // progressive, 8 by 8, grey
        file += "\xFF\xC4\0\x14\0\x01"s + std::string(16, '\0');                      // one code
        for (int i = 0; i < count; ++i) file += "\xFF\xDA\0\x08\x01\x01\0\0\0\0\0"s;  // a scan
        file += "\xFF\xD9";
        return Picture::decode(Bytes(file.begin(), file.end()));
    };
    EXPECT_TRUE(withScans(50));
    // 500 scans of 11 bytes add only 5500 bytes, so the size of the file can't give it away; the
    // number of scans has to count.
    EXPECT_FALSE(withScans(500));
}

TEST(TextureTest, APngWithFarMorePixelsThanItShowsIsRefused) {
    auto withSurplus = [&](std::size_t zeros) {
        // A 1 by 1 picture needs 5 bytes, a filter byte and four channels. The noise hardly packs,
        // so both files are around 200,000 bytes long; with 4 << 20 zeros the data unpacks to
        // about 22 times that.
        std::string rows(5 + zeros, '\0');
        std::minstd_rand noise;
        for (int i = 0; i < 200'000; ++i) rows += static_cast<char>(noise() >> 8);
        const std::string small(view(Picture(1, 1).toPng()));
        // The new IDAT takes the place of the old one: the head is cut before its four length
        // bytes, and the last 12 bytes are the empty IEND chunk.
        const std::string file = small.substr(0, small.find("IDAT") - 4) +
                                 chunkOf("IDAT", std::string(view(compression::deflate(rows)))) +
                                 small.substr(small.size() - 12);
        return Picture::decode(Bytes(file.begin(), file.end()));
    };
    EXPECT_TRUE(withSurplus(0));
    EXPECT_FALSE(withSurplus(4 << 20));
}

TEST(TextureTest, APngOfSixteenBitsKeepsItsShadesUnlessItSaysThatTheyAreLight) {
    using namespace std::string_literals;
    auto read = [](const std::string& gamma) {
        // One pixel of three 16-bit channels: after the filter byte come 0x8000, 0x4000 and
        // 0xFFFF, whose high bytes are 128, 64 and 255.
        const std::string file = "\x89PNG\r\n\x1a\n" + chunkOf("IHDR", "\0\0\0\1\0\0\0\1\x10\2\0\0\0"s) + gamma +
                                 chunkOf("IDAT", std::string(view(compression::deflate("\0\x80\0\x40\0\xff\xff"s)))) +
                                 chunkOf("IEND", "");
        return Picture::decode(Bytes(file.begin(), file.end())).value().at(0, 0);
    };
    EXPECT_EQ(read(""), Color32(128, 64, 255));
    // 0x000186A0 is 100000, a gamma of 1.0. The shades are then linear light, and half the light
    // becomes roughly 188 on the usual curve.
    EXPECT_GT(read(chunkOf("gAMA", "\0\x01\x86\xa0"s)).r, 180);
}

TEST(TextureTest, PicturesSurviveTheirFiles) {
    Picture picture = sample();
    std::optional<Picture> png = Picture::decode(picture.toPng());
    ASSERT_TRUE(png);
    EXPECT_EQ(png->pixels, picture.pixels);
    std::optional<Picture> jpeg = Picture::decode(picture.toJpeg(95));
    ASSERT_TRUE(jpeg);
    EXPECT_EQ(jpeg->width(), 24);
    // Green grows with y, so an upside-down picture would swap these two values. JPEG has no
    // alpha, so the 252 at x = 3 comes back as 255.
    EXPECT_NEAR(jpeg->at(0, 0).g, 0, 12);
    EXPECT_NEAR(jpeg->at(23, 16).g, 192, 12);
    EXPECT_EQ(jpeg->at(3, 3).a, 255);
    EXPECT_LT(picture.toJpeg(5).size(), picture.toJpeg(95).size());
}

TEST(TextureTest, WhatIsInvisibleLendsNoColourToTheEdges) {
    Picture picture(3, 3, {0, 0, 0, 0});
    picture.at(0, 0) = {200, 100, 50};
    std::optional<Picture> loaded = Picture::decode(picture.toPng());
    // Colour spreads to a transparent neighbour, even diagonally, while its alpha stays 0; a pixel
    // two steps away gets nothing.
    EXPECT_EQ(loaded->at(1, 1), Color32(200, 100, 50, 0));
    EXPECT_EQ(loaded->at(2, 2), Color32(0, 0, 0, 0));
}

TEST(TextureTest, BrokenFilesAreNoPictures) {
    for (const Bytes& file : {sample().toPng(), sample().toJpeg()}) {
        // The cuts stop 12 bytes before the end, the length of a PNG's closing chunk, since the
        // pixels may all be there by then.
        for (std::size_t length = 0; length + 12 < file.size(); length += 7)
            EXPECT_FALSE(Picture::decode(Bytes(file.begin(), file.begin() + length)))
                << length << " of " << file.size();
        for (std::size_t at = 10; at < file.size(); at += 3) {  // any answer will do, as long as there is one
            Bytes damaged = file;
            damaged[at] ^= 0x55;
            Picture::decode(damaged);
        }
    }
    Ref<Texture2D> texture = create<Texture2D>(3, 2);
    EXPECT_FALSE(texture->load(Bytes{1, 2, 3}));
    EXPECT_EQ(texture->width(), 3);
}

TEST(TextureTest, TakesTheSizeOfWhatItLoadsEvenWithoutAReadableCopy) {
    Ref<Texture2D> texture = create<Texture2D>(2, 2, Texture2D::Format::argb4444);
    texture->apply(true);
    EXPECT_THROW(texture->pixels(), ArgumentError);
    EXPECT_THROW(texture->toPng(), ArgumentError);
    EXPECT_TRUE(texture->load(sample().toPng()));
    EXPECT_EQ(texture->width(), 24);
    EXPECT_EQ(texture->format(), Texture2D::Format::argb4444);
}

TEST(TextureTest, PixelsAreReadAndWritten) {
    Ref<Texture2D> texture = create<Texture2D>(sample());
    EXPECT_EQ(Color32(texture->pixel(5, 0)), Color32(40, 0, 90, 250));
    texture->setPixel(5, 0, {1, 0, 0, 1});
    EXPECT_EQ(texture->pixels()[5], Color32(255, 0, 0));
    EXPECT_THROW(texture->pixel(24, 0), ArgumentError);
    EXPECT_THROW(texture->setPixels(std::vector<Color32>(3)), ArgumentError);
    Ref<Texture2D> held = texture;
    texture->destroy();
    EXPECT_FALSE(held);
}

TEST(MaterialTest, ACopyCarriesEverythingAndAnotherShaderKeepsIt) {
    Ref<Material> material = create<Material>(Shader::find("dorvo/DorvoUIShader"));
    material->set("_Amount", 0.5f);
    material->set("_DissolveTex", Texture2D::white());
    material->setTextureScale("_MainTex", {2, 3});
    material->enableKeyword("GLOW");
    Ref<Material> copy = create<Material>(*material);
    // The values stay with the material when its shader changes. The copy's keywords are its own:
    // switching GLOW off there leaves it on in the first material.
    copy->setShader(Shader::find("dorvo/DorvoUIDissolveEffectShader"));
    EXPECT_EQ(copy->number("_Amount"), 0.5f);
    EXPECT_EQ(copy->texture("_DissolveTex"), Ref<Texture>(Texture2D::white()));
    EXPECT_EQ(copy->textureScaleOffset("_MainTex"), Vector4(2, 3, 0, 0));
    EXPECT_TRUE(copy->isKeywordEnabled("GLOW"));
    copy->disableKeyword("GLOW");
    EXPECT_TRUE(material->isKeywordEnabled("GLOW"));
    EXPECT_EQ(material->number("_Nothing"), 0);
    EXPECT_FALSE(material->texture("_Nothing"));
    EXPECT_FALSE(material->has("_Nothing"));
    EXPECT_FALSE(Shader::find("dorvo/DorvoUiShader"));
}

}  // namespace
}  // namespace dorvo
