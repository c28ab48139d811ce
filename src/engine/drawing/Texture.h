#pragma once
#include <string>

#include "engine/drawing/Picture.h"
#include "engine/object/Object.h"

namespace dorvo {

/// Something that can be laid over triangles.
class Texture : public Object {
public:
    static void describe(ClassOf<Texture>& it);

    const std::string& name() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    int width() const { return picture_.width(); }
    int height() const { return picture_.height(); }

    /// What lies beyond its edges.
    enum class Wrap { repeat, clamp };
    Wrap wrap() const { return wrap_; }
    void setWrap(Wrap wrap) { wrap_ = wrap, changed(); }
    enum class Filter { point, linear };
    Filter filter() const { return filter_; }
    void setFilter(Filter filter) { filter_ = filter, changed(); }

    /// Ends it: whoever still refers to it finds none.
    void destroy() { markDestroyed(); }

    const Picture& picture() const { return picture_; }
    /// The same at a half, a quarter, … of its size, for drawing it that small. Made when it is first asked for.
    const Picture& reduced(int halvings) const;
    /// Whether every pixel is opaque.
    bool isOpaque() const;
    /// Another number for each state of any texture: what was drawn with an old one is out of date.
    std::uint64_t version() const { return version_; }

    std::string toText() const override { return name_; }

protected:
    explicit Texture(Picture picture = {}) : picture_(std::move(picture)) { changed(); }
    void changed();

    Picture picture_;

private:
    std::string name_;
    Wrap wrap_ = Wrap::clamp;
    Filter filter_ = Filter::linear;
    std::uint64_t version_ = 0;
    // Worked out from the pixels when somebody asks, and dropped when they change.
    mutable std::optional<bool> opaque_;
    mutable std::vector<Picture> reduced_;
};

}  // namespace dorvo
