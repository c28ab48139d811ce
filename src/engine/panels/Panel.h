#pragma once
#include <optional>
#include <string>

#include "engine/text/TextGenerator.h"

namespace dorvo {

/// Controls for developers, which need no scene objects: a component names them anew in each update, and they show on
/// top of everything for that frame. They stand one below the other, and take only the touches on themselves.
///
///     void Spawner::onUpdate() {
///         Panel panel({10, 10, 200, 0});
///         panel.label("<b>enemies</b>");
///         speed_ = panel.slider(speed_, 0.5f, 2);
///         panel.greyed = enemies_.empty();
///         if (panel.button("clear")) enemies_.clear();
///     }
///
/// Sizes are pixels of the screen; 0 is what suits: the panel's width, or one line.
class Panel {
public:
    /// An area that can't be seen itself, from the top left of the screen. Its height cuts nothing off.
    explicit Panel(Rect fromTop);
    /// A window: it has a title and a ground, which grows with what stands on it.
    Panel(Rect fromTop, const std::string& title);
    Panel(const Panel&) = delete;

    /// With the tags of `TextGenerator`.
    void label(const std::string& text);
    /// True in the frame in which it is clicked.
    bool button(const std::string& text, float width = 0, float height = 0);
    // These answer what the value is from now on.
    bool toggle(bool on, const std::string& text, float width = 0);
    float slider(float value, float lowest, float highest, float width = 0);

    /// What follows stands side by side, and as wide as its text where no width is given.
    void beginRow() { inRow_ = true; }
    void endRow();

    // For the controls that follow.
    Color color;  ///< of the texts
    int fontSize = 14;
    bool greyed = false;  ///< pale, and without effect

private:
    TextSettings look(TextAnchor anchor) const;
    float widthFor(const std::string& text, float wanted, float beside) const;
    float lineHeight() const { return fontSize + 10.0f; }
    Rect place(float width, float height);
    Color32 shade(Color32 fill) const;
    bool isHeld(const Rect& control) const;
    bool isClicked(const Rect& control) const;

    float left_, width_;
    Vector2 next_;  // the top left corner of the next control
    float rowHeight_ = 0;
    bool inRow_ = false;
    std::optional<std::size_t> ground_;  // of a window, among the pieces of this frame
};

}  // namespace dorvo
