#pragma once
#include "core/DorvoDyBehaviour.h"
#include "resources/IlaterDispose.h"

namespace dorvo {

class AssetPackage;
class PackageRequest;
class PendingOperation;
class Task;
class UpdateVerFile;
class WebRequest;

/// One open of a package in the background, or one download to a file, for all who ask for it meanwhile. It keeps the
/// package until the registry gives it back, and a little longer, in case it is wanted again.
///
/// "onCompleteEvent" and "onErrorEvent" say in `data2` and `data3` which address and which file they are about. What
/// has succeeded is answered at once the next time; what has failed is tried again. While it works, it starts nothing.
class BundleGroupLoader : public DorvoDyBehaviour, public IlaterDispose {
public:
    static void describe(ClassOf<BundleGroupLoader>& it);

    void LoadFromFileAsync(const std::string& path);
    /// An entry of a downloaded package.
    void LoadFromMemoryAsync(const std::string& path, const Ref<UpdateVerFile>& entry);
    /// Only a whole answer with the request's checksum is saved; with `compress`, scrambled.
    void LoadFromWWW(const std::string& url, const std::string& clientPath, bool compress);
    /// The request's entry is opened where it lies, not from its bytes.
    static bool checkFlag2(const Ref<ResTempData>& request);

    Ref<AssetPackage> bundle() const;
    /// Its last load has ended, well or not.
    bool isComplete() const { return isComplete_; }
    /// Why it has failed.
    const std::string& error() const { return error_; }
    /// Stops without an event.
    void unload();
    std::string log() const;

    /// It is wanted again, and stays.
    void relive();
    using DorvoDyBehaviour::Dispose;
    /// It goes as soon as it has no work. Always false.
    bool Dispose(const std::string& scene, bool removeFromList) override;
    bool laterDispose(const std::string& scene) override;
    // Both count, so that its countdown passes twice as fast as an entry's.
    void checkAdd(std::int32_t frame) override;
    bool checkDispose(std::int32_t frame) override;
    bool disposeNow(std::int32_t) override { return false; }
    void clearResRef() override {}

    static constexpr std::int32_t fromFile = 1, fromEntry = 2, fromWeb = 3;
    std::int32_t loadType = 0;
    std::string pkgPath;  // the downloaded package; for an entry that is opened from its bytes, the entry
    std::int32_t dispose_total = 0;

    static inline bool flag1 = true;  // a package that can't be opened is an error
    static inline bool flag2 = true;  // entries may be opened where they lie

private:
    bool begin(std::int32_t type, const std::string& url, const std::string& clientPath);
    bool hasWantedFile() const;
    void onOpened();
    void onDownloaded();
    void end(const std::string& error);
    void dispatchEnd();
    void release();

    std::string newURL_, clientURL_, checkedCrc_, error_;
    Ref<Task> loadTask_;
    Ref<PackageRequest> bundleCreateRequest_;
    Ref<WebRequest> request_;
    std::int32_t dispose_n = -1;
    bool isLoading_ = false;
    bool isComplete_ = false;
    bool isDead_ = false;
    bool isCompress_ = false;
};

}  // namespace dorvo
