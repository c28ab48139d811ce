/*
 * Runs short Lua chunks against C++ classes and checks what crosses the border between the two:
 * calls, numbers, callbacks, tables, errors, threads and packed bytes. Each test gets a fresh
 * state in which Gate, and through it Door, is registered. The helper run() turns a result or an
 * error message into text, so both are compared in the same way. Globals stay in a state between
 * chunks, and many tests set up objects in one chunk and use them in the next. Where a C++ object
 * has to go in, a ScriptCall pushes it as an argument.
 */
#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/scene/World.h"
#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptLooper.h"
#include "engine/script/ScriptState.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// Has no `Object` below it.
class Lockable {
public:
    virtual ~Lockable() = default;
    void lock() { isLocked_ = true; }
    bool isLocked() const { return isLocked_; }

private:
    bool isLocked_ = false;
};

// The class that most tests hand to scripts, with one member of each kind: a number, a callback,
// operations and a static variable.
class Door : public Object {
public:
    static void describe(ClassOf<Door>& it) {
        it.extends<Object>();
        it.constructor();
        it.property("width", &Door::width);
        it.property("opened", &Door::opened);
        it.operation(
            "open", +[](Door& door) {
                // A door without a callback opens silently. The width is converted to double here,
                // so scripts receive an ordinary number.
                if (door.opened) door.opened(door.width);
            });
        it.operation("name", +[](Door&) { return std::string("door"); });
        it.variable("count", &count);
    }
    std::int64_t width = 2;
    Callback<void(double)> opened;
    // Belongs to the C++ class and not to a state, so what a script writes here outlasts that
    // state.
    static inline int count = 0;
};

// Lockable comes second and isn't an Object, so a script's gate has to be converted to that base
// before its methods can run.
class Gate : public Door, public Lockable {
public:
    static void describe(ClassOf<Gate>& it) {
        it.extends<Door>();
        it.constructor();
        // The type of this pointer names Lockable, not Gate, because that is where lock() is
        // declared.
        it.operation("lock", &Gate::lock);
        it.property("isLocked", &Gate::isLocked);
    }
};

class ScriptStateTest : public testing::Test {
protected:
    void SetUp() override {
        state = create<ScriptState>();
        // Registering Gate brings in Door too, which the chunks use by name.
        state->registerClass(classOf<Gate>());
    }
    std::string run(const std::string& chunk) {
        try {
            // The leading "=" makes Lua use the rest as the chunk's name unchanged, hence
            // "test:1:" in the messages.
            return state->run(chunk, "=test").toText();
        } catch (const ScriptError& error) {
            return error.what();
        }
    }
    Ref<ScriptState> state;
};

TEST_F(ScriptStateTest, WhatAScriptWritesIntoAClassCountsForThoseBelowIt) {
    EXPECT_EQ(run("function Door:name() return 'my door' end return Gate.New():name()"), "my door");
    // The second write must reach gates as well, so a method looked up once through Gate can't
    // stay remembered there.
    EXPECT_EQ(run("function Door:name() return 'newer' end return Gate.New():name()"), "newer");
    EXPECT_EQ(run("function Gate:name() return 'gate' end return Gate.New():name() .. Door.New():name()"), "gatenewer");
    // Removing what scripts wrote uncovers the operation from C++ again.
    EXPECT_EQ(run("Door.name, Gate.name = nil, nil return Gate.New():name()"), "door");
    // The variable is declared by Door, and writing it through Gate reaches that same variable
    // instead of making a new entry in Gate.
    EXPECT_EQ(run("Gate.count = 3 return Door.count"), "3");
}

TEST_F(ScriptStateTest, AnObjectIsOfTheNearestClassThatScriptsMaySee) {
    auto nameOf = [](const Ref<Object>& object) {
        // A state of its own, because the fixture's state already knows Gate. The chunk asks for
        // the name before calling it, so an object without a known class gives nil instead of an
        // error.
        Ref<ScriptState> fresh = create<ScriptState>();
        ScriptCall call(*fresh->compile("return (...).name and (...):name()", "=test"));
        call.push(object);
        call.run();
        return call.text();
    };
    EXPECT_EQ(nameOf(create<Gate>()), std::nullopt);
    // The order matters: a state made after this knows Door, and a Gate then counts as its nearest
    // known base.
    ClassRegistry::add<Door>();
    EXPECT_EQ(nameOf(create<Gate>()), "door");
}

