/*
 * Loads assets by name and class from the resources folder, from packages and from a source in
 * memory, and checks what comes back, what is shared and what is let go. The fixture writes one
 * small set of files to a temporary folder, keeps the same set for packing, and gathers the log,
 * which said() hands out and clears. Sign adds to hooks when it is created or destroyed, so tests
 * can see that templates stay silent while copies and scenes don't. Loads in the background finish
 * during World::frame(), so a test runs frames before it looks at a request's result.
 */
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/syscall.h>

#include <future>
#include <thread>

#include "../../tools/serving/HttpServer.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Zip.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/Font.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "support/Paths.h"
#include "support/Program.h"

namespace dorvo {
namespace {

// Collects the calls of onCreated and onDestroyed from all signs in the order they happen, so one
// string shows both which hooks ran and in what sequence.
std::string hooks;

/// Has a field of each sort.
class Sign : public Component {
public:
    static void describe(ClassOf<Sign>& it) {
        it.extends<Component>();
        it.field("text", &Sign::text);
        it.field("size", &Sign::size);
        it.field("color", &Sign::color);
        it.field("label", &Sign::label);
        it.field("targets", &Sign::targets);
        it.field("picture", &Sign::picture);
        it.field("settings", &Sign::settings);
        // A property and not a field: a template that tries to set it is refused with "Sign has no
        // field inner".
        it.property("inner", &Sign::inner);
    }
    void onCreated() override {
        // The label has to be set by now. References are filled in for the whole tree before any
        // hook runs, even if the object meant comes later in the file.
        hooks += sceneObject().name() + " finds " + (label ? label->sceneObject().name() : "none") + "; ";
    }
    void onDestroyed() override { hooks += sceneObject().name() + " ends; "; }

    std::string text;
    std::int32_t size = 1;
    Color color;
    // A template names an object here, and the loader takes the Sign on it. If the object has
    // none, the template is faulty.
    Ref<Sign> label;
    std::vector<Ref<SceneObject>> targets;
    Ref<Texture2D> picture;
    Ref<class SignSettings> settings;
    std::int32_t inner = 0;
};

class SignSettings : public Asset {
public:
    static void describe(ClassOf<SignSettings>& it) {
        it.extends<Asset>();
        it.field("count", &SignSettings::count);
        it.field("texts", &SignSettings::texts);
    }
    // Needs all 64 bits: the test file holds 9007199254740993, which is 2^53 + 1 and would lose
    // its last digit on a way through double.
    std::int64_t count = 3;
    std::vector<std::string> texts;
};

class Atlas : public Component {
public:
    static void describe(ClassOf<Atlas>& it) {
        it.extends<Component>();
        it.field("sprites", &Atlas::sprites);
    }
    // Each sprite may be described in place inside the template, with its texture, rect and pivot.
    std::vector<Ref<Sprite>> sprites;
};

// Shows the three ways to name an object: by a path from the object that holds the field, by a dot
// for that object itself, and by a path from the root that begins with a slash. The picture and
// the settings are named as files, without regard to case. The box is inactive, so the hooks of
// the sign below it don't run in a copy.
constexpr const char* signTemplate = R"({"name": "Sign", "layer": 5, "RectTransform": {"sizeDelta": [30, 40]},
    "Sign": {"text": "hi", "size": 7, "color": [1, 0, 0, 1], "label": "box/txt", "targets": ["box", ".", "/Sign/box/txt"],
             "picture": "Signs/Pictures/red.png", "settings": "signs.data"},
    "children": [{"name": "box", "active": false, "children": [{"name": "txt", "Sign": {}}]}]})";

/// Files in memory. Notes which of them the main thread reads.
class WatchedSource : public AssetSource {
public:
    static void describe(ClassOf<WatchedSource>& it) { it.extends<AssetSource>(); }
    explicit WatchedSource(const std::vector<std::pair<std::string, std::string>>& files) {
        std::vector<std::string> names;
        // Names and contents are filled in step, so one index serves both.
        for (auto& [name, content] : files) names.push_back(name), contents_.push_back(content);
        setNames(names, true);
    }
    // Mutable, as reader() is const and the function it returns still has to note what it does.
    mutable std::string readInFrames;
    // Atomic, as files are read on several threads at once.
    mutable std::atomic<int> reads = 0;
    // Runs on the reading thread before the content is handed over, so a test can hold up a read
    // by blocking in it.
    std::function<void(const std::string& name)> whileReading;

private:
    std::int64_t fileSize(std::size_t index) const override { return std::ssize(contents_[index]); }
    Read reader(std::size_t index) const override {
        // The thread is taken down when the reader is made and compared when it runs. A name is
        // noted if the read happens on the very thread that asked for it, which is what makes a
        // frame stall.
        return [this, index, main = std::this_thread::get_id()] {
            if (std::this_thread::get_id() == main) readInFrames += names()[index] + " ";
            ++reads;
            if (whileReading) whileReading(names()[index]);
            return Bytes(contents_[index].begin(), contents_[index].end());
        };
    }
    std::vector<std::string> contents_;
};

