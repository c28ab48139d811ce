#pragma once
#include <string>
#include <vector>

#include "engine/object/Object.h"
#include "resources/IDorvoRenderLoader.h"

namespace dorvo {

class DorvoEvent;

/// Starts the loads of a group of widgets one after another. Those that are disposed, or name no `loadGroup`, are
/// passed over.
class DorvoRenderLoader : public Object {
public:
    static void describe(ClassOf<DorvoRenderLoader>& it);

    void add(const Ref<IDorvoRenderLoader>& member);
    void remove(const Ref<IDorvoRenderLoader>& member);
    /// From the first.
    void start();
    /// The member that is loading isn't told.
    void stop();
    void Dispose();

    std::string group, scene;
    std::vector<Ref<IDorvoRenderLoader>> loaders;
    Ref<IDorvoRenderLoader> current;  // none between the runs
    std::int32_t currentIndex = -1;
    bool haveRunned = false;

private:
    void startNext();
    void onLoadEnd(DorvoEvent&) { startNext(); }

    std::int32_t reflashDataTime_ = 0;  // the frame of the last start
};

}  // namespace dorvo
