#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class RawImage;
class Texture2D;

/// Plays built-in pictures on the raw image on its object, one in each frame and round and round. Their names are the
/// source with 0, 1, 2 … behind it.
class DorvoImageFrame : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoImageFrame>& it);

    const std::string& source() const { return source_; }
    /// Begins to play. Set `totalImage` first.
    void setSource(const std::string& source);
    /// From the first picture.
    void play() { next_ = 0; }
    void stop() { next_.reset(); }
    /// Stops, and gives the pictures back.
    void unload();

    void onUpdate() override { showNext(); }

    std::int32_t totalImage = 0;

protected:
    void onEnd() override;

private:
    void showNext();

    WidgetPart<RawImage> img{this};
    std::string source_;
    std::vector<Ref<Texture2D>> pictures_;  // those that were needed so far; none for a missing one
    std::optional<std::int32_t> next_;      // none while it doesn't play
};

}  // namespace dorvo
