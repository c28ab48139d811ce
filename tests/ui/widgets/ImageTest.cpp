/*
 * Checks the image widgets: DorvoImage with its sprites, textures, downloads, delays, photos and
 * QR codes, then the frame film and the slide pages. For DorvoImage, widget builds an object with
 * the wanted graphics, hands it to Lua as w and records three of its events by name. The usual
 * path is to set a source or start a download, let frames pass until an event or a texture comes,
 * and compare the outcome; a local web server supplies answers and counts requests. Since heard
 * also empties the record, its calls divide a test into stages.
 */
#include <cstdio>

#include "../../resources/LoadTest.h"
#include "config/CacheFolder.h"
#include "config/DorvoVer.h"
#include "core/TimeManager.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "media/capture/ScreenShotTools.h"
#include "media/uploadingPhoto.h"
#include "ui/widgets/images/DorvoImage.h"
#include "ui/widgets/images/DorvoImageFrame.h"
#include "ui/widgets/images/DorvoImgPages.h"

namespace dorvo {
namespace {

using Event = DorvoEventEnum;
using testing::framesUntil;

class DorvoImageTest : public testing::LoadTest {
protected:
    /// A widget beside some graphics, which the scripts know as `w`.
    template <class... Graphics>
    Ref<DorvoImage> widget() {
        // The graphics are added before the widget, in the order of the template arguments; with
        // none, the widget has nothing to show a picture on.
        Ref<SceneObject> object = SceneObject::makeRect("picture", canvas->rectTransform());
        (object->add<Graphics>(), ...);
        Ref<DorvoImage> made = object->add<DorvoImage>();
        // Names are appended without a separator, so two completions in a row read as one long
        // word.
        for (const char* name : {Event::onCompleteEvent, Event::onErrorEvent, Event::onFillAmountEndEvent})
            made->addEventListener(name, [this](DorvoEvent& event) { events += event.name; });
        give("w", made);
        return made;
    }
    std::string heard() { return std::exchange(events, {}); }
    std::string nextHeard() {
        // The result of the wait is dropped: if it runs out, the answer is an empty string and the
        // comparison fails.
        return framesUntil([&] { return !events.empty(); }, 30), heard();
    }
    static bool comesToRest(const Ref<DorvoImage>& image) {
        // A widget forgets its source when a load fails, so an empty source marks the end of a
        // failed attempt.
        return framesUntil([&] { return !image->source(); }, 30);
    }
    /// What an independent reader makes of a picture.
    static std::string scan(const std::string& file) {
        // The pipe is closed by the deleter. The tool's error output is thrown away, so a code
        // that cannot be read shows up as empty text.
        std::unique_ptr<FILE, int (*)(FILE*)> reader(
            popen(("zbarimg -q --raw -1 " + file + " 2>/dev/null").c_str(), "r"), pclose);
        std::string read(4096, '\0');
        read.resize(std::fread(read.data(), 1, read.size(), reader.get()));
        return read;
    }

