#pragma once
#include "update/unpacking/UnzipToCache.h"

namespace dorvo {

/// Compiles the script archive into the scripts' state, for the new script loader. Empty scripts are left out, and so,
/// with a line in the log, are those that don't compile.
class UnzipToCacheNew : public UnzipToCache {
public:
    static void describe(ClassOf<UnzipToCacheNew>& it);
    using UnzipToCache::UnzipToCache;

private:
    Ref<ScriptLoan> borrowState() const override;
    Value prepare(const std::string& name, Bytes source, const ScriptLoan* loan) override;

    std::size_t largest_ = 8 << 20;  // a script beyond it, and beyond all before, is worth a line in the log
};

}  // namespace dorvo
