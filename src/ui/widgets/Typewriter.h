#pragma once
#include "engine/object/Callback.h"
#include "engine/object/Value.h"
#include "ui/widgets/StepTextRoot.h"

namespace dorvo {

class Text;

/// Writes a text in bracket markup into a text component, a character at a time. It is part of a widget, which lends
/// it its label and an operation to be called in every frame; so it stops when the widget ends.
class Typewriter {
public:
    /// Reads `markup`; `fullText` is what comes of it.
    void analyzeText();
    bool hasAnalyzed() const { return hasAnalyzed_; }
    /// Empties the label and begins. `eachFrame` is to call `playFrame`.
    void play(Text& label, const Callback<void(const Arguments&)>& eachFrame, const std::string& sign);
    void playFrame(Text& label);
    /// Shows all of it.
    void stop(Text& label);
    bool isStopped() const { return lastStep_ == -1 && listener_ == -1; }

    std::string markup;
    std::string fullText;  // shown when it stops
    float speed = 0.8f;    // seconds for a step, counted in frames at the configured rate
    bool paused = false;

private:
    void stopListening();

    StepTextRoot steps_;
    bool hasAnalyzed_ = false;
    float frames_ = 0;  // since it last stopped
    float lastStep_ = -1;
    std::int32_t listener_ = -1;
};

}  // namespace dorvo
