#pragma once
#include <string>

namespace dorvo::Tolvane {

/// A way to the publisher's SDK. Replies don't come back through it: they go to the component `SDK`.
class ISDKProxy {
public:
    virtual ~ISDKProxy() = default;

    /// False when it can't be used.
    virtual bool InitializeHandler() = 0;
    virtual void FinalizeHandler() = 0;
    virtual std::string Get(const std::string& key) = 0;
    /// The argument goes along with the question; it is no default.
    virtual std::string Get(const std::string& key, const std::string& argument) = 0;
    virtual void Set(const std::string& key, const std::string& value) = 0;
    virtual void Send(const std::string& command) = 0;
};

}  // namespace dorvo::Tolvane
