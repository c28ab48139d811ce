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
    if (one.width() != other.width() || one.height() != other.height()) return 1;
    auto far = [](int a, int b) { return std::abs(a - b) > 24; };
    std::size_t different = 0;
    for (std::size_t i = 0; i < one.pixels.size(); ++i) {
        Color32 a = one.pixels[i], b = other.pixels[i];
        different += far(a.r, b.r) || far(a.g, b.g) || far(a.b, b.b) || far(a.a, b.a);
    }
    return double(different) / one.pixels.size();
}

}  // namespace

::testing::AssertionResult screenLooksLike(const std::string& name) {
    Screen::draw();
    std::optional<Picture> expected = Picture::decode(readFile(dataFolder() + "/pictures/" + name + ".png"));
    double share = expected ? difference(Screen::picture(), *expected) : 1;
    if (share < 0.001) return ::testing::AssertionSuccess();
    std::string path = std::filesystem::path(program()).parent_path() / (name + ".png");
    Bytes drawn = Screen::picture().toPng();
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char*>(drawn.data()), std::streamsize(drawn.size()));
    return ::testing::AssertionFailure() << share * 100 << " % of the pixels differ; the screen is in " << path;
}

}  // namespace dorvo::testing
