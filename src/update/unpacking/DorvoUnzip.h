#pragma once
#include <string>

#include "update/unpacking/ZipWorker.h"

namespace dorvo {

/// Unpacks a zip file into a folder. A file appears only when it is whole; names that lead out of the folder are
/// passed over.
class DorvoUnzip : public ZipWorker {
public:
    static void describe(ClassOf<DorvoUnzip>& it);
    DorvoUnzip(std::string zipFile, std::string folder) : httpURL(std::move(zipFile)), clientURL(std::move(folder)) {}

private:
    Value unpack(const Worker::Life& life, const ScriptLoan*) override;

    const std::string httpURL, clientURL;
};

}  // namespace dorvo
