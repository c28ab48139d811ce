/*
 * Compares drawn pictures with expected PNG files and tolerates small differences. The screen is
 * drawn first, then each pixel is compared channel by channel, and the share of differing pixels
 * decides. On failure the drawn picture is saved beside the program.
 */
#include "support/Pictures.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/drawing/Screen.h"
#include "support/Paths.h"

namespace dorvo::testing {
namespace {

Bytes readFile(const std::string& path) {
    std::ifstream stream(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

/// The share of pixels that a person would see as different.
double difference(const Picture& one, const Picture& other) {
    // Other measures count as wholly different, which also keeps the loop below within both
    // pictures.
    if (one.width() != other.width() || one.height() != other.height()) return 1;
    // Channels may be 24 apart: 100 and 124 pass as equal, 100 and 125 don't.
    auto far = [](int a, int b) { return std::abs(a - b) > 24; };
    std::size_t different = 0;
    for (std::size_t i = 0; i < one.pixels.size(); ++i) {
        Color32 a = one.pixels[i], b = other.pixels[i];
        different += far(a.r, b.r) || far(a.g, b.g) || far(a.b, b.b) || far(a.a, b.a);
    }
    return double(different) / one.pixels.size();
}

}  // namespace

::testing::AssertionResult looksLike(const Picture& drawn, const std::string& name, double tolerance) {
    std::optional<Picture> expected = Picture::decode(readFile(dataFolder() + "/pictures/" + name + ".png"));
    // Without an expected picture the share is 1, so a new test fails and leaves its drawing to be
    // kept.
    double share = expected ? difference(drawn, *expected) : 1;
    if (share < tolerance) return ::testing::AssertionSuccess();
    std::string path = std::filesystem::path(program()).parent_path() / (name + ".png");
    Bytes png = drawn.toPng();
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    return ::testing::AssertionFailure() << share * 100 << " % of the pixels differ; what was drawn is in " << path;
}

::testing::AssertionResult screenLooksLike(const std::string& name) {
    Screen::draw();
    return looksLike(Screen::picture(), name, 0.001);
}

}  // namespace dorvo::testing
