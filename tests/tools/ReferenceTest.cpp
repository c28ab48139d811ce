/*
 * Runs the write_reference tool and searches the script it writes for expected lines. The first
 * test uses the project's real folder and also runs the result; the second builds a small project
 * in a temporary folder, whose sources contain things that are easy to misread, and checks which
 * comments, names and events end up in the reference.
 */
#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"
#include "support/Paths.h"
#include "support/Program.h"

namespace dorvo::testing {
namespace {

// Covers inheritance, overloads, optional and read-only members, and events. A line has to match
// to the letter, since the search is for plain text.
TEST(ScriptReferenceTest, ItIsAScriptThatSaysWhatAClassOffers) {
    TemporaryFolder folder;
    ASSERT_EQ(runTool("write_reference", {folder / "reference.lua", contentFolder() + "/.."}).status, 0);
    std::string reference(view(Files::read(folder / "reference.lua")));
    for (const char* line :
         {"---@class DorvoBehaviour : Component\n", "Engine.Camera = Camera\n",
          "---@field getTransform fun(self: DorvoBehaviour): Transform\n",
          "---@field addEventListener fun(self: DorvoBehaviour, name: string, callback: function, sign?: string)\n",
          "---@field addEventListener fun(self: DorvoBehaviour, name: string, proxyId: number, sign?: string)\n",
          "---@field connectGameSocket fun(host: string, port: number)\n",
          "---@field SetInt fun(key: string, value: number)\n", "--- Sends onChangeEvent, t_onEndEvent.\n",
          "--- Sends ApplicationFocus, ApplicationPause.\n", ", stageLeftMouseUpEvent",
          "---@field normalized Vector3 # read only\n", "\nfunction Vector3:Set(x, y, z) end\n",
          "\nfunction Frame.Update:Add(called, owner) end\n"})
        EXPECT_NE(reference.find(line), std::string::npos) << line;
    // The annotations are comments to Lua, so this checks the statements between them: they have
    // to parse and also run without an error.
    EXPECT_NO_THROW(create<ScriptState>()->run(reference, "=reference"));
}

TEST(ScriptReferenceTest, SourcesLendTheirCommentsAndNames) {
    TemporaryFolder folder;
    // The tool expects a project's root, so the real content is linked in beside the made-up
    // sources.
    std::filesystem::create_directory_symlink(contentFolder(), folder / "content");
    // The first comment belongs to another class and mustn't pass to DorvoImage. The call in
    // later() comes before the declaration, but its arguments aren't parameter names. The commas
    // in the pair and in std::max(1, 2) don't separate parameters.
    Files::write(folder / "src/ui/DorvoImage.h", R"(
/// Of another class.
class Other;

/// Shows a picture.
class DorvoImage : public DorvoComponent {
    void later() { delayLoadAssetImg(source_, 1, 2); }
    /// Waits
    /// a while.
    void delayLoadAssetImg(const std::pair<std::string, int>& source, float end = std::max(1, 2),
                           float mostSeconds = {});
    void downloadImg(const std::string& url, const std::string& path);  // in the background
    void downloadImg(int width, int height);
};)");
    // Only the dispatched event counts as sent, not the one listened to. createQRcode has no
    // declaration in the header, so its parameter names come from the lambda.
    Files::write(folder / "src/ui/DorvoImage.cpp", R"(
void DorvoImage::show() {
    loader->addEventListener(DorvoEventEnum::onErrorEvent, {});
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent));
}
void DorvoImage::describe(ClassOf<DorvoImage>& it) {
    it.operation("createQRcode", +[](DorvoImage& self, std::string text, int width, int height) {});
})");
    // The slashes within the string don't begin a comment; the ones after it do.
    Files::write(folder / "src/core/DorvoEvent.h", R"(
class DorvoEvent : public Object {
    DorvoEvent(std::string title, Value first = {}, Value second = {});
    std::string name = "http://nowhere";  // what has happened
};)");
    ASSERT_EQ(runTool("write_reference", {folder / "reference.lua", folder.path()}).status, 0);
    const std::string reference = Files::readText(folder / "reference.lua");
    // The parameter end becomes end_, as end is a keyword in Lua. Both downloadImg overloads take
    // two parameters, so the names url and path have to be chosen by type. Default arguments turn
    // a constructor into several forms of New, with one more parameter each time.
    for (const char* expected :
         {"\n\n--- Shows a picture.\n--- (src/ui/DorvoImage.h)\n---\n--- Sends onCompleteEvent.\n"
          "---@class DorvoImage : DorvoComponent\n",
          "--- Waits a while.\n---@field delayLoadAssetImg fun(self: DorvoImage, source: string, end_: number, "
          "mostSeconds: number)\n",
          "--- in the background\n---@field downloadImg fun(self: DorvoImage, url: string, path: string)\n",
          "createQRcode fun(self: DorvoImage, text: string, width: number, height: number)\n",
          "--- what has happened\n---@field name string\n",
          "---@field New fun(title: string): DorvoEvent\n---@field New fun(title: string, first: any): DorvoEvent\n"})
        EXPECT_NE(reference.find(expected), reference.npos) << expected;
}

}  // namespace
}  // namespace dorvo::testing
