#include "engine/drawing/Target.h"

#include <algorithm>
#include <set>
#include <span>

#include "engine/drawing/Material.h"
#include "engine/drawing/raster/Painter.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

/// A step's passes, placed on the target when they are first asked for.
class Figures {
public:
    const std::vector<Figure>& of(const Step& step) {
        if (!std::exchange(placed_, true)) World::guard("drawing", step.owner, [&] { place(step.item); });
        return figures_;
    }

private:
    void place(const DrawItem& item) {
        // A material whose shader wasn't found still shows its texture.
        const Ref<Shader>& shader = item.material->shader() ? item.material->shader() : Material::plain()->shader();
        for (const Shader::Pass& pass : shader->passes()) figures_.emplace_back(item, pass);
    }

    std::vector<Figure> figures_;
    bool placed_ = false;
};

PixelRect boundsOf(const Step& step, Figures& figures) {
    if (!step.item.mesh) return step.item.view;
    PixelRect bounds;
    for (const Figure& figure : figures.of(step)) bounds = bounds.with(figure.bounds);
    return bounds;
}

void takeDown(Painter& painter, const Step& step, Figures& figures) {
    if (step.item.mesh) {
        for (const Figure& figure : figures.of(step)) painter.draw(figure);
        return;
    }
    painter.clearDepth(step.item.view);
    if (step.background) painter.fill(step.item.view, *step.background);
}

/// For the depths, a canvas with all that stands on it is a sheet of paper that lies on those behind it, or what is
/// solid would hide what opens in front of its canvas. The pile is thinner than any distance, so that all else lies
/// before or behind the whole of it. Around 0, where floats are finest, there is room for each sheet's own depths.
/// What is solid comes flat, as deep as its canvas lies in the view. Answers the least of these depths; none when
/// nothing solid stands on any canvas.
std::optional<float> pileUp(std::span<Step> steps) {
    std::set<std::int32_t> solid;
    float pile = 1;
    for (const Step& step : steps)
        if (step.item.depthScale == 0) solid.insert(step.sheet), pile = std::min(pile, step.item.depthShift);
    if (solid.empty()) return std::nullopt;
    const std::vector<std::int32_t> sheets(solid.begin(), solid.end());
    for (Step& step : steps) {
        // All between two with something solid are one.
        const auto [from, to] = std::ranges::equal_range(sheets, step.sheet);
        const float above = float((from - sheets.begin()) + (to - sheets.begin()) - 1);
        DrawItem& item = step.item;
        item.depthScale = step.sheet ? Target::sheet / 4 : 0.5f;
        item.depthShift = (step.sheet ? -above * Target::sheet : Target::gap) - pile * item.depthScale;
    }
    return pile;
}

}  // namespace

Step Step::clearing(PixelRect view, std::optional<Color32> background) {
    Step step{{}, background};
    step.item.view = step.item.clip = view;
    return step;
}

Target::Shown::Shown(const Step& step) : step(step) {
    const DrawItem& item = step.item;
    if (item.mesh) mesh = item.mesh->version;
    if (item.material) material = item.material->version();
    if (item.texture) texture = item.texture->version();
    if (item.alphaTexture) alphaTexture = item.alphaTexture->version();
    if (item.lightmap) lightmap = item.lightmap->version();
}

bool Target::Shown::operator==(const Shown& other) const {
    const DrawItem &a = step.item, &b = other.step.item;
    // Two materials answer the same version when it is that of a texture which they share.
    return mesh == other.mesh && material == other.material && a.material == b.material && texture == other.texture &&
           alphaTexture == other.alphaTexture && step.background == other.step.background && a.toClip == b.toClip &&
           a.toWorld == b.toWorld && a.eye == b.eye && a.view == b.view && a.clip == b.clip && a.tint == b.tint &&
           a.onTop == b.onTop && a.depthScale == b.depthScale && a.depthShift == b.depthShift &&
           lightmap == other.lightmap && a.lightmapScaleOffset == b.lightmapScaleOffset;
}

/// The areas in which the picture isn't that of the last frame. A few of them stay apart, so that a clock at the top
/// and a cursor at the bottom don't cost all that lies between.
class Target::Changes {
public:
    std::vector<PixelRect> areas;

    void add(PixelRect area) {
        if (area.isEmpty()) return;
        for (std::size_t i = 0; i < areas.size(); ++i)
            if (!areas[i].inside(area).isEmpty() || areas.size() >= 8) {
                area = area.with(areas[i]);
                areas.erase(areas.begin() + i);
                return add(area);
            }
        areas.push_back(area);
    }
    bool touch(const PixelRect& rect) const {
        return std::ranges::any_of(areas, [&](const PixelRect& area) { return !area.inside(rect).isEmpty(); });
    }

    /// Steps that both frames begin or end with are passed over; of those between, each is compared with the one in its
    /// place. All of `now` get their bounds.
    void compare(const std::vector<Shown>& before, std::vector<Shown>& now, std::vector<Figures>& figures) {
        auto stays = [&](std::size_t from, std::size_t to) {
            if (before[from] != now[to]) return false;
            now[to].bounds = before[from].bounds;
            return true;
        };
        std::size_t first = 0, shorter = std::min(before.size(), now.size()), last = 0;
        while (first < shorter && stays(first, first)) ++first;
        while (last < shorter - first && stays(before.size() - 1 - last, now.size() - 1 - last)) ++last;
        for (std::size_t i = first; i < std::max(before.size(), now.size()) - last; ++i) {
            if (before.size() == now.size() && stays(i, i)) continue;
            if (i < before.size() - last) add(before[i].bounds);
            if (i < now.size() - last) add(now[i].bounds = boundsOf(now[i].step, figures[i]));
        }
    }
};

bool Target::clearsAll(const Step& step) const {
    return !step.item.mesh && step.item.view.covers(all()) && (step.background || channels() == Channels::none);
}

bool Target::show(std::vector<Step> steps) {
    auto forgetsDepths = [&](const Step& step) { return !step.item.mesh && step.item.view.covers(all()); };
    for (auto from = steps.begin(); from != steps.end();) {
        const auto to = std::find_if(from + 1, steps.end(), forgetsDepths);
        pile_ = pileUp({from, to});
        from = to;
    }

    // Whatever lies under the last full clearing is never seen. Without one they go over what is there, every time.
    auto clearing = std::find_if(steps.rbegin(), steps.rend(), [&](const Step& step) { return clearsAll(step); });
    bool anew = clearing != steps.rend();
    std::vector<Shown> now(anew ? clearing.base() - 1 : steps.begin(), steps.end());
    if (!anew) shown_.clear();
    std::vector<Figures> figures(now.size());
    Changes changes;
    changes.compare(shown_, now, figures);

    Painter painter(surface_);
    for (std::size_t i = 0; i < now.size(); ++i)
        if (changes.touch(now[i].bounds)) takeDown(painter, now[i].step, figures[i]);
    World::guard("drawing", nullptr, [&] { painter.paint(changes.areas); });
    if (anew) shown_ = std::move(now);
    return !changes.areas.empty();
}

void Target::draw(const DrawItem& item, const Shader::Pass& pass) {
    shown_.clear();
    Figure figure(item, pass);
    Painter painter(surface_);
    painter.draw(figure);
    painter.paint({figure.bounds});
}

void Target::clear(std::optional<Color32> color, bool depth) {
    shown_.clear();
    Painter painter(surface_);
    if (color) painter.fill(all(), *color);
    if (depth) painter.clearDepth(all());
    painter.paint({all()});
}

void Target::reset() {
    shown_.clear();
    surface_.depth = std::vector<float>();
}

}  // namespace dorvo
