/*
 * Runs photo uploads from Lua against a local HTTP server and checks the fields that arrive, the
 * event that follows and what stays in the photo queue. The fixture registers script listeners
 * that keep the latest event in the globals heard and answer, and begin() refills the queue with
 * the photos A, B and C. A test starts an upload, lets frames run until heard is set, then
 * compares the queue or the server's last question. The last test leaves the network out and
 * covers scaling and drawing.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "../../tools/serving/HttpServer.h"
#include "config/DorvoVer.h"
#include "engine/drawing/Texture2D.h"
#include "engine/log/Log.h"
#include "engine/ui/RawImage.h"
#include "media/uploadingPhoto.h"
#include "support/Frames.h"
#include "support/UiTest.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {
namespace {

class PhotoUploadTest : public testing::UiTest {
protected:
    void SetUp() override {
        server.answer("/up", {"stored"});
        server.answer("/full", {.status = 507});
        give("good", server.url("/up"));
        give("bad", server.url("/full"));
        // lua() gives back the error text or the returned value, so an empty string here means
        // that the chunk ran through and returned nothing.
        ASSERT_EQ(lua(R"(
            U = uploadingPhoto
            for _, name in ipairs{"uploadIconServerSucceedEvent", "uploadIconServerErrorEvent",
                                  "choiceUploadIconErrorEvent"} do
                DorvoLuaIO.listenerAppEvent(name, function(event) heard, answer = name, event.data end, "test")
            end
            function begin()
                heard = nil
                U.clearData()
                U._url, U.http_type, U.delEnabled = good, 1, true
                for _, photo in ipairs{"A", "B", "C"} do U.addPhotoBytes(photo) end
            end
            begin())"),
                  "");
    }
    // Runs frames until a listener has set heard. begin() sets it to nil first, or the event of an
    // earlier upload would end the wait at once.
    std::string result() {
        EXPECT_TRUE(testing::framesUntil([&] { return lua("return heard") != ""; }, 30));
        return lua("return heard");
    }
    // Joins the photos in queue order. Each is a single letter in these tests, so "AC" means that
    // B is gone.
    static std::string queue() {
        std::string all;
        for (const Bytes& photo : uploadingPhoto::photoBytesList) all += view(photo);
        return all;
    }

    /// As "name=value in file".
    std::string sent() const {
        // Only the newest question is read, so call this after result() has seen the upload end.
        std::ostringstream all;
        const testing::HttpQuestion last = server.questions().back();
        for (const auto& field : last.fields()) all << field << "; ";
        return all.str();
    }

    testing::HttpServer server;
};

// Pins the order of the form: binary parts, the photo, the built-in fields, the added parameters,
// then local. A parameter added twice keeps its first place with its last value, so z comes before
// gid as "new". The added gid=31 does not replace the built-in gid=30; both are sent.
TEST_F(PhotoUploadTest, ThePartsComeInTheirOrderAndTheSignStaysOutOfTheLog) {
    std::string logged;
    const int listener = log::listen([&](const log::Line& line) { logged += line.message; });
    ASSERT_EQ(lua(R"(
        U.uid, U.serverId, U.iconNmae, U.md5Encrypt = 1001, 7, "a.jpg", "5ecret"
        U.addParam("z", "old"); U.addParam("gid", 31); U.addParam("z", "new"); U.addParam("gone", "1")
        U.removeParam("gone")
        U.addHeadParam("X-Role", "ann")
        U.addBinaryParam("small|s.jpg", "S")
        U.iconUpload(1))"),
              "");
    EXPECT_EQ(result(), "uploadIconServerSucceedEvent");
    log::stopListening(listener);
    EXPECT_EQ(lua("return answer"), "stored");
    EXPECT_EQ(sent(),
              "small=S in s.jpg; f=B in a.jpg; gid=30; oprid=7; roleid=1001; relativePath=; fileName=a.jpg; "
              "sign=5ecret; z=new; gid=31; local=" +
                  DorvoVer::getSDKLanguage() + "; ");
    EXPECT_EQ(server.questions().back().header("X-Role"), "ann");
    // Shows that fields are logged at all; without it the search for the sign below would prove
    // nothing.
    EXPECT_NE(logged.find("post field"), std::string::npos);
    EXPECT_EQ(logged.find("5ecret"), std::string::npos);

    // With http_type 2 the form holds just the parameters and then the binary parts, which are
    // still there from the first upload. No photo is needed, so the emptied queue is no error, and
    // a local given by the script is sent once, as "fr".
    lua("heard = nil; U.http_type = 2; U.addParam('local', 'fr'); U.clearPhotoList(); U.iconUpload(0)");
    EXPECT_EQ(result(), "uploadIconServerSucceedEvent");
    EXPECT_EQ(sent(), "z=new; gid=31; local=fr; small=S in s.jpg; ");
}

// The photo is tracked itself, not by its index. If A is removed while B is under way, the result
// still drops B and leaves "C"; if B was removed by hand, nothing more goes and "AC" stays. A
// second upload replaces the first, so only C is dropped. Failures drop the photo too, except for
// index 3, which names none. With http_type 2 the first photo goes, whatever the index.
TEST_F(PhotoUploadTest, AResultDropsThePhotoThatWasSent) {
    const char *success = "uploadIconServerSucceedEvent", *failure = "uploadIconServerErrorEvent";
    const struct {
        const char *script, *event, *left;
    } cases[] = {{"U.iconUpload(1)", success, "AC"},
                 {"U.iconUpload(1); U.removePhoto(0)", success, "C"},
                 {"U.iconUpload(1); U.removePhoto(1)", success, "AC"},
                 {"U.iconUpload(0); U.iconUpload(2)", success, "AB"},
                 {"U.delEnabled = false; U.iconUpload(1)", success, "ABC"},
                 {"U._url = bad; U.iconUpload(2)", failure, "AB"},
                 {"U._url = 'nowhere'; U.iconUpload(2)", failure, "AB"},
                 {"U.iconUpload(3)", failure, "ABC"},
                 {"U.addBinaryParam('no name', 'S'); U.iconUpload(1)", failure, "AC"},
                 {"U.http_type = 2; U.iconUpload(2)", success, "BC"},
                 {"U.clearPhotoList(); U.iconUpload(0)", "choiceUploadIconErrorEvent", ""}};
    for (const auto& [script, event, left] : cases) {
        // begin() restores the address, http_type and delEnabled, so the changes of one case do
        // not reach the next.
        ASSERT_EQ(lua(std::string("begin(); ") + script), "");
        EXPECT_EQ(result(), event) << script;
        EXPECT_EQ(queue(), left) << script;
    }
}

// An upload that clearData() cuts off must raise no event, so failed has to stay unset even though
// its address answers with an error.
TEST_F(PhotoUploadTest, OneThatIsClearedAwayReportsNothingAndAListenerMayBeginTheNext) {
    lua("U._url = bad; U.iconUpload(0); U.clearData(); assert(U._url == '' and U.http == nil and U.gid == '30')");
    ASSERT_EQ(lua(R"(
        begin()
        DorvoLuaIO.listenerAppEvent("uploadIconServerErrorEvent", function() failed = true end, "next")
        DorvoLuaIO.listenerAppEvent("uploadIconServerSucceedEvent", function()
            if U.getCount() > 1 then U.iconUpload(1) end
        end, "next")
        U.iconUpload(0))"),
              "");
    // Gets empty only if a photo is dropped after its listeners have run. A's listener counts
    // three and sends index 1, B; B's counts two and sends C; C's counts one and stops. Were A
    // dropped first, index 1 would be C and B would be left over.
    EXPECT_TRUE(testing::framesUntil([] { return queue().empty(); }, 30));
    EXPECT_EQ(lua("return failed"), "");
}

TEST_F(PhotoUploadTest, PhotosAreScaledAndShown) {
    // The picture is stretched to the size asked for, 40x40 to 16x8, without keeping its
    // proportions.
    const Bytes small =
        uploadingPhoto::getScalePhotoToJPG(Picture(40, 40, {255, 0, 0, 255}).toPng(), 16, 8, Texture::Filter::linear);
    // One pixel high, but 8193 wide: a single side is enough to be refused.
    const Bytes large = Picture(8193, 1).toJpeg();
    try {
        uploadingPhoto::getScalePhotoToJPG(large, 16, 8, Texture::Filter::linear);
        FAIL();
    } catch (const ArgumentError& error) {
        EXPECT_NE(std::string(error.what()).find("too large"), std::string::npos) << error.what();
    }
    uploadingPhoto::photoBytesList = {small};
    Ref<SceneObject> object = SceneObject::makeRect("avatar", canvas->rectTransform());
    object->add<RawImage>();
    Ref<DorvoImage> image = object->add<DorvoImage>();
    give("image", image);
    // drawImage counts from 1, so 0 and 2 both miss the only photo and leave the image without a
    // texture. getPhotoBytes counts from 0, so 1 gives nil, and the length for an index out of
    // range is 0.
    EXPECT_EQ(lua("U.drawImage(image, 0); U.drawImage(image, 2); return U.getPhotoBytes(1) or U.getPhotoBytesLen(-1)"),
              "0");
    EXPECT_FALSE(image->getTexture());
    lua("U.drawImage(image, 1)");
    ASSERT_TRUE(image->getTexture());
    const Picture& shown = image->getTexture()->picture();
    EXPECT_EQ(Vector2(shown.width(), shown.height()), Vector2(16, 8));
    // Compares red with green at the far corner and leaves some room, because JPEG does not keep
    // colours exactly.
    EXPECT_GT(shown.at(15, 7).r - shown.at(15, 7).g, 240);
}

}  // namespace
}  // namespace dorvo
