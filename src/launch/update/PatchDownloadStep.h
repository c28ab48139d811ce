#pragma once
#include "launch/DownloadStage.h"

namespace dorvo {

/// Downloads the patch packages that the cache lacks. An empty cache gets the one whole package "0_n"; any other the
/// series from its `res_v` on, and notes each package as it arrives, so that a kill loses none. Off Wi-Fi the player
/// is asked before a large download.
class PatchDownloadStep : public DownloadStage {
public:
    static void describe(ClassOf<PatchDownloadStep>& it);
    PatchDownloadStep() : DownloadStage("Loading1") {}

    void _startDownLoadPKg();
    /// A running download goes on from the line that is in use now.
    void moveToChosenLine();
    /// The scripts take over: no failure is worth a dialog any more.
    void closeFailureDialog() { close(confirmWin_n5); }

    bool downPitchBool = false;  // a download was started in this run

private:
    // What to fetch.
    void downNewRes(const std::string& name);
    void downAllRes();
    void _startDownAllRes();
    std::optional<double> sizeOfSeries();
    void openDownloadConfirm(double bytes, const Choice& download);
    bool _downNewRes(const Value& name);
    bool _downAllRes(const Value&);
    bool fetch(const std::string& name);
    std::string addressOf(const std::string& name);
    std::string changePKG_CDN();
    void onUnzipAllComplete();

    void qonLoaderProgress(DorvoEvent& event) override;
    void qonAllComplete(DorvoEvent&) override;
    void qonLoadError2(DorvoEvent& event) override;
    void qonCrcLoaderProgress(DorvoEvent& event) override;
    void onStartCheckCrc(DorvoEvent&) override;
    void qonDownloadComplete(DorvoEvent& event) override;
    void reportSpeed(DorvoEvent& progress);

    // Failures.
    void showErrorCon3();
    void showErrorCon1233();
    Callback<bool(const Value&)> retry();
    bool tryNextLine(const Value&);
    bool try_downNewRes(const Value&);
    bool try_qonLoadError(const Value&);

    std::string package_;               // "0_7" or "8"
    bool downNewResBool = false;        // it is a whole one
    std::int32_t downNewRes_total = 0;  // starts so far; the first may be answered by the caches on the way
    std::int32_t error13_total = 0;
    double nLastPatchReportTime = 0;
};

}  // namespace dorvo
