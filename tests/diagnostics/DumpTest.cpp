/*
 * Checks the diagnostic dumps by producing them in a running game and reading them back. The heap
 * dump is loaded as XML and queried with XPath, so each query also relies on the file being well
 * formed. The Keeper class offers static fields that can hold any kind of value, plus members that
 * throw or count their readings. The text dumps are searched for their sections, and the
 * profiler's markers for their depth.
 */
#include <pugixml.hpp>

#include "diagnostics/ClientProfiler.h"
#include "diagnostics/HeapDump.h"
#include "diagnostics/PrintProfile.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "resources/DorvoObjectPool.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

struct Keeper : Object {
    static void describe(ClassOf<Keeper>& it) {
        it.extends<Object>();
        it.variable("first", &first);
        it.variable("second", &second);
        it.property("any", &Keeper::any);
        // The message contains a character that XML must escape, so the dump has to survive both
        // the error and its text.
        it.field("broken", +[](Keeper&) -> int { throw Error("a < b"); }, +[](Keeper&, int) {});
        // Computed when read; the counter shows whether a dump evaluates it.
        it.property("costly", +[](Keeper&) { return ++readings; });
    }

    static inline Value first, second;
    static inline int readings = 0;
    Value any;
};

class DumpTest : public testing::UiTest {
protected:
    // The values are static and would otherwise keep objects of this test alive after its world
    // has gone.
    ~DumpTest() override { Keeper::first = Keeper::second = {}; }

    void dumpHeap() {
        ASSERT_EQ(lua("HeapDump.DoStuff()"), "");
        // Fails on malformed XML, so each dump is also checked for its syntax.
        ASSERT_TRUE(heap.load_file((Folders::persistentData() + "/heap.xml").c_str()));
    }
    bool finds(const std::string& path) const { return heap.select_node(path.c_str()); }

    pugi::xml_document heap;
};