/// A package as a stranger may write it, with one entry whose size the directory gives as `claimed`.
Bytes forgedPackage(const std::string& name, const std::string& content, std::uint32_t claimed) {
    ZipWriter writer;
    writer.add(name, content);
    // A package is eight bytes of signature, the length of the zip in eight bytes, and then the
    // zip itself.
    Bytes zip = writer.finish(), package{'d', 'o', 'r', 'v', 'o', 'A', 'P', 0};
    // With one entry the last directory signature belongs to it. Searching from the back avoids a
    // match inside the content that comes before the directory.
    std::size_t directory = std::string_view(reinterpret_cast<char*>(zip.data()), zip.size()).rfind("PK\1\2");
    // A zip directory entry keeps its unpacked size in four bytes from offset 24, lowest byte
    // first: 3'000'000'000 is B2D05E00 in hexadecimal and is written as 00 5E D0 B2. The shift
    // takes 8 * i, as multiplication binds first.
    for (int i = 0; i < 4; ++i) zip[directory + 24 + i] = static_cast<std::uint8_t>(claimed >> 8 * i);
    for (int i = 0; i < 8; ++i) package.push_back(static_cast<std::uint8_t>(zip.size() >> 8 * i));
    package.insert(package.end(), zip.begin(), zip.end());
    return package;
}

class AssetTest : public ::testing::Test {
protected:
    void SetUp() override {
        registerEngineClasses();
        // Templates name their classes as text, so these have to be known before anything is
        // loaded.
        ClassRegistry::add<Atlas, Sign, SignSettings>();
        Clock::setStep(0.1);
        Folders::set({"", "", folder / "content", ""});
        log::setPrinting(false);
        log::listen([this](const log::Line& line) { logged += line.message + "\n"; });
        // Two wide and three high, so that a test can tell it by its size from the forgotten
        // picture, which is 1 by 1.
        Picture red(2, 3, {255, 0, 0, 255});
        // Tests rely on the order: files[1] is the picture, files[2] the settings, and the
        // template comes first in a package's names. Upper and lower case are mixed on purpose,
        // since loading must ignore case.
        files = {{"Assets/Signs/Sign.template", signTemplate},
                 {"Assets/Signs/Pictures/red.png", text(red.toPng())},
                 {"assets/signs.data",
                  R"({"class": "SignSettings", "fields": {"count": 9007199254740993, "texts": ["a", "b"]}})"},
                 {"assets/notes.txt", "some text"},
                 {"Assets/Signs/Photo.JPEG", text(red.toJpeg())},
                 {"Assets/Signs/Pictures/red.jpeg", text(Picture(1, 1).toJpeg())}};  // a forgotten one
        for (auto& [name, content] : files)
            Files::write(folder / "content/resources/" + name.substr(name.find('/') + 1), content);
    }
    static std::string text(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
    // Empties the log as it hands it out, so each check sees just the lines since the last one.
    std::string said() { return std::exchange(logged, {}); }

    testing::TemporaryFolder folder;
    std::vector<std::pair<std::string, std::string>> files;
    std::string logged;
};

TEST_F(AssetTest, BuiltInResourcesGoByPathAndClass) {
    Ref<TextAsset> notes = Resources::load<TextAsset>("Notes");
    ASSERT_TRUE(notes);
    EXPECT_EQ(notes->text(), "some text");
    EXPECT_EQ(notes->name(), "notes");
    // As long as somebody holds an asset, loading it again gives the same object.
    EXPECT_EQ(Resources::load<TextAsset>("notes"), notes);
    Ref<Sprite> red = Resources::load<Sprite>("signs/pictures/red");  // before anybody asks for its texture
    ASSERT_TRUE(red);
    EXPECT_EQ(red->texture(), Resources::load<Texture2D>("signs/pictures/red"));
    // A height of 3 proves that the png was taken and not the jpeg of the same name beside it.
    EXPECT_EQ(red->texture()->height(), 3);
    EXPECT_EQ(Resources::load<SignSettings>("signs")->count, 9007199254740993);
    EXPECT_EQ(Resources::load<Sprite>("signs/photo")->texture(), Resources::load<Texture2D>("signs/photo.jpeg"));
    // The file exists, but no sound can be made of it.
    EXPECT_FALSE(Resources::load<SoundClip>("notes"));
    // Resources want the whole path below their folder. A package, in contrast, finds a file by
    // its last name alone.
    EXPECT_FALSE(Resources::load<TextAsset>("red"));
    // Asking for what isn't there is an ordinary question with an empty answer and writes nothing
    // to the log.
    EXPECT_EQ(said(), "");

    Ref<AssetRequest> request = Resources::loadLater("signs/pictures/red", classOf<Texture2D>());
    // Never done at once, even for a small file: the result arrives with a frame.
    EXPECT_FALSE(request->isDone());
    World::frame();
    EXPECT_TRUE(request->isDone());
    EXPECT_TRUE(request->asset());
}

TEST_F(AssetTest, MaterialsFontsAndAtlasesComeFromFiles) {
    Ref<AssetPackage> package =
        AssetPackage::open(AssetPackage::pack({{"pic/all.png", files[1].second},
                                               {"gray.mat", R"({"shader": "dorvo/DorvoUIShader", "keywords": ["SOFT"],
                          "properties": {"_Color": [1, 0.5, 0, 1], "_Cut": 0.25, "_MainTex": "pic/all.png"}})"},
                                               {"bad.mat", R"({"shader": "unknown"})"},
                                               {"atlas.template", R"({"name": "atlas", "Atlas": {"sprites": [
             {"name": "left", "texture": "all.png", "rect": [0, 0, 1, 3], "pivot": [0.5, 0]}, {"texture": "all.png"}]}})"},
                                               {"text.ttf", "no font"}}));
    Ref<Material> material = package->load<Material>("gray");
    ASSERT_TRUE(material) << said();
    EXPECT_EQ(material->name(), "gray");
    EXPECT_EQ(material->color("_Color"), (Color{1, 0.5, 0, 1}));
    EXPECT_EQ(material->number("_Cut"), 0.25);
    // The material and the package share one texture, though they name it in different ways.
    EXPECT_EQ(material->texture("_MainTex"), package->load<Texture>("all"));
    EXPECT_TRUE(material->isKeywordEnabled("SOFT"));
    EXPECT_FALSE(package->load<Material>("bad"));
    // The reason stands in the log, while the caller just gets nothing.
    EXPECT_EQ(said(), "the asset bad.mat can't be loaded: there is no shader unknown\n");
    EXPECT_FALSE(package->load<Font>("text"));
    Ref<SceneObject> copy = package->load<SceneObject>("atlas")->copy();
    const std::vector<Ref<Sprite>>& sprites = copy->get<Atlas>()->sprites;
    EXPECT_EQ(sprites[0]->name(), "left");
    EXPECT_EQ(sprites[0]->rect(), (Rect{0, 0, 1, 3}));
    EXPECT_EQ(sprites[0]->pivot(), Vector2(0.5f, 0));
    // Without a rect the sprite covers the whole picture, which is 2 by 3.
    EXPECT_EQ(sprites[1]->rect(), (Rect{0, 0, 2, 3}));
    // Copying a template shares the sprites described in it and makes no new ones.
    EXPECT_EQ(sprites[1], package->load<SceneObject>("atlas")->get<Atlas>()->sprites[1]);
}

