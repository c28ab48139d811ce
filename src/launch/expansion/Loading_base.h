#pragma once
#include <vector>

#include "launch/DownloadStage.h"

namespace dorvo {

class DorvoConfirmWinData;
class Task;

/// Fetches the expansion of a build that ships without its large assets: its packages one after another, into
/// "exp/APPVERSION" of the cache. Then it hands them to the package store, and the launch back to the update stage.
///
/// A package takes its place only when it has been checked, so one that is there is accepted unread.
class Loading_base : public DownloadStage {
public:
    static void describe(ClassOf<Loading_base>& it);
    ~Loading_base() override;

    /// The player has chosen another line.
    void changeDomain();
    /// Reads the current package from a file, over some frames. A sound one is accepted, any other fetched anew.
    void CheckCrc(const std::string& path);
    /// The next start fetches the expansion anew.
    static void deleteAllVersions();

    /// The line below the bar for a progress event, as a region wants it; none when that shows nothing for it.
    static std::optional<std::string> progressLabel(const std::string& region, const std::string& name,
                                                    const DorvoEvent& progress);

protected:
    /// What the app's configuration says of a package.
    struct Package {
        std::string name;
        std::string kib;
        std::int64_t bytes = 0;
        std::string crc;
        std::optional<std::vector<std::uint32_t>> crcs;  // of its segments

        double mib() const;
    };

    explicit Loading_base(const char* sign);
    /// In the order in which they are fetched and parsed.
    virtual std::vector<Package> packages() const = 0;
    /// The MiB that the player is asked about.
    virtual double totalSize() const = 0;
    virtual void parserAllPath() = 0;

    // Hooks that neither stage needs so far.
    /// What the report of a line change calls the line.
    virtual std::string changePKG_CDN() { return ""; }
    virtual std::string downProgressShowInfo() { return "..."; }
    virtual DorvoConfirmWinData& loadError1(DorvoConfirmWinData& dialog, const std::string&) { return dialog; }
    /// True when the stage has dealt with a wrong length by itself.
    virtual bool loadError2() { return false; }

    void start_checkCrc();
    /// Hands a package to the store. Fails when its index can't be read: the game would start without its assets.
    static void parse(const std::string& name, bool mayBringScripts);
    static std::string getLocalPath(const std::string& name);

private:
    Package current() const;
    void later_endCheck2(const Arguments&) { endCheck2(); }
    void endCheck1();
    void endCheck2();
    void stopCheck();
    static Routine check(Ref<Loading_base> self, std::string path);
    void handBack();
    void downNewRes();
    void openDownloadConfirm();
    bool _downNewRes(const Value&);
    void resetPkgDown();
    std::vector<std::string> updateCurrDownloadExpUrl();

    void qonLoaderProgress(DorvoEvent& event) override;
    void qonAllComplete(DorvoEvent&) override;
    void qonLoadError2(DorvoEvent& event) override;
    void qonCrcLoaderProgress(DorvoEvent& event) override;
    void onStartCheckCrc(DorvoEvent&) override;
    void qonDownloadComplete(DorvoEvent& event) override;
    void showProgress(float share);
    void watchSpeed(std::int32_t speed);
    void reportSpeed(const DorvoEvent& progress);

    /// The report servers know the failed downloads of both stages by the first one's sign.
    void showErrorCon3(const std::string& url, const std::string& sign = "Loading4");
    void showErrorCon1233();
    void closeDialogs();
    bool try_downNewRes(const Value&);
    bool quitGame(const Value&);

    Ref<Task> task;                     // of `CheckCrc`
    bool loadEndBool = false;           // the current package is complete
    std::int32_t downNewRes_total = 0;  // starts so far
    double movedAt_ = 0;                // when the download began, or last had any speed
    double nLastPatchReportTime = 0;
    std::int64_t pkgSizeDelta = 0;  // KiB since then
    double preFreshTime = 0;        // of the last label, where they come only once a second
};

}  // namespace dorvo
