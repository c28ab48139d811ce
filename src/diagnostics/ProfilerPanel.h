#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Panel;

/// The developers' overlay, on the object "profile". Its button reads: the program's megabytes / the scripts' / frames
/// a second. It opens a window with the counters of the whole framework. Off until the start or a script enables it.
class ProfilerPanel : public Component {
public:
    static void describe(ClassOf<ProfilerPanel>& it);

    /// The counters, one a line.
    std::vector<std::string> getGUIStr() const;
    /// The names of the roots, sorted, each once.
    static std::vector<std::string> getCurrentHierarchy();
    /// How many of the three render cameras are enabled.
    static std::int32_t getRenderCams();
    /// For a window of one's own: the names of all roots.
    static void printTopUI(Panel& window);
    /// Deactivates the object at a path, also where its name ends in a blank.
    static void hideObj(const std::string& path);
    /// Hears how far the upload of the log is, from 0 to 1. Only whole percents count.
    static void onPress(float progress);

    void onCreated() override { setEnabled(false); }
    void onStart() override { profile = this; }
    void onUpdate() override;

    static Ref<ProfilerPanel> profile;  // of the running scene
    /// Off, it goes on measuring, but stays out of the picture and leaves the log alone.
    static inline bool isDrawn = true;
    static inline std::int32_t uploadProValue = 0;
    static inline Rect windowRect{10, 80, 260, 700};  // from the top left

    /// Ticked, it keeps the framework's log off, so that writing lines doesn't show in the figures.
    bool cpu = false;
    bool showPanel = false;  ///< the window is open
    std::string memory;
    std::int32_t objects_n = 0;  ///< held by the scripts

private:
    void measureMemory();
    void draw();
    void drawlog();
    void drawButtons(Panel& window);
    void switchOff();

    std::int64_t UpdateGameInfo_n = 0, draw_n = 0, dragLog_n = 0;
};

}  // namespace dorvo