TEST_F(AssetTest, WhatNobodyHoldsIsForgottenAndLoadedAnew) {
    auto living = [](const std::string& name) {
        for (auto& one : livingObjects())
            if (one.className == name) return one.count;
        return std::size_t(0);
    };
    Ref<SceneObject> sign = Resources::load<SceneObject>("signs/sign");
    ASSERT_TRUE(sign) << said();
    auto cleanUp = [] {
        AssetSource::releaseUnused();
        World::frame();
    };
    cleanUp();
    // Holding the template alone keeps the picture that its sign refers to.
    EXPECT_EQ(living("Texture2D"), 1u);
    EXPECT_EQ(Resources::load<SceneObject>("signs/sign"), sign);
    sign = nullptr;

    using Part = Ref<Object> (*)(SceneObject&);
    // Each of these takes hold of a different part of the template: a component, one reached
    // through a reference, an object below the root, and a transform. Holding any one of them must
    // keep the whole.
    for (Part partOf :
         std::initializer_list<Part>{[](SceneObject& root) { return Ref<Object>(root.get<Sign>()); },
                                     [](SceneObject& root) { return Ref<Object>(root.get<Sign>()->label); },
                                     [](SceneObject& root) { return Ref<Object>(root.get<Sign>()->targets[0]); },
                                     [](SceneObject& root) { return Ref<Object>(root.transform().find("box/txt")); }}) {
        // The reference to the root is a temporary and ends with this statement, so from here on
        // the part is all that holds the template.
        Ref<Object> part = partOf(*Resources::load<SceneObject>("signs/sign"));
        cleanUp();
        EXPECT_TRUE(part);
        // Getting the same part again proves that the template was kept and not loaded anew.
        EXPECT_EQ(partOf(*Resources::load<SceneObject>("signs/sign")), part);
        part = nullptr;
        cleanUp();
        // The sign and its label refer to each other's tree, and such inner references must not
        // keep a template alive once nobody outside holds it.
        EXPECT_EQ(living("Sign") + living("SceneObject") + living("Texture2D"), 0u);
    }

    Ref<AssetPackage> package = AssetPackage::open(
        AssetPackage::pack({{"list.template", R"({"name": "list", "Sign": {"label": "row.template"}})"},
                            {"row.template", R"({"name": "row", "Sign": {"label": "."}})"}}));
    // The copy's label still points into the other template, row, which nobody else holds. It has
    // to survive both the unloading of the package and a clean-up, and go when the copy goes.
    Ref<SceneObject> list = package->load<SceneObject>("list")->copy();
    package->unload(false);
    cleanUp();
    EXPECT_EQ(list->get<Sign>()->label->sceneObject().name(), "row");
    list->destroyNow();
    list = nullptr;
    cleanUp();
    // The label of row names row itself. That circle must not keep it alive either.
    EXPECT_EQ(living("Sign"), 0u);

    Ref<TextAsset> notes = Resources::load<TextAsset>("notes");
    // Makes the source forget the asset although it is still held: the next load makes a new
    // object, while the old one stays usable.
    AssetSource::release(notes);
    EXPECT_NE(Resources::load<TextAsset>("notes"), notes);
    EXPECT_EQ(notes->text(), "some text");
}

