#pragma once
#include "engine/scene/SceneObject.h"

namespace dorvo {

class DorvoBehaviour;

/// What the parts of a widget have in common, whatever their class.
class WidgetPartBase {
public:
    WidgetPartBase(const WidgetPartBase&) = delete;
    WidgetPartBase& operator=(const WidgetPartBase&) = delete;

protected:
    WidgetPartBase(DorvoBehaviour* widget, const char* path);
    ~WidgetPartBase() = default;
    void setUpWidget() const;
    /// The object at its path; none when there is none, or the widget is gone.
    Ref<SceneObject> place() const;

private:
    friend class DorvoBehaviour;
    virtual void letGo() = 0;

    DorvoBehaviour& widget_;
    const char* path_;
    WidgetPartBase* next_;  // of the same widget
};

/// A component or scene object that a widget is made of, found when it is first needed. Declare it private, and reach
/// it by calling it:
///
///     WidgetPart<Text> label{this, "Top/Label"};  // below the widget; inactive ones are found too
///     WidgetPart<Image> image{this};              // on the widget's own object
///
///     void DorvoButton::setLabel(const std::string& text) { label()->setText(text); }
///
/// Each call first runs the widget's late creation step (`myAwake`) where that hasn't run yet, so an operation is right
/// before the first frame and while the widget is hidden. The answer is none while there is no such part. The widget
/// lets go of its parts at its end.
template <class T>
class WidgetPart final : WidgetPartBase {
public:
    explicit WidgetPart(DorvoBehaviour* widget, const char* path = "") : WidgetPartBase(widget, path) {}

    const Ref<T>& operator()() const {
        setUpWidget();
        if (!part_) part_ = find();
        return part_;
    }
    /// Takes this one instead of looking for it.
    WidgetPart& operator=(const Ref<T>& part) {
        part_ = part;
        return *this;
    }
    /// What was given or found so far. Nothing is set up or looked for.
    const Ref<T>& known() const { return part_; }

private:
    void letGo() override { part_ = nullptr; }
    Ref<T> find() const {
        Ref<SceneObject> object = place();
        if constexpr (std::is_same_v<T, SceneObject>)
            return object;
        else
            return object ? Ref<T>(object->get<T>()) : nullptr;
    }

    mutable Ref<T> part_;
};

/// `it.field("label", &DorvoButton::label)` lets templates name a part. Reading it so sets nothing up: templates are
/// read when they are copied, and they never wake.
template <class T>
struct Convert<WidgetPart<T>> : Convert<Ref<T>> {
    static void write(Call& call, const WidgetPart<T>& part) { call.answerObject(part.known().object()); }
};

}  // namespace dorvo
