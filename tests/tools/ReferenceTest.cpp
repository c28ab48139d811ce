#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"
#include "support/Paths.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

TEST(ScriptReferenceTest, ItIsAScriptThatSaysWhatAClassOffers) {
    TemporaryFolder folder;
    ASSERT_EQ(runTool("write_reference", {folder / "reference.lua", folder.path()}).status, 0);
    std::string reference(view(Files::read(folder / "reference.lua")));
    for (const char* line : {"---@class DorvoBehaviour : Component\n", "---@field behCacheId number # read only\n",
                             "---@field show fun(self: DorvoBehaviour, a?: boolean)\n", "Engine.Camera = Camera\n",
                             "---@field getTransform fun(self: DorvoBehaviour): Transform\n"})
        EXPECT_NE(reference.find(line), std::string::npos) << line;
    EXPECT_NO_THROW(create<ScriptState>()->run(reference, "=reference"));
}

TEST(ScriptReferenceTest, HeadersLendTheirCommentsAndTheNamesThatLeaveNoDoubt) {
    TemporaryFolder folder;
    Files::write(folder / "src/ui/DorvoImage.h", R"(
/// Of another class.
class Other;

/// Shows a picture.
class DorvoImage : public DorvoComponent {
    void later() { delayLoadAssetImg(source_, 1, 2); }
    void delayLoadAssetImg(const std::map<int, int>& source, float seconds = std::max(1, 2),
                           float mostSeconds = {});
    void downloadImg(const std::string& url, const std::string& path);
    void downloadImg(int width, int height);
};)");
    ASSERT_EQ(runTool("write_reference", {folder / "reference.lua", folder / "src"}).status, 0);
    const std::string reference = Files::readText(folder / "reference.lua");
    for (const char* expected :
         {"\n\n--- Shows a picture.\n--- (src/ui/DorvoImage.h)\n---@class DorvoImage : DorvoComponent\n",
          "delayLoadAssetImg fun(self: DorvoImage, source: string, seconds: number, mostSeconds: number)\n",
          "downloadImg fun(self: DorvoImage, a: string, b: string)\n"})
        EXPECT_NE(reference.find(expected), reference.npos) << expected;
}

}  // namespace
}  // namespace dorvo::testing