TEST_F(AssetTest, ASpritesDescriptionWinsOverThePictureOfItsName) {
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack(
        {{"bubble.png", files[1].second},
         {"bubble.data", R"({"class": "Sprite", "fields": {"texture": "bubble", "border": [1, 1, 1, 1]}})"},
         {"sign.data", files[2].second},
         {"sign.png", files[1].second}}));
    // Both bubble.data and bubble.png could give a sprite of this name. The description is the one
    // with a border of 1.
    Ref<Sprite> bubble = package->load<Sprite>("bubble");
    ASSERT_TRUE(bubble) << said();
    EXPECT_EQ(bubble->border(), Vector4(1));
    // Inside the description the bare name asks for a texture, so it means the picture and not the
    // description itself.
    EXPECT_EQ(bubble->texture(), package->load<Texture2D>("bubble"));
    EXPECT_EQ(package->load<Sprite>("bubble"), bubble);
    // With its ending the name means the picture, so the sprite is a plain one without a border.
    EXPECT_EQ(package->load<Sprite>("bubble.png")->border(), Vector4(0));
    EXPECT_TRUE(package->load<Sprite>("sign"));  // that one describes something else
}

TEST_F(AssetTest, AFaultyTemplateLeavesTheGoodOnesThatItLoadedWhole) {
    // The good template is named first, so it is already loaded when the second name turns out to
    // be missing.
    files.push_back({"bad.template", R"({"name": "a", "Sign": {"targets": ["sign.template", "nowhere"]}})"});
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack(files));
    EXPECT_FALSE(package->load<SceneObject>("bad"));
    Ref<SceneObject> sign = package->load<SceneObject>("sign");
    // No hook may run for a template, not even for one that is thrown away half-way.
    EXPECT_EQ(hooks, "");
    EXPECT_TRUE(sign->copy()->transform().find("box/txt"));
}

TEST_F(AssetTest, ALoadInTheBackgroundOutlastsACleanUp) {
    // Nobody keeps the result, so the asset is free to be dropped while the request that follows
    // is still under way.
    Resources::load<TextAsset>("notes");
    Ref<AssetRequest> request = Resources::loadLater("notes", classOf<TextAsset>());
    AssetSource::releaseUnused();
    AssetSource::dropUnused();
    World::frame();
    EXPECT_TRUE(request->asset());

    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack(files));
    request = package->loadLater("sign", classOf<SceneObject>());
    package->unload(true);
    ASSERT_TRUE(testing::framesUntil([&] { return request->isDone(); }));
    // The package went away during the load. The request still has to end, with no asset and a
    // line in the log, or whoever waits for it would wait forever.
    EXPECT_FALSE(request->asset());
    EXPECT_NE(said().find("sign.template can't be loaded"), std::string::npos);
}

TEST_F(AssetTest, ALoadInTheBackgroundOpensWhatItNamesThereToo) {
    std::string picture = files[1].second;
    // Texts that match a file's name are opened in the background whether or not their field is a
    // reference. So the broken picture named by a plain text is read, but as no field needs it, it
    // causes no error. The text in row that names list again must not lead round in a circle.
    Ref<WatchedSource> source = create<WatchedSource>(decltype(files){
        {"list.template", R"({"name": "list", "Sign": {"text": "broken.png", "targets": ["Row.template"]}})"},
        {"row.template", R"({"name": "row", "Sign": {"picture": "a.png", "text": "list.template"}})"},
        {"again.template", R"({"name": "again", "Sign": {"picture": "a.png"}})"},
        {"short.template", R"({"name": "short", "Sign": {"picture": "pictures/c"}})"},
        {"a.png", picture},
        {"b.png", picture},
        {"pictures/c.png", picture},
        {"broken.png", "no picture"}});
    struct {
        const char* name;
        const ClassInfo& wanted;
        int reads;
    } cases[] = {{"list", classOf<SceneObject>(), 4},
                 {"again", classOf<SceneObject>(), 1},
                 {"b", classOf<Sprite>(), 2},
                 {"short", classOf<SceneObject>(), 2}};
    for (auto& one : cases) {
        Ref<AssetRequest> request = source->loadLater(one.name, one.wanted);
        ASSERT_TRUE(testing::framesUntil([&] { return request->isDone(); }));
        // By now the asset is there, so loading it directly gives the same object and adds nothing
        // to the count checked below.
        EXPECT_EQ(request->asset(), source->load(one.name, one.wanted));
        EXPECT_TRUE(request->asset());
        // Sets the count back to 0 for the next case.
        EXPECT_EQ(source->reads.exchange(0), one.reads) << one.name;
    }
    EXPECT_EQ(source->load<SceneObject>("row")->get<Sign>()->picture->height(), 3);
    EXPECT_EQ(source->readInFrames, "");
    EXPECT_EQ(said(), "");
}

TEST_F(AssetTest, ASmallLoadOvertakesAnyNumberOfLargeOnes) {
    Clock::setStep(0);  // a stepped frame would wait for them all
    Ref<WatchedSource> source =
        create<WatchedSource>(decltype(files){{"large.txt", std::string(1 << 20, 'x')}, {"small.txt", "x"}});
    std::promise<void> release;
    // The future is shared because many reads wait for it at once and because a std::function must
    // be copyable.
    source->whileReading = [released = release.get_future().share()](const std::string& name) {
        if (name == "large.txt") released.wait();
    };
    std::vector<Ref<AssetRequest>> large;
    // Ten reads that can't end. If they took up all the workers, or if loads were served strictly
    // in turn, the small one would never finish.
    for (int i = 0; i < 10; ++i) large.push_back(source->loadLater("large", classOf<TextAsset>()));
    Ref<AssetRequest> small = source->loadLater("small", classOf<TextAsset>());
    EXPECT_TRUE(testing::framesUntil([&] { return small->isDone(); }));
    release.set_value();
    for (const Ref<AssetRequest>& one : large) ASSERT_TRUE(testing::framesUntil([&] { return one->isDone(); }));
    EXPECT_TRUE(small->asset() && large.back()->asset());
}