TEST_F(ScriptStateTest, AMethodIsTheSameCallbackEachTime) {
    state->registerClass(classOf<ScriptFunction>());
    Ref<Door> door = create<Door>();
    // Brings a C++ object into the state as a global, so that the script and the test hold the
    // same door.
    ScriptCall keep(*state->compile("door = ...", "=test"));
    keep.push(door);
    keep.run();
    // The owner arrives as self and the door's width is 2, so the result is 40 + 2.
    run("owner = { add = 40, on = function(self, width) result = self.add + width end }"
        "door.opened = Callback.New(owner.on, owner) door:open()");
    EXPECT_EQ(run("return result"), "42");
    Callback<void(double)> first = door->opened;
    // A callback built again from the same function and owner equals the first, even after a
    // collection. Comparing callbacks relies on this; another owner table makes a different one.
    run("collectgarbage() door.opened = Callback.New(owner.on, owner)");
    EXPECT_EQ(door->opened, first);
    run("door.opened = Callback.New(owner.on, {})");
    EXPECT_FALSE(door->opened == first);
    run("door.opened = nil");
    EXPECT_FALSE(door->opened);
}

TEST_F(ScriptStateTest, ObjectsThatAScriptDropsLeaveNothingBehind) {
    auto round = [&] {
        run("for i = 1, 100000 do Door.New() end");
        // Lua frees an object with a finalizer in the collection after the one that finalized it,
        // so it takes two to measure what is really left.
        double left = std::stod(run("collectgarbage() collectgarbage() return collectgarbage('count')"));
        // Then the C++ side frees the doors that no script refers to any more.
        Object::freeUnreferenced();
        return left;
    };
    // The first round serves as the measure, so that tables which grow once don't count as a leak.
    // The 200 KB allowed on top are about two bytes for each of the 100000 doors, too little for
    // anything kept per object.
    double before = round();
    for (int i = 0; i < 3; ++i) EXPECT_LT(round(), before + 200);  // in KB
    for (const LivingCount& one : livingObjects()) EXPECT_NE(one.className, "Door");
}

TEST_F(ScriptStateTest, LargeWholeNumbersLoseNothing) {
    Ref<Door> door = create<Door>();
    ScriptCall keep(*state->compile("door = ...", "=test"));
    keep.push(door);
    keep.run();
    // 9007199254740993 is 2^53 + 1, the first whole number that a double can't hold.
    for (std::int64_t number : {std::int64_t(5), std::int64_t(9007199254740993), INT64_MIN, INT64_MAX}) {
        door->width = number;
        // The zero in between shows that the value really is written back.
        run("local width = door.width door.width = 0 door.width = width");
        EXPECT_EQ(door->width, number);
        run("door.width = 0 door.width = '" + std::to_string(number) + "'");
        EXPECT_EQ(door->width, number);
    }
    // One more than INT64_MAX is refused rather than wrapped round or clamped.
    EXPECT_NE(run("door.width = '9223372036854775808'").find("must be a whole number"), std::string::npos);
    for (const char* id : {"100000000000001", "9007199254740993LL", "'100000000000001'"}) {
        ScriptCall call(*state->compile(std::string("return ") + id, "=test"));
        call.run();
        // Cuts the expected digits out of the literal: it skips an opening quote and leaves off
        // the LL, so 9007199254740993LL must read as its 16 digits. The 15-digit number must not
        // turn into 1e+14.
        EXPECT_EQ(call.text(), std::string(id).substr(id[0] == '\'', id[0] == '9' ? 16 : 15));
    }
}

TEST_F(ScriptStateTest, WhatAnInterfaceCanDoIsCalledLikeTheClassesOwn) {
    EXPECT_EQ(
        run("local gate = Gate.New() local before = gate.isLocked gate:lock() return not before and gate.isLocked"),
        "True");
}

TEST_F(ScriptStateTest, CallsWithoutEndAreAnError) {
    // Each call goes from the script into C++ and back, so the nesting uses up the native stack as
    // well. It must end in a script error before that stack runs out.
    run("door = Door.New() door.opened = function() door:open() end");
    EXPECT_NE(run("door:open()").find("without end"), std::string::npos);
    EXPECT_NE(
        run("local t = setmetatable({}, {__index = function(t, k) return t[k] end}) return t.x").find("stack overflow"),
        std::string::npos);
    // The state still works after both errors.
    EXPECT_EQ(run("return 1"), "1");
}

TEST_F(ScriptStateTest, ACallKeepsTheNameThatItWasMadeWith) {
    run("function aNameTooLongForAShortText() return {} end");
    // The name is a temporary that is gone once this line is done, but the message below needs it,
    // so the call must keep a copy. With 25 characters it is too long for the buffer that common
    // strings keep inside themselves.
    ScriptCall call(state.get(), std::string("aNameTooLong") + "ForAShortText");
    call.run();
    try {
        call.flag();
        FAIL();
    } catch (const ScriptError& error) {
        EXPECT_STREQ(error.what(), "aNameTooLongForAShortText must answer a boolean, not table");
    }
}

