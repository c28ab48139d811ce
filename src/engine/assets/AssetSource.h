#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/ClassOf.h"
#include "engine/time/Routine.h"

namespace dorvo {

struct AssetKind;

/// An asset on its way in the background.
class AssetRequest : public PendingOperation {
public:
    static void describe(ClassOf<AssetRequest>& it);
    bool isDone() const override { return done_; }
    /// None before the end, and when there is no such asset.
    const Ref<Object>& asset() const { return asset_; }

private:
    friend class BackgroundLoad;
    Ref<Object> asset_;
    bool done_ = false;
};

/// A set of files that become assets when they are asked for: an open package, or the built-in resources. What was
/// loaded once is answered again until it is released. Names are compared without regard to case.
///
/// What becomes of which file stands in `AssetKinds.cpp`.
class AssetSource : public Object {
public:
    static void describe(ClassOf<AssetSource>& it);

    /// In lower case, with extension, in their order.
    const std::vector<std::string>& names() const { return names_; }

    /// By name, with or without extension, of that class or one below it. None when there is no such thing, and, with a
    /// line in the log, when its file is damaged.
    Ref<Object> load(std::string_view name, const ClassInfo& wanted);
    template <class T>
    Ref<T> load(std::string_view name) {
        return Ref<T>(dynamic_cast<T*>(load(name, classOf<T>()).get()));
    }
    bool has(std::string_view name, const ClassInfo& wanted) const { return find(name, wanted).has_value(); }
    /// What a file of this source refers to: an asset in it, or else a built-in resource. Fails when it is neither.
    Ref<Object> require(std::string_view name, const ClassInfo& wanted);
    /// Reads and unpacks it in the background, with all that it refers to.
    Ref<AssetRequest> loadLater(std::string_view name, const ClassInfo& wanted);

    /// Forgets an asset, so that it is loaded anew next time. Others may still hold and show it.
    static void release(const Ref<Object>& asset);
    /// Forgets, at the end of the frame, what nobody else holds.
    static void releaseUnused() { releasing_ = true; }
    /// The frame loop calls it.
    static void dropUnused();

protected:
    using Read = std::function<Bytes()>;
    AssetSource();
    ~AssetSource() override;
    /// With `shortNamesToo` the end of a name is enough, from any "/" on; the shortest name that fits
    /// is meant.
    void setNames(std::vector<std::string> names, bool shortNamesToo);
    /// How to read a file, on any thread.
    virtual Read reader(std::size_t index) const = 0;
    virtual std::int64_t fileSize(std::size_t index) const = 0;
    /// Ends all that was loaded.
    void destroyAll();
    void releaseHeld() override { loaded_.clear(); }

private:
    friend class BackgroundLoad;
    struct Found {
        std::size_t index;
        const AssetKind* kind;
        auto operator<=>(const Found&) const = default;
    };
    using Finish = std::function<Ref<Object>(AssetSource&)>;

    std::optional<Found> find(std::string_view name, const ClassInfo& wanted) const;
    Ref<Object> load(const Found& found);
    Finish open(const Found& found);
    Ref<Object> finish(const Found& found, const Finish& finish);

    inline static bool releasing_ = false;

    std::vector<std::string> names_;
    // By name, with and without extension. The keys are pieces of `names_`.
    std::unordered_map<std::string_view, std::vector<std::size_t>> indices_;
    std::map<Found, Ref<Object>> loaded_;  // one file can become a texture and a sprite
    std::map<Found, Finish> opened_;       // in the background, for the load that is being finished
    std::vector<Found> unfinished_;
};

}  // namespace dorvo
