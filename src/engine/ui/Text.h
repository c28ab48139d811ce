#pragma once
#include <string>

#include "engine/text/TextGenerator.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/layout/LayoutItem.h"

namespace dorvo {

/// Shows a text. Its preferred sizes are right at once after any change.
class Text : public MaskableGraphic, public LayoutItem {
public:
    Text();
    static void describe(ClassOf<Text>& it);

    const std::string& text() const { return text_; }
    void setText(const std::string& text);
    /// May be none: then nothing is shown, and everything measures 0.
    const Ref<Font>& font() const { return settings_.font; }
    void setFont(const Ref<Font>& font);
    int fontSize() const { return settings_.size; }
    void setFontSize(int size);
    FontStyle fontStyle() const { return settings_.style; }
    void setFontStyle(FontStyle style);
    TextAnchor alignment() const { return settings_.anchor; }
    void setAlignment(TextAnchor anchor);
    float lineSpacing() const { return settings_.lineSpacing; }
    void setLineSpacing(float spacing);
    HorizontalOverflow horizontalOverflow() const { return settings_.horizontal; }
    void setHorizontalOverflow(HorizontalOverflow overflow);
    VerticalOverflow verticalOverflow() const { return settings_.vertical; }
    void setVerticalOverflow(VerticalOverflow overflow);
    bool hasRichText() const { return settings_.richText; }
    void setRichText(bool rich);
    bool isBestFit() const { return settings_.bestFit; }
    void setBestFit(bool fit);
    int bestFitMinimum() const { return settings_.minimumSize; }
    void setBestFitMinimum(int size);
    int bestFitMaximum() const { return settings_.maximumSize; }
    void setBestFitMaximum(int size);

    bool isAlignedByGeometry() const { return settings_.byGeometry; }
    void setAlignedByGeometry(bool aligned);

    float preferredWidth() const { return measured(0); }
    float preferredHeight() const { return measured(1); }

    /// What a generator needs to set a text as this component does, in a room of this size.
    TextSettings generationSettings(Vector2 extents) const;
    /// The text as it was set for the last mesh.
    const TextGenerator& generator() const { return generator_; }

    Ref<Texture> mainTexture() const override;
    WantedSize wantedSize(int axis) const override { return {0, axis == 0 ? preferredWidth() : preferredHeight()}; }

protected:
    /// What is set: the text itself, unless a subclass makes another of it.
    virtual const std::string& shownText() const { return text_; }
    void buildMesh(VertexList& mesh) override;
    bool isOutdated() const override { return generator_.isOutdated(); }
    std::optional<Rect> reach() const override;

private:
    template <class T>
    void change(T& place, const T& value);
    float measured(int axis) const;

    std::string text_;
    TextSettings settings_;
    TextGenerator generator_;
    struct Measure {
        std::string text;
        TextSettings settings;
        float size = 0;
    };
    mutable Measure measures_[2];  // the last ones: layouts ask again and again
};

}  // namespace dorvo
