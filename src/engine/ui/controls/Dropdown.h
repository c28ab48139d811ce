#pragma once
#include <string>
#include <vector>

#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/controls/Selectable.h"

namespace dorvo {

class RectTransform;
class Text;
class Toggle;

/// Shows one of several texts, and all of them in a list when it is tapped.
class Dropdown : public Selectable {
public:
    static void describe(ClassOf<Dropdown>& it);

    const std::vector<std::string>& options() const { return options_; }
    void setOptions(const std::vector<std::string>& options);
    void addOption(const std::string& option);
    void clearOptions() { setOptions({}); }

    /// The chosen one, counted from 0; the nearest one there is.
    std::int32_t value() const { return value_; }
    void setValue(std::int32_t value);
    /// Tells nobody.
    void setValueQuietly(std::int32_t value);
    ControlEvent& onValueChanged() const { return *onValueChanged_; }

    /// Shows the chosen text.
    const Ref<Text>& caption() const { return caption_; }
    void setCaption(const Ref<Text>& caption);
    /// The list as it looks, hidden until it is needed. Its first toggle is the model of a line, and the text below
    /// that takes the option; the toggle's parent grows with the number of lines.
    Ref<RectTransform> list;

    void open();
    void close();
    bool isOpen() const { return static_cast<bool>(shownList_); }

    bool handles(EventKind kind) const override;
    void onPointerClick(PointerEventData& event) override { isOpen() ? close() : open(); }
    void onSubmit(BaseEventData& event) override { open(); }
    void onDisabled() override;
    void dropListeners() override { onValueChanged_->clear(); }

private:
    void fill(const Ref<Toggle>& model);
    void keepOnScreen();

    std::vector<std::string> options_;
    std::int32_t value_ = 0;
    Ref<Text> caption_;
    Ref<ControlEvent> onValueChanged_ = create<ControlEvent>();
    Ref<SceneObject> shownList_, curtain_;
};

}  // namespace dorvo
