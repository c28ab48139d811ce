#pragma once
#include "ui/widgets/DorvoScrollView.h"
#include "ui/widgets/Typewriter.h"

namespace dorvo {

/// A scroll view whose content is one text, which grows by what is appended or by a typewriter.
class DorvoTextArea : public DorvoScrollView {
public:
    static void describe(ClassOf<DorvoTextArea>& it);

    /// Without its emoji.
    void appendText(const std::string& text);
    const std::string& getText() const { return typewriter_.fullText; }
    void clear();

    /// Reveals a text in bracket markup, a character every `speed` seconds.
    void playDirect(const std::string& markup, float speed);
    /// Reads "labelField" anew.
    void analyzeText() { typewriter_.analyzeText(); }
    /// Reveals what was read last, or else "labelField".
    void play();
    /// Shows all of it.
    void stop();
    bool checkStop() const { return typewriter_.isStopped(); }
    void pause() { typewriter_.paused = true; }
    void resume() { typewriter_.paused = false; }

private:
    void _playframe(const Arguments&);

    Typewriter typewriter_;
};

}  // namespace dorvo