    const std::string icons = "samples/widgets/iconsatlas.", cached = CacheFolder::pictures + "/face.png";
    testing::HttpServer web;
    std::string events;
};

TEST_F(DorvoImageTest, TheLastSpriteAskedForShowsAndOnlyARepetitionIsAnswered) {
    Ref<DorvoImage> image = widget<Image>();
    image->setNativeSize();
    // The transparency is set in advance and the object hidden, so both must take effect only when
    // the sprite arrives.
    image->preSet_alpha = 0.5f;
    image->forceHide();
    image->setSource(icons + "star");
    // The gem is asked for before the star has come, and the star must not show afterwards.
    image->setSource(icons + "gem");
    ASSERT_TRUE(framesUntil([&] { return image->getSprite() && image->sceneObject().isActive(); }, 30));
    EXPECT_EQ(image->getSprite()->name(), "gem");
    EXPECT_EQ(image->width(), 96);
    EXPECT_EQ(image->sceneObject().get<Image>()->color().a, 0.5f);
    EXPECT_EQ(heard(), "");
    // Asking for what already shows needs no load and is answered on the spot, whereas the first
    // load of the sprite sent no event.
    image->setSource(icons + "gem");
    EXPECT_EQ(heard(), "onCompleteEvent");

    image->toGray(true);
    image->setSource(icons + "heart");
    EXPECT_EQ(image->getSprite()->name(), "heart") << "its atlas is there";
    // The new source has replaced the gray material by the plain one.
    EXPECT_EQ(image->sceneObject().get<Image>()->material(), Material::plain());
    image->setSource(icons + "nothing");
    // A sprite that the atlas lacks leaves the old one standing, but its source is forgotten; only
    // an empty source takes the sprite away.
    EXPECT_EQ(image->getSprite()->name(), "heart");
    EXPECT_FALSE(image->source());
    image->setSource("samples/lostatlas.star");
    EXPECT_TRUE(comesToRest(image));
    image->setSource("");
    EXPECT_FALSE(image->getSprite());
}

TEST_F(DorvoImageTest, TheLogNamesTheSpriteThatAnAtlasLacks) {
    std::string warnings;
    const int listener = log::listen([&](const log::Line& line) {
        if (line.kind == log::Kind::warning) warnings += line.message;
    });
    Ref<DorvoImage> image = widget<Image>();
    image->setSource(icons + "nothing");
    EXPECT_TRUE(comesToRest(image));
    // The listener refers to the local string, so it has to be taken off before that string goes.
    log::stopListening(listener);
    EXPECT_NE(warnings.find("iconsatlas' has no sprite 'nothing'"), warnings.npos) << warnings;
}

TEST_F(DorvoImageTest, ASourceThatDoesNotSuitItsObjectIsRefused) {
    // The kind of source must match the graphic: a texture needs a RawImage, and a sprite from an
    // atlas needs an Image.
    const std::tuple<Ref<DorvoImage>, const char*, const char*> cases[] = {
        {widget<>(), "dressup/cat", "not find rawImage"},
        {widget<Image>(), "dressup/cat.png", "not find Image3333"},
        {widget<Image>(), "dressup/cat.jpeg", "not find Image3333"},
        {widget<RawImage>(), "gui/iconsatlas.star", "load atlas must use assetimage"}};
    for (auto& [image, source, message] : cases) {
        image->setSource(source);
        // Taking the errors out leaves the next case with only its own.
        EXPECT_NE(std::exchange(errors, {}).find(message), std::string::npos) << message;
    }
    EXPECT_EQ(heard(), "");
}

TEST_F(DorvoImageTest, OnlyListedTexturesComeFromTheFolderOfARegionAbroad) {
    // The entry has no ending, so it covers both the png and the jpeg below. The region's folder
    // is put in front only if the texture is listed and the region is abroad: kr/ changes the
    // path, cn/ does not.
    DorvoImage::addResLang("title/logo");
    const char* cases[][3] = {{"kr/", "title/logo.png", "kr/title/logo.png"},
                              {"kr/", "title/logo.jpeg", "kr/title/logo.jpeg"},
                              {"kr/", "title/other.png", "title/other.png"},
                              {"cn/", "title/logo.png", "title/logo.png"}};
    for (auto [region, source, expected] : cases) {
        DorvoVer::res_v = region;
        Ref<DorvoImage> image = widget<RawImage>();
        image->setSource(source);
        EXPECT_EQ(image->cache_source, expected);
    }
}

TEST_F(DorvoImageTest, ATextureThatFailedInSilenceCanBeAskedForAgainAndALateOneIsPassedOver) {
    // The first request fails and the second gets a picture 3 wide; the slow picture is 9 wide, so
    // the width tells which one shows.
    web.answerInTurn("/a.png", {{.status = 500}, {picture(3)}});
    web.answer("/slow.png", {.body = picture(9), .delay = 0.2});
    Ref<DorvoImage> image = widget<RawImage>();
    image->setSource(web.url("/a.png"));
    ASSERT_TRUE(comesToRest(image));
    // These frames give a second attempt the chance to happen; there must be neither one nor an
    // event.
    frames(45);
    EXPECT_EQ(heard(), "");
    EXPECT_EQ(web.questions().size(), 1u);

    image->setSource(web.url("/slow.png"));
    image->setSource(web.url("/a.png"));
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
    // A second widget waits for the slow picture, which proves that it has arrived before the
    // first widget is looked at again.
    Ref<DorvoImage> other = widget<RawImage>();
    other->setSource(web.url("/slow.png"));
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
    EXPECT_EQ(image->getTexture()->width(), 3);
    EXPECT_EQ(image->getTexture()->name(), "a");

    image->setSource("res/img2/dissolve/dissolve.png");
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
    EXPECT_EQ(image->getTexture()->name(), "dissolve");
}

TEST_F(DorvoImageTest, ACachedFileIsShownUnlessItIsMissingOrBroken) {
    // The file on disk is 4 wide if good and the server's picture 7, so the width shows where the
    // picture came from. The other files are absent, too short or not a picture, and must be
    // replaced by the download.
    const struct {
        std::string name, file;
        int width;
    } cases[] = {{"missing", "", 7}, {"short", "123456789", 7}, {"broken", loginPage, 7}, {"good", picture(4), 4}};
    for (auto& [name, file, width] : cases) {
        SCOPED_TRACE(name);
        const std::string path = CacheFolder::pictures + "/" + name + ".png", address = "/" + name + ".png";
        if (!file.empty()) Files::write(path, file);
        web.answer(address, {picture(7)});
        Ref<DorvoImage> image = widget<RawImage>();
        // The second call comes while the first is under way and must not cause another request or
        // event.
        for (int twice = 0; twice < 2; ++twice) image->downloadImg(web.url(address), path);
        ASSERT_EQ(nextHeard(), "onCompleteEvent");
        EXPECT_EQ(image->getTexture()->width(), width);
        EXPECT_EQ(Picture::decode(Files::read(path))->width(), width);
        EXPECT_EQ(web.ranges(address).empty(), name == "good");
    }
    // One request for each of the three bad files, and none for the good one.
    EXPECT_EQ(web.questions().size(), 3u);
}

TEST_F(DorvoImageTest, ADownloadShowsAlsoWhenItsAddressNamesNoKindOfFile) {
    // The server reads the width from the query, so two addresses that differ only there must not
    // be mixed up.
    web.answer("/face",
               [](const testing::HttpQuestion& asked) { return testing::HttpAnswer{picture(std::stoi(asked.query))}; });
    const Ref<DorvoImage> images[] = {widget<RawImage>(), widget<RawImage>()};
    for (int i : {0, 1}) {
        const std::string width = std::to_string(3 + i);
        images[i]->downloadImg(web.url("/face?" + width), CacheFolder::pictures + "/" + width + ".png");
    }
    ASSERT_TRUE(framesUntil([&] { return events == "onCompleteEventonCompleteEvent"; }, 30)) << events;
    for (int i : {0, 1}) EXPECT_EQ(images[i]->getTexture()->width(), 3 + i);

    heard();
    // The first answer is a page instead of a picture, so the download must try again by itself
    // and end with the second.
    web.answerInTurn("/late", {{loginPage}, {picture(6)}});
    images[0]->downloadImg(web.url("/late"), cached);
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
    EXPECT_EQ(images[0]->getTexture()->width(), 6);
}

TEST_F(DorvoImageTest, ADownloadIsTriedThreeTimesAndCanThenBeAskedForAgain) {
    Files::write(cached, std::string(loginPage));
    // The useless file on disk and the first three answers use up all attempts; the picture is
    // only there for a fourth request.
    web.answerInTurn("/face.png", {{loginPage}, {.status = 404}, {loginPage}, {picture(5)}});
    Ref<DorvoImage> image = widget<RawImage>();
    const double start = Clock::time();
    image->downloadImg(web.url("/face.png"), cached);
    EXPECT_EQ(nextHeard(), "onErrorEvent");
    // The attempts are spaced out, so together they take at least 3 on the clock.
    EXPECT_GE(Clock::time() - start, 3);
    EXPECT_EQ(web.questions().size(), 3u);
    // The count goes back to 0, which is what lets the same address be asked for again.
    EXPECT_EQ(image->loadTimes, 0);
    image->downloadImg(web.url("/face.png"), cached);
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
}

TEST_F(DorvoImageTest, WhatWaitsStartsInTimeUnlessSomethingElseCameBetween) {
    give("address", web.url("/face.png"));
    give("file", cached);
    web.answer("/face.png", {.body = picture(5), .delay = 0.3});
    for (const char* delayed : {"w:delayLoadAssetImg(address, 0.3, 0.5)", "w:downloadImg2(address, file, 0.3, 0.5)"}) {
        // An empty entry means that nothing comes between; only then may the waiting load start.
        for (std::string between : {"w:unLoad()", "w.source = 'dressup/cat'", "w:Dispose()", ""}) {
            // A file left by an earlier round would make a request needless.
            Files::remove(cached);
            Ref<DorvoImage> image = widget<RawImage>();
            ASSERT_EQ(lua(delayed), "");
            // Seven frames are shorter than the smallest delay of 0.3, while the twelve after them
            // carry it past the start.
            frames(7);
            EXPECT_FALSE(image->source());
            ASSERT_EQ(lua(between), "");
            frames(12);
            // One of the cases disposes the widget, so its source is read through behind.
            EXPECT_EQ(image.behind()->source() == web.url("/face.png"), between.empty()) << delayed << between;
        }
    }
}

TEST_F(DorvoImageTest, AskingForWhatShowsCallsOffWhatWaits) {
    give("address", web.url("/face.png"));
    give("file", cached);
    web.answer("/face.png", {.body = picture(5)});
    for (const char* delayed : {"w:delayLoadAssetImg(address, 0.3, 0.5)", "w:downloadImg2(address, file, 0.3, 0.5)"}) {
        Ref<DorvoImage> image = widget<RawImage>();
        lua("w.source = 'dressup/cat'");
        ASSERT_EQ(nextHeard(), "onCompleteEvent");
        // The repeated source is already showing and needs no load, but it must still cancel the
        // delayed one, which would otherwise replace it later.
        ASSERT_EQ(lua(std::string(delayed) + " w.source = 'dressup/cat'"), "");
        frames(30);
        EXPECT_EQ(image->source(), "dressup/cat") << delayed;
        heard();
    }
}

TEST_F(DorvoImageTest, AGroupIsNeverKeptWaitingAndUnloadingFreesATextureOutsideEditors) {
    Ref<DorvoImage> image = widget<RawImage>();
    // With no source there is nothing to load, yet whoever waits for a group of images still needs
    // the answer.
    image->startLoadInQueue();
    EXPECT_EQ(heard(), "onCompleteEvent");
    web.answer("/a.png", {picture(3)});
    image->setSource(web.url("/a.png"));
    ASSERT_EQ(nextHeard(), "onCompleteEvent");
    Ref<Texture> loaded = image->getTexture();
    image->UnloadAsset(true);
    // In the editor the texture stays although unloading was asked for; on a phone it is
    // destroyed, which turns the reference kept in loaded false.
    EXPECT_TRUE(image->getTexture());
    testing::playOn(Platform::Kind::android);
    image->UnloadAsset(true);
    EXPECT_FALSE(loaded);
    // This is the same address as before. It must be loaded afresh and not be taken for a
    // repetition of what shows.
    image->setSource(web.url("/a.png"));
    ASSERT_EQ(nextHeard(), "onCompleteEvent");
    EXPECT_EQ(image->getTexture()->width(), 3);
}

TEST_F(DorvoImageTest, ASourceThatTheLoaderTurnsDownIsNeverCalledComplete) {
    DorvoLoader::addNoLoaderRes("advert");
    Ref<DorvoImage> image = widget<RawImage>();
    // Each source is asked for twice, since a repetition is normally answered as complete and must
    // not be here.
    for (const char* source : {"dressup/advert", "dressup/advert", "x/.resbundle", "x/.resbundle"})
        image->setSource(source);
    EXPECT_EQ(heard(), "");
}

TEST_F(DorvoImageTest, ALoadUnderWayTellsItsProgress) {
    // The pause in the middle of the answer leaves time for a report of partial progress.
    web.answer("/face.png", {.body = picture(5), .pauseAfter = 20, .pause = 60});
    Ref<DorvoImage> image = widget<RawImage>();
    // The chain of conditions gives told the text in data2 only for progress above zero without a
    // target, otherwise false, which does not end with a percent sign.
    lua("w:addEventListener('onProgressEvent', function(e) told = e.data > 0 and not e.target and e.data2 end)");
    image->setSource(web.url("/face.png"));
    EXPECT_TRUE(framesUntil([&] { return lua("return told").ends_with("%"); }, 30));
}

TEST_F(DorvoImageTest, AScrambledDownloadShowsAgainFromItsFile) {
    web.answer("/face.png", {picture(5)});
    DorvoImage::downloadNeedCompress = true;
    Ref<DorvoImage> image = widget<RawImage>();
    image->downloadImg(web.url("/face.png"), cached);
    ASSERT_EQ(nextHeard(), "onCompleteEvent");
    // The file on disk is no readable picture, so the widget has to undo the scrambling when it
    // loads it.
    EXPECT_FALSE(Picture::decode(Files::read(cached)));

    image->disposeAndDelCache();
    image = widget<RawImage>();
    image->downloadImg(web.url("/face.png"), cached);
    ASSERT_EQ(nextHeard(), "onCompleteEvent");
    EXPECT_EQ(image->getTexture()->width(), 5);
    // The second widget got its picture without another request to the server.
    EXPECT_EQ(web.questions().size(), 1u);
}

TEST_F(DorvoImageTest, ACopyOfAnEmptySlotShowsThePictureThatItGetsAndForgetsAShader) {
    Ref<DorvoImage> slot = widget<RawImage>();
    // The slot is invisible while empty, and the copy starts with that transparency; the picture
    // it receives must bring it back to full.
    slot->setAlpha(0);
    slot->setShader("dorvo/DorvoUIShader");
    const Ref<SceneObject> copy = slot->sceneObject().copy(canvas->rectTransform());
    copy->get<DorvoImage>()->setSource("dressup/cat");
    ASSERT_TRUE(framesUntil([&] { return copy->get<RawImage>()->texture() != nullptr; }));
    EXPECT_EQ(copy->get<RawImage>()->color().a, 1);
    // Resetting leads the copy to the plain material, not to the shader that it was copied with.
    copy->get<DorvoImage>()->resetShader();
    EXPECT_EQ(copy->get<RawImage>()->material(), Material::plain());
}

TEST_F(DorvoImageTest, ItsDelaysHoldStillInAPause) {
    Ref<DorvoImage> image = widget<RawImage>();
    image->delayLoadAssetImg("dressup/cat", 0.2f, 0.3f);
    frames(2);
    TimeManager::setPauseGame(true);
    // These frames would outlast the delay of at most 0.3 if it went on counting in the pause.
    frames(20);
    EXPECT_FALSE(image->source());
    TimeManager::setPauseGame(false);
    EXPECT_EQ(nextHeard(), "onCompleteEvent");
}

TEST_F(DorvoImageTest, ItShowsTheLastCaptureOfTheScreen) {
    Ref<DorvoImage> image = widget<RawImage>();
    ScreenShotTools::Instance().genFullScreenTex();
    // The capture needs some frames before it can be shown; its height is that of the screen.
    frames(3);
    EXPECT_EQ(lua("w:setTextureFromScreenShot() return w:getTexture().height"), "1136");
    EXPECT_EQ(heard(), "onCompleteEvent");
}

TEST_F(DorvoImageTest, PhotosGoToTheUploadListAndComeBack) {
    Ref<DorvoImage> image = widget<RawImage>();
    image->setTextureByByte(create<Texture2D>(6, 2)->toPng());
    // Bytes that are no picture send no second completion.
    image->setTextureByByte({1, 2, 3});
    EXPECT_EQ(heard(), "onCompleteEvent");
    EXPECT_EQ(lua("w:addPhotoBytes(0, 80) w:addPhotoBytes(1, 0) w:unLoad() w:setTextureFromUploadByte(0, 1, 1)"), "");
    // The first byte 0xff belongs to a JPEG and the second byte 'P' to a PNG, so the two calls
    // stored different formats. The picture comes back from the list after unLoad took it off the
    // widget.
    EXPECT_EQ(uploadingPhoto::photoBytesList.at(0).at(0), 0xff);
    EXPECT_EQ(uploadingPhoto::photoBytesList.at(1).at(1), 'P');
    EXPECT_EQ(image->getTexture()->width(), 6);
    // The list holds entries 0 and 1, so index 2 is refused.
    EXPECT_THROW(image->setTextureFromUploadByte(2), ArgumentError);
}

TEST_F(DorvoImageTest, AShaderIsItsOwnAndAFillTellsOnlyAFullEnd) {
    Ref<DorvoImage> image = widget<RawImage>();
    const Ref<Shader> plain = Material::plain()->shader(), other = DorvoComponent::grayMaterial(false)->shader();
    image->setShader(other->name());
    EXPECT_EQ(image->sceneObject().get<RawImage>()->material()->shader(), other);
    // The shader goes onto a material of the widget's own; changing the shared plain one would
    // alter other images too.
    EXPECT_EQ(Material::plain()->shader(), plain);
    image->resetShader();
    EXPECT_EQ(image->sceneObject().get<RawImage>()->material()->shader(), plain);

    image = widget<Image>();
    EXPECT_EQ(image->fillAmount(), 1);
    // Both fills reach their end within the fifteen frames, but only the one that ends at 1 is
    // reported.
    for (auto [end, expected] : {std::pair{0.5f, ""}, {1.0f, "onFillAmountEndEvent"}}) {
        image->playFillAmount(0, end, 0.2f);
        frames(15);
        EXPECT_EQ(image->fillAmount(), end);
        EXPECT_EQ(heard(), expected);
    }
}

TEST_F(DorvoImageTest, QRCodesAreReadBack) {
    // The side is the smaller measure kept between 128 and 1024: 300 by 200 gives 200, 50 by 4000
    // gives 128, and 2048 gives 1024.
    const struct {
        std::string text;
        int width, height, side;
        std::string read;
    } cases[] = {{"https://example.com/a?to=http://b", 300, 200, 200, "example.com/a?to=b"},
                 {"更衣室 ドレス é", 50, 4000, 128, "更衣室 ドレス é"},
                 {std::string(2900, 'q'), 2048, 2048, 1024, std::string(2900, 'q')}};
    for (auto& [text, width, height, side, read] : cases) {
        Ref<DorvoImage> image = widget<RawImage>();
        image->createQRcode("first", width, height);
        // The first call fixes the size and this one only replaces the text, which is why 500 does
        // not show up in the side.
        image->createQRcode(text, 500, 500);
        // The first text is empty once its scheme is taken out and the second is too long for a
        // code. Both throw and leave the code already shown untouched, as the scan below confirms.
        for (const std::string& impossible : {std::string("http://"), std::string(3000, 'x')})
            EXPECT_THROW(image->createQRcode(impossible, 500, 500), ArgumentError);
        const Ref<Texture> code = image->getTexture();
        EXPECT_EQ(code->width(), side);
        const std::string file = game.folder / ("codes/" + std::to_string(side) + ".png");
        image->writePng(file);
        EXPECT_EQ(scan(file), read);
        const Ref<SceneObject> copy = image->sceneObject().copy(canvas->rectTransform());
        image->Dispose();
        // The widget destroys its code with itself, so the copy must hold a picture of its own to
        // be written afterwards.
        EXPECT_FALSE(code);
        copy->get<DorvoImage>()->writePng(file + "2");
        EXPECT_EQ(scan(file + "2"), read);
        const Ref<Texture2D> later = create<Texture2D>(Picture(8, 8));
        copy->get<DorvoImage>()->setTexture(later);
        // A texture given from outside is shared with further copies instead of being duplicated.
        EXPECT_EQ(copy->copy()->get<RawImage>()->texture(), later);
    }
}

TEST_F(DorvoImageTest, AQRCodeStandsUpright) {
    Ref<DorvoImage> image = widget<RawImage>();
    image->createQRcode("a", 290, 290);  // 21 modules of 10 pixels, and 4 of white around them
    const Picture& code = image->getTexture()->picture();
    // Tests for a corner mark of 7 by 7 modules with its lower left module at the given place.
    // Margin 40 plus half a module makes 45, so each module is sampled in its centre. Module (1,
    // 3) lies 2 from the middle and must be white; those at distance 0, 1 and 3 must be dark.
    auto isMarked = [&](int left, int bottom) {
        for (int y = 0; y < 7; ++y)
            for (int x = 0; x < 7; ++x) {
                const bool isWhiteRing = std::max(std::abs(x - 3), std::abs(y - 3)) == 2;
                if ((code.at(45 + 10 * (left + x), 45 + 10 * (bottom + y)).r == 255) != isWhiteRing) return false;
            }
        return true;
    };
    // With y counted from the bottom, the marks belong at top left, top right and bottom left; a
    // flipped picture would have one at bottom right.
    EXPECT_TRUE(isMarked(0, 14) && isMarked(14, 14) && isMarked(0, 0));
    EXPECT_FALSE(isMarked(14, 0));
}

TEST_F(DorvoImageTest, FramesGoRoundAndANewSourceHasItsOwn) {
    Ref<SceneObject> object = SceneObject::makeRect("film", canvas->rectTransform());
    Ref<RawImage> raw = object->add<RawImage>();
    Ref<DorvoImageFrame> film = object->add<DorvoImageFrame>();
    // The source is only the stem of the names; a number from 0 to 2 is appended for each picture.
    film->totalImage = 3;
    film->setSource("samples/widgets/spinner");
    std::string shown;
    auto watch = [&](int count) {
        // The last character of the name is noted before the frame passes, so each watch begins
        // with what already stands.
        for (; count > 0; --count, frames(1)) shown += raw->texture()->name().back();
    };
    watch(4), film->stop(), watch(2), film->play(), watch(3);
    // Stopped at 1, the film holds it for two readings. After play, 1 is read once more before the
    // film starts over at 0, rather than going on to 2.
    EXPECT_EQ(shown, "012011101");
    film->setSource("samples/widgets/spinner1");
    EXPECT_EQ(raw->texture()->name(), "spinner10");
}

TEST_F(DorvoImageTest, PagesFollowSlidesByNameOrNumber) {
    Ref<DorvoImgPages> pages = box("pages", {0, 0, 10, 10})->add<DorvoImgPages>();
    pages->textures.resize(3);
    // A frame passes first, so that the pages are started before the slides are sent to them as
    // app events.
    frames(1);
    // Names step through the pages and numbers pick one directly. With three pages, 3 leaves the
    // index at 2, and a step to the right from 2 goes round to 0.
    const std::pair<Value, int> slides[] = {{"Left", 0}, {"Right", 1}, {2, 2}, {3, 2}, {1, 1}, {2, 2}, {"Right", 0}};
    for (auto& [direction, index] : slides) {
        DorvoBehaviour::sendAppEvent(create<DorvoEvent>(Event::touchMoveEvent, direction));
        EXPECT_EQ(pages->currSelIndex, index) << direction.toText();
    }
}

}  // namespace
}  // namespace dorvo
