/*
 * Builds the mesh of an image: one rectangle, nine parts, tiles, or a bar or fan that shows a
 * share of it. Setters mark the vertices, and the layout too where the wanted size may change. The
 * sprite that is shown, which may be the state sprite, gives the textures and their coordinates,
 * while the sizes for the layout come from the image's own sprite. buildMesh first fits the
 * rectangle to the aspect if asked, then hands it on by type.
 */
#include "engine/ui/Image.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// Pixels of a sprite that make a design unit.
constexpr float pixelsPerUnit = 100;

/// Where a ray from a point in or on the unit square leaves it.
Vector2 leaveSquare(Vector2 from, float angle) {
    Vector2 direction(std::cos(angle), std::sin(angle));
    // More than the diagonal of about 1.41, so one of the sides below sets the distance. From the
    // middle at angle 0 it becomes 0.5, which leads to (1, 0.5).
    float distance = 2;
    for (int axis : {0, 1}) {
        // A direction almost along an axis never meets the sides across it; the threshold avoids
        // dividing by nearly 0.
        if (direction[axis] > 1e-5f) distance = std::min(distance, (1 - from[axis]) / direction[axis]);
        if (direction[axis] < -1e-5f) distance = std::min(distance, -from[axis] / direction[axis]);
    }
    // Rounding may end just outside, which would reach beyond the rectangle and its part of the
    // texture.
    return glm::clamp(from + direction * distance, Vector2(0), Vector2(1));
}

constexpr float quarter = 1.57079633f;

/// How a round filling turns: about which point of the unit square, from which angle, and how far in all.
struct Turn {
    Vector2 center;
    // Angles are in radians, 0 to the right and growing counterclockwise.
    float start;
    // Negative when it turns clockwise.
    float sweep;
};

