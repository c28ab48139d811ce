#pragma once
#include <string>

#include "update/unpacking/ZipWorker.h"

namespace dorvo {

class ResTempData;

/// Unpacks the script archive into a `Dictionary` of sources. An entry's name counts up to its first dot:
/// "ui/main/login.lua" is the module "ui.main.login". Two entries for one module are a failure.
class UnzipToCache : public ZipWorker {
public:
    static void describe(ClassOf<UnzipToCache>& it);
    UnzipToCache(const ResTempData& request, Bytes archive);

protected:
    /// What is kept of a script; none leaves it out.
    virtual Value prepare(const std::string& name, Bytes source, const ScriptLoan* loan) { return source; }

private:
    Value unpack(const Worker::Life& life, const ScriptLoan* loan) override;

    const std::string clientURL, Password;
    Bytes streamBytes;  // until the work begins
};

}  // namespace dorvo
