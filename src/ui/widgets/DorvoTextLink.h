#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

/// A text in which `<a href=target>label</a>` shows as its label, coloured and underlined, and can be clicked. A target
/// has no white space in it.
class DorvoTextLink : public Text, public EventHandler {
public:
    static void describe(ClassOf<DorvoTextLink>& it);

    Color32 linkColor() const { return _linkColor; }
    void setLinkColor(Color32 color);
    /// Its listeners get the target.
    const Ref<ControlEvent>& onHrefClick() const { return onHrefClick_; }
    /// It isn't aligned by the shapes of its letters: for labels that stand side by side in one line.
    bool keepsBaseline = false;

    struct HrefInfo {
        std::size_t first, end;   // of its label, in 16-bit units of what is shown
        std::string name;         // its target
        std::vector<Rect> boxes;  // one for each line of its label, as of the last mesh
    };
    const std::vector<HrefInfo>& hrefs() const { return hrefs_; }

    void markVerticesDirty() override;
    /// Without links it leaves clicks to what it is in.
    bool handles(EventKind kind) const override { return kind == EventKind::click && !hrefs_.empty(); }
    void onPointerClick(PointerEventData& event) override;
    void onEnabled() override;
    void dropListeners() override;

protected:
    const std::string& shownText() const override { return outputText_; }
    void buildMesh(VertexList& mesh) override;

private:
    void readAnchors();
    std::vector<Rect> boxesOf(const HrefInfo& href) const;
    void addUnderlines(VertexList& mesh) const;

    Color32 _linkColor{0, 0, 255, 255};
    std::string outputText_;
    std::vector<HrefInfo> hrefs_;
    Ref<ControlEvent> onHrefClick_ = create<ControlEvent>();
};

}  // namespace dorvo