TEST_F(ScriptStateTest, AClassThatComesLateLeavesTheGlobalsOfTheGameAlone) {
    // The game may use the name Door for a plain value or for a table that finds New through its
    // metatable. Neither is replaced or filled in, and gates still inherit from the real Door.
    for (std::string own : {"5", "setmetatable({}, { __index = { New = 5 } })"}) {
        state = create<ScriptState>();
        run("Door = " + own);
        state->registerClass(classOf<Gate>());
        EXPECT_EQ(run("return (Door == 5 or Door.New == 5) and Gate.New():name()"), "door") << own;
    }
}

TEST_F(ScriptStateTest, TablesAreReadPieceByPiece) {
    auto table = state
                     ->run(
                         "return setmetatable({ 'a', 'b', login = 1004, big = 40000, text = 'x' },"
                         "                    { __index = { hidden = 1 } })",
                         "=test")
                     .as<ScriptTable>();
    // Two list entries and three named ones. What __index would supply is neither listed nor read
    // by get().
    EXPECT_EQ(table->keys().size(), 5u);
    EXPECT_EQ(table->toList()->toText(), "[a, b]");
    EXPECT_TRUE(table->get("hidden").isNone());
    EXPECT_EQ(table->int16("login"), 1004);
    // 40000 is beyond the 32767 of 16 bits and is refused instead of cut down.
    EXPECT_THROW(table->int16("big"), ScriptError);
    EXPECT_THROW(table->int16("text"), ScriptError);
}

TEST_F(ScriptStateTest, OperationsCallScriptsFromWithinCoroutines) {
    // Each opening adds 2 to the sum and, while that is below 40, opens the door again from inside
    // a new coroutine. Starting from 0, one call thus nests 20 deep and ends at 40.
    run("door, sum = Door.New(), 0 door.opened = function(width)"
        "  if sum > 50 then error('enough') end sum = sum + width"
        "  coroutine.wrap(function() local t = {} for i = 1, 50 do t[i] = i end if sum < 40 then door:open() end "
        "end)() end");
    // The first step brings the sum to 40 and the five after it add 2 each, which makes 50. The
    // outer coroutine yields between them, and a collection runs after each step.
    EXPECT_EQ(run("local step = coroutine.wrap(function() for i = 1, 30 do door:open() coroutine.yield(i) end end)"
                  "local last for i = 1, 6 do last = step() collectgarbage() end return last .. ' ' .. sum"),
              "6 50");
    // The error passes through both coroutines and the C++ call and keeps its position just once.
    // The nested calls afterwards show that nothing is left counted from the broken ones.
    EXPECT_EQ(run("sum = 60 return tostring(select(2, pcall(coroutine.wrap(function() door:open() end))))"),
              "test:1: enough");
    EXPECT_EQ(run("sum = 0 door:open() return sum"), "40");
}

TEST_F(ScriptStateTest, AStateThatIsLentAnswersNothingUntilItComesBack) {
    run("function f() return 'here' end");
    Ref<ScriptFunction> held = state->function("f");
    // From here until takeBack() the state is the worker's. On this side lookups come back empty
    // and calls give none instead of touching it.
    state->lend();
    Ref<ScriptFunction> compiled;
    std::string error;
    std::thread worker([&] {
        compiled = state->compile("return 'compiled'", "=worker");
        // An exception that left the thread's function would end the whole program, so it is
        // caught here and carried over as text.
        try {
            state->compile("return return", "=worker");
        } catch (const ScriptError& failure) {
            error = failure.what();
        }
    });
    EXPECT_FALSE(state->function("f"));
    EXPECT_TRUE(held->call({}).isNone());
    // Drops a function of the state while the worker may be compiling in it, so the release must
    // not reach into Lua at this moment.
    held = nullptr;
    Object::freeUnreferenced();
    // Joining comes before takeBack(), and it also makes compiled and error ready to read on this
    // thread.
    worker.join();
    state->takeBack();
    EXPECT_EQ(compiled->call({}).toText(), "compiled");
    EXPECT_EQ(error, "worker:1: unexpected symbol near 'return'");
    EXPECT_EQ(state->function("f")->call({}).toText(), "here");
}

