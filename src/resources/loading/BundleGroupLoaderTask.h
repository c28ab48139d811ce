#pragma once
#include "resources/loading/BundleGroupLoader.h"

namespace dorvo {

/// Hands out the group loaders, one for each `resIdNoScene`. Here its case counts.
class BundleGroupLoaderTask : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<BundleGroupLoaderTask>& it);

    /// The request's, made if need be. One that was about to go stays.
    static Ref<BundleGroupLoader> newLoader(const Ref<ResTempData>& request);
    /// None when there is none.
    static Ref<BundleGroupLoader> getLoader(const Ref<ResTempData>& request);
    /// Gives it back. An open package stays for a countdown unless `immediate`.
    static void removeLoader(const std::string& key, bool immediate);
    /// Only takes it out of the table.
    static void removeLoaderByMyself(const std::string& key);
    /// The same, unless another has taken its place.
    static void unlist(const BundleGroupLoader& loader);

    static std::vector<std::string> logs();
};

}  // namespace dorvo
