/*
 * Plays numbered built-in pictures on a raw image, one each frame, loading each when it is first
 * due and keeping it for later rounds. A new source gives the old pictures back, then shows
 * picture 0 at once.
 */
#include "ui/widgets/images/DorvoImageFrame.h"

#include "engine/assets/Resources.h"
#include "engine/ui/RawImage.h"

namespace dorvo {

void DorvoImageFrame::setSource(const std::string& source) {
    // The same source again leaves a running play alone.
    if (std::exchange(source_, source) == source) return;
    unload();
    if (totalImage <= 0 || !img() || source_.empty()) return;
    play();
    showNext();
    Color color = img()->color();
    color.a = 1;
    img()->setColor(color);
}

void DorvoImageFrame::showNext() {
    if (!next_ || totalImage <= 0 || source_.empty() || !img()) return;
    // With totalImage 3 the order is 0, 1, 2, 0.
    const std::int32_t index = *next_ < totalImage ? *next_ : 0;
    // The index rises by one at a time, so it is never beyond the list's end. A missing picture is
    // added as null, which keeps index and place equal.
    if (index == std::ssize(pictures_))
        pictures_.push_back(Resources::load<Texture2D>(source_ + std::to_string(index)));
    img()->setTexture(pictures_[index]);
    next_ = index + 1;
}

void DorvoImageFrame::unload() {
    stop();
    for (const Ref<Texture2D>& picture : std::exchange(pictures_, {}))
        if (picture) AssetSource::release(picture);
}

void DorvoImageFrame::onEnd() {
    unload();
    if (img.known()) img.known()->setTexture(nullptr);
    DorvoComponent::onEnd();
}

void DorvoImageFrame::describe(ClassOf<DorvoImageFrame>& it) {
    it.extends<DorvoComponent>();
    it.field("totalImage", &DorvoImageFrame::totalImage);
    it.property(
        "source", &DorvoImageFrame::source,
        +[](DorvoImageFrame& self, std::optional<std::string> source) { self.setSource(source.value_or("")); });
    it.operation("play", &DorvoImageFrame::play);
    it.operation("stop", &DorvoImageFrame::stop);
    it.operation("unload", &DorvoImageFrame::unload);
}
DORVO_CLASS(DorvoImageFrame);

}  // namespace dorvo