TEST_F(ScriptStateTest, AStateCanBeClosedFromItsOwnScripts) {
    // Static because the native function below is a plain function pointer and can't capture
    // anything.
    static ScriptState* closed;
    closed = state.get();
    // The script goes on after close() and still answers, so Lua has to stay alive until the
    // running call has returned.
    ScriptCall call(*state->compile("local close = ... close() return type(close)", "=test"));
    call.push(state->native("close", +[] { closed->close(); }));
    call.run();
    EXPECT_EQ(call.text(), "function");
    EXPECT_FALSE(state->handle());
}

TEST_F(ScriptStateTest, PackedBytesReadBackTheSame) {
    // 258 is 1 * 256 + 2, hence the bytes 1 and 2, and "s" adds a zero at the end. A "c0" takes
    // its length from the number before it, which then isn't returned. The last result is the
    // position after what was read: 5 after four bytes.
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"return struct.pack('>I2s', 258, 'ab') == '\\1\\2ab\\0'", "True"},
        {"return struct.unpack('<h', '\\255\\255')", "-1"},
        {"return select(3, struct.unpack('>Bc0b', '\\2ab\\5'))", "5"},
        {"return (struct.unpack('>Bc0b', '\\2ab\\5'))", "ab"},
        {"return select(2, struct.unpack('s', 'ab\\0c'))", "4"},
        {"return struct.size('!4bi4d')", "16"},
        {"return struct.unpack('<l', struct.pack('<l', 9007199254740993LL)) == 9007199254740993LL", "True"},
        {"return struct.unpack('d', struct.pack('d', 0.1))", "0.1"},
        {"local n = struct.unpack('i4', 'abc')", "test:1: bad argument #2 to 'unpack' (the text is too short)"},
        {"local n = struct.unpack('c0', 'abc')", "test:1: 'c0' needs a number before it"},
        {"local n = struct.pack('i9', 1)", "test:1: a number has 1 to 8 bytes"},
        {"local n = struct.pack('q', 1)", "test:1: the format has an unknown letter 'q'"},
    };
    run("struct = require 'struct'");
    for (auto& one : cases) EXPECT_EQ(run(one.chunk), one.result) << one.chunk;
}

