/*
 * Tries the file functions, and the preferences and protected values kept with them, on a real
 * disk. Before each test the fixture points the engine's folders into a temporary one, and the
 * stores then keep their files in its settings folder, where tests damage, move or replace them
 * and look at what the stores return. Other tests provoke refusals by the system or kill a writing
 * process and check what is left. Several rely on Linux devices and on /proc.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/NewFile.h"
#include "engine/files/Preferences.h"
#include "engine/files/ProtectedStore.h"
#include "engine/files/SettingsFile.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using testing::TemporaryFolder;

class FilesTest : public ::testing::Test {
protected:
    // GoogleTest makes a new fixture for each test, and the folder with it, so the engine's
    // folders have to be set anew.
    void SetUp() override {
        Folders::set({folder / "data", folder / "files", folder / "packaged/", folder / "settings"});
    }

    TemporaryFolder folder;
};

TEST_F(FilesTest, WritesWholeFilesAndMakesTheirFolders) {
    std::string path = folder / "a/b/c.txt";
    Files::write(path, "abcdef");
    // A shorter text must replace the whole file and not leave "cdef" standing behind it.
    Files::write(path, "ab");
    EXPECT_EQ(Files::readText(path), "ab");
    Files::append(path, "cd");
    EXPECT_EQ(Files::size(path), 4);
    // Ten bytes are asked for, but only three follow offset 1. A short read is no error.
    EXPECT_EQ(Files::read(path, 1, 10), (Bytes{'b', 'c', 'd'}));
    // readText drops the UTF-8 mark at the front and, below, turns UTF-16 with its mark FF FE into
    // UTF-8.
    Files::write(path, "\xEF\xBB\xBFé");
    EXPECT_EQ(Files::readText(path), "é");
    // The length is given because the text holds a zero byte, at which a plain literal would end.
    Files::write(path, std::string_view("\xFF\xFE\xE9\x00", 4));
    EXPECT_EQ(Files::readText(path), "é");
    // Writing must not leave a temporary file beside the result.
    EXPECT_EQ(Files::list(folder / "a/b").size(), 1u);
    // Reading has to go on until nothing more comes, not stop at the reported size.
    EXPECT_FALSE(Files::readText("/proc/self/status").empty());  // says that it is empty
}

TEST_F(FilesTest, FindsCopiesMovesAndRemoves) {
    Files::write(folder / "a/2.txt", "two");
    Files::write(folder / "a/sub/deep/3.PNG", "three");
    Files::write(folder / "a/1.txt", "one");
    std::string listed;
    for (const Ref<FileEntry>& entry : Files::list(folder / "a", true))
        listed += entry->name() + (entry->isFolder ? "/ " : " " + std::to_string(entry->size) + " ");
    // Names are sorted, whatever the order of writing, and a folder comes right before its
    // contents.
    EXPECT_EQ(listed, "1.txt 3 2.txt 3 sub/ deep/ 3.PNG 5 ");
    Files::copy(folder / "a/1.txt", folder / "b/1.txt");
    // Moving onto a file that exists replaces it.
    Files::move(folder / "a/2.txt", folder / "b/1.txt");
    EXPECT_EQ(Files::readText(folder / "b/1.txt"), "two");
    Files::move(folder / "a", folder / "c");
    EXPECT_TRUE(Files::isFile(folder / "c/sub/deep/3.PNG"));
    EXPECT_FALSE(Files::isFile(folder / "c/sub"));
    EXPECT_FALSE(Files::exists(folder / "a"));
    EXPECT_TRUE(Files::remove(folder / "c"));
    // Removing what isn't there only returns false, while reading or listing it throws.
    EXPECT_FALSE(Files::remove(folder / "c"));
    EXPECT_THROW(Files::read(folder / "c/1.txt"), FileError);
    EXPECT_THROW(Files::read(folder / "b"), FileError);
    EXPECT_THROW(Files::list(folder / "c"), FileError);
}

TEST_F(FilesTest, ARefusedPermissionSaysDenied) {
    // Permission bits don't stop root, so a root process takes on an ordinary user's id. The mode
    // must be set before that, while the process may still change it: 0755 lets others look in but
    // not write. For an ordinary user 0555 takes away the owner's own right to write.
    if (geteuid() == 0) {
        ASSERT_EQ(chmod((folder / "").c_str(), 0755), 0);
        ASSERT_EQ(seteuid(65534), 0);
    } else {
        ASSERT_EQ(chmod((folder / "").c_str(), 0555), 0);
    }
    std::string path = folder / "new/file.txt";
    // The plus turns each lambda into a plain function pointer. Without it the three would have
    // different types, and the loop's list could not be formed.
    for (auto attempt : {+[](const std::string& path) { Files::createFolder(path); },
                         +[](const std::string& path) { Files::write(path, "x"); },
                         +[](const std::string& path) { Files::append(Files::above(path) + ".txt", "x"); }}) {
        try {
            attempt(path);
            ADD_FAILURE() << "it was allowed";
        } catch (const FileError& error) {
            EXPECT_NE(std::string(error.what()).find("denied"), std::string::npos) << error.what();
            EXPECT_TRUE(error.isDenied());
        }
    }
    // The real id is still 0 after seteuid, so getuid tells that the id was changed above, and it
    // permits going back. Tests that follow in this process would otherwise run without their
    // rights.
    if (getuid() == 0) {
        ASSERT_EQ(seteuid(0), 0);
    }
}

TEST_F(FilesTest, AFullDiskIsToldByItsCode) {
    try {
        // /dev/full can be opened, but a write to it fails as on a full disk.
        File("/dev/full", File::Mode::update).write("x");
        ADD_FAILURE() << "there was room";
    } catch (const FileError& error) {
        EXPECT_TRUE(error.isDiskFull());
    }
}

TEST_F(FilesTest, OpenFilesAreSeenByOthersAndMoveWithinThemselves) {
    File file(folder / "x/log", File::Mode::write);
    file.write("hello");
    // The file is still open here, so what is written must reach the system at once and not wait
    // in a buffer.
    EXPECT_EQ(Files::readText(folder / "x/log"), "hello");
    // Writing and reading share one position: "a" replaces the "e" at 1, the read goes on at 2 and
    // takes "ll" from "hallo", and cutting to 3 bytes leaves "hal".
    file.setPosition(1);
    file.write("a");
    EXPECT_EQ(file.read(2), (Bytes{'l', 'l'}));
    file.setSize(3);
    EXPECT_EQ(Files::readText(folder / "x/log"), "hal");
}

TEST_F(FilesTest, ABackslashSeparatesAndAZeroIsRefused) {
    Files::write(folder / "cache\\img\\a.png", "a");
    Files::move(folder / "cache\\img\\a.png", folder / "cache\\new\\b.png");
    EXPECT_EQ(Files::list(folder / "cache\\new").at(0)->path, folder / "cache/new/b.png");
    EXPECT_EQ(Files::size(folder / "cache\\new\\b.png"), 1);
    // Only the folder cache lies at the top. A backslash taken as part of a name would show up
    // here as further files.
    EXPECT_EQ(Files::list(folder.path()).size(), 1u);

    // The five bytes are the zero and ".txt". System calls end a path at its zero and would act on
    // b.png, so the functions have to refuse such a path themselves.
    std::string other = folder / "cache/new/b.png", cut = other + std::string("\0.txt", 5);
    EXPECT_FALSE(Files::exists(cut));
    EXPECT_THROW(Files::write(cut, "x"), FileError);
    EXPECT_THROW(Files::append(cut, "x"), FileError);
    EXPECT_THROW(Files::move(cut, folder / "away"), FileError);
    EXPECT_THROW(Files::remove(cut), FileError);
    EXPECT_EQ(Files::readText(other), "a");
    EXPECT_TRUE(Files::remove(folder / "cache\\new"));
}

TEST_F(FilesTest, AbsurdOffsetsAreRefused) {
    Files::write(folder / "a", "abc");
    for (std::int64_t offset : {INT64_MIN, std::int64_t(-1), INT64_MAX})
        EXPECT_THROW(Files::read(folder / "a", offset, 1), FileError) << offset;
    // An offset that is merely past the end is no error and gives nothing, unlike the three above.
    EXPECT_TRUE(Files::read(folder / "a", 1'000'000'000'000, 1).empty());
}

TEST_F(FilesTest, ANewFileTakesItsPlaceOnlyWhenItIsFinished) {
    std::string path = folder / "patch", partial = folder / "patch.part";
    Files::write(path, "old");
    // The object dies at the end of this line without finish(), so its text is dropped and no file
    // of it stays.
    NewFile(path).write("given up");
    EXPECT_EQ(Files::list(folder.path()).size(), 1u);
    // With a partial path given, unfinished text stays on disk, and the next NewFile with the same
    // path goes on after it.
    NewFile(path, partial).write("first ");
    NewFile rest(path, partial);
    rest.write("second");
    EXPECT_EQ(Files::readText(path), "old");
    rest.finish();
    EXPECT_EQ(Files::readText(path), "first second");
    EXPECT_EQ(Files::list(folder.path()).size(), 1u);
}

TEST_F(FilesTest, MovingToAnotherDiskLeavesAloneWhatLinksLeadTo) {
    // /dev/shm is normally a file system of its own, to which a plain rename can't reach, so the
    // move has to copy and then delete.
    char otherDisk[] = "/dev/shm/dorvo-XXXXXX";
    if (!mkdtemp(otherDisk)) GTEST_SKIP() << "there is no other disk";
    Files::write(folder / "photos/cat", "cat");
    Files::write(folder / "cache/sub/a", "a");
    std::filesystem::create_directory_symlink(folder / "photos", folder / "cache/link");
    std::string moved = std::string(otherDisk) + "/cache";
    Files::move(folder / "cache", moved);
    // The deletion must take the link itself. Following it would have removed the cat.
    EXPECT_TRUE(Files::isFile(folder / "photos/cat"));
    EXPECT_TRUE(Files::isFile(moved + "/sub/a"));
    EXPECT_TRUE(std::filesystem::is_symlink(moved + "/link"));
    EXPECT_FALSE(Files::exists(folder / "cache"));
    Files::remove(otherDisk);
}

TEST_F(FilesTest, AddressesLeadToPlainPaths) {
    struct {
        const char* address;
        std::string path;
    } cases[] = {
        {"/a/b.txt", "/a/b.txt"},
        {"file:///a/b.txt", "/a/b.txt"},
        {"jar:file:///data/app/base.apk!/assets/res/ui/a", folder / "packaged/res/ui/a"},
        {"/data/app/base.apk!assets/res/ui/a", folder / "packaged/res/ui/a"},
    };
    // What follows "assets/" inside an .apk is looked up in the packaged folder, with or without
    // "jar:" in front and a slash after the exclamation mark.
    for (auto& one : cases) EXPECT_EQ(Folders::plainPath(one.address), one.path);
}

/// Runs the body in a process of its own and kills that after a moment.
template <class F>
void killAmid(F&& body, int milliseconds) {
    // The child starts with a copy of this process, including anything loaded so far. SIGKILL
    // can't be caught, so the child gets no chance to tidy up. Waiting for it ensures that it is
    // gone before the caller looks at the disk.
    pid_t child = fork();
    if (child == 0) {
        body();
        // Unlike exit, this skips exit handlers and static destructors, which are the parent's
        // business.
        _exit(0);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}

TEST_F(FilesTest, AKillInTheMiddleLeavesTheOldContentOrTheNew) {
    std::string path = folder / "big";
    // Length and letter both differ, so a file that was cut short or mixed equals neither.
    std::string contents[] = {std::string(3'000'000, 'a'), std::string(2'000'000, 'b')};
    Files::write(path, contents[0]);
    // The waits grow from 3 to 30 milliseconds, so the kills can land at different points of a
    // write.
    for (int round = 1; round <= 10; ++round) {
        killAmid(
            [&] {
                while (true)
                    for (auto& content : contents) Files::write(path, content);
            },
            round * 3);
        std::string found = Files::readText(path);
        EXPECT_TRUE(found == contents[0] || found == contents[1]) << found.size();
    }
    Files::write(path, "after");
    EXPECT_EQ(Files::readText(path), "after");
    // What killed writers left behind must be gone after one more write.
    EXPECT_EQ(Files::list(folder / "").size(), 1u);
}

TEST_F(FilesTest, TwoWhoWriteTheSameFileTakeTurns) {
    std::string path = folder / "shared";
    std::vector<std::thread> threads;
    for (char letter : {'a', 'b', 'c'})
        threads.emplace_back([=] {
            // The length tells the writers apart: "a" writes 100097 bytes, "b" 100098. The check
            // at the end thus needs length and letters from one and the same write.
            for (int i = 0; i < 50; ++i) Files::write(path, std::string(100'000 + letter, letter));
        });
    for (std::thread& thread : threads) thread.join();
    std::string found = Files::readText(path);
    EXPECT_EQ(found, std::string(100'000 + found[0], found[0]));
}

TEST_F(FilesTest, PreferencesSurviveAKillAndKeepTheirKinds) {
    // Runs at least five rounds and then goes on until the file exists, giving up at round 100.
    // This process must not use Preferences before the loop ends, or it might answer from memory
    // instead of from what the killed child left.
    for (int round = 1; round <= 5 || !Files::exists(folder / "settings/preferences.json"); ++round) {
        ASSERT_LT(round, 100);
        killAmid(
            [&] {
                // Nothing is saved before the count is set as well, so a saved file holds both
                // values.
                Preferences::setText("name", "Ånn\n");
                for (int i = 1;; ++i) Preferences::setInt("count", i), Preferences::save();
            },
            round <= 5 ? 50 : 50 * round);  // a busy disk needs longer for the first write
    }
    // The first look of this process.
    EXPECT_EQ(Preferences::getText("name"), "Ånn\n");
    EXPECT_GT(Preferences::getInt("count"), 0);
    // A value of another kind counts as absent, so the default comes back.
    EXPECT_EQ(Preferences::getInt("name", 7), 7);
    EXPECT_EQ(Preferences::getText("count", "none"), "none");
    Preferences::remove("name");
    EXPECT_FALSE(Preferences::has("name"));
    EXPECT_TRUE(Preferences::has("count"));
    Preferences::removeAll();
    EXPECT_FALSE(Preferences::has("count"));
    Preferences::save();
    EXPECT_EQ(Files::readText(folder / "settings/preferences.json"), "{}");
}

TEST_F(FilesTest, SecretsAndTheirKeyWaitForADiskThatTakesThem) {
    // With a file in the folder's place neither the key nor the values can be saved. The store
    // must then keep them in memory, so that reading still works.
    Files::write(folder / "settings", "a file in the folder's way");
    ProtectedStore::set("password", "geheim");
    EXPECT_EQ(ProtectedStore::get("password"), "geheim");
    Files::remove(folder / "settings");
    // Now that the way is free, this writes what was held back, the key of 32 bytes included.
    SettingsFile::saveAll();
    EXPECT_EQ(Files::size(folder / "settings/device.key"), 32);
    EXPECT_TRUE(SettingsFile("protected.json").get("password").isText());
    EXPECT_EQ(ProtectedStore::get("password"), "geheim");
}

TEST_F(FilesTest, ADamagedStoreOfSecretsIsNotOverwritten) {
    Files::write(folder / "settings/protected.json", R"({"password":"AAAA)");
    // The text above breaks off within a string and can't be parsed. Before the new value is
    // saved, the broken file has to be set aside, as its contents would otherwise be lost.
    ProtectedStore::set("other", "x");
    EXPECT_EQ(Files::readText(folder / "settings/protected.json.damaged"), R"({"password":"AAAA)");
}

TEST_F(FilesTest, SecretsOutlastAKeyThatCantBeReadForAWhile) {
    ProtectedStore::set("password", "geheim");
    Files::move(folder / "settings/device.key", folder / "kept");
    // /proc/self/mem can be opened, but reading from its start fails, so the key is there and yet
    // can't be read. That differs from having no key: a new one put in its place would make the
    // password unreadable for good.
    std::filesystem::create_symlink("/proc/self/mem", folder / "settings/device.key");
    EXPECT_EQ(ProtectedStore::get("password"), "");
    ProtectedStore::set("other", "neu");
    EXPECT_EQ(ProtectedStore::get("other"), "neu");
    Files::move(folder / "kept", folder / "settings/device.key");
    // Both must come back: the value stored under the old key and the one set while that key was
    // out of reach.
    EXPECT_EQ(ProtectedStore::get("password") + ProtectedStore::get("other"), "geheimneu");
}

TEST_F(FilesTest, SecretsAreReadBackButNotReadable) {
    ProtectedStore::set("password", "geheim");
    ProtectedStore::set("other", "");
    EXPECT_EQ(ProtectedStore::get("password"), "geheim");
    EXPECT_EQ(ProtectedStore::get("other"), "");
    std::string stored = Files::readText(folder / "settings/protected.json");
    EXPECT_EQ(stored.find("geheim"), std::string::npos);
    struct stat key{};
    ASSERT_EQ(stat((folder / "settings/device.key").c_str(), &key), 0);
    // Only the owner may read and write the key.
    EXPECT_EQ(key.st_mode & 0777, 0600u);
    // On another device, or exchanged, it is worth nothing.
    Files::write(folder / "settings/device.key", std::string(32, 'x'));
    // The new key has the right length but doesn't fit, so the value reads as empty and nothing is
    // thrown. It counts at once, although the password was read with the old key just before.
    EXPECT_EQ(ProtectedStore::get("password"), "");
    ProtectedStore::remove("password");
    EXPECT_EQ(ProtectedStore::get("password"), "");
}

}  // namespace
}  // namespace dorvo
