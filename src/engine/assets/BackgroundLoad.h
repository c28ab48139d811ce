#pragma once
#include <memory>
#include <set>

#include "engine/assets/AssetSource.h"

namespace dorvo {

/// One asset on its way. The worker opens its file, then the files that this names, and so on; only the last steps are
/// left to the main thread. What is found loaded on the way is held until then, so that no clean-up comes between.
class BackgroundLoad : public std::enable_shared_from_this<BackgroundLoad> {
public:
    static Ref<AssetRequest> start(AssetSource& source, std::string_view name, const ClassInfo& wanted);

private:
    struct File {
        Ref<AssetSource> source;
        AssetSource::Found found;
        Ref<Object> loaded;
        // The worker's part.
        std::string name;
        AssetSource::Read read;
        AssetSource::Finish finish;
        std::vector<std::string> named;

        void open();
    };

    bool add(AssetSource& source, std::string_view name, const ClassInfo& wanted);
    void openFrom(std::size_t first);
    void goOnFrom(std::size_t first);
    Ref<Object> finish();

    Ref<AssetRequest> request_;
    const ClassInfo* wanted_ = nullptr;
    std::vector<File> files_;  // the one that was asked for first
    std::set<std::pair<const AssetSource*, AssetSource::Found>> known_;
};

}  // namespace dorvo
