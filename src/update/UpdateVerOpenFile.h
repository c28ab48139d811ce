#pragma once
#include <mutex>
#include <string>

#include "engine/files/FileStream.h"

namespace dorvo {

/// The file of one package. It is opened when it is first read, and stays open. For any thread.
class UpdateVerOpenFile : public Object {
public:
    static void describe(ClassOf<UpdateVerOpenFile>& it);
    explicit UpdateVerOpenFile(std::string path) : updateFile(std::move(path)) {}

    Ref<FileStream> getReader();
    bool isOpen() const;
    /// Until the next read.
    void close();
    /// For good: whoever still holds an entry of it opens the file for each read.
    void retire();
    /// Fails when the file doesn't have these bytes.
    Bytes read(std::uint64_t start, std::int32_t length);

    const std::string updateFile;
    mutable std::recursive_mutex lock;  // over the file's position, and the bytes that its entries keep

private:
    Ref<FileStream> reader_;
    bool retired_ = false;
};

}  // namespace dorvo
