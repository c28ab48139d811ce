/*
 * Tries a key-value settings store against refused writes, damaged content and files that can't be
 * read. The fixture makes a temporary folder the settings folder, so the store named "s" lives
 * there as s, with s.before, s.damaged and s.~new beside it. Faults are made with plain files,
 * folders and links put under those names. Checks through saved() ask a fresh SettingsFile,
 * because that shows what reached the disk and not what the first object holds in memory.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <memory>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/SettingsFile.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using namespace std::string_literals;

class SettingsFileTest : public ::testing::Test {
protected:
    // The settings folder has to be set before a test makes its first SettingsFile. The listener
    // adds 1 for a warning and 0 for other lines.
    SettingsFileTest() {
        Folders::set({.settings = folder.path()});
        Clock::setStep(0.1);
        log::setPrinting(false);
        listener = log::listen([this](const log::Line& line) { warnings += line.kind == log::Kind::warning; });
    }
    ~SettingsFileTest() override { log::stopListening(listener); }

    /// A start that can't read any file, though they are all there.
    std::unique_ptr<SettingsFile> blindStart() {
        // Moves the real folder aside and puts one with the same names in its place, where each
        // name leads to something that can't be read.
        const std::string hidden = folder.path() + ".hidden";
        std::filesystem::rename(folder.path(), hidden);
        Files::createFolder(folder.path());
        for (const Ref<FileEntry>& entry : Files::list(hidden))
            std::filesystem::create_symlink("/proc/self/mem", folder / entry->name());  // answers with an I/O error
        // This has to be made between the two swaps: it meets the unreadable links as it starts,
        // while its later saves go to the real files again.
        auto file = std::make_unique<SettingsFile>("s");
        Files::remove(folder.path());
        std::filesystem::rename(hidden, folder.path());
        return file;
    }
    /// What the next start would find.
    static std::string saved(const std::string& key) { return SettingsFile("s").get(key).toText(); }
    // Nothing can be written beside the file while a folder has that name.
    void fillDisk() { Files::createFolder(folder / "s.~new"); }
    void makeRoom() { Files::remove(folder / "s.~new"); }
    static void frames(int count) {
        while (count-- > 0) World::frame();
    }

    testing::TemporaryFolder folder;
    int listener, warnings = 0;
};

TEST_F(SettingsFileTest, TheChangesOfAFrameAreOneWrite) {
    SettingsFile file("s");
    file.set("a", 1);
    file.set("b", "two");
    EXPECT_FALSE(Files::exists(folder / "s"));
    frames(2);
    EXPECT_EQ(Files::readText(folder / "s"), R"({"a":1,"b":"two"})");
    // A second write would have left the first one's content here, so its absence shows that both
    // changes went out together.
    EXPECT_FALSE(Files::exists(folder / "s.before"));
}

TEST_F(SettingsFileTest, WhatTheDiskRefusedIsKeptSaidOnceAndTriedAgain) {
    SettingsFile file("s");
    struct {
        const char* name;
        std::function<void()> happen;
    } occasions[] = {
        {"the same value again", [&] { file.set("key", file.get("key")), frames(1); }},
        {"the same removal again", [&] { file.remove("gone"), frames(1); }},
        {"save", [&] { file.save(); }},
        {"a while", [&] { frames(60); }},
        {"pause", [&] { World::setPaused(true); }},
        {"quit", [&] { World::callQuitHooks(); }},
    };
    // Each round saves a known state, lets a set and a removal fail on a full disk, makes room,
    // and expects one occasion to bring both to disk. The first two occasions change no value, and
    // still have to start the write that is owed.
    for (auto& [name, happen] : occasions) {
        SCOPED_TRACE(name);
        file.set("gone", "still there");
        ASSERT_TRUE(file.save());
        warnings = 0;
        fillDisk();
        file.set("key", name);
        file.remove("gone");
        frames(1);
        EXPECT_FALSE(file.save());
        EXPECT_EQ(file.get("key").text(), name);
        EXPECT_EQ(warnings, 1);
        makeRoom();
        // Room alone writes nothing: until the occasion comes, the disk holds the state from the
        // start of the round.
        EXPECT_EQ(saved("gone"), "still there");
        happen();
        EXPECT_EQ(saved("key"), name);
        EXPECT_EQ(saved("gone"), "");
    }
}

TEST_F(SettingsFileTest, ADamagedFileIsPutAsideAndTheOneBeforeIsRead) {
    for (const std::string& damage : {""s, R"({"a":"fir)"s, std::string(20, '\0'), "[1]"s}) {
        Files::remove(folder.path());
        SettingsFile first("s");
        first.set("a", "first"), first.save();
        // The second save turns the first one's content into s.before, which therefore has a but
        // not b.
        first.set("b", "second"), first.save();
        Files::write(folder / "s", damage);

        SettingsFile next("s");
        EXPECT_EQ(next.get("a").text(), "first");
        fillDisk();
        // Nothing was set on next, yet it has something to save after the damage, and so a full
        // disk makes this fail.
        EXPECT_FALSE(next.save());
        EXPECT_EQ(saved("a"), "first");  // also when that run couldn't write
        makeRoom();
        next.set("c", "third"), next.save();
        EXPECT_EQ(saved("a") + saved("c"), "firstthird");
        EXPECT_EQ(Files::readText(folder / "s.damaged"), damage);
    }
}

TEST_F(SettingsFileTest, WhatSomeStartsCouldntReadComesBackOnce) {
    SettingsFile first("s");
    first.set("player", "Ann"), first.set("volume", 5), first.save();
    first.set("volume", 6), first.save();
    for (const char* start : {"second", "third"}) {
        std::unique_ptr<SettingsFile> blind = blindStart();
        EXPECT_EQ(blind->get("player").toText(), "");
        // What a blind start puts under player must not win over the "Ann" it couldn't see, while
        // its new key has to be kept.
        blind->set("player", ""), blind->set(start, "new");
        EXPECT_TRUE(blind->save());
    }
    // The first round can't write, so the second has to find the same merged values again. Once
    // that one has saved, "second" must stay removed and volume must stay 7, also when s itself is
    // damaged.
    for (bool isDiskFull : {true, false}) {
        SettingsFile next("s");
        EXPECT_EQ(next.get("player").toText() + next.get("volume").toText(), "Ann6");
        EXPECT_EQ(next.get("second").toText() + next.get("third").toText(), "newnew");
        isDiskFull ? fillDisk() : makeRoom();
        next.set("volume", 7), next.remove("second");
        EXPECT_EQ(next.save(), !isDiskFull);
    }
    for (const char* content : {"", "{"}) {  // as it is, and after damage
        if (*content) Files::write(folder / "s", content);
        EXPECT_EQ(saved("player") + saved("volume") + saved("second") + saved("third"), "Ann7new");
    }
}

TEST_F(SettingsFileTest, AFileThatStaysUnreadableKeepsNobodyFromSaving) {
    for (const char* target : {"/proc/self/mem", "s", "nowhere", "."}) {  // a worn disk, a ring, a lost card, a folder
        SCOPED_TRACE(target);
        Files::remove(folder.path());
        SettingsFile first("s");
        first.set("a", "first"), first.save();
        first.set("b", "last"), first.save();
        Files::move(folder / "s", folder / "kept");
        std::filesystem::create_symlink(target, folder / "s");

        SettingsFile next("s");
        EXPECT_EQ(next.get("a").toText(), "first");  // from the file before
        next.set("b", "other"), next.set("c", "new"), next.save();
        next.set("c", "newer"), next.save();
        EXPECT_EQ(saved("a") + saved("b") + saved("c"), "firstothernewer");
        next.removeAll(), next.save();
        EXPECT_EQ(saved("a"), "");
        // After removeAll only c is set. When the old file returns, a and b come from it, so b is
        // "last" and not the removed "other", while c is still "newer".
        next.set("c", "newer"), next.save();
        Files::move(folder / "kept", folder / "s");
        EXPECT_EQ(saved("a") + saved("b") + saved("c"), "firstlastnewer");
    }
}

TEST_F(SettingsFileTest, TheFileBeforeADamagedOneIsKeptWhileItCantBeRead) {
    SettingsFile first("s");
    first.set("a", "first"), first.save();
    first.set("b", "second"), first.save();
    Files::write(folder / "s", "{");
    Files::move(folder / "s.before", folder / "kept");
    std::filesystem::create_symlink("card", folder / "s.before");
    std::filesystem::create_symlink("/proc/self/mem", folder / "card");

    SettingsFile next("s");
    // A save usually makes the current file the one before. Three in a row show that an s.before
    // that couldn't be read isn't pushed out.
    for (int i = 0; i < 3; ++i) next.set("c", i), next.save();
    EXPECT_EQ(saved("a") + saved("c"), "2");
    Files::move(folder / "kept", folder / "card");
    EXPECT_EQ(saved("a") + saved("c"), "first2");
}

TEST_F(SettingsFileTest, WhatWasRemovedDoesNotComeBackAfterDamage) {
    SettingsFile file("s");
    file.set("password", "x"), file.set("name", "Ann"), file.save();
    file.remove("password"), file.save();
    // The content before the last save still had the password. With s damaged the file before is
    // read, so the removal must have reached that one too.
    Files::write(folder / "s", "");
    EXPECT_EQ(saved("password") + saved("name"), "Ann");
}

TEST_F(SettingsFileTest, AnyBytesComeBackAndOlderFilesAreRead) {
    Files::write(folder / "s", R"({"name":"Ånn","bytes:YQ==":"plain","count":7})");
    // The s suffix keeps a zero byte inside the string. The two cut keys end within a character
    // and must stay two keys, which they might not if broken bytes were replaced by a common sign.
    std::pair<std::string, Value> entries[] = {
        {"packed", "\xFF\0"s}, {"cut \xE6\x96", "a"}, {"cut \xE6", 5}, {"half", "\xED\xA0\xBD"}, {"a\0b"s, "\uFFFD"}};
    SettingsFile file("s");
    for (auto& [key, value] : entries) file.set(key, value);
    file.save();
    for (auto& [key, value] : entries) EXPECT_EQ(saved(key), value.toText()) << key;
    EXPECT_EQ(saved("name") + saved("bytes:YQ==") + saved("count") + saved("a"), "Ånnplain7");
}

}  // namespace
}  // namespace dorvo
