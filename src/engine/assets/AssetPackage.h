#pragma once
#include <memory>

#include "engine/assets/AssetSource.h"

namespace dorvo {

class AssetPackage;
class ZipReader;

/// A package that is being opened in the background.
class PackageRequest : public PendingOperation {
public:
    static void describe(ClassOf<PackageRequest>& it);
    bool isDone() const override { return done_; }
    /// None before the end, and when it can't be opened.
    const Ref<AssetPackage>& package() const { return package_; }

private:
    friend class AssetPackage;
    Ref<AssetPackage> package_;
    bool done_ = false;
};

/// Assets in one file: a zip archive behind a short header that says its length, so that it opens from a file, from
/// the middle of a larger one, or from memory. The same file may be open several times.
///
/// One doesn't open when a name in it is longer than 512 bytes, an asset larger than 256 MB, or all together more than
/// 64 MB and 50 times the package.
class AssetPackage : public AssetSource {
public:
    static void describe(ClassOf<AssetPackage>& it);

    // None, with a line in the log, when it can't be opened.
    static Ref<AssetPackage> open(const std::string& path, std::int64_t offset = 0);
    static Ref<AssetPackage> open(Bytes package);
    static Ref<PackageRequest> openLater(const std::string& path, std::int64_t offset = 0);
    static Ref<PackageRequest> openLater(Bytes package);

    /// The one that the package was made for; most packages have none.
    Ref<Object> mainAsset();
    /// Ends it. What was loaded from it stays, or becomes none everywhere.
    void unload(bool withAssets);

    /// Packs files by their names, which are written in lower case. Fails when two are the same then, and when the
    /// package wouldn't open.
    static Bytes pack(const std::vector<std::pair<std::string, std::string>>& files, bool firstIsMain = false);

private:
    struct Archive;
    template <class Open>
    static Ref<PackageRequest> openBeside(const std::string& name, Open open);
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    explicit AssetPackage(std::shared_ptr<const Archive> archive);
    Read reader(std::size_t index) const override;
    std::int64_t fileSize(std::size_t index) const override;

    std::shared_ptr<const Archive> archive_;
};

}  // namespace dorvo