TEST_F(AssetTest, ASmallEntryIsReadInTheMiddleOfALargeOne) {
    std::string large;
    // Makes 288'890 characters, enough for the reader to hand it over in pieces.
    for (int i = 0; i < 60'000; ++i) large += std::to_string(i);
    ZipWriter writer;
    writer.add("large", large);
    writer.add("small", "some text");
    Files::write(folder / "both.zip", writer.finish());
    ZipReader zip = ZipReader::open(folder / "both.zip");
    std::string read;
    std::vector<std::future<Bytes>> others;
    // While a piece is being handled, a second thread reads the other entry and has to finish
    // within ten seconds. This fails if the reader holds a lock during the call. The futures are
    // kept because the destructor of one from std::async waits for its thread.
    zip.read(0, [&](std::string_view piece) {
        read += piece;
        others.push_back(std::async(std::launch::async, [&] { return zip.read(1); }));
        return others.back().wait_for(std::chrono::seconds(10)) == std::future_status::ready;
    });
    // Compared outside the macro, so that a failure doesn't print both long texts.
    EXPECT_TRUE(read == large);
    for (auto& other : others) EXPECT_EQ(text(other.get()), "some text");
}

TEST_F(AssetTest, TheShortestNameThatFitsIsMeant) {
    Ref<AssetPackage> package = AssetPackage::open(
        AssetPackage::pack({{"en/popwin/ok.txt", "en"}, {"popwin/ok.txt.bytes", "bytes"}, {"popwin/ok.txt", "plain"}}));
    // All three files match "popwin/ok" if leading folders and endings may be left out, and
    // "popwin/ok.txt" matches the one ending in bytes too. The shortest name wins, so the order of
    // packing doesn't matter.
    for (auto [name, content] : {std::pair{"popwin/ok", "plain"}, {"popwin/ok.txt", "plain"}, {"en/popwin/ok", "en"}})
        EXPECT_EQ(package->load<TextAsset>(name)->text(), content) << name;
    // Names that differ just in case would be the same name when loading, so packing refuses them.
    EXPECT_THROW(AssetPackage::pack({{"OK.txt", "a"}, {"ok.txt", "b"}}), ArgumentError);
}

TEST_F(AssetTest, AnOpenPackageTakesNoDescriptorAndOutlivesItsFile) {
    auto descriptors = [] {
        // Listing the folder takes a descriptor itself. It is counted both before and after, so
        // the comparison holds.
        const std::filesystem::directory_iterator open("/proc/self/fd");
        return std::distance(begin(open), end(open));
    };
    const std::string path = folder / "all.pkg", package = text(AssetPackage::pack(files));
    Files::write(path, "12345" + package);
    const auto before = descriptors();
    std::vector<Ref<AssetPackage>> held;
    for (int i = 0; i < 20; ++i) {
        // The package begins after the five bytes "12345" written in front of it.
        held.push_back(AssetPackage::open(path, 5));
        ASSERT_TRUE(held.back() && held.back()->load<TextAsset>("Notes"));
    }
    EXPECT_EQ(descriptors(), before);

    Ref<AssetPackage> replaced = AssetPackage::open(path, 5);
    // The new file has the package at 0 and not at 5, so loading can succeed only if the open
    // package still reads the old content.
    Files::write(path, package);
    EXPECT_TRUE(replaced->load<TextAsset>("Notes"));
}

/// As in some containers.
void forbidReadingOfProcesses() {
    // Loads the number of the system call and compares it. On a match the next rule answers with
    // EPERM; otherwise one rule is skipped and the call goes through.
    sock_filter rules[] = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_process_vm_readv, 0, 1),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EPERM),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW)};
    const sock_fprog program{std::size(rules), rules};
    // Without this the kernel refuses a filter from a process that lacks special rights.
    ASSERT_EQ(prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0), 0);
    ASSERT_EQ(prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program), 0);
}

