#pragma once
#include <cstdint>

#include "engine/object/Object.h"

namespace dorvo {

class ResData;
class ResLoadBundle;
class ResTempData;

/// A loader as the registry sees it. The registry calls these while the loader may be calling the registry.
class IResManage {
public:
    virtual ~IResManage() = default;

    /// Another has loaded what it asked for.
    virtual void loadBundleComplete(const Ref<ResLoadBundle>& entry) = 0;
    /// The load for which it waited has failed.
    virtual void loadBundleError(const Ref<ResLoadBundle>& entry) = 0;
    /// It is the one to load.
    virtual void startLoad(bool fromQueue) = 0;
    virtual void stopLoad() = 0;
    virtual void unload() = 0;
    virtual void Dispose() = 0;

    virtual const Ref<ResTempData>& resData() const = 0;
    virtual bool isLoading() const = 0;
    virtual bool isAssetLoader() const = 0;
    /// Its last request was for this resource. One that went on to another must not end with it.
    virtual bool checkCanDispose(const Ref<ResData>& record) = 0;
    /// The number of the load whose answer it still owes; 0 when it owes none.
    virtual std::int64_t openLoad() const = 0;
};

}  // namespace dorvo
