#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class UpdateVerOpenFile;

/// One file inside a package. Whoever holds it can still read it when a later package has replaced it in the store.
class UpdateVerFile : public Object {
public:
    static void describe(ClassOf<UpdateVerFile>& it);
    /// Of no package: it reads whichever file `updateFile` names.
    UpdateVerFile();
    explicit UpdateVerFile(const Ref<UpdateVerOpenFile>& package);
    ~UpdateVerFile() override;

    /// Its content, a script unpacked. Keeps nothing. From any thread; fails when it can't be read.
    Bytes read() const;
    /// Keeps its bytes as they lie in the package, for `fileBy`, and notes that they are in use. When they can't be
    /// read there are none, and a warning in the log.
    void read2();
    /// What `read2` has kept, or none. From any thread; the bytes stay for as long as the answer is held.
    std::shared_ptr<const Bytes> fileBy() const;
    /// Lets go of bytes that nobody has asked for in ten seconds.
    void Update(double tim);
    /// Lets go of them now.
    void Dispose();
    /// The same from any thread, without a line in the log.
    void dropBytes() { keep(nullptr, 0); }

    bool isLua() const { return fullPath.ends_with(".lua"); }
    /// "/a/b.lua" is the script "a.b.lua".
    std::string getLuaStr() const;

    std::string fullPath;
    std::string updateFile;            // the package's path
    std::uint64_t start = 0, end = 0;  // in that file
    std::int32_t fileLength = 0;
    std::int32_t index = 0;  // counts all entries that were ever read, from 1

private:
    friend class UpdateVerControl;
    Bytes readBody() const;
    void keep(std::shared_ptr<const Bytes> bytes, double time);

    const Ref<UpdateVerOpenFile> package_;  // its lock is over the next two
    std::shared_ptr<const Bytes> fileBy_;
    double startTime_ = 0;  // of the last `read2`
    bool watched_ = false;  // the store knows that it keeps bytes
};

}  // namespace dorvo
