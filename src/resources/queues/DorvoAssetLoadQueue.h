#pragma once
#include "resources/queues/LoadSequence.h"

namespace dorvo {

/// Loads named assets one after another.
class DorvoAssetLoadQueue : public LoadSequence {
public:
    static void describe(ClassOf<DorvoAssetLoadQueue>& it);

    using LoadSequence::load;
    /// Starts with these, and keeps its loader. An empty list is at its end at once.
    void load(Entries entries);
    /// An asset loader gives no reasons.
    std::string getLoadError() const { return ""; }

protected:
    Ref<ResLoader> makeLoader() override;
};

}  // namespace dorvo
