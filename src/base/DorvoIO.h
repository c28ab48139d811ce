#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/FirstUse.h"

namespace dorvo {

class FileEntry;
class FileStream;

/// The file system as the framework and the scripts use it. How an operation fails is part of its promise: some answer
/// nothing, some write a line to the log or to the engine's console, some let the error through.
///
/// Written files are whole at any moment: a kill leaves the old content or the new one.
class DorvoIO : public Object {
public:
    static void describe(ClassOf<DorvoIO>& it);

    // Never fail.
    static bool exitFile(const std::optional<std::string>& path);
    static bool exitDir(const std::optional<std::string>& path);
    /// Whether the path lies in the cache.
    static bool exitFile2(const std::string& path);
    static std::int64_t getFileSize(const std::string& path);
    static std::int32_t getFileSizeByK(const std::string& path);

    /// None when the file is missing; when it can't be read, also with a line in the log.
    static std::optional<Bytes> readFileByte(const std::string& path);
    /// The rest of a stream, which is closed.
    static Bytes FileStreamToByte(FileStream& stream, std::int32_t unused = 0);
    /// Empty and with a line in the log when the file can't be opened.
    static std::string LoadFile(const std::string& path);
    /// Empty when the file is missing.
    static std::string readFile(const std::string& path);
    static std::string readFileNoBom(const std::string& path) { return readFile(path); }

    /// Writes a line, to a new file or an existing one: that is emptied first, added to, or with `exist` left alone.
    /// A failure is only logged.
    static void CreateFile(const std::string& path, const std::string& info, bool append, bool exist);
    static void CreateFileByByte(const std::string& path, const Bytes& bytes);
    static void writeFile(const std::string& text, const std::string& path);
    /// An empty line, then the lines.
    static void writeLines(const std::vector<std::string>& lines, const std::string& path);
    /// Adds a text in ASCII to the end of a file.
    static void writeSyncFile(const std::string& text, const std::string& path);
    /// A built-in picture as PNG, unless the file is there.
    static void writePng(const std::string& resource, const std::string& path);
    static void writePngBytes(const Bytes& bytes, const std::string& path);

    /// With all missing folders above. A refused permission fails with "denied" in its message. A file in the way is
    /// left alone.
    static void createDirectory(const std::string& path);
    static bool DeleteFile(const std::optional<std::string>& path);
    /// A folder with all in it, or only the files that lie directly in it. Goes on where something can't be deleted.
    static void DeleteDir(const std::string& path, bool onlyDelFile);
    static void copyFile(const std::string& from, const std::string& to);
    /// Copies or moves what is in a folder, names in Chinese aside. `include` takes only the extensions of
    /// `copyFileExt_a`. Moving leaves the folders, and fails where the target has the file.
    static void CopyDirectory(const std::string& from, const std::string& to, bool isMove, bool include);
    // Nothing happens when the old one is missing, or the new one is there.
    static void changeDictName(const std::string& path, const std::string& newPath);
    static void changeFileName(const std::string& path, const std::string& newPath);

    /// The files in and below a folder, all or those with some extensions. The list is shared: the next listing
    /// overwrites it.
    static const Ref<List>& getAllFile(const std::string& folder, const std::vector<std::string>& extensions = {});
    /// The folders below a folder, each followed by what is below it, in the same list.
    static const Ref<List>& getAllDirectory(const std::string& folder);
    static void ListFiles(const std::string& folder, const std::vector<std::string>& extensions);
    static void listDirectory(const std::string& folder);

    static std::string getDesktopPath();
    /// Shows a folder or file with the program that the system has for it.
    static void openFole(const std::string& path);
    static void openfile(const std::string& path) { openFole(path); }

    /// CRC-32 as a decimal number; empty when the file can't be read.
    static std::string getFileCRC(const std::string& path);
    /// The patch list in its older form, with the patches or with the packages.
    static std::string convertPatchesJSONToXML(const std::string& content, bool uesPatch);

    static inline bool flag1 = true;  // chose between two ways to look for a file; scripts still set it
    static FirstUse<List> allFile_a;
    static const std::vector<std::string> copyFileExt_a;
    static inline std::string utf8 = "UTF-8";  // for operations that take an encoding
};

}  // namespace dorvo
