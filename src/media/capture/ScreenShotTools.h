#pragma once
#include <optional>
#include <string>

#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Routine;
class Task;
class Texture2D;

/// Takes pictures of the screen, at the end of a frame when everything is drawn, and not while the game is paused. Then
/// it sends the app event "getScreenShotBackEvent". Each picture destroys the one before; of two that are asked for at
/// once, the later is taken.
class ScreenShotTools {
public:
    static ScreenShotTools& Instance();

    /// What lies between the UI root's margins, in the design's size.
    void genScreenTex();
    /// All of the screen, pixel by pixel.
    void genFullScreenTex();
    /// The block where there is one, else the whole picture; none before the first. The block is cut after the event.
    Ref<Texture2D> getSpecialScreenTex() const { return m_curTex2 ? m_curTex2 : m_curTex; }
    /// As JPEG, with a quality from 1 to 100. What goes wrong is only logged.
    void saveScreenTexFile(const std::optional<std::string>& path, std::int32_t quality, bool toPhoto) const;
    void destoryScreenTex();

    /// From the design's units to the screen's pixels.
    static Rect getScreenRectByLogicRect(Rect rect);

    /// The block that is cut out of each picture, in the design's units, as far as it lies within. None without a
    /// width.
    Rect shotRect;
    /// The preference that names a file to which the editor also writes each block, as PNG.
    static constexpr const char* editorCopySetting = "screenShotEditorCopy";

private:
    static Routine capture(bool full);
    void begin(bool full);
    void cutBlock(Rect block);

    Ref<Texture2D> m_curTex, m_curTex2;
    Ref<Task> m_Task;  // while a picture is waited for
};

}  // namespace dorvo
