#pragma once
#include "core/DorvoDyBehaviour.h"
#include "resources/ResTempData.h"

namespace dorvo {

class ResLoader;

/// A request that waits in a queue.
class DorvoLoadQueueData : public ResTempData {
public:
    static void describe(ClassOf<DorvoLoadQueueData>& it);

    Ref<Object> bindRole;  // for its owner
};

/// Loads a list of requests one after another, with one loader.
///
/// Each entry ends once: with "onCompleteEvent", whose `target` is the loader and whose `data` its request; with
/// "onErrorEvent"; or, when it takes too long, with an empty "onCompleteEvent". The next follows in any case, and
/// "onAllCompleteEvent" after the last. "onProgressEvent" has the share of the whole in `data2`, and a text such as
/// "57.00%(3/5)" in `data`.
class LoadSequence : public DorvoDyBehaviour {
public:
    using Entries = std::vector<Ref<DorvoLoadQueueData>>;
    static void describe(ClassOf<LoadSequence>& it);

    void add(const Ref<DorvoLoadQueueData>& entry) { url_a.push_back(entry); }
    /// Starts with the first of those that it has.
    void load();
    /// Stops, and empties the list. A pause between two entries still runs out, and raises "onAllCompleteEvent".
    virtual void unload();
    bool isLoadEnd() const { return loadIndex >= std::ssize(url_a); }

    Entries url_a;
    std::int32_t loadIndex = 0;
    float overtime = 0;  // seconds after which an entry counts as done; 0: never
    float loadStep = 0;  // seconds between two entries

protected:
    void onEnd() override;
    virtual Ref<ResLoader> makeLoader() = 0;
    /// The entry has failed.
    void fail();
    void clearTimers();

    Ref<ResLoader> loader_;

private:
    void run();
    void startLoad();
    void end(const Ref<DorvoEvent>& event);
    void startNextLoad(const Arguments&);
    void onLoaderProgress(DorvoEvent& event);
    void onLoaderComplete(DorvoEvent&);
    void onLoadError(DorvoEvent&) { fail(); }
    void overTimeEnd(const Arguments&);

    std::int32_t overTimer_ = 0, stepTimer_ = 0;
    std::int32_t runs_ = 0;
    bool isOpen_ = false;      // the entry at `loadIndex` hasn't ended
    bool isDue_ = false;       // it is still to be started
    bool isStarting_ = false;  // entries that end at once follow in a loop, not in ever deeper calls
};

}  // namespace dorvo
