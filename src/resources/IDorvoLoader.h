#pragma once
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class UpdateVerFile;

/// A loader as the load queues, the workers and version control see it. Each loader fills the steps that it has.
class IDorvoLoader {
public:
    virtual ~IDorvoLoader() = default;

    /// A downloaded package holds what it asked for, in this entry.
    virtual void setVerFile(const Ref<UpdateVerFile>&) {}

    // What a worker says: who it is, and one value.
    virtual void onLoadProgressByThread(const Ref<Object>&, const Value&) {}
    virtual void onLoadCompleteByThread(const Ref<Object>&, const Value&) {}
    virtual void onLoadErrorByThread(const Ref<Object>&, const Value&) {}

    // The steps that wait in the `BundleLoadQueue`.
    virtual void startLoad(bool fromQueue) = 0;
    virtual void laterLoad(const Ref<Object>&) {}
    virtual void laterLoad2() {}
    virtual void __load22() {}
    virtual void __load23() {}

    virtual std::string resId() const = 0;
};

}  // namespace dorvo
