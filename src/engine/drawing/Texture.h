#pragma once
#include "engine/assets/Asset.h"
#include "engine/drawing/Picture.h"

namespace dorvo {

/// Something that can be laid over triangles.
class Texture : public Asset {
public:
    static void describe(ClassOf<Texture>& it);

    virtual int width() const { return picture_.width(); }
    virtual int height() const { return picture_.height(); }

    /// What lies beyond its edges.
    enum class Wrap { repeat, clamp };
    Wrap wrap() const { return wrap_; }
    void setWrap(Wrap wrap) { wrap_ = wrap, changed(); }
    /// `trilinear` is drawn like `linear`, from the one size that fits best.
    enum class Filter { point, linear, trilinear };
    Filter filter() const { return filter_; }
    void setFilter(Filter filter) { filter_ = filter, changed(); }
    /// Only remembered.
    int anisotropy = 1;

    const Picture& picture() const { return picture_; }
    /// The same at a half, a quarter, … of its size, for drawing it that small. Made when it is first asked for.
    const Picture& reduced(int halvings) const;
    /// What changes in every frame is always drawn from its full size.
    virtual bool isReducible() const { return true; }
    /// Another number for each state of any texture: what was drawn with an old one is out of date.
    std::uint64_t version() const { return version_; }

protected:
    explicit Texture(Picture picture = {}) : picture_(std::move(picture)) { changed(); }
    void changed();
    /// Pixels were added where nobody has drawn from yet: what was drawn stays right.
    void extended(int left, int bottom, int width, int height);

    Picture picture_;

private:
    Wrap wrap_ = Wrap::clamp;
    Filter filter_ = Filter::linear;
    std::uint64_t version_ = 0;
    mutable std::vector<Picture> reduced_;
};

}  // namespace dorvo
