#pragma once
#include "engine/ui/Graphic.h"

namespace dorvo {

class Text;

/// The caret and the marked part of a text, drawn over it. Positions count 16-bit units of what the text shows.
class TextCaret : public MaskableGraphic {
public:
    static void describe(ClassOf<TextCaret>& it);
    /// Over a text, as a child of its object.
    static Ref<TextCaret> over(const Ref<Text>& text);

    /// Marks what lies between; without anything between, a line shows where the next character goes.
    void place(int from, int to);
    /// Where the position nearest to a point in the text's coordinates is.
    int positionAt(Vector2 point) const;
    /// The caret at a position: its width is 0.
    Rect caretAt(int position) const;
    /// Where the pen stands before each unit of a text in one line, and behind the last.
    static std::vector<float> pens(std::u16string_view units, const Text& look, float start = 0);

protected:
    void buildMesh(VertexList& mesh) override;

private:
    struct Line {
        int start;
        std::vector<float> pens;  // where the pen stands before each unit, and behind the last
        float top, height;
    };
    std::vector<Line> lines() const;

    Ref<Text> text_;
    int from_ = 0, to_ = 0;
};

}  // namespace dorvo
