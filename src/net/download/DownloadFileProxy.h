#pragma once
#include "core/DorvoDyComponent.h"

namespace dorvo {

class DownloadFile;
class RequestMessageQueue;

/// Downloads a file for the scripts: `downfile`, then `startFrame`.
///
/// "onProgressEvent" carries the share and the same as a text, "42%". "onCompleteEvent" carries the request, and after
/// a failure also the error's text.
class DownloadFileProxy : public DorvoDyComponent {
public:
    static void describe(ClassOf<DownloadFileProxy>& it);

    /// From the request's `url` to its `clientURL`, in place of a download that still runs.
    void downfile(const Ref<ResTempData>& request);
    /// From now on it tells how the download goes, also while the game is paused.
    void startFrame();
    /// Tells no more, and ends the download.
    void stopFrame();
    /// The same, and lets go of the request.
    void unload();
    void killThread();
    /// One message of each kind.
    void onUpdate() override;

protected:
    void onEnd() override;

private:
    using Handler = void (DownloadFileProxy::*)(const Ref<Object>&, const Value&);
    Ref<RequestMessageQueue> makeQueue(const std::string& name, Handler handler);
    void onFrame(const Arguments&) { onUpdate(); }
    void onProgress(const Ref<Object>&, const Value& percent);
    void onComplete(const Ref<Object>&, const Value&);
    void onError(const Ref<Object>&, const Value& error);
    void tell(const std::string& name, const Value& data, const Value& data2 = {});

    Ref<DownloadFile> down_;
    Ref<RequestMessageQueue> progressQueue_, completeQueue_, errorQueue_;
    std::int32_t frameId_ = 0;
};

}  // namespace dorvo
