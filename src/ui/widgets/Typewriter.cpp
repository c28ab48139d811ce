/*
 * Reveals a text by calling goStep at a pace derived from counted frames. analyzeText comes before
 * play, since it fills the steps. playFrame then goes on until a frame finds the last step taken,
 * and stop shows fullText and rewinds, so the same text can be played again.
 */
#include "ui/widgets/Typewriter.h"

#include <cmath>

#include "config/DorvoEngConfig.h"
#include "core/TimeManager.h"
#include "engine/ui/Text.h"

namespace dorvo {

void Typewriter::analyzeText() {
    steps_.release();
    steps_.parse(markup);
    steps_.setLastStep();
    fullText = steps_.getCurText();
    steps_.clear();
    hasAnalyzed_ = true;
}

void Typewriter::play(Text& label, const Callback<void(const Arguments&)>& eachFrame, const std::string& sign) {
    label.setText("");
    paused = false;
    stopListening();
    listener_ = TimeManager::Instance()->addFrameListener(eachFrame, sign);
}

void Typewriter::playFrame(Text& label) {
    if (paused) return;
    if (steps_.isEnd()) return stop(label);
    frames_ += 1;
    // Without a pace it goes as fast as it can.
    float step = speed > 0 ? std::ceil(frames_ / static_cast<float>(DorvoEngConfig::targetFrameRate) / speed) : frames_;
    // At a rate of 30 and a speed of 0.5, frames 1 to 15 give step 1 and frame 16 gives 2. Only a
    // change moves on, by one step a frame at most.
    if (step == lastStep_) return;
    lastStep_ = step;
    steps_.goStep();
    label.setText(steps_.getCurText());
}

void Typewriter::stop(Text& label) {
    stopListening();
    steps_.clear();
    frames_ = 0;
    lastStep_ = -1;
    paused = false;
    label.setText(fullText);
}

void Typewriter::stopListening() {
    if (listener_ != -1) TimeManager::Instance()->removeFrameListener(std::exchange(listener_, -1));
}

}  // namespace dorvo