TEST_F(DumpTest, TheHeapOfTheRunningGameShowsWhatAScriptKeeps) {
    settle();
    DorvoObjectPool::addPool("row", SceneObject::make("row"), "shop");
    EXPECT_EQ(lua(R"(local request = ResTempData.New()
                     request.scene, request.url, request.type, request.async = "ui", "dressup/cat", 2, false
                     request.userResourcesLoad = true
                     DorvoLoader.New():load(request))"),
              "");
    // The name mixes characters that need escaping with a control byte and a byte that is not
    // valid UTF-8. The second object is kept by no variable, so the collection must remove it from
    // the scripts' part of the dump.
    lua(R"(kept = SceneObject.New('<kept> & "\1\255') SceneObject.New('dropped') collectgarbage())");
    dumpHeap();
    EXPECT_TRUE(
        finds(R"(//type[@name='ScriptState']//engineObject[starts-with(@name, '<kept> & "') and @seen='False'])"));
    EXPECT_FALSE(finds("//engineObject[@name='dropped']"));
    // Looks through the whole dump for types that still hold a destroyed object and names each of
    // them.
    for (const pugi::xpath_node& holder : heap.select_nodes("//type[.//@name='--missing reference--']"))
        ADD_FAILURE() << holder.node().attribute("name").value() << " still holds something destroyed";
    EXPECT_TRUE(finds("//type[@name='DorvoCore']/field[@name='uiCamera']/engineObject[@name='UI Camera']"));
    // XML 1.0 forbids the first byte, and the second can't occur in UTF-8. The raw text is
    // searched, since a parser might let them pass.
    EXPECT_EQ(Files::readText(Folders::persistentData() + "/heap.xml").find_first_of("\1\xff"), std::string::npos);
    EXPECT_TRUE(finds("//type[@name='ResLoadScene']//engineObject[@type='Texture2D' and @name='cat']"));
    EXPECT_TRUE(finds("//type[@name='DorvoObjectPool']//engineObject[@name='row']"));

    // Lies below a plain file, so it can't be created and the dump has to throw.
    HeapDump::path = Folders::persistentData() + "/heap.xml/below";
    EXPECT_THROW(HeapDump::DoStuff(), Error);
}

TEST_F(DumpTest, EachKindOfValueHasItsLineAndAnObjectStandsInFullOnce) {
    ClassRegistry::add<Keeper>();
    HeapDump::filter = "Keep";
    Ref<Keeper> ring = create<Keeper>();
    // An object that holds itself: the dump must mark the second meeting as seen and not follow
    // the circle.
    ring->any = ring;
    Ref<SceneObject> gone = SceneObject::make("gone");
    // Destroyed but still referenced, which is what the dump calls a missing reference.
    gone->destroyNow();
    Value chain;
    // Lists nested 5000 deep; the dump has to give up at some depth, or its recursion could
    // exhaust the stack.
    for (int i = 0; i < 5000; ++i) chain = create<List>(std::vector{chain});
    // Pairs a value with the path expected below the field "first". The text counts 4 because its
    // length is in UTF-16 units, two for the emoji; a vector of three floats takes 12 bytes. The
    // two array cases show that the mark for long ones is absent at 99 elements and present at
    // 100.
    const std::pair<Value, std::string> cases[] = {
        {{}, "[@runtimetype='-null-' and not(*)]"},
        {2.5f, "[@runtimetype='Single']/value[@value='2.5']"},
        {"衣服😀", "/string[@length=4]"},
        {Vector3(1), "/struct[@size=12]"},
        {Bytes(99), "/array[@length=99 and not(@max)]"},
        {create<Array>(100), "/array[@length=100 and @max='max111']/../../field[@name='second']/null"},
        {create<List>(std::vector<Value>{"ab", ring}), "[string/@length=2]/item[@type='Keeper']/field/seen"},
        {ring, "[contains(., 'Exception: a < b on Number broken')]/../field[@name='second']/seen"},
        {gone, "/engineObject[@name='--missing reference--']"},
        {chain, "[contains(., 'nested too deeply')]"},
    };
    for (const auto& [value, lines] : cases) {
        // Both fields get the same value, so the second shows how an object is written when it is
        // met again.
        Keeper::first = Keeper::second = value;
        dumpHeap();
        EXPECT_TRUE(finds("/statics/type[@name='Keeper']/field[@name='first']" + lines)) << lines;
    }
    // None of the dumps has called the computed property.
    EXPECT_EQ(Keeper::readings, 0);
    // The filter leaves DorvoCore in the list without its contents, while Ease is missing until
    // empty types are asked for.
    EXPECT_TRUE(finds("//type[@name='DorvoCore' and not(*)]") && !finds("//type[@name='Ease']"));
    HeapDump::SkipEmptyTypes = false;
    dumpHeap();
    EXPECT_TRUE(finds("//type[@name='Ease']/ignored[@reason='IsEnum']"));
}

TEST_F(DumpTest, TheCountersTakeInWhatTheScriptsTellAndF9WritesThemAll) {
    // Each "@" in the scripts' text becomes a line break. The number at the front varies with the
    // run, so the pattern cuts it off before the comparison.
    EXPECT_EQ(
        lua(R"(LuaDataProxy = {log = function() return 'a@b@' end}
                     FrameManager = {logsf = function() return 'tick' end}
                     DorvoLuaHooks = DorvoLuaHooks or {}
                     function DorvoLuaHooks.showProfiler(text) shown = text end
                     PrintProfile.profile()
                     return shown:gsub('^DorvoBehaviourCache:%d+', ''))"),
        "\n----- LuaScriptMgr --- \n----- LuaDataProxy ----- \na\nb\n\n------ DorvoBehaviourManagerLua ------ \n");

    // Placed below "sound" so that the section on sounds has a child to name.
    SceneObject::make("jingle")->transform().setParent(&SceneObject::find("sound")->transform());
    Input::keyDown(Key::f9);
    frames(2);
    std::string dump;
    // The file's name continues after this prefix, so the folder is searched for it.
    for (const Ref<FileEntry>& file : Files::list(Folders::persistentData()))
        if (file->name().starts_with("gameInfo_")) dump += Files::readText(file->path);
    std::size_t at = 0;
    for (const char* part : {"\ntargetFrameRate:30\n", " ResManager ", "- FrameManager in lua -------------- \ntick\n",
                             "- event in lua-------------- \n\n", "- sound -------------- \n", "jingle\n"}) {
        // Each search begins where the last part was found, so the sections must also come in this
        // order.
        at = dump.find(part, at);
        ASSERT_NE(at, dump.npos) << part << " in " << dump;
    }
}

TEST_F(DumpTest, DevicesKeepOneDumpAndOnlyTheWindowsPlayerOpensItsFolder) {
    int opened = 0;
    // The opening of a folder is recognised by its log line.
    int listener = log::listen([&](const log::Line& line) { opened += line.message.starts_with("opens "); });
    const std::string usual = Folders::persistentData() + "/gameInfo.txt";
    const std::string chosen = Folders::persistentData() + "/dumps/mine.txt";
    const struct {
        Platform::Kind platform;
        std::string setting, file;
        int opens;
    } cases[] = {{Platform::Kind::android, "", usual, 0},
                 {Platform::Kind::iphone, chosen, chosen, 0},
                 {Platform::Kind::windowsPlayer, "", usual, 1}};
    for (const auto& one : cases) {
        Platform::current = one.platform;
        PrintProfile::file = one.setting;
        opened = 0;
        PrintProfile::gameInfo();
        std::string dump = Files::readText(one.file);
        EXPECT_NE(dump.find("- sound -"), dump.npos);
        EXPECT_EQ(dump.find("\nframerate:"), dump.rfind("\nframerate:")) << "it replaces the last one";
        EXPECT_EQ(opened, one.opens);
    }
    log::stopListening(listener);
}

TEST_F(DumpTest, MarkersNestAndNeverGoBelowNone) {
    EXPECT_EQ(lua(R"(local P = ClientProfiler
                     P.EndSample() P.BeginSample(1) P.BeginSample(2, 'walk') P.BeginSample('run') P.EndSample())"),
              "");
    // The first EndSample has nothing to close and must leave the depth at 0. Three begun and one
    // ended then give 2; had it gone to -1, this would be 1.
    EXPECT_EQ(ClientProfiler::_sampleDepth, 2);
    // A name is kept only when it comes with a number, as for 2; neither the bare 1 nor the bare
    // "run" leaves an entry.
    EXPECT_EQ(ClientProfiler::_showNames, (std::map<std::int32_t, std::string>{{2, "walk"}}));
}

}  // namespace
}  // namespace dorvo
