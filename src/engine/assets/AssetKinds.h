#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class AssetSource;

/// A file that becomes an asset.
struct AssetFile {
    std::string name;  // as it was asked for in its source, for messages
    Bytes content;

    std::string_view text() const { return {reinterpret_cast<const char*>(content.data()), content.size()}; }
};

/// The last step to an asset, once, on the main thread. What it refers to comes from its own source, or else from
/// the built-in resources. Answers none, or fails, when the file is damaged.
using FinishAsset = std::function<Ref<Object>(AssetSource& source)>;

/// What becomes of the files of one extension.
struct AssetKind {
    std::string_view extension;
    const ClassInfo& (*classInfo)();
    /// Does the long work, on any thread.
    FinishAsset (*open)(AssetFile file);
    /// The files that the last step is likely to ask for, so that their long work can be done before. On any thread;
    /// none for a kind that refers to nothing.
    std::vector<std::string> (*named)(const AssetFile& file) = nullptr;
};

/// Every kind. Where an extension serves several classes, the first is what one gets without asking for another.
const std::vector<AssetKind>& assetKinds();
/// Whether a file of this name, in lower case, is of one of them.
bool isAsset(std::string_view name);

/// The class that a ".data" file names; none when it can't be read or names none.
const ClassInfo* classDescribedBy(const std::function<Bytes()>& read);

}  // namespace dorvo
