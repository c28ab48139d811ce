// What script authors meet, with loose scripts and with those of a release.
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
#include "script/DorvoLuaInit.h"
#include "script/FrameworkClasses.h"
#include "script/LuaConst.h"
#include "script/LuaScriptMgr.h"
#include "support/Errors.h"
#include "support/Game.h"
#include "support/Paths.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

// The three ways in which a module reaches the script state: as a file in a temporary folder, as
// source bytes in the script cache, or as a chunk that is compiled before it is cached.
enum class Scripts { loose, oldLoader, newLoader };

// GoogleTest prints the parameter of a failing test through this operator, so a report names the
// build instead of showing a bare value.
std::ostream& operator<<(std::ostream& stream, Scripts scripts) {
    return stream << (scripts == Scripts::loose ? "loose" : scripts == Scripts::oldLoader ? "oldLoader" : "newLoader");
}

// The result is compared as text, so a boolean is written True or False and a chunk that returns
// nothing gives an empty string.
struct Case {
    const char* chunk;
    const char* result;
};

class AuthorsTest : public ::testing::Test {
protected:
    // Puts the global settings in place before the host is made, because Init and loadLuas run
    // under them. The cached kinds also call RegisterFunc ahead of Init. The listener comes last,
    // so what the start itself logs stays out of logged.
    void start(Scripts kind) {
        scripts = kind;
        Platform::current = Platform::Kind::windowsEditor;
        Folders::set({folder.path(), folder.path(), testing::contentFolder(), folder.path()});
        registerEngineClasses();
        registerFrameworkClasses();
        DorvoDebug::isEditor = true;
        LuaConst::looseScripts = folder.path();
        // This flag separates loose scripts from cached ones; the next line then chooses between
        // the two cached loaders. Both are set for each kind, so that no value is left over from
        // an earlier test.
        PackConfig::GetInstance()->is_Simulate_Mobile = kind != Scripts::loose;
        DorvoCore::httpVersion->new_lua_loader = kind == Scripts::newLoader;
        Clock::setStep(0.25);
        log::setPrinting(false);
        host = SceneObject::make("UI Root")->add<LuaScriptMgr>();
        if (kind != Scripts::loose) DorvoLuaInit::RegisterFunc();
        host->Init();
        host->loadLuas();
        listener = log::listen([this](const log::Line& line) { logged += line.message + "\n" + line.stack + "\n"; });
    }
    void SetUp() override { start(Scripts::loose); }
    // The listener holds a pointer to this fixture and has to go before the fixture does.
    void TearDown() override { log::stopListening(listener); }

