#pragma once
#include "core/DorvoDyComponent.h"

namespace dorvo {

class DorvoLoadPKGManager;

/// What a `DorvoLoadPKGManager` asks of either of its loaders. A loader drives a downloader and turns what that says
/// into events, on its front or, without one, on itself.
class PackageLoader : public DorvoDyComponent {
public:
    static void describe(ClassOf<PackageLoader>& it);

    virtual void load(const Ref<ResTempData>& request) = 0;
    virtual void stop() = 0;
    /// Stops, and lets the downloader go.
    virtual void shutDown() { stop(); }
    virtual void pause() {}
    virtual void resume() {}
    virtual void Reset() = 0;
    virtual bool isDownloading() const = 0;
    /// Errors are told by events only.
    std::string getError() const { return ""; }

    /// Of the request; empty without one.
    std::string url() const;
    void setUrl(const std::string& url);

    Ref<DorvoLoadPKGManager> manager;

protected:
    /// Keeps a request, with its address and its path cleaned up.
    void keep(const Ref<ResTempData>& request);
    void raise(const Ref<DorvoEvent>& event);

    /// In bytes, and bytes a second.
    struct Progress {
        float share = 0;
        std::int64_t done = 0, total = 0, speed = 0, delta = 0;
    };
    /// None for a share that can't be true.
    static Ref<DorvoEvent> progressEvent(const Progress& progress, const std::string& id, const std::string& fileName);
    static Ref<DorvoEvent> completeEvent(const std::string& id);
};

}  // namespace dorvo
