/*
 * Runs the file helpers against a temporary folder and checks both what ends up on disk and how
 * each failure shows: as a return value, a log message or an exception. The fixture collects log
 * messages while a test runs, so a test can also prove that a call stayed quiet. Most tests go
 * through a sequence of calls in which each step starts from the files the previous one left. The
 * last test reaches the same functions from a script.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "base/DorvoIO.h"
#include "config/CacheFolder.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "support/Paths.h"
#include "support/Script.h"

namespace dorvo {
namespace {

class DorvoIOTest : public ::testing::Test {
protected:
    DorvoIOTest() {
        Platform::current = Platform::Kind::windowsEditor;  // whose log is the engine's console
        log::setPrinting(false);
        // The listener writes into this fixture's lines, so the destructor has to take it off
        // before that member is gone.
        listener = log::listen([this](const log::Line& line) { lines.push_back(line.message); });
    }
    ~DorvoIOTest() override { log::stopListening(listener); }

    bool isLogged(const std::string& part) const {
        return std::any_of(lines.begin(), lines.end(), [&](auto& line) { return line.find(part) != line.npos; });
    }
    /// Names below the folder, in their order.
    std::string names(const Ref<List>& entries) const {
        // Cutting off the folder's path leaves the leading slash, and each name is followed by a
        // blank, the last one too. An empty list gives "".
        std::string names;
        for (const Value& entry : entries->items)
            names += entry.as<FileEntry>()->path.substr(folder.path().size()) + " ";
        return names;
    }

    dorvo::testing::TemporaryFolder folder;
    std::vector<std::string> lines;
    int listener;
};

TEST_F(DorvoIOTest, AFileIsMadeAddedToEmptiedOrLeftAlone) {
    std::string path = folder / "new/one.txt";
    // Each step starts from the file the one before it left. With exist set, a file that is there
    // stays untouched, but a missing one is still written. Without it, append decides between
    // adding a line and starting over.
    struct {
        const char* info;
        bool append, exist;
        const char* content;
    } steps[] = {{"a", false, true, "a\n"},  // it isn't there yet
                 {"b", false, true, "a\n"},
                 {"c", true, false, "a\nc\n"},
                 {"d", false, false, "d\n"}};
    for (auto& step : steps) {
        DorvoIO::CreateFile(path, step.info, step.append, step.exist);
        EXPECT_EQ(DorvoIO::readFile(path), step.content) << step.info;
    }
    DorvoIO::writeFile("ab", path);
    EXPECT_EQ(DorvoIO::readFile(path), "ab");
    // The old "ab" is replaced, and the text starts with an empty line before the first entry.
    DorvoIO::writeLines({"x", "y"}, path);
    EXPECT_EQ(DorvoIO::readFile(path), "\nx\ny\n");
    // This one adds to the end and writes ASCII: the two UTF-8 bytes of "é" become a single
    // question mark.
    DorvoIO::writeSyncFile("é!", path);
    EXPECT_EQ(DorvoIO::readFile(path), "\nx\ny\n?!");
    EXPECT_TRUE(lines.empty());
}

TEST_F(DorvoIOTest, EachOperationFailsInItsOwnWay) {
    // A path below a regular file can't be created, which makes blocked fail for every kind of
    // writing.
    std::string missing = folder / "missing", blocked = folder / "file/below";
    DorvoIO::writeFile("", folder / "file");
    EXPECT_FALSE(DorvoIO::exitFile(folder.path()));
    EXPECT_FALSE(DorvoIO::exitDir(folder / "file"));
    EXPECT_FALSE(DorvoIO::exitFile(std::nullopt));
    EXPECT_EQ(DorvoIO::readFileByte(missing), std::nullopt);
    EXPECT_EQ(DorvoIO::readFile(missing), "");
    EXPECT_FALSE(DorvoIO::DeleteFile(missing));
    EXPECT_FALSE(DorvoIO::DeleteFile(""));
    DorvoIO::createDirectory(folder / "file");
    DorvoIO::changeFileName(missing, folder / "file");
    // Everything above fails quietly or by its return value. The calls below write to the log, and
    // the last two throw.
    EXPECT_TRUE(lines.empty());

    EXPECT_EQ(DorvoIO::LoadFile(missing), "");
    EXPECT_TRUE(isLogged("path not exist, / " + missing));
    // CreateFile turns the failure into a log message, while writeFile throws for the same path.
    DorvoIO::CreateFile(blocked, "", false, false);
    EXPECT_TRUE(isLogged("createfile error / " + blocked));
    DorvoIO::copyFile(missing, folder / "copy");
    EXPECT_TRUE(isLogged("copyFile,not find," + missing));
    EXPECT_THROW(DorvoIO::writeFile("", blocked), FileError);
    EXPECT_THROW(DorvoIO::createDirectory(blocked), FileError);
}

TEST_F(DorvoIOTest, ACopyMakesItsFolderAndReplacesWhatIsThere) {
    // The second text is shorter on purpose: if the target were overwritten without being cut, it
    // would read "shortg first text".
    for (const char* content : {"a long first text", "short"}) {
        Files::write(folder / "from", content);
        DorvoIO::copyFile(folder / "from", folder / "new/to");
        EXPECT_EQ(Files::readText(folder / "new/to"), content);
    }
}

TEST_F(DorvoIOTest, SizesInWholeKilobytes) {
    DorvoIO::CreateFileByByte(folder / "file", Bytes(2047));
    EXPECT_EQ(DorvoIO::getFileSize(folder / "file"), 2047);
    // Part of a kilobyte is dropped: 2047 / 1024 gives 1.
    EXPECT_EQ(DorvoIO::getFileSizeByK(folder / "file"), 1);
    EXPECT_EQ(DorvoIO::getFileSizeByK(folder / "missing"), 0);
}

TEST_F(DorvoIOTest, AFolderIsDeletedWholeOrKeepsItsSubfolders) {
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::android}) {
        Platform::current = platform;
        // The first pass ends with a logged message, which must not count in the second.
        lines.clear();
        DorvoIO::writeFile("", folder / "a/one");
        DorvoIO::writeFile("", folder / "a/b/two");
        DorvoIO::DeleteDir(folder / "a", true);
        // With the flag set, only the file directly in the folder goes; the subfolder keeps its
        // content.
        EXPECT_EQ(names(DorvoIO::getAllFile(folder.path())), "/a/b/two ");
        DorvoIO::DeleteDir(folder / "a", false);
        EXPECT_FALSE(DorvoIO::exitDir(folder / "a"));
        EXPECT_TRUE(lines.empty());
        DorvoIO::DeleteDir(folder / "a", false);
        // Deleting a folder that is already gone is logged in the editor and passes silently on
        // Android.
        EXPECT_EQ(lines.empty(), platform == Platform::Kind::android);
    }
}

TEST_F(DorvoIOTest, CopyingAndMovingAFolder) {
    // Each file holds its own name, so a copy can be told by its content.
    for (const char* name : {"a.PNG", "a.psd", "文.png", "文/a.png", "sub/b.lua"})
        DorvoIO::writeFile(name, folder / "from/" + name);
    // The last flag filters: the .psd and whatever has a non-ASCII file or folder name stay
    // behind, while the .PNG in capitals is taken.
    DorvoIO::CopyDirectory(folder / "from", folder / "some", false, true);
    EXPECT_EQ(names(DorvoIO::getAllFile(folder / "some")), "/some/a.PNG /some/sub/b.lua ");
    // Into itself: it ends.
    DorvoIO::CopyDirectory(folder / "from", folder / "from/sub", false, false);
    EXPECT_EQ(DorvoIO::readFile(folder / "from/sub/a.psd"), "a.psd");
    // The source already has a sub, so its copy lands in sub/sub. Following the freshly made
    // folders would go on to sub/sub/sub.
    EXPECT_FALSE(DorvoIO::exitDir(folder / "from/sub/sub/sub"));

    // Moving, unlike copying, refuses a target file that exists, and the source file is still
    // there afterwards.
    EXPECT_THROW(DorvoIO::CopyDirectory(folder / "from", folder / "some", true, true), FileError);
    EXPECT_EQ(DorvoIO::readFile(folder / "from/a.PNG"), "a.PNG");
    DorvoIO::CopyDirectory(folder / "some", folder / "moved", true, false);
    EXPECT_EQ(names(DorvoIO::getAllFile(folder / "some")), "");
    // A move takes the files but leaves the emptied folders standing.
    EXPECT_EQ(names(DorvoIO::getAllDirectory(folder / "some")), "/some/sub ");
    EXPECT_EQ(names(DorvoIO::getAllFile(folder / "moved")), "/moved/a.PNG /moved/sub/b.lua ");
}

TEST_F(DorvoIOTest, ListingsShareOneList) {
    for (const char* name : {"x.png", "x.PNG", "x.png.meta", "a/y.png", "a/b/z.txt", "c/z.png"})
        DorvoIO::writeFile("", folder / name);
    Ref<List> files = DorvoIO::getAllFile(folder.path(), {".png"});
    // The ending is compared with its case and must close the name, so x.PNG and x.png.meta are
    // left out.
    EXPECT_EQ(names(files), "/x.png /a/y.png /c/z.png ");
    // Both listings refill and return one list, so files now shows folders. Whoever needs a result
    // beyond the next call has to copy it first.
    EXPECT_EQ(DorvoIO::getAllDirectory(folder.path()), files);
    EXPECT_EQ(names(files), "/a /a/b /c ");
    // A missing folder empties the shared list too, so no old entries remain.
    DorvoIO::getAllFile(folder / "missing");
    EXPECT_TRUE(files->items.empty());
}

TEST_F(DorvoIOTest, ThePatchListInItsOlderForm) {
    std::string json = R"({"MaxVersion":"7","Patch":[{"Name":"a&b","Size":"1","Crc":"2"}],"Package":[
        {"Name":"p","Size":"3","Crc":"4","SegCrc":["5","6"],"ver":"1"},{"Name":"q","Size":"3","Crc":"4","SegCrc":[],"ver":"0"}]})";
    // The flag chooses the array: true reads Patch, false reads Package.
    EXPECT_EQ(DorvoIO::convertPatchesJSONToXML(json, true),
              R"(<?xml version="1.0"?><Patches MaxVersion="7"><Patch Name="a&amp;b" Size="1" Crc="2"/></Patches>)");
    // byteSize repeats Size, and the segment values are joined with a bar. For q, with ver "0" and
    // no segments, both attributes are left out.
    EXPECT_EQ(
        DorvoIO::convertPatchesJSONToXML(json, false),
        R"(<?xml version="1.0"?><Patches MaxVersion="7"><Patch Name="p" Size="3" Crc="4" byteSize="3" ver="1" SegCrc="5|6"/>)"
        R"(<Patch Name="q" Size="3" Crc="4" byteSize="3"/></Patches>)");
    // With no entries the version is written as 0, not as the 7 that was given.
    EXPECT_EQ(DorvoIO::convertPatchesJSONToXML(R"({"MaxVersion":"7","Patch":[]})", true),
              R"(<?xml version="1.0"?><Patches MaxVersion="0"></Patches>)");
    EXPECT_THROW(DorvoIO::convertPatchesJSONToXML("{", true), FormatError);
}

TEST_F(DorvoIOTest, ABuiltInPictureIsWrittenOnce) {
    // The picture's name is looked up below resources/ in this folder, with .png added.
    Folders::set({.packagedAssets = folder.path()});
    Files::write(folder / "resources/pic/a.png", create<Texture2D>(3, 2)->toPng());
    DorvoIO::writePng("pic/a", folder / "out.png");
    Ref<Texture2D> written = create<Texture2D>();
    EXPECT_TRUE(written->load(Files::read(folder / "out.png")));
    EXPECT_EQ(written->width(), 3);
    // The target exists already, so the missing picture does no harm. Only for a new target does
    // it throw, and then no file is left behind.
    DorvoIO::writePng("pic/missing", folder / "out.png");
    EXPECT_THROW(DorvoIO::writePng("pic/missing", folder / "new.png"), NullReference);
    EXPECT_FALSE(DorvoIO::exitFile(folder / "new.png"));
}

TEST_F(DorvoIOTest, FromAScript) {
    CacheFolder::path = folder.path();
    testing::Script script;
    // The order matters: the first chunk sets the global path that later chunks use, and allFile_a
    // holds the list made by the getAllFile call before it. The 6 is three bytes read plus a file
    // size of three, which shows that the zero byte survives both ways. runCmd starts nothing, so
    // the file it names never appears.
    struct {
        const char* chunk;
        const char* result;
    } cases[] = {
        {"path = DorvoLuaUtil.getCachePath() .. '/a/b.txt' DorvoIO.writeFile('é', path) return DorvoIO.readFile(path)",
         "é"},
        {"return DorvoIO.exitFile(path) and DorvoIO.exitFile2(path) and not DorvoIO.exitFile(nil)", "True"},
        {"DorvoIO.CreateFileByByte(path, 'a\\0b') return #DorvoIO.readFileByte(path) + DorvoIO.getFileSize(path)", "6"},
        {"return DorvoIO.getFileCRC(path)", "367556721"},
        {"return DorvoIO.getAllFile(DorvoLuaUtil.getCachePath(), '.txt', '.lua').Count", "1"},
        {"return DorvoIO.allFile_a:get_Item(0).Name", "b.txt"},
        {"DorvoIO.runCmd('touch', path .. '2') DorvoIO.runShell('x') return DorvoIO.exitFile(path .. '2')", "False"},
        {"return DorvoIO.DeleteFile(path)", "True"},
        {"DorvoIO.flag1 = false return DorvoIO.utf8 .. StringUtils.UrlEncode('a', DorvoIO.utf8)", "UTF-8%61"},
    };
    for (auto& one : cases) EXPECT_EQ(script(one.chunk), one.result) << one.chunk;
    EXPECT_TRUE(isLogged("DorvoIO.runCmd: scripts can't start programs"));
}

}  // namespace
}  // namespace dorvo