// Expects an origin from 0 to 3, as it picks from the tables below. The starts in the branches
// hold for clockwise turns.
Turn turnOf(Image::Fill method, int origin, bool clockwise) {
    Turn turn;
    if (method == Image::Fill::radial90) {  // from a corner: bottom left, top left, top right, bottom right
        constexpr Vector2 corners[]{{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        turn = {corners[origin], quarter * (1 - origin), quarter};
    } else if (method == Image::Fill::radial180) {  // from an edge: bottom, left, top, right
        constexpr Vector2 edges[]{{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
        turn = {edges[origin], quarter * (2 - origin), 2 * quarter};
    } else {  // from the middle towards the bottom, right, top or left
        turn = {{0.5f, 0.5f}, quarter * (origin - 1), 4 * quarter};
    }
    if (clockwise)
        turn.sweep = -turn.sweep;
    else if (method != Image::Fill::radial360)
        turn.start -= turn.sweep;
    return turn;
}

}  // namespace

void Image::setSprite(const Ref<Sprite>& sprite) {
    if (sprite == sprite_) return;
    sprite_ = sprite;
    markAllDirty();
}
// Leaves the layout alone, since preferredSize asks the image's own sprite.
void Image::setStateSprite(const Ref<Sprite>& sprite) {
    if (sprite == stateSprite_) return;
    stateSprite_ = sprite;
    markVerticesDirty();
}
// Marks the layout too, because a sliced image wants another size than the rest.
void Image::setType(Type type) { type_ = type, markAllDirty(); }
void Image::setFillMethod(Fill method) { fillMethod_ = method, markVerticesDirty(); }
void Image::setFillOrigin(std::int32_t origin) { fillOrigin_ = origin, markVerticesDirty(); }
void Image::setFillClockwise(bool clockwise) { fillClockwise_ = clockwise, markVerticesDirty(); }
void Image::setFillAmount(float amount) {
    // Has to come before the clamp, which lets NaN through. Infinity is clamped to 1.
    if (std::isnan(amount)) return;
    amount = std::clamp(amount, 0.0f, 1.0f);
    if (amount == fillAmount_) return;
    fillAmount_ = amount;
    markVerticesDirty();
}
void Image::setPreservesAspect(bool preserves) { preservesAspect_ = preserves, markVerticesDirty(); }

Ref<Texture> Image::mainTexture() const {
    const Ref<Sprite>& sprite = shownSprite();
    return sprite && sprite->texture() ? Ref<Texture>(sprite->texture()) : MaskableGraphic::mainTexture();
}
Ref<Texture> Image::alphaTexture() const {
    return shownSprite() ? Ref<Texture>(shownSprite()->alphaTexture()) : nullptr;
}

float Image::preferredSize(int axis) const {
    if (!sprite_) return 0;
    // A sprite 50 pixels wide with 200 pixels per unit prefers 50 * 100 / 200 = 25.
    return (axis == 0 ? sprite_->rect().width : sprite_->rect().height) * pixelsPerUnit / sprite_->pixelsPerUnit();
}
WantedSize Image::wantedSize(int axis) const {
    if (type_ != Type::sliced || !sprite_ || sprite_->border() == Vector4(0)) return {0, preferredSize(axis)};
    // The border holds left, bottom, right and top, so axis + 2 is the opposite side. Borders of
    // 10 and 10 at 100 pixels per unit ask for 20.
    return {0, (sprite_->border()[axis] + sprite_->border()[axis + 2]) * pixelsPerUnit / sprite_->pixelsPerUnit()};
}
void Image::setNativeSize() {
    if (!sprite_) return;
    // With the anchors at one place the size delta is the whole size.
    rectTransform().setAnchorMax(rectTransform().anchorMin());
    rectTransform().setSizeDelta({preferredSize(0), preferredSize(1)});
}

void Image::buildMesh(VertexList& mesh) {
    const Ref<Sprite>& sprite = shownSprite();
    Rect rect = rectTransform().rect();
    Rect uv = sprite ? sprite->textureRect() : Rect{0, 0, 1, 1};
    if (preservesAspect_ && sprite && sprite->rect().width > 0 && sprite->rect().height > 0) {
        // The smaller ratio makes all of it fit: a 50 x 50 sprite in 200 x 100 is scaled by 2 to
        // 100 x 100.
        float scale = std::min(rect.width / sprite->rect().width, rect.height / sprite->rect().height);
        Vector2 size = Vector2(sprite->rect().width, sprite->rect().height) * scale;
        Vector2 pivot = rectTransform().pivot();
        // The pivot shares out the room that is left: of 100 spare units, a pivot of 0.5 puts 50
        // before the picture.
        rect = {rect.x + (rect.width - size.x) * pivot.x, rect.y + (rect.height - size.y) * pivot.y, size.x, size.y};
    }
    // A full one needs no cutting and is drawn as a plain rectangle, like a sliced one without
    // borders.
    if (type_ == Type::filled && fillAmount_ < 1)
        buildFilled(mesh, rect, uv);
    else if (type_ == Type::sliced && sprite && sprite->border() != Vector4(0))
        buildSliced(mesh, rect, uv);
    else if (type_ == Type::tiled && sprite)
        buildTiled(mesh, rect, uv);
    else
        mesh.addRect(rect, color(), uv);
}

void Image::buildFilled(VertexList& mesh, Rect rect, Rect uv) {
    if (fillAmount_ <= 0) return;
    if (fillMethod_ == Fill::horizontal || fillMethod_ == Fill::vertical) {
        // The rectangle and its texture part are cut alike, so the picture is cropped and not
        // squeezed.
        for (Rect* part : {&rect, &uv}) {
            float& start = fillMethod_ == Fill::horizontal ? part->x : part->y;
            float& size = fillMethod_ == Fill::horizontal ? part->width : part->height;
            // Must come before the size shrinks: at 0.25 of a width of 200 the start moves by 150,
            // then 50 remain.
            if (fillOrigin_ == 1) start += size * (1 - fillAmount_);
            size *= fillAmount_;
        }
        return mesh.addRect(rect, color(), uv);
    }
    // A fan of triangles from the turning point to the edge, with a corner wherever the edge has one.
    Turn turn = turnOf(fillMethod_, fillOrigin_ & 3, fillClockwise_);
    float sweep = turn.sweep * fillAmount_;
    // Measured from the start in the direction of the turn, so they are positive either way.
    std::vector<float> angles{0, std::abs(sweep)};
    for (Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
        Vector2 away = corner - turn.center;
        // The turning point itself lies in no direction.
        if (away == Vector2(0)) continue;
        float angle = (std::atan2(away.y, away.x) - turn.start) * (sweep < 0 ? -1 : 1);
        // Two whole turns are added first, because fmod keeps the sign of a negative angle.
        angle = std::fmod(angle + 8 * quarter, 4 * quarter);
        // Only corners strictly between the two ends, which are in the list already. Half a circle
        // clockwise from the bottom gets 0, 45, 135 and 180 degrees: three triangles that cover
        // the left half.
        if (angle > 0 && angle < std::abs(sweep)) angles.push_back(angle);
    }
    std::sort(angles.begin(), angles.end());
    // Takes a point of the unit square to the same place in the rectangle and in the texture, and
    // answers the number of its vertex.
    auto corner = [&](Vector2 at) {
        return mesh.add({{rect.x + at.x * rect.width, rect.y + at.y * rect.height, 0},
                         color(),
                         {uv.x + at.x * uv.width, uv.y + at.y * uv.height}});
    };
    std::uint32_t center = corner(turn.center), last = 0;
    for (std::size_t i = 0; i < angles.size(); ++i) {
        std::uint32_t next = corner(leaveSquare(turn.center, turn.start + (sweep < 0 ? -angles[i] : angles[i])));
        if (i > 0) mesh.addTriangle(center, last, next);
        last = next;
    }
}

void Image::buildSliced(VertexList& mesh, Rect rect, Rect uv) {
    const Ref<Sprite>& sprite = shownSprite();
    const Vector4& border = sprite->border();
    float scale = pixelsPerUnit / sprite->pixelsPerUnit();
    // Where the four lines between the nine parts run; too narrow a rectangle squeezes its borders.
    auto lines = [](float start, float size, float low, float high, float scale) {
        // Borders of 30 and 30 at scale 1 in a width of 40 shrink by 40 / 60 to 20 each, and the
        // lines stand at 0, 20, 20 and 40.
        float squeezed = std::min(scale, low + high > 0 ? size / (low + high) : scale);
        return std::array<float, 4>{start, start + low * squeezed, start + size - high * squeezed, start + size};
    };
    std::array<float, 4> x = lines(rect.x, rect.width, border.x, border.z, scale);
    std::array<float, 4> y = lines(rect.y, rect.height, border.y, border.w, scale);
    // Texture size per pixel of the sprite, which turns borders into texture coordinates. Those
    // need no further scale, hence the 1 below.
    float across = uv.width / sprite->rect().width, up = uv.height / sprite->rect().height;
    std::array<float, 4> u = lines(uv.x, uv.width, border.x * across, border.z * across, 1);
    std::array<float, 4> v = lines(uv.y, uv.height, border.y * up, border.w * up, 1);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect part{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            // Leaves out borders of 0 and a middle that was squeezed away.
            if (part.width <= 0 || part.height <= 0) continue;
            mesh.addRect(part, color(), {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]});
        }
}

void Image::buildTiled(VertexList& mesh, Rect rect, Rect uv) {
    Vector2 tile(preferredSize(0), preferredSize(1));
    constexpr float most = 100;  // in each direction; more would only be noise
    // Enlarges tiles that are too small: in a width of 1000 a tile of 4 becomes 10.
    tile = glm::max(tile, Vector2(rect.width, rect.height) / most);
    // Without a size the loops below would not advance.
    if (tile.x <= 0 || tile.y <= 0) return;
    for (float y = 0; y < rect.height; y += tile.y)
        for (float x = 0; x < rect.width; x += tile.x) {
            // The last tile is cut off, and its texture with it: tiles of 100 in a width of 250
            // end with one of 50 that shows half the picture.
            Vector2 size(std::min(tile.x, rect.width - x), std::min(tile.y, rect.height - y));
            mesh.addRect({rect.x + x, rect.y + y, size.x, size.y}, color(),
                         {uv.x, uv.y, uv.width * size.x / tile.x, uv.height * size.y / tile.y});
        }
}

void Image::describe(ClassOf<Image>& it) {
    it.extends<MaskableGraphic>();
    it.field("sprite", &Image::sprite, &Image::setSprite);
    it.field("type", &Image::type, &Image::setType);
    it.field("fillMethod", &Image::fillMethod, &Image::setFillMethod);
    it.field("fillOrigin", &Image::fillOrigin, &Image::setFillOrigin);
    it.field("fillClockwise", &Image::fillClockwise, &Image::setFillClockwise);
    it.field("fillAmount", &Image::fillAmount, &Image::setFillAmount);
    it.field("preserveAspect", &Image::preservesAspect, &Image::setPreservesAspect);
    it.takeAnyNumber({"fillAmount"});  // none of none
}
DORVO_CLASS(Image);

}  // namespace dorvo
