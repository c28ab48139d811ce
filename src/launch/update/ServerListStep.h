#pragma once
#include "launch/LaunchStage.h"

namespace dorvo {

/// Fetches the list of game servers for the scripts, unless the cached one is of the version that the remote
/// configuration names. Four attempts ask for the zip and two for plain JSON. Nothing waits for it: scripts find the
/// list in `DorvoServices::serverListStr`, and how it went in `DorvoLuaIO::loadServerListError`.
class ServerListStep : public LaunchStage {
public:
    static void describe(ClassOf<ServerListStep>& it);
    ServerListStep();
    ~ServerListStep() override;

    void loadServerList();

private:
    void request();
    void loadServerListEnd2(DorvoEvent&);
    void loadServerListEnd22(DorvoEvent&);
    void unzipServerList();
    void loadServerListEnd3();
    void loadServerListEnd4(const std::string& text);
    void loadServerListEnd(const std::string& text);
    void later_loadServerList(const Arguments&);
    void onError(DorvoEvent&) { qonLoadError3(); }
    void qonLoadError3();
    void onFailed() override;
    void load(const Ref<ResTempData>& request, const DorvoEvent::EventCallback& then);
    void stopLoading();
    bool wantsZip() const;

    Ref<DorvoLoader> serverListLoader;
    std::int32_t serverlist_loadn = 0;   // retries so far
    std::int32_t serverlist_time_n = 0;  // the time-out
};

}  // namespace dorvo
