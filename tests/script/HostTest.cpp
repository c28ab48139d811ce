/*
 * Checks the host of the scripts: starting it, loading modules from loose files or from the cache,
 * calling scripts each frame, making classes known, and stopping at quit. HostTest sets the
 * folders, the clock and the class registry and then makes the host; its two subclasses choose the
 * kind of build first, because the host is made under those settings. Chunks go through run, which
 * gives their answer or error as text, and the cached tests also search the log.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "config/DorvoCore.h"
#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "script/DorvoLuaBinder.h"
#include "script/DorvoLuaBinderOne.h"
#include "script/DorvoLuaInit.h"
#include "script/FrameworkClasses.h"
#include "script/LuaConst.h"
#include "script/LuaScriptMgr.h"
#include "script/ReadAllCacheLuaFile.h"
#include "support/Errors.h"
#include "support/Paths.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

// The cache takes scripts as bytes, so this turns literal source into them.
Bytes bytes(std::string_view text) { return {text.begin(), text.end()}; }

class HostTest : public ::testing::Test {
protected:
    void SetUp() override {
        Folders::set({folder.path(), folder.path(), testing::contentFolder(), folder.path()});
        Clock::setStep(0.25);
        log::setPrinting(false);
        registerEngineClasses();
        registerFrameworkClasses();
        host = SceneObject::make("UI Root")->add<LuaScriptMgr>();
    }
    /// What a chunk answers, or the error that it ends with.
    std::string run(const std::string& chunk) {
        try {
            return host->getLuaState()->run(chunk, "=test").toText();
        } catch (const ScriptError& error) {
            return error.what();
        }
    }
    // A file stream doesn't create folders, so a test that uses a subfolder has to make it
    // beforehand.
    void write(const std::string& name, const std::string& text) { std::ofstream(folder / name) << text; }

    testing::TemporaryFolder folder;
    Ref<LuaScriptMgr> host;
};

/// A development build: scripts are loose files.
class LooseScriptsTest : public HostTest {
protected:
    void SetUp() override {
        Platform::current = Platform::Kind::windowsEditor;
        DorvoDebug::isEditor = true;
        LuaConst::looseScripts = folder.path();
        HostTest::SetUp();
        EXPECT_TRUE(host->Init());
        // A second Init reports that there was nothing left to do.
        EXPECT_FALSE(host->Init());
        host->loadLuas();
    }
};

/// A release build, as the editor plays it: the launch has filled the script cache.
class CachedScriptsTest : public HostTest {
protected:
    void SetUp() override {
        Platform::current = Platform::Kind::windowsEditor;
        PackConfig::GetInstance()->is_Simulate_Mobile = true;
        DorvoCore::httpVersion->new_lua_loader = false;
        HostTest::SetUp();
        // RegisterFunc runs this script at the start, and the counter shows how often it did.
        DorvoLuaInit::addLuaByte("dorvo.zorBex.zorbex.lua", bytes("starts = (starts or 0) + 1"));
        logged = log::listen([this](const log::Line& line) { lines += line.message + "\n"; });
    }
    void TearDown() override { log::stopListening(logged); }
    // Searches the messages gathered since SetUp; a part of a line is enough.
    bool isLogged(const std::string& text) { return lines.find(text) != lines.npos; }
    std::string lines;
    int logged = 0;
};

// A file is found with or without its extension. The price is 3 plus the length of '[1]', which is
// 3 as well, and running main twice still gives 6 because it assigns rather than adds.
TEST_F(LooseScriptsTest, ScriptsRequireEachOtherAndWhatIsBuiltIn) {
    write("shop.lua", "return { price = 3 }");
    write("main.lua", "price = require('shop').price + #require('cjson').encode({1})");
    host->DoFile("main");
    host->DoFile("main.lua");
    EXPECT_EQ(run("return price"), "6");
    EXPECT_EQ(run("require 'nothing'").substr(0, 34), "test:1: module 'nothing' not found");
    EXPECT_THROW(host->DoFile("nothing"), ScriptError);
    // The socket modules are unknown until OpenLuaSocket is called, and the failed attempt must
    // not stand in the way of the later one.
    EXPECT_NE(run("require 'socket.core'").find("not found"), std::string::npos);
    host->OpenLuaSocket();
    EXPECT_EQ(run("return type(require('socket.core').tcp) .. type(require('mime.core').b64)"), "functionfunction");
}

// The cases run in order, since one of them uses the object that an earlier one made. A value read
// from a property is a copy, so assigning to the eulerAngles of a rotation is refused instead of
// being lost silently. For way, (3, 4) * 2 is (6, 8), and with x set to 0 the magnitude is 8.
TEST_F(LooseScriptsTest, ValuesOfTheEngineHaveOperatorsAndFunctions) {
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"return tostring(Vector3(1, 2, 3) * 2 + Vector3.up)", "(2, 5, 6)"},
        {"return Vector3.Distance(Vector3.zero, Vector3(0, 3, 4))", "5"},
        {"return Vector3(0, 3, 4).normalized.y", "0.6"},
        {"return Vector2(3, 4).magnitude", "5"},
        {"return Vector3.Cross(Vector3.right, Vector3.up) == Vector3.forward", "True"},
        {"return Color.Lerp(Color.black, Color.white, 0.5) == Color.gray", "True"},
        {"return Rect(0, 0, 2, 2):Contains(Vector2(1, 1.5))", "True"},
        {"return Rect(1, 2, 3, 4).center.y", "4"},
        {"Vector3(3, 4, 0).magnitude = 1", "test:1: Vector3.magnitude can only be read"},
        {"SceneObject.New('it').transform.rotation.eulerAngles = Vector3.up",
         "test:1: Quaternion.eulerAngles can only be read"},
        {"local way = Vector2(3, 4) * 2 way.x, way.note = 0, 'mine' return way.magnitude .. way.note", "8mine"},
        {"object = SceneObject.New('lamp') object.transform.position = Vector3(1, 2, 3)"
         "object.transform.position = object.transform.position + Vector3.one return object.transform.position.z",
         "4"},
        {"object.transform.eulerAngles = Vector3(90, 0, 0)"
         "return (object.transform.rotation * Vector3.forward).y < -0.999",
         "True"},
        {"return Vector3.Distance(Quaternion.Euler(10, 20, 30).eulerAngles, Vector3(10, 20, 30)) < 0.001", "True"},
        {"return (Quaternion.AngleAxis(90, Vector3.up) * Quaternion.AngleAxis(90, Vector3.up) * Vector3.forward).z",
         "-1"},
        {"return Quaternion.Slerp(Quaternion.identity, Quaternion.Euler(0, 90, 0), 0.25) =="
         "Quaternion.AngleAxis(22.5, Vector3.up)",
         "True"},
        {"return math.abs(Quaternion.Angle(Quaternion.Euler(0, 45, 0), Quaternion.identity) - 45) < 0.01", "True"},
        {"return Int64.ToText(Int64.New('9007199254740993') + 1)", "9007199254740994"},
        {"local a = Array.New(2) a[1] = 'x' return a[1] .. a.Length", "x2"},
        {"Array.New(2):Add(1)", "test:1: an array keeps its length"},
        {"local o = SceneObject.New('gone') o:Destroy() gone = o return o.name", "gone"},
        {"local d, text = Dictionary.New(), '' d.a = 1 d.b = 2 local e = d:GetEnumerator()"
         "while e:MoveNext() do text = text .. e.Current.Key .. e.Current.Value end return text",
         "a1b2"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
}

// The same function with the same owner is heard once per frame although it was added twice. A
// listener that raises an error keeps neither the others nor LateUpdate from running.
TEST_F(LooseScriptsTest, EveryFrameIsTold) {
    testing::expectErrors();
    run("heard = '' owner = { on = function(self, delta) heard = heard .. delta end }"
        "Frame.Update:Add(owner.on, owner) Frame.Update:Add(owner.on, owner)"
        "Frame.Update:Add(function() error('broken') end) Frame.LateUpdate:Add(function() heard = heard .. ' late ' "
        "end)");
    World::frame();
    EXPECT_EQ(run("return heard"), "0.25 late ");
    run("Frame.Update:Remove(owner.on, owner)");
    World::frame();
    EXPECT_EQ(run("return heard"), "0.25 late  late ");
}

// Adding and removing have to find a listener without comparing owners one by one, or many
// listeners would make each change slow. The owners share an __eq that counts its calls, and the
// count must stay 0.
TEST_F(LooseScriptsTest, FrameListenersComeAndGoWithoutBeingSearchedFor) {
    // Owners that count how often they are compared.
    run("compared, heard, owners = 0, '', {} local counting = { __eq = function() compared = compared + 1 end }"
        "function on(self) heard = heard .. self.id if self.id == 1 then Frame.Update:Remove(on, owners[2]) end end "
        "for i = 1, 300 do owners[i] = setmetatable({ id = i }, counting) Frame.Update:Add(on, owners[i]) end "
        "for i = 300, 5, -1 do Frame.Update:Remove(on, owners[i]) end "
        "Frame.Update:Remove(on, owners[3]) Frame.Update:Add(on, owners[3]) Frame.Update:Remove(on)");
    World::frame();
    World::frame();
    EXPECT_EQ(run("return heard .. ' ' .. compared"), "143143 0");
}

// A missing function gives an empty text even before quitting. Afterwards calls return defaults,
// and both the state and the static instance are gone.
TEST_F(LooseScriptsTest, NothingIsCalledAfterQuit) {
    run("function f() return 5 end function g(a, b) return a .. b end");
    EXPECT_EQ(host->CallLuaFunction3("f"), 5);
    EXPECT_EQ(host->CallLuaFunction2("g", 1, 2), "12");
    EXPECT_EQ(host->CallLuaFunction2("nothing", 1, 2), "");
    host->onQuit();
    EXPECT_EQ(host->CallLuaFunction3("f"), 0);
    EXPECT_FALSE(host->getLuaState());
    EXPECT_FALSE(LuaScriptMgr::Instance);
}

// Modules are found with slashes or dots, without the extension they were cached under, and
// without the prefix dorvo.zorBex. One that returns nothing, can't be compiled or doesn't exist
// answers True; the last two are logged as well.
TEST_F(CachedScriptsTest, RequireRunsAModuleOnce) {
    DorvoLuaInit::addLuaByte("ui.shop.lua", bytes("runs = (runs or 0) + 1 return { price = runs }"));
    DorvoLuaInit::addLuaByte("dorvo.zorBex.short", bytes("return 'by its short name'"));
    DorvoLuaInit::addLuaByte("plain", bytes("x = 1"));
    DorvoLuaInit::addLuaByte("wrong", bytes("return return"));
    DorvoLuaInit::addLuaByte("failing",
                             bytes("tries = (tries or 0) + 1 if tries == 1 then error('not yet') end return tries"));
    DorvoLuaInit::addLuaByte("a", bytes("local b = require 'b' return 'a' .. b"));
    DorvoLuaInit::addLuaByte("b", bytes("return tostring(require 'a')"));
    DorvoLuaInit::RegisterFunc();
    // Registering twice must not run the starting script again, so starts stays at 1.
    DorvoLuaInit::RegisterFunc();
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"return starts", "1"},
        {"return require('ui/shop').price", "1"},
        {"return require('ui.shop').price", "1"},
        {"return require 'short'", "by its short name"},
        {"return require 'plain'", "True"},
        {"return require 'wrong'", "True"},
        {"return require 'missing'", "True"},
        {"return require('cjson').encode({1}) .. require('cjson').encode({2})", "[1][2]"},
        {"return require 'a'", "atrue"},
        {"require 'failing'", "failing:1: not yet"},
        {"return require 'failing'", "2"},
    };
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
    // Caching a module again makes the next require run the new source, even though the old one
    // had already been loaded.
    DorvoLuaInit::addLuaByte("ui.shop", bytes("return { price = 9 }"));
    EXPECT_EQ(run("return require('ui.shop').price"), "9");
    EXPECT_TRUE(isLogged("not read lua / wrong"));
    EXPECT_TRUE(isLogged("the script wrong can't be used: wrong:1: "));
    EXPECT_TRUE(isLogged("lua not find / missing"));
    // Built-in modules aren't in the cache, and asking for them must not be reported as a missing
    // script.
    EXPECT_FALSE(isLogged("lua not find / cjson"));
}

// The chunks are compiled while the state is lent out, and scripts run again after takeBack. An
// empty chunk stands for a script that couldn't be compiled: it answers True and isn't reported as
// missing. The sum is 4 from shop plus 1 from the starting script.
TEST_F(CachedScriptsTest, TheNewLoaderRunsWhatAWorkerCompiled) {
    DorvoCore::httpVersion->new_lua_loader = true;
    Ref<LuaState> state = host->getLuaStateNew();
    state->lend();
    DorvoLuaInit::addLuaCacheNew("dorvo.zorBex.zorbex", state->compile("starts = 1", "zorbex"));
    DorvoLuaInit::addLuaCacheNew("shop.lua", state->compile("return { price = 4 }", "shop"));
    DorvoLuaInit::addLuaCacheNew("wrong", nullptr);
    state->takeBack();
    DorvoLuaInit::RegisterFunc();
    EXPECT_EQ(run("return require('shop').price + starts"), "5");
    EXPECT_EQ(run("return require 'wrong'"), "True");
    EXPECT_FALSE(isLogged("lua not find"));
}

// With an empty cache a new state must still know Vector3 after Start, whichever loader is chosen.
// The vector (3, 4, 0) has the length 5.
TEST_F(CachedScriptsTest, TheRuntimeBringsItsOwnScripts) {
    for (bool isNew : {false, true}) {
        DorvoLuaInit::luacache.clear();
        DorvoCore::httpVersion->new_lua_loader = isNew;
        Ref<LuaState> state = create<LuaState>();
        state->Start();
        EXPECT_EQ(state->run("return Vector3(3, 4, 0).magnitude", "=test"), Value(5));
    }
}

// Changing the loader after a state has been used makes the host get a second one. From then on
// calls return defaults, and the next frame logs the reason.
TEST_F(CachedScriptsTest, TwoStatesStopEverything) {
    run("function f() return 5 end");
    DorvoCore::httpVersion->new_lua_loader = true;
    host->getLuaState();
    EXPECT_EQ(host->CallLuaFunction3("f"), 0);
    World::frame();
    EXPECT_TRUE(isLogged("luastate mult"));
}

// Binding is spread over 61 calls of Update, and parserEnd stays false until the last is done.
// Until then a single class can't be registered by name.
TEST_F(CachedScriptsTest, ClassesBecomeKnownStepByStep) {
    Ref<LuaState> state = host->getLuaState();
    EXPECT_FALSE(DorvoLuaBinderOne::registerCode("DorvoCore"));
    for (int step = 1; step <= 61; ++step) {
        EXPECT_FALSE(DorvoLuaBinder::parserEnd());
        DorvoLuaBinder::Update(state);
    }
    EXPECT_TRUE(DorvoLuaBinder::parserEnd());
    EXPECT_EQ(DorvoLuaBinder::Update_n, -1);
    // Classes that the steps have left out must become known when a script requires them by their
    // name under Engine.
    for (const ClassInfo* info : ClassRegistry::all()) {
        if (!state->hasClass(*info)) run("require('Engine." + info->name + "')");
        EXPECT_TRUE(state->hasClass(*info)) << info->name;
    }
    EXPECT_EQ(run("return Engine.TextAnchor.MiddleCenter"), "4");
}

// The flag ends the stepwise binding at once, and classes are then registered by name. Until that
// happens their global is nil, asking twice is harmless, and unknown or ignored names are refused.
TEST_F(CachedScriptsTest, ClassesBecomeKnownWhenAskedFor) {
    DorvoLuaBinder::flag1 = true;
    EXPECT_TRUE(DorvoLuaBinder::parserEnd());
    EXPECT_EQ(run("return DorvoCore"), "");
    EXPECT_TRUE(DorvoLuaBinderOne::registerCode("DorvoCore"));
    EXPECT_TRUE(DorvoLuaBinderOne::registerCode("DorvoCore"));
    EXPECT_EQ(run("return DorvoCore.renderLevel"), "0");
    EXPECT_FALSE(DorvoLuaBinderOne::registerCode("Unheard"));
    EXPECT_TRUE(isLogged("not find "));
    DorvoLuaBinderOne::addIgnoreLuaBind("DorvoEvent");
    EXPECT_FALSE(DorvoLuaBinderOne::registerCode("DorvoEvent"));
}

// The reader hands its result to a message queue, and the callback runs when this thread pumps
// that queue, so scripts is filled here and not on the worker.
TEST_F(HostTest, AFolderOfScriptsIsReadInTheBackground) {
    std::filesystem::create_directories(folder / "ui/main");
    write("ui/main/login.lua", "return 1");
    write("ui/main/login.old.lua", "return 2");
    write("start.lua", "return 3");
    write("start.txt", "");
    Ref<Dictionary> scripts;
    Ref<ReadAllCacheLuaFile> reader = create<ReadAllCacheLuaFile>();
    Ref<RequestMessageQueue> answers = reader->completeCall = create<RequestMessageQueue>(
        "", [&](const Ref<Object>&, const Value& data) { scripts = data.as<Dictionary>(); });
    reader->run(folder.path() + "/");
    // The callback refers to locals of this test, and reader and queue could keep each other
    // alive; run therefore has to let go of the queue.
    EXPECT_FALSE(reader->completeCall) << "an answer that nobody fetched would hold both";
    while (!scripts) answers->pump();
    // Four files give two entries. start.txt is no script, and login.old.lua neither gets an entry
    // of its own nor replaces the text of login.
    EXPECT_EQ(scripts->entries.size(), 2u);
    EXPECT_EQ(scripts->get("ui.main.login"), Value(bytes("return 1")));
    EXPECT_EQ(scripts->get("start"), Value(bytes("return 3")));
}

}  // namespace
}  // namespace dorvo