TEST_F(AssetTest, WhatCantBeReadOfAnOpenPackageIsAnErrorOfThatAsset) {
    // The system answers alike for what lies beyond a file's end and for a worn block.
    const std::string path = folder / "all.pkg";
    // The noise hardly shrinks, so a cut at 50'000 leaves the first entry whole, goes through the
    // second and lies before the third.
    const Bytes whole = AssetPackage::pack({{"first.txt", "some text"},
                                            {"half.txt", testing::noise(100'000)},
                                            {"beyond.txt", testing::noise(100'000, 2)}});
    // The filter can't be taken off again, so the round without it has to come first.
    for (bool isForbidden : {false, true}) {
        if (isForbidden) forbidReadingOfProcesses();
        Files::write(path, whole);
        Ref<AssetPackage> package = AssetPackage::open(path);
        // Shortens the same file in place after the package was opened, so that opening itself
        // finds nothing wrong.
        File(path, File::Mode::update).setSize(50'000);
        EXPECT_TRUE(package->load<TextAsset>("first"));
        for (const char* name : {"half", "beyond"}) {
            EXPECT_FALSE(package->load<TextAsset>(name));
            EXPECT_NE(said().find(std::string(name) + ".txt: a part of " + path), std::string::npos);
        }
        // A failed load isn't remembered: once the bytes are back in the same file, the open
        // package gives the assets.
        File(path, File::Mode::update).write(whole);
        for (const char* name : {"half", "beyond"}) EXPECT_TRUE(package->load<TextAsset>(name)) << name;
    }
}

TEST_F(AssetTest, APackageKeepsToLimitsWhateverItClaims) {
    std::string zeros(5 << 20, '0');
    // An empty message marks the case that must load.
    struct {
        std::string name, content;
        std::uint32_t claimed;
        const char* message;
    } cases[] = {
        {std::string(507, '/') + "a.txt", "fits", 4, ""},
        {std::string(30'000, '/') + "a.txt", "long", 4, "longer than 512 bytes"},
        {"a.txt", "huge", 3'000'000'000, "larger than 256 MB"},
        {"a.txt", "large", 100 << 20, "more than 50 times its size"},
        {"a.txt", zeros, 100, "larger than it claims"},
        {"a.data", zeros, 5 << 20, "4 MB at most"},
    };
    for (auto& one : cases) {
        Ref<AssetPackage> package = AssetPackage::open(forgedPackage(one.name, one.content, one.claimed));
        // Some claims are refused when the package opens and others when the asset is loaded, so
        // either may come back empty.
        EXPECT_EQ(package && package->load("a", classOf<Object>()), !*one.message) << one.message;
        EXPECT_NE(said().find(one.message), std::string::npos) << one.message;
    }
    EXPECT_THROW(AssetPackage::pack({{std::string(513, 'a'), "long"}}), FormatError);

    decltype(files) chain;
    // Each template needs the next one. The last names a file that doesn't exist, but the load has
    // to give up on the length of the chain long before it gets there.
    for (int i = 0; i < 3000; ++i)
        chain.push_back({std::to_string(i) + ".template",
                         R"({"name": "a", "Sign": {"label": ")" + std::to_string(i + 1) + R"(.template"}})"});
    EXPECT_FALSE(AssetPackage::open(AssetPackage::pack(chain))->load<SceneObject>("0"));
    EXPECT_NE(said().find("too long a chain"), std::string::npos);
}

TEST_F(AssetTest, CopiesOfATemplateStandOnTheirOwn) {
    Ref<SceneObject> sign = Resources::load<SceneObject>("signs/sign");
    ASSERT_TRUE(sign) << said();
    EXPECT_EQ(hooks, "");
    // A template isn't part of the world: it can't be found by name and is no root.
    EXPECT_FALSE(SceneObject::find("Sign"));
    EXPECT_TRUE(World::roots().empty());
    // Neither moving nor activating a template may bring it into the world.
    sign->transform().moveToLast();
    sign->setActive(true);
    EXPECT_FALSE(sign->isActiveInHierarchy());
    Ref<SceneObject> copy = sign->copy();
    // One hook and not two: the sign on txt lies below the inactive box and isn't awake yet.
    EXPECT_EQ(hooks, "Sign(Clone) finds txt; ");
    EXPECT_EQ(copy->layer(), 5);
    // A size of 30 by 40 around its middle begins at -30 / 2 = -15 and -40 / 2 = -20.
    EXPECT_EQ(copy->rectTransform()->rect(), (Rect{-15, -20, 30, 40}));
    Ref<Sign> made(copy->get<Sign>());
    EXPECT_EQ(made->text, "hi");
    EXPECT_EQ(made->size, 7);
    EXPECT_EQ(made->color, (Color{1, 0, 0, 1}));
    // References inside the template lead to the copy's own objects, while pictures and settings
    // are shared with the template.
    EXPECT_EQ(made->label->sceneObject().path(), "Sign(Clone)/box/txt");
    ASSERT_EQ(made->targets.size(), 3u);
    EXPECT_EQ(made->targets[1], copy);
    EXPECT_EQ(made->targets[2]->path(), "Sign(Clone)/box/txt");
    EXPECT_EQ(made->picture, sign->get<Sign>()->picture);
    EXPECT_EQ(made->settings->texts.size(), 2u);
    EXPECT_FALSE(made->targets[0]->isActive());
}

TEST_F(AssetTest, PackagesOpenFromFileOffsetAndMemory) {
    Bytes package = AssetPackage::pack(files);
    Files::write(folder / "content/ui/signs.resbundle", package);
    // Bytes before and after the package must not matter. The offset gives its start and its own
    // header gives its length.
    Files::write(folder / "all.pkg", "12345" + text(package) + "more");
    // The path inside an apk is led to the content folder: what follows "assets/" is looked up
    // there, so this opens the same file as the next line.
    Ref<AssetPackage> packages[] = {AssetPackage::open("jar:file:///base.apk!/assets/ui/signs.resbundle"),
                                    AssetPackage::open(folder / "content/ui/signs.resbundle"),
                                    AssetPackage::open(folder / "all.pkg", 5), AssetPackage::open(package)};
    Ref<PackageRequest> later = AssetPackage::openLater(folder / "all.pkg", 5);
    EXPECT_FALSE(later->isDone());
    World::frame();
    for (const Ref<AssetPackage>& one : {packages[0], packages[1], packages[2], packages[3], later->package()}) {
        ASSERT_TRUE(one) << said();
        // Names are kept in lower case and in the order of packing.
        EXPECT_EQ(one->names()[0], "assets/signs/sign.template");
        EXPECT_FALSE(one->mainAsset());
        EXPECT_EQ(one->load<TextAsset>("Notes")->text(), "some text");
        EXPECT_TRUE(one->load<SceneObject>("SIGN"));
        EXPECT_TRUE(one->load<Texture2D>("assets/signs/pictures/RED.png"));
        EXPECT_FALSE(one->load<Texture2D>("notes"));
        EXPECT_FALSE(one->load<TextAsset>("other"));
    }
    // The main asset is there just if packing asked for it; the packages above have none.
    EXPECT_TRUE(AssetPackage::open(AssetPackage::pack(files, true))->mainAsset());

    // Both assets stay held here, so what happens to them below is due to the unloading and not to
    // a clean-up.
    Ref<TextAsset> stays = packages[0]->load<TextAsset>("notes"), goes = packages[1]->load<TextAsset>("notes");
    Ref<SceneObject> sign = packages[1]->load<SceneObject>("sign");
    packages[0]->unload(false);
    // With true the loaded assets are destroyed although they are held, and references to them
    // then count as empty. With false they live on without their package.
    packages[1]->unload(true);
    EXPECT_TRUE(stays);
    EXPECT_FALSE(goes);
    EXPECT_FALSE(sign);
    EXPECT_FALSE(packages[0]);
    // Unloading ends the package itself as well, so a reference to it throws when used.
    EXPECT_THROW(packages[0]->load<TextAsset>("notes"), NullReference);
}

TEST_F(AssetTest, ThePackerWritesWhatOpens) {
    const std::string packed = folder / "out/signs.resbundle";
    ASSERT_EQ(
        testing::runTool("pack_assets", {packed, folder / "content/resources/", "assets/gui/", "Notes.txt"}).status, 0);
    Ref<AssetPackage> package = AssetPackage::open(packed);
    ASSERT_TRUE(package);
    EXPECT_EQ(package->mainAsset().object()->toText(), "notes");
    EXPECT_EQ(package->names()[1], "assets/gui/signs.data");
    EXPECT_TRUE(package->load<SceneObject>("signs/sign")) << said();
    // A missing folder must show in the exit status, so that a build stops there.
    EXPECT_NE(testing::runTool("pack_assets", {"x", folder / "nowhere"}).status, 0);
}

TEST_F(AssetTest, ADamagedPackageIsNoneAndALine) {
    Bytes package = AssetPackage::pack(files);
    EXPECT_FALSE(AssetPackage::open("/nowhere"));
    EXPECT_EQ(said(), "the package /nowhere can't be opened: /nowhere: No such file or directory\n");
    EXPECT_FALSE(AssetPackage::open(Bytes()));
    EXPECT_EQ(said(), "the package in memory can't be opened: it is no asset package\n");
    // One missing byte is enough, as the header says how long the zip should be.
    Files::write(folder / "cut", text(package).substr(0, package.size() - 1));
    EXPECT_FALSE(AssetPackage::open(folder / "cut"));
    EXPECT_EQ(said(), "the package " + (folder / "cut") + " can't be opened: it is cut off\n");
    // The offset lies far beyond the end of the file.
    EXPECT_FALSE(AssetPackage::open(folder / "cut", 1 << 20));
    // Changes one byte at a time, every seventh across the package. Whether it still opens is left
    // open; the point is that opening and loading come back without an exception.
    for (std::size_t i = 0; i < package.size(); i += 7) {
        Bytes changed = package;
        changed[i] ^= 0xA5;
        if (Ref<AssetPackage> opened = AssetPackage::open(changed))
            for (const std::string& name : opened->names()) opened->load(name, classOf<Object>());
    }
    // Drops the lines that the loop above caused, so the last check sees its own alone.
    said();
    Ref<AssetPackage> broken = AssetPackage::open(AssetPackage::pack({{"a.png", "no picture"}}));
    EXPECT_FALSE(broken->load<Texture2D>("a"));
    EXPECT_EQ(said(), "the asset a.png can't be loaded: the file is damaged\n");
}

TEST_F(AssetTest, AFaultInATemplateIsOneLineAndNothingIsHalfLoaded) {
    // Each message leads to the spot: first the path of the object, then the component and the
    // field. The case with an empty message has two signs that refer to each other inside one
    // template, which is allowed.
    struct {
        const char* file;
        const char* message;
    } cases[] = {
        {R"({"name": "a", "Sign": {"size": 1}, "children": [{"name": "b", "Blob": {}}]})",
         "a: b: there is no class Blob"},
        {R"({"name": "a", "Sign": {"size": "big"}})", "a: Sign.size: must be a number"},
        {R"({"name": "a", "Sign": {"color": [1, 2]}})", "a: Sign.color: must be a list of 4 numbers"},
        {R"({"name": "a", "Sign": {"inner": 1}})", "a: Sign has no field inner"},
        {R"({"name": "a", "Sign": {"label": "b"}})", "a: Sign.label: there is no object b"},
        {R"({"name": "a", "Sign": {"label": "."}, "children": [{"name": "b", "Sign": {"label": ".."}}]})", ""},
        {R"({"name": "a", "Sign": {"label": "b"}, "children": [{"name": "b"}]})", "a: Sign.label: b has no Sign"},
        {R"({"name": "a", "Sign": {"picture": "blue.png"}})", "a: Sign.picture: there is no Texture2D blue.png"},
        {R"({"name": "a", "Sign": {"targets": ["bad.template"]}})",
         "a: Sign.targets: there is no SceneObject bad.template"},
        {R"({"name": "a", "active": 1})", "a: active: must be true or false"},
        {R"({"name": "a", "layer": "top"})", "a: layer: must be a number"},
        {R"([{"name": "a"}, {"name": "b"}])", "a template has one root, not 2"},
        {R"({"name": "a")",
         "JSON: parse error at line 1, column 13: syntax error while parsing object - unexpected end of input; "
         "expected '}'"},
    };
    int number = 0;
    for (auto& one : cases) {
        // Each case gets its own file name, which the message repeats.
        std::string name = "bad" + std::to_string(++number);
        Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack({{name + ".template", one.file}}));
        EXPECT_EQ(static_cast<bool>(package->load<SceneObject>(name)), !*one.message) << one.file;
        EXPECT_EQ(said(), *one.message ? "the asset " + name + ".template can't be loaded: " + one.message + "\n" : "");
    }
    // A template that needs itself as a whole can't be finished, unlike a reference to an object
    // within it.
    Ref<AssetPackage> circle = AssetPackage::open(
        AssetPackage::pack({{"c.template", R"({"name": "c", "Sign": {"targets": ["c.template"]}})"}}));
    EXPECT_FALSE(circle->load<SceneObject>("c"));
    EXPECT_TRUE(World::roots().empty());
    World::frame();
    // The good parts of the faulty templates were never awake, so no hook ran for them, not even
    // when they were thrown away.
    EXPECT_EQ(hooks, "");
}

TEST_F(AssetTest, ASceneWaitsForItsPermissionAndReplacesTheFirst) {
    testing::expectErrors();
    Files::write(folder / "content/scenes/first.scene", R"([{"name": "old", "Sign": {}}, {"name": "kept"}])");
    // The label of a names an object that comes later in the file, so references can be filled in
    // only after all objects are made.
    Files::write(
        folder / "content/scenes/second.scene",
        R"([{"name": "a", "Sign": {"label": "/b/c"}}, {"name": "b", "children": [{"name": "c", "Sign": {}}]}])");
    // The first object is good and the second isn't. Nothing of the scene may appear, and the
    // current one has to stay.
    Files::write(folder / "content/scenes/bad.scene", R"([{"name": "x", "Sign": {}}, {"name": "y", "Blob": {}}])");
    Scenes::open("first");
    SceneObject::find("kept")->keepAcrossScenes();
    EXPECT_EQ(std::exchange(hooks, {}), "old finds none; ");
    EXPECT_FALSE(Scenes::load("nowhere"));
    EXPECT_THROW(Scenes::open("nowhere"), FormatError);

    Ref<SceneLoad> bad = Scenes::load("bad");
    World::frame();
    EXPECT_TRUE(bad->isDone());
    EXPECT_EQ(said(), "scene bad: y: there is no class Blob\n");
    EXPECT_EQ(Scenes::current(), "first");

    Ref<SceneLoad> load = Scenes::load("second");
    load->setMayActivate(false);
    EXPECT_EQ(load->progress(), 0);
    for (int frame = 0; frame < 3; ++frame) World::frame();
    // While it waits for permission, progress stops at 0.9 and the old scene stays in place.
    EXPECT_FLOAT_EQ(load->progress(), 0.9f);
    EXPECT_FALSE(load->isDone());
    EXPECT_TRUE(SceneObject::find("old"));
    load->setMayActivate(true);
    // Permission alone changes nothing. The exchange happens in the next frame.
    EXPECT_EQ(hooks, "");
    World::frame();
    EXPECT_TRUE(load->isDone());
    // The old scene ends before the hooks of the new one run, and a already sees c, whose own hook
    // comes later.
    EXPECT_EQ(hooks, "old ends; a finds c; c finds none; ");
    EXPECT_FALSE(SceneObject::find("old"));
    EXPECT_TRUE(SceneObject::find("kept"));
    EXPECT_EQ(Scenes::current(), "second");
}

TEST_F(AssetTest, NothingOfItLivesAfterTheEnd) {
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack(files));
    package->load<SceneObject>("sign")->copy();
    Resources::load<SceneObject>("signs/sign");
    // This request is finished by the frame below, while the one made after the frame is still
    // under way at the end.
    Resources::loadLater("notes", classOf<TextAsset>());
    World::frame();
    Resources::loadLater("signs", classOf<SignSettings>());
    package = nullptr;
    // The workers have to finish first, as a running load may still hold assets when the world
    // ends.
    Worker::joinAll(5);
    World::end();
    // Names the class and the number of what is left over, which tells more than a bare count
    // would.
    for (auto& one : livingObjects()) ADD_FAILURE() << one.count << " " << one.className;
}

}  // namespace
}  // namespace dorvo
