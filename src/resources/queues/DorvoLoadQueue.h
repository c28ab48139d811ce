#pragma once
#include "resources/queues/LoadSequence.h"

namespace dorvo {

/// Loads files and packages one after another.
class DorvoLoadQueue : public LoadSequence {
public:
    static void describe(ClassOf<DorvoLoadQueue>& it);

    using LoadSequence::load;
    /// Ends what it was doing and starts with these. An empty list only raises "onAllCompleteEvent".
    void load(Entries entries);
    /// A pause between two entries ends too, without an event.
    void unload() override;
    /// Why the entry has failed, until the next starts.
    std::string getLoadError() const;

protected:
    Ref<ResLoader> makeLoader() override;
};

}  // namespace dorvo
