#pragma once
#include <cstdint>
#include <string>

#include "engine/object/FirstUse.h"
#include "update/UpdateVerFile.h"

namespace dorvo {

class FileEntry;
class FileStream;

/// The store of the downloaded packages: one table of all their files. A package that is read later replaces the
/// entries of earlier ones, so the newest copy of each file wins. It belongs to the main thread; workers are handed
/// entries.
///
/// A ".pkg" file, with lengths of four bytes, the lowest first:
///
///     length, "lua.zip"   only in an expansion package that carries the scripts
///     length, index       "path,length|path,length", in gzip unless it is a sub-package
///     bodies              in the order of the index; each script in gzip
class UpdateVerControl : public Object {
public:
    /// What reading a package answers.
    enum Result : std::int32_t { done, noFile, alreadyRead, emptyIndex, badIndex };
    static constexpr std::size_t largestText = 64 << 20;  // no index or script grows beyond it
    static void describe(ClassOf<UpdateVerControl>& it);

    /// Takes a package's entries into the store; of a bad index, those before the fault. A sub-package only adds what
    /// is missing. The scripts at its head, where `isExp` and the pack configuration or `isObbParse` say that it has
    /// them, become the cache's "lua.zip". Fails when the file can't be opened or ends inside a length.
    static std::int32_t parserPath(const std::string& ph, bool isExp, bool isSubPkg, bool isObbParse);
    static std::int32_t parser(const Ref<FileEntry>& fi, bool isExp, bool isSubPkg, bool isObbParse);

    /// Looks for the path in lower case, so it never finds an entry that was written in mixed case.
    static Ref<UpdateVerFile> getFile(const std::string& ph);
    static bool checkIsExist(const std::string& ph) { return static_cast<bool>(getFile(ph)); }

    /// A package's open file; none when it was never read.
    static Ref<FileStream> getReader(const std::string& ph);
    /// Closes a package and lets it be read again. Its entries stay.
    static void removePkg(const std::string& ph);
    /// Each file opens again when it is next read.
    static void closeAll();
    /// Once a frame: entries let go of bytes that aren't used, if the remote configuration wants that.
    static void Update();
    static Bytes Decompress(const Bytes& inputBytes, std::int32_t length = 0);

    // The first two are none until a package is read.
    static Ref<Dictionary> lst_path;             // `UpdateVerFile`s by path
    static Ref<Dictionary> openFiles;            // `UpdateVerOpenFile`s by the package's path
    static FirstUse<Dictionary> cache_pkg_list;  // by the package's path: a list of its paths, filled with `flag3`
    static inline std::int32_t updateVerFile_index = 0;
    static inline bool flag1 = false;  // a package may be read again
    static inline bool flag2 = true;   // `Update` may let go of bytes
    static inline bool flag3 = false;
    static inline bool flag5 = true;  // a script's entry lets go of its bytes once it is compiled
    // Scripts may set these; nothing reads them.
    static inline bool flag4 = false;
    static Ref<Object> dec_gzi, dec_re;

private:
    friend class UpdateVerFile;
    static void watch(UpdateVerFile& entry);

    static FirstUse<List> watched_;  // the entries that may keep bytes, so that a frame needn't look at all
};

}  // namespace dorvo
