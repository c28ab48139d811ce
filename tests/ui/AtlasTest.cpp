/*
 * Checks how atlases are registered under loose keys, counted by scene, replaced, released and
 * searched for sprites. load() takes the path of a loader: it hands a filled request to
 * Theme::putAtlas, which leaves an entry in the theme and a record in GuiStatistics, and the tests
 * then read both sides. These registries and several switches are static, and the tests that
 * compare whole key lists count on starting with empty registries.
 */
#include <gtest/gtest.h>

#include "config/DorvoVer.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Material.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "resources/ResTempData.h"
#include "services/DorvoLuaIO.h"
#include "support/Paths.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/atlases/SpriteSource.h"

namespace dorvo {
namespace {

using Names = std::vector<std::string>;
using Theme = DorvoThemeManager;

class AtlasTest : public ::testing::Test {
protected:
    AtlasTest() { log::setPrinting(false); }

    // Each call makes a new texture and sprite, so equality in the tests means the very same
    // object, not just the same name.
    static Ref<Sprite> sprite(const std::string& name, const std::string& textureName = "") {
        Ref<Sprite> made = create<Sprite>(create<Texture2D>(2, 2));
        made->setName(name);
        made->texture()->setName(textureName);
        return made;
    }
    static Ref<UIAtlas> make(const std::string& name) {
        Ref<UIAtlas> atlas = SceneObject::make(name)->add<UIAtlas>();
        atlas->atlasName = name;
        atlas->setSprites({sprite("ok")});
        return atlas;
    }
    /// As a loader brings it.
    static Ref<UIAtlas> load(const std::string& name, const std::string& scene = "shop") {
        Ref<ResTempData> request = create<ResTempData>();
        request->setAtlas(name);
        request->scene = scene;
        // Without a target here, the later check that the record has none would prove nothing.
        request->target = request;
        Ref<UIAtlas> atlas = make(name);
        Theme::putAtlas(request, atlas->owner());
        request->clear();
        return atlas;
    }
};

TEST_F(AtlasTest, SpritesByName) {
    Ref<UIAtlas> atlas = SceneObject::make()->add<UIAtlas>();
    EXPECT_FALSE(atlas->haveValue() || atlas->getSprite("a"));
    Ref<Sprite> first = sprite("a");
    // The null entry is skipped, and of the two sprites named "a" the first one wins.
    atlas->setSprites({nullptr, first, sprite("a")});
    EXPECT_FALSE(atlas->haveValue() || atlas->getSprite("A") || atlas->getSprite(""));
    EXPECT_EQ(atlas->getSprite("a"), first);
    EXPECT_EQ(atlas->getSpriteOrFirst(""), first);
    atlas->setSprites({});
    // With the list emptied and parsed, haveValue() turns true although there is no sprite, and
    // the earlier find for "a" is gone.
    atlas->parser(true);
    EXPECT_TRUE(atlas->haveValue() && !atlas->getSprite("a"));
}

TEST_F(AtlasTest, LooseKeysFindIt) {
    DorvoVer::res_v = "cn/";
    Ref<UIAtlas> shop = load("ShopAtlas"), bare = load("bag"), regional = make("x");
    Theme::putAtlas2("cn/hatsatlas", regional->owner());
    // A key is matched by its last path segment, without regard to case and with or without the
    // "atlas" ending. So "a/Hats" finds "cn/hatsatlas" under the region set above, while
    // "shopatlas/other" looks for "other" and finds nothing.
    struct {
        const char* key;
        Ref<UIAtlas> found;
    } cases[] = {
        {"atlas2/shop/shopAtlas", shop}, {"SHOP", shop}, {"bagatlas", bare}, {"a/Hats", regional},
        {"shopatlas/other", nullptr},    {"", nullptr},  {"atlas", nullptr},
    };
    for (const auto& one : cases) EXPECT_EQ(Theme::getAtlas(one.key), one.found) << one.key;
    // containerAtlas ignores case too, but unlike getAtlas it needs the ending: "shop" alone isn't
    // enough.
    EXPECT_TRUE(Theme::containerAtlas("SHOPatlas") && !Theme::containerAtlas("shop"));
    EXPECT_THROW(Theme::putAtlas2("bag", regional->owner()), ArgumentError);
}

TEST_F(AtlasTest, ScriptsNameASpriteAfterTheLastDot) {
    Ref<Sprite> hat = load("hats")->sprites()[0], dotted = load("hats.v2")->sprites()[0];
    // The split is at the last dot, so "hats.v2.ok" means sprite "ok" of atlas "hats.v2" and not
    // something in "hats". A reference without a dot gives null.
    const struct {
        const char* reference;
        Ref<Sprite> found;
    } cases[] = {
        {"hats.ok", hat}, {"hats.v2.ok", dotted}, {"hats.none", nullptr}, {"none.ok", nullptr}, {"hats", nullptr}};
    for (const auto& one : cases) EXPECT_EQ(DorvoLuaIO::getSpite(one.reference), one.found) << one.reference;
}

TEST_F(AtlasTest, LoadingAgainCountsTheSceneAndReplacesOnlyWhatIsGone) {
    Ref<UIAtlas> first = load("hats");
    // The entry is still alive, so these two loads only add their scene, and "home" is counted
    // once.
    load("hats", "home"), load("hats", "home");
    EXPECT_EQ(Theme::getAtlas("hats"), first);
    EXPECT_EQ(GuiStatistics::getAtlas("HATS")->getScenes(), (Names{"shop", "home"}));
    EXPECT_EQ(GuiStatistics::getAtlas("hats")->texture.behind(), first->sprites()[0]->texture().behind());
    Ref<ResTempData> kept = GuiStatistics::getAtlas("hats")->resData;
    EXPECT_EQ(kept->atlas() + " " + kept->scene, "hats shop");
    EXPECT_FALSE(kept->target) << "the record would keep the loader alive";

    // Once the name is both common and cached, the next load replaces the entry even though the
    // first atlas still lives.
    GuiStatistics::addCommonAtlas("hats"), GuiStatistics::addCacheAtlas("Hats");
    Ref<UIAtlas> patched = load("hats");
    EXPECT_EQ(Theme::getAtlas("hats"), patched);

    // destroyNow() leaves a dead entry under the key, which the next load has to replace.
    load("bags")->sceneObject().destroyNow();
    Ref<UIAtlas> second = load("bags");
    EXPECT_EQ(Theme::getAtlas("bags"), second);
}

TEST_F(AtlasTest, WhatKeepsAnAtlas) {
    for (const char* name : {"plain", "held", "named", "commonatlas", "loginatlas", "clickatlas"}) load(name);
    GuiStatistics::getAtlas("held")->ref_total = 1;
    GuiStatistics::addCommonAtlas("named");
    GuiStatistics::addAtlasByScene("plain", "home");
    Ref<GuiStatisticsItem2> plain = GuiStatistics::getAtlas("plain");
    // Dispose gives false because the scene "home" still uses the atlas after "shop" has let go.
    EXPECT_FALSE(plain->Dispose("shop"));
    for (const std::string& name : Theme::logs()) Theme::removeAtlas(name);
    EXPECT_EQ(Theme::logs(), Names());
    // The theme is emptied, but records outlive it for a held count, a common name, and the three
    // names at the end, which nothing here has marked.
    EXPECT_EQ(GuiStatistics::logs(), (Names{"held", "named", "commonatlas", "loginatlas", "clickatlas"}));
    EXPECT_FALSE(plain->texture || plain->atlas || plain->resData);
    // This takes the count from 1 back to 0, so the record can now be disposed of.
    GuiStatistics::removeAtlasTotal("Held");
    EXPECT_TRUE(GuiStatistics::getAtlas("held")->Dispose(""));
}

TEST_F(AtlasTest, AnAtlasObjectCanBeMadeCommonOnce) {
    Ref<UIAtlas> hats = make("Hats");
    GuiStatistics::addCommonAtlas(hats, "any/path");
    // The repeated call must change nothing: the scene is still listed once.
    GuiStatistics::addCommonAtlas(hats, "any/path");
    EXPECT_EQ(Theme::getAtlas("a/hats"), hats);
    EXPECT_EQ(GuiStatistics::getAtlas("hats")->getScenes(), (Names{"LoadingScene"}));
    // Its only scene is given up here, yet a common atlas stays.
    EXPECT_FALSE(GuiStatistics::getAtlas("hats")->Dispose("LoadingScene"));
    hats->owner()->setName("other");
    EXPECT_THROW(GuiStatistics::addCommonAtlas(hats, ""), ArgumentError);
}

TEST_F(AtlasTest, OnlyAPlayerGivesThePictureBack) {
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack(
        {{"gray.mat", R"({"shader": "dorvo/DorvoUIShader"})"},
         {"hats.png", Files::readText(testing::contentFolder() + "/resources/gui/skin/button.png")}}));
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::android}) {
        Platform::current = platform;
        load("hats");
        Ref<GuiStatisticsItem2> record = GuiStatistics::getAtlas("hats");
        // The package hands out the same object until it is unloaded, so loading again after the
        // removal and comparing tells whether the picture was given back.
        const Ref<Texture> texture = record->texture = package->load<Texture>("hats");
        const Ref<Material> material = record->material = package->load<Material>("gray");
        Theme::removeAtlas("hats");
        const bool stays = platform == Platform::Kind::windowsEditor;
        EXPECT_EQ(package->load<Texture>("hats") == texture, stays);
        EXPECT_EQ(package->load<Material>("gray") == material, stays);
        EXPECT_TRUE(texture) << "an image may still show it";
    }
}