TEST_F(ScriptStateTest, ProtocolBuffersFollowTheirDescriptions) {
    using google::protobuf::FieldDescriptorProto;
    google::protobuf::FileDescriptorSet set;
    google::protobuf::FileDescriptorProto& file = *set.add_file();
    file.set_name("game.proto");
    file.set_package("game");
    file.set_syntax("proto3");
    // Numbers the fields 1, 2, 3 in the order they are added, since the size is taken after
    // adding. The answer lets a caller name the message type.
    auto field = [](auto& message, const char* name, FieldDescriptorProto::Type type, bool repeated = false) {
        FieldDescriptorProto& one = *message.add_field();
        one.set_name(name);
        one.set_number(message.field_size());
        one.set_type(type);
        one.set_label(repeated ? FieldDescriptorProto::LABEL_REPEATED : FieldDescriptorProto::LABEL_OPTIONAL);
        return &one;
    };
    auto& hero = *file.add_message_type();
    hero.set_name("Hero");
    field(hero, "id", FieldDescriptorProto::TYPE_INT64);
    auto& login = *file.add_message_type();
    login.set_name("Login");
    field(login, "name", FieldDescriptorProto::TYPE_STRING);
    field(login, "heroes", FieldDescriptorProto::TYPE_MESSAGE, true)->set_type_name(".game.Hero");
    field(login, "level", FieldDescriptorProto::TYPE_INT32);
    field(login, "before", FieldDescriptorProto::TYPE_MESSAGE)->set_type_name(".game.Login");
    // A map field is described as a repeated nested message with the map_entry option, whose key
    // is field 1 and whose value is field 2.
    auto& friends = *login.add_nested_type();
    friends.set_name("FriendsEntry");
    friends.mutable_options()->set_map_entry(true);
    field(friends, "key", FieldDescriptorProto::TYPE_INT64);
    field(friends, "value", FieldDescriptorProto::TYPE_STRING);
    field(login, "friends", FieldDescriptorProto::TYPE_MESSAGE, true)->set_type_name(".game.Login.FriendsEntry");

    Ref<ScriptFunction> load = state->compile("protobuf = require 'protobuf' protobuf.load(...)", "=test");
    load->call({set.SerializeAsString()});
    // Loading the same description again is accepted; a changed one under the same file name, as
    // below, is an error.
    load->call({set.SerializeAsString()});
    field(hero, "name", FieldDescriptorProto::TYPE_STRING);
    EXPECT_THROW(load->call({set.SerializeAsString()}), ScriptError);
    // The text is put together from "Ada", 2 heroes, the level 0 that wasn't set, and the second
    // id with its LL.
    EXPECT_EQ(run("local bytes = protobuf.encode('game.Login', { name = 'Ada', heroes = { { id = 3 }, { id = "
                  "9007199254740993LL } } })"
                  "local login = protobuf.decode('game.Login', bytes)"
                  "return login.name .. #login.heroes .. login.level .. tostring(login.heroes[2].id)"),
              "Ada209007199254740993LL");
    EXPECT_EQ(run("protobuf.encode('game.Login', { nam = 'Ada' })"), "test:1: game.Login has no field 'nam'");
    EXPECT_EQ(run("protobuf.encode('game.Login', { level = 'high' })"), "test:1: game.Login.level can't be 'high'");
    EXPECT_EQ(run("protobuf.decode('game.Login', '\\255')"), "test:1: these bytes are no game.Login");
    EXPECT_EQ(run("protobuf.decode('game.Logout', '')"), "test:1: there is no message game.Logout");
    // A table that holds itself must end in an error and not in endless encoding.
    EXPECT_EQ(run("local login = {} login.before = login protobuf.encode('game.Login', login)"),
              "test:1: game.Login.before holds itself, or is nested too deep");
    EXPECT_EQ(run("protobuf.encode('game.Hero', { id = '12x' })"), "test:1: game.Hero.id can't be '12x'");
    // A 64-bit key may be given as a number or as text, and comes back as a 64-bit number either
    // way.
    for (std::string id : {"9007199254740993LL", "'9007199254740993'"})
        EXPECT_EQ(run("local bytes = protobuf.encode('game.Login', { friends = { [" + id +
                      "] = 'Bo' } })"
                      "local id, name = next(protobuf.decode('game.Login', bytes).friends)"
                      "return tostring(id) .. name"),
                  "9007199254740993LLBo");
    const std::string half = "'cut \\237\\160\\189'";
    // Pairs a table with the field that the message blames: the inner field for a nested message,
    // the map field itself for a map's value.
    const std::pair<std::string, const char*> cuts[] = {{"name = " + half, "name"},
                                                        {"before = { name = " + half + " }", "name"},
                                                        {"friends = { [1] = " + half + " }", "friends"}};
    for (auto& [table, field] : cuts)
        EXPECT_EQ(run("protobuf.encode('game.Login', { " + table + " })"),
                  std::string("test:1: game.Login.") + field + " must be UTF-8, and not cut inside a character");
    file.set_name("old.proto");
    file.set_package("old");
    // Without a syntax the file counts as proto2, where the same broken text is passed through
    // unchanged.
    file.clear_syntax();
    // hero, login and friends refer to messages that are cleared here, so they must not be used
    // after this.
    file.clear_message_type();
    auto& chat = *file.add_message_type();
    chat.set_name("Chat");
    field(chat, "text", FieldDescriptorProto::TYPE_STRING);
    load->call({set.SerializeAsString()});
    EXPECT_EQ(
        run("return protobuf.decode('old.Chat', protobuf.encode('old.Chat', { text = " + half + " })).text == " + half),
        "True");
}

TEST_F(ScriptStateTest, RoutinesOfScriptsWaitForWhatTheyYield) {
    Clock::setStep(0.25);
    Ref<ScriptLooper> looper = SceneObject::make("host")->add<ScriptLooper>();
    ScriptLooper::driver = looper;
    state->registerClass(classOf<ScriptLooper>());
    state->registerClass(classOf<RunningRoutine>());
    // The first routine writes "a" at once, then waits a frame and half a second; another waits
    // for the first to end. The stopped one would overwrite all the steps if it ever went on.
    run("steps = '' function Frame() end Frame = { update = function(delta) steps = steps .. 'u' end }"
        "first = Looper.Start(function(text)"
        "  steps = steps .. text coroutine.yield() steps = steps .. 'b' coroutine.yield(0.5) steps = steps .. 'c' end, "
        "'a')"
        "Looper.Start(function() coroutine.yield(first) steps = steps .. 'd' end)"
        "stopped = Looper.Start(function() coroutine.yield() steps = 'never' end) stopped:stop()");
    looper->follow(*state);
    EXPECT_EQ(run("return steps"), "a");
    World::frame();
    EXPECT_EQ(run("return steps"), "aub");
    // Of these three frames the first brings "u", the second "uc", as two steps of 0.25 make the
    // half second, and the third "ud", as the waiting routine goes on a frame after the first has
    // ended.
    for (int i = 0; i < 3; ++i) World::frame();
    EXPECT_EQ(run("return steps"), "aubuucud");
    // The driver is static, so it must not keep pointing at this test's looper.
    ScriptLooper::driver = nullptr;
}

}  // namespace
}  // namespace dorvo
