#pragma once

namespace dorvo {

/// A member of a group whose members load one after the other. It sends "onCompleteEvent" when the next may begin.
class IDorvoRenderLoader {
public:
    virtual ~IDorvoRenderLoader() = default;
    virtual void startLoadInQueue() = 0;
    virtual void stopLoadInQueue() = 0;
    virtual void removeLoadInQueue() = 0;
};

/// What a load is made for.
class IDorvoLoaderTarget {
public:
    virtual ~IDorvoLoaderTarget() = default;
    virtual bool needCheckLoad() = 0;
};

}  // namespace dorvo