TEST_F(AtlasTest, OnlyKeysWithEveryFragmentAreSpared) {
    for (const char* name : {"ab", "a", "b"}) load(name);
    // A key is spared only if it contains each fragment, and an empty list spares them all. The
    // steps go from loose to strict because what one step disposes of isn't loaded again for the
    // next.
    for (auto [keep, left] :
         {std::pair<Names, Names>{{}, {"ab", "a", "b"}}, {{"a"}, {"ab", "a"}}, {{"a", "b"}, {"ab"}}}) {
        Theme::keepCacheAtlas_a = keep;
        Theme::disposeAllAtlas();
        EXPECT_EQ(Theme::logs(), left);
    }
}

TEST_F(AtlasTest, AnImageTakesItsSpriteFromThePatchedAtlas) {
    Ref<UIAtlas> patched = load("hats");
    Ref<Image> image = SceneObject::makeRect("image")->add<Image>();
    Ref<Sprite> shipped = sprite("ok", "Hats");
    image->setSprite(shipped);
    GuiStatistics::toggle_1 = true;
    GuiStatistics::setImageSprite(image);
    EXPECT_EQ(image->sprite(), shipped);
    // The image changes only once its atlas is cached. The texture name "Hats" leads to the atlas
    // and the sprite name "ok" to the sprite within it.
    GuiStatistics::addCacheAtlas("hats");
    GuiStatistics::setImageSprite(image);
    EXPECT_EQ(image->sprite(), patched->getSprite("ok"));
}

TEST_F(AtlasTest, ASourceNamesAtlasAndSprite) {
    DorvoVer::res_v = "cn/";
    // Adding the region twice must leave a single "cn/" in front.
    SpriteSource source(SpriteSource::withRegion(SpriteSource::withRegion("atlas2/Hats.v2.straw")));
    Ref<ResTempData> request = create<ResTempData>();
    source.askForAtlas(*request);
    // The last dot parts off the sprite "straw". The request cuts its url further, at the dot of
    // "Hats.v2", and its atlas name is the last segment in lower case.
    EXPECT_EQ((Names{source.atlasKey, *source.spriteName, request->url, request->atlas()}),
              (Names{"cn/atlas2/Hats.v2", "straw", "cn/atlas2/Hats", "hats"}));
    EXPECT_FALSE(SpriteSource("hats").spriteName);
}

}  // namespace
}  // namespace dorvo