    // Hands a module to whichever build is running, under its dotted name. With the old loader the
    // source is merely stored, so a fault in it shows up at require. With the new loader it is
    // compiled right here, so the same fault is thrown out of add.
    void add(const std::string& module, const std::string& source) {
        if (scripts == Scripts::oldLoader) return DorvoLuaInit::addLuaByte(module, {source.begin(), source.end()});
        if (scripts == Scripts::newLoader)
            return DorvoLuaInit::addLuaCacheNew(module, host->getLuaState()->compile(source, "@" + module));
        // Dots become folders: ui.shop is written to ui/shop.lua, and the folder ui has to exist
        // first because a file stream doesn't create it.
        std::string path = module;
        std::ranges::replace(path, '.', '/');
        std::filesystem::create_directories(std::filesystem::path(folder / path).parent_path());
        // The stream is a temporary that closes at the end of the statement, so the file is
        // complete before a script can require it.
        std::ofstream(folder / (path + ".lua")) << source;
    }
    /// What a chunk answers, or the error that it ends with.
    std::string run(const std::string& chunk) {
        try {
            return host->getLuaState()->run(chunk, "=test").toText();
        } catch (const ScriptError& error) {
            // The error is logged as well as returned, which lets expectLogged look for its
            // message and its stack.
            log::exception("test", error);
            return error.what();
        }
    }
    // The cases share one state and run in order, so a later chunk may use globals that an earlier
    // one has set.
    void expect(std::initializer_list<Case> cases) {
        for (const Case& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
    }
    /// Each chunk runs, and some frames after it; its result is a part of what was logged meanwhile.
    void expectLogged(std::initializer_list<Case> cases) {
        for (const Case& one : cases) {
            logged.clear();
            run(one.chunk);
            // Four frames of 0.25 seconds let routines go on, frame listeners run and timers of
            // 0.1 seconds come due before the log is searched.
            for (int i = 0; i < 4; ++i) World::frame();
            EXPECT_NE(logged.find(one.result), logged.npos) << one.chunk << "\n" << logged;
        }
    }

    testing::TemporaryFolder folder;
    Scripts scripts = Scripts::loose;
    Ref<LuaScriptMgr> host;
    std::string logged;
    int listener = 0;
};

// Replaces SetUp without calling the inherited one, so the host is started once, with the kind
// that the parameter names.
class EveryBuildTest : public AuthorsTest, public ::testing::WithParamInterface<Scripts> {
    void SetUp() override { start(GetParam()); }
};
INSTANTIATE_TEST_SUITE_P(Authors, EveryBuildTest,
                         ::testing::Values(Scripts::loose, Scripts::oldLoader, Scripts::newLoader));

// Runs the same modules through each loader and expects the same answers, apart from a module that
// doesn't exist.
TEST_P(EveryBuildTest, RequireIsTheSame) {
    testing::expectErrors();
    // The counter shows how often the body has run. Asking by ui/shop and by ui.shop must give one
    // table and leave runs at 1, and the name passed in the dots has to be the dotted one.
    add("ui.shop", "runs = (runs or 0) + 1 return { name = ... }");
    // These two require each other. While a is still running, b gets true for it and returns the
    // text 'true', so a ends as 'atrue' instead of recursing.
    add("a", "return 'a' .. require 'b'");
    add("b", "return tostring(require 'a')");
    // Fails once, with a table as the error. The table has to reach pcall whole, with its code 7,
    // and the failed module must not count as loaded: the second require runs it again and gets 2.
    add("failing", "tries = (tries or 0) + 1 if tries == 1 then error { code = 7 } end return tries");
    // The old style with module has to survive a failed first run too. After ready is set, both
    // the result of require and the global named old must lead to the module's functions.
    add("old", "module(..., package.seeall) if not ready then error('not yet') end function name() return _NAME end");
    expect({
        {"return require('ui/shop') == require('ui.shop') and runs", "1"},
        {"return require('ui/shop').name", "ui.shop"},
        {"return require 'a'", "atrue"},
        {"return select(2, pcall(require, 'failing')).code", "7"},
        {"return require 'failing'", "2"},
        {"require 'old'", "old:1: not yet"},
        {"ready = true return require('old').name() .. old.name()", "oldold"},
        {"package.preload.mine = function(name) return name .. '!' end return require 'mine'", "mine!"},
        {"local before = Frame return require 'Frame' == before and Frame == before", "True"},
        {"return require('string') == string", "True"},
    });
    // Loose scripts raise an error for a missing module, while the cached loaders let the script
    // go on.
    EXPECT_EQ(run("return (pcall(require, 'missing'))"), GetParam() == Scripts::loose ? "False" : "True");
}

// A game may reuse the names of built-in globals without breaking the built-in values, and the
// classes stay reachable after that.
TEST_P(EveryBuildTest, NamesBelongToTheGame) {
    testing::expectErrors();
    // Each module overwrites a global of its own name and returns a text, so it shows both that
    // the game's module wins over the built-in one and that its global stays as assigned.
    for (std::string name : {"Frame", "Color", "ValueType", "classes", "rotation"})
        add(name, name + " = 'mine' return 'my " + name + "'");
    // Takes hold of the engine table, a colour and the frame event before the names are
    // overwritten. The cases below use these to see that the objects still work.
    run("frames, engine, red = 0, Engine, Color.red Frame.Update:Add(function() frames = frames + 1 end)");
    // The chunks build on each other. Once type and next are numbers, halving red must still give
    // 0.5, so the operators can't depend on those globals. Later _G gets an __index that raises an
    // error for undeclared names; SceneObject and TextAnchor must be found all the same, while a
    // really unknown name gets the game's own error.
    expect({
        {"return require 'Frame' .. require 'Color' .. require 'ValueType' .. require 'classes' .. require 'rotation'",
         "my Framemy Colormy ValueTypemy classesmy rotation"},
        {"bit, Engine, Delay, Vector3, type, next = 1, 2, 3, 4, 5, 6 return (red * 0.5).r", "0.5"},
        {"return DorvoLuaUtil.Long(Int64.New('-9007199254740993'))", "-9007199254740993"},
        {"return Quaternion.Euler(0, 90, 0) == Quaternion.Euler(0, 90, 0)", "True"},
        {"setmetatable(_G, { __index = function(_, name) error(name .. ' is not declared', 2) end })"
         "return SceneObject.New('lamp').name .. TextAnchor.MiddleCenter .. engine.TextAnchor.MiddleCenter",
         "lamp44"},
        {"return nothing", "test:1: nothing is not declared"},
        {"local info = ModelInfoEditor.ModelInfo.New() info.name = 'hat'"
         "return Tolvane.SkinnedMeshData == SkinnedMeshData and ModelInfoEditor.animInfo == animInfo and info.name",
         "hat"},
        {"Application.sleepTimeout = SleepTimeout.NeverSleep return Application.sleepTimeout", "-1"},
        {"function DorvoEvent:title() return self.name end return DorvoEvent.New('x'):title()", "x"},
    });
    // Registering the classes once more must not take back the names that the game has assigned.
    // One frame has run since the counter was added, hence 1, followed by mine, 2 and 3.
    for (const ClassInfo* info : ClassRegistry::all()) host->getLuaState()->registerClass(*info);
    World::frame();
    EXPECT_EQ(run("return frames .. Frame .. Engine .. Delay"), "1mine23");
}

// Checks expressions that lead to the system, to native memory, to the internals of the state or
// to binary chunks: they work with loose scripts and are closed in both cached builds.
TEST_P(EveryBuildTest, OnlyLooseScriptsReachOutside) {
    // A separate state produces the bytecode, so the result doesn't depend on what the state under
    // test permits.
    Ref<ScriptState> other = create<ScriptState>();
    std::string bytecode = other->run("return string.dump(function() return 'ran' end)", "=test").text();
    std::ofstream(folder / "dumped") << bytecode;
    // Passes the bytecode and the path as arguments of a chunk that stores them in globals.
    // Bytecode holds arbitrary bytes and could not simply be pasted into the source text.
    host->getLuaState()->compile("bytecode, path = ...", "=test")->call({bytecode, folder / "dumped"});
    // The last entry hands over the bytecode through a reader function: the coroutine yields it as
    // one piece and then returns nothing, which ends the input.
    for (std::string door : {"os.execute", "io.popen", "package.loadlib", "require('ffi').cast",
                             "require('string.buffer').new", "debug.getupvalue", "require('debug').getregistry",
                             "debug.sethook", "loadstring(bytecode)", "load(bytecode, 'x', 'b')", "loadfile(path)",
                             "dofile(path)", "load(coroutine.wrap(function() coroutine.yield(bytecode) end))"})
        EXPECT_EQ(run("local done, door = pcall(function() return " + door + " end) return done and door ~= nil"),
                  GetParam() == Scripts::loose ? "True" : "False")
            << door;
    // The new loader compiles within add and so refuses the bytecode there. The other two just
    // store it: a loose script then runs and answers 'ran', while the old loader gives True
    // without having run it.
    if (GetParam() == Scripts::newLoader) {
        EXPECT_THROW(add("dumped", bytecode), ScriptError);
    } else {
        add("dumped", bytecode);
        EXPECT_EQ(run("return require 'dumped'"), GetParam() == Scripts::loose ? "ran" : "True");
    }
    // Source text can still be loaded, with an environment of its own if wanted, and the debug
    // functions that merely report stay available in each build.
    expect({
        {"return loadstring('return 1 + 1')() .. load('return x', 'x', 't', { x = 3 })()", "23"},
        {"return debug.getinfo(1, 'l').currentline .. type(debug.traceback())", "1string"},
        {"return Int64.ToText(Int64.New('9007199254740993') + 1)", "9007199254740994"},
    });
}

// A nil callback or an unknown name is logged with the function and the place of the call, and the
// script goes on.
TEST_F(AuthorsTest, AMisspelledCallbackIsNamedAndDoesNoHarm) {
    // The two components are globals because the cases below and the second round both use them.
    run("object = SceneObject.New('it') it, button = object:AddComponent('DorvoPanel'), object:AddComponent('Button')");
    // The first chunk starts with a line break, so its message must say test:2: the place comes
    // from the calling script's line, not from a fixed text.
    expectLogged({
        {"\nit:addEventListener('x', nil)", "test:2: DorvoBehaviour.addEventListener got nil in place of a function"},
        {"it:setTimeout(nil, 0.1, 'soon')", "test:1: DorvoBehaviour.setTimeout got nil"},
        {"button.onClick:AddListener(nil)", "test:1: ControlEvent.AddListener got nil"},
        {"Frame.Update:Add(nil)", "test:1: Frame.Update:Add got nil"},
        {"Looper.Start(nil)", "test:1: Looper.Start got nil"},
        {"Resources.Load('no/such')", "there is no resource 'no/such'"},
        {"Resources.LoadAsync('nor/this', 'Sprite')", "there is no resource 'nor/this' that is a Sprite"},
        {"button:GetComponent('Buton')", "there is no class 'Buton'"},
    });
    // Repeats calls that have already been reported and triggers the event and the button that
    // were given nil. Nothing more may be logged, so a mistake made in each frame doesn't flood
    // the log. Asking for a known class that the object lacks, such as Slider, is no mistake
    // either.
    logged.clear();
    run("button.onClick:Invoke() it:dispatchEvent(DorvoEvent.New('x')) Frame.Update:Add(nil) Resources.Load('no/such')"
        "it:setTimeout(nil, 0.1, 'soon') DorvoEvent.New('x').mCachedCallback = nil "
        "button:GetComponent('Buton') button:GetComponent('Slider')");
    // The timeout of 0.1 seconds comes due within these frames, so a nil callback that had been
    // kept would show itself here.
    for (int i = 0; i < 4; ++i) World::frame();
    EXPECT_EQ(logged, "");
}

// An error has to keep its message and the stack of the place where it was raised, whichever way
// the engine had called the script.
TEST_F(AuthorsTest, ErrorsSayWhatAndWhere) {
    testing::expectErrors();
    add("broken", "local function deepInside() error('boom') end\ndeepInside()");
    // The helpers nest one function in another so that a stack has something to show. once takes
    // its listener out before calling f, so a failing f is reported in one frame and doesn't
    // disturb the following cases.
    run("it = SceneObject.New('it'):AddComponent('DorvoPanel')"
        "function inner() error('boom') end function outer() inner() end "
        "function odd() error(setmetatable({}, { __tostring = function() return 'out of gems' end })) end "
        "function once(f) local function listener() Frame.Update:Remove(listener) f() end Frame.Update:Add(listener) "
        "end");
    // through is native code that calls a script function back. An error raised below it crosses
    // from script to native code and back, and must still name the function inner.
    Ref<LuaState> state = host->getLuaState();
    state->compile("through = ...", "=test")
        ->call({state->native("through", +[](Ref<ScriptFunction> function) { function->call({}); })});
    // The case with two listeners in one frame shows that the first failure doesn't keep the
    // second from running. An error value that is a table is shown through its __tostring, and one
    // without it is described by its type. A failing interval is named by its label and stopped.
    expectLogged({
        {"through(outer)", "in function 'inner'"},
        {"Looper.Start(function() through(outer) end)", "in function 'inner'"},
        {"Looper.Start(function()\n\nthrough(outer) end)", "test:3: in function <test:1>"},
        {"it:addEventListener('x', outer) it:dispatchEvent(DorvoEvent.New('x'))", "in function 'inner'"},
        {"once(outer)", "in function 'inner'"},
        {"require 'broken'", "in function 'deepInside'"},
        {"once(outer) once(odd)", "out of gems"},
        {"odd()", "out of gems"},
        {"Looper.Start(odd)", "out of gems"},
        {"error {}", "the error is a table value without __tostring"},
        {"it:setInterval(outer, 0.1, 'ticking')", "timer ticking, which ends here"},
    });
}

// Endless recursion, containers that hold themselves and failing finalizers must end in an
// ordinary script error or a log line, not in a crash.
TEST_F(AuthorsTest, NoScriptEndsTheProcess) {
    testing::expectErrors();
    // The recursive functions call List.New at each level, so the stack may run out inside native
    // code as well as in the script. The last case measures the message: 'stack overflow' has 14
    // characters, so no position or trace has been added to it on its way through the nested
    // coroutines.
    expectLogged({
        {"local function again() Looper.Start(again) end again()", "without end"},
        {"local l = List.New() l:Add(1) l:Add(l) error(tostring(l))", "[1, […]]"},
        {"local d = Dictionary.New() d.me = d error(tostring(d))", "{me: {…}}"},
        {"local l for i = 1, 20000 do local up = List.New() up:Add(l) l = up end error(tostring(l))", "[[…]]"},
        {"local function f() List.New() return 1 + f() end for i = 1, 5 do pcall(f) end f()", "stack overflow"},
        {"local function f() List.New() string.gsub('a', 'a', f) end pcall(f) f()", "stack overflow"},
        {"local function f() List.New() coroutine.wrap(f)() end error(#select(2, pcall(f)) .. ' long')", " 14 long"},
    });

    run("for i = 1, 3 do collectgarbage() end");  // or the next collection would be far away
    // newproxy(true) gives each object a metatable of its own, whose finalizer raises an error as
    // soon as the object is collected.
    run("function take() end function litter() getmetatable(newproxy(true)).__gc = function() error('late') end end");
    // Each round leaves one such object behind and passes a text of about 100,000 characters, some
    // 20 MB in all. That keeps the collector busy, so finalizers may fail while the host is in the
    // middle of a call.
    for (int i = 0; i < 200; ++i) {
        run("litter()");
        host->CallLuaFunction("take", std::to_string(i) + std::string(100000, 'x'), Value(Vector3(1)));
    }
    // The listener writes the message, a line break and the stack, so this finds an error that
    // ends in late and whose stack begins with finalizer.
    EXPECT_NE(logged.find("late\nfinalizer"), logged.npos);

    // The object stays in a global, so its finalizer runs when the host is destroyed. At that
    // point it asks for a class and starts a routine, which has to be answered with a message
    // instead of touching a state that is closing.
    run("last = newproxy(true) getmetatable(last).__gc = function()"
        "  pcall(function() return Slider.New end) Looper.Start(function() end) end");
    host->Destroy();
    EXPECT_NE(logged.find("after the scripts have ended"), logged.npos);
}

// Script numbers are doubles, and Lua's usual text form keeps 14 significant digits, which would
// turn 100000000000000 into 1e+14. Names, 64-bit values and JSON must show whole numbers in full.
TEST_F(AuthorsTest, WholeNumbersKeepTheirDigits) {
    testing::expectErrors();
    // The edges of the 64-bit range are accepted, leading zeros included, and one step beyond is
    // refused by name. A fraction is cut toward zero, -7.9 to -7. In JSON the text 'e+14' has to
    // stay as it is while the number -1e14 is written out, so digits can't be repaired by
    // replacing text in the finished output.
    expect({
        {"return Int64.ToText(100000000000000) .. ' ' .. Int64.ToText(-2 ^ 53)", "100000000000000 -9007199254740992"},
        {"return Int64.ToText(Int64.New('-9223372036854775808'))", "-9223372036854775808"},
        {"return Int64.ToText(Int64.New('009223372036854775807'))", "9223372036854775807"},
        {"return Int64.ToText(Int64.New(-7.9))", "-7"},
        {"return SceneObject.New(123456789012345).name .. ' ' .. SceneObject.New(-2 ^ 53).name",
         "123456789012345 -9007199254740992"},
        {"return SceneObject.New(Int64.New('9007199254740993')).name", "9007199254740993"},
        {"return SceneObject.New(0.1 + 0.2).name .. ' ' .. SceneObject.New(1e20).name", "0.3 1e+20"},
        {"return StringUtils.appendString(2 ^ 53, 'x')", "9007199254740992x"},
        {"Int64.New('9223372036854775808')", "test:1: 9223372036854775808 doesn't fit into 64 bits"},
        {"Int64.New(1e19)", "test:1: 10000000000000000000 doesn't fit into 64 bits"},
        {"Int64.New(0 / 0)", "test:1: 'nan' is no whole number"},
        {"json = require 'cjson' return json.encode { 9007199254740991, 0.5, 1e300, 'e+14', { id = -1e14 } }",
         R"([9007199254740991,0.5,1e+300,"e+14",{"id":-100000000000000}])"},
        {"return json.new().encode { [123456789012345] = 9007199254740993LL }",
         R"({"123456789012345":9007199254740993})"},
        {"local t = { 1e15 } t[2] = t json.encode(t)", "test:1: Cannot serialise, excessive nesting (1001)"},
    });
}

// A lone half of a surrogate pair becomes U+FFFD and the rest of the message is still read.
TEST_F(AuthorsTest, HalfAnEmojiCostsAMessageOnlyItself) {
    testing::expectErrors();
    run("json = require 'cjson'");
    // In the second case the low half that comes first and the high half followed by another high
    // half each become one U+FFFD; the next two escapes form a proper pair. In the third, a
    // doubled backslash is an escaped backslash, so the letters after it are plain text. Escapes
    // without hexadecimal digits remain an error.
    expect({
        {R"(return json.decode [["a\ud83d"]])", "a\uFFFD"},
        {R"(return json.new().decode [["\ude00\uD83D\ud83d\ude00\u0041"]])", "\uFFFD\uFFFD😀A"},
        {R"(return json.decode [["\\ud83d\ud83d"]])", "\\ud83d\uFFFD"},
        {R"(json.decode [["\uzzzz"]])", "test:1: Expected value but found invalid unicode escape code at character 2"},
    });
}

// Covers operators and conversions whose results a script author would take for granted, including
// the errors where an operation has no clear meaning.
TEST_F(AuthorsTest, ValuesDoWhatTheyLookLike) {
    testing::expectErrors();
    // The length operator gives 2 items, 3 slots and 0 entries, hence 230. 19.99 must come back
    // equal, which it would not after a detour through a 32-bit float. The separator for split is
    // one character, though it may take several bytes. A component can still be read in the chunk
    // that destroyed its object.
    expect({
        {"local list = List.New() list:Add('a') list:Add('b') return #list .. #Array.New(3) .. #Dictionary.New()",
         "230"},
        {"return isNone(List.New()) or isNone(io.stdout) or isNone(false) or not isNone(nil)", "False"},
        {"return DorvoLuaUtil.Float(19.99) == 19.99 and tostring(DorvoLuaUtil.Float('0.125'))", "0.12"},
        {"return Vector3.one * Vector3.one",
         "test:1: a vector is multiplied by a number, not by another: see Dot and Scale"},
        {"return (pcall(function() return Vector2.one * Vector2.one end))", "False"},
        {"StringUtils.split('a, b', ', ')", "test:1: StringUtils.split: argument 2 must be one character"},
        {"return StringUtils.split('a文b', '文')", "[a, b]"},
        {"gone = SceneObject.New('lamp') local place = Vector3(0.1, 1234.56, -7.7) gone.transform.position = place "
         "return gone.transform.position == place",
         "True"},
        {"local image = gone:AddComponent('Image') image.color = Color(0.1, 0.2, 0.3) gone:Destroy()"
         "return image.color == Color(0.1, 0.2, 0.3)",
         "True"},
        {"return Vector2(0, 1) == Vector2(0, 1.001) or Rect(0, 0, 1, 1) == Rect(0, 0, 1, 1.001)", "False"},
    });
    // The variable still holds the destroyed object, but after a frame isNone has to report it as
    // gone.
    World::frame();
    EXPECT_EQ(run("return isNone(gone)"), "True");
}

// The host sits on the UI root, yet neither waiting routines nor frame listeners may depend on
// that object being active.
TEST_F(AuthorsTest, RoutinesOutliveAHiddenUIRoot) {
    run("Looper.Start(function() coroutine.yield() arrived = true end)");
    host->sceneObject().setActive(false);
    host->sceneObject().setActive(true);
    for (int i = 0; i < 2; ++i) World::frame();
    EXPECT_EQ(run("return arrived"), "True");

    // Here the root stays hidden, and both frames must still be counted.
    run("frames = 0 Frame.Update:Add(function() frames = frames + 1 end)");
    host->sceneObject().setActive(false);
    for (int i = 0; i < 2; ++i) World::frame();
    EXPECT_EQ(run("return frames"), "2");
}

// A script holds a small handle to an object that may own a lot of memory. Unless that memory
// counts for the collector, handles pile up long before it sees a reason to run.
TEST_F(AuthorsTest, TheCollectorFeelsWhatObjectsWeigh) {
    // Both are made once and kept in globals, so the loops below measure the new objects rather
    // than the making of their data.
    run("large = ('x'):rep(1000000) file = Texture2D.New(256, 256):EncodeToPNG()");
    struct {
        const char* chunk;
        const char* className;
    } cases[] = {
        {"Texture2D.New(512, 512)", "Texture2D"},
        {"Texture2D.New(2, 2):LoadImage(file)", "Texture2D"},
        {"DorvoEvent.New('x', large)", "DorvoEvent"},
    };
    // In the second case the texture starts at 2 by 2 pixels and gets its weight when the image is
    // loaded, so the weight has to be counted then as well.
    for (auto& one : cases) {
        run("collectgarbage()");
        // The empty answer proves that the chunk ran without an error. Objects whose handles have
        // been collected are then released, so what still counts as living is held by handles that
        // the collector hasn't reached.
        for (int i = 0; i < 100; ++i) {
            ASSERT_EQ(run(one.chunk), "");
            Object::freeUnreferenced();
        }
        // Of 100 objects fewer than 20 may remain without a forced collection. Classes other than
        // the one of this case pass through the first half of the condition.
        for (const LivingCount& living : livingObjects())
            EXPECT_TRUE(living.className != one.className || living.count < 20) << one.chunk << ": " << living.count;
    }
}

// The script defines start with a small letter, and the launch has to name the missing
// GameMain.Start in the log instead of just doing nothing.
TEST(AuthorsStartTest, AMainScriptWithoutAStartIsNamed) {
    testing::Game game;
    game.script("GameMain", "function GameMain.start() end");
    std::atomic<bool> isSaid = false;  // lines come from workers too
    int listener = log::listen([&](const log::Line& line) {
        if (line.message.find("no function GameMain.Start") != std::string::npos) isSaid = true;
    });
    game.frames(20);
    // The listener refers to the local isSaid, so it is removed before that goes out of scope.
    log::stopListening(listener);
    EXPECT_TRUE(isSaid);
}

}  // namespace
}  // namespace dorvo
