/*
 * Paints the pictures for her face, its make-up, the stickers and the dissolving. Most are filled
 * from shapes, functions that are negative inside and positive outside, which a sheet turns into
 * soft-edged paint; a later fill covers an earlier one, so the order of the calls is the order of
 * the layers. Faces are drawn in the same coordinates as the skull, whose texture positions use
 * the same `faceSide` and `faceBottom`, so features land at the heights given here.
 */
#include "Face.h"

#include "Parts.h"

namespace dorvo::girl {
namespace {

/// How far a point lies outside of a shape.
using Shape = std::function<float(Vector2)>;

Shape oval(Vector2 center, Vector2 radii) {
    // Not the true distance, but no more than it outside the oval, which the leaps in `fill` need.
    // With radii 0.036 and 0.02, a point 0.072 aside gives 0.02, though the rim is 0.036 away.
    return [=](Vector2 at) { return (glm::length((at - center) / radii) - 1) * std::min(radii.x, radii.y); };
}
Shape both(const Shape& one, const Shape& other) {
    // The larger value wins, so a point is inside only where both shapes hold it.
    return [=](Vector2 at) { return std::max(one(at), other(at)); };
}
/// A brush's way through points of {x, y, radius}.
Shape stroke(const std::vector<Vector3>& points) {
    std::vector<Vector4> given, dabs;
    for (Vector3 point : points) given.emplace_back(point, 0);
    const Path path = through(given);
    for (int i = 0; i <= 16; ++i) dabs.push_back(path(i / 16.0f));
    return [dabs](Vector2 at) {
        float nearest = 1;
        for (std::size_t i = 1; i < dabs.size(); ++i) {
            const Vector2 from = dabs[i - 1], way = Vector2(dabs[i]) - from;
            // The nearest place on this piece of the way, kept between its ends; the radius is
            // blended at the same place. Two neighbouring dabs must not coincide, as their squared
            // distance is the divisor.
            const float part = std::clamp(glm::dot(at - from, way) / glm::dot(way, way), 0.0f, 1.0f);
            nearest =
                std::min(nearest, glm::distance(at, from + way * part) - std::lerp(dabs[i - 1].z, dabs[i].z, part));
        }
        return nearest;
    };
}

/// A square picture in the coordinates of what it lies on.
class Sheet {
public:
    Sheet(int pixels, Vector2 corner, float side, Color32 color)
        : picture(pixels, pixels, color), corner_(corner), pixel_(side / pixels) {}

    void fill(const Shape& shape, const Paint& paint, float blur = 0) {
        const float rim = pixel_ * 0.7f + blur;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                const Vector2 at = corner_ + Vector2(x + 0.5f, y + 0.5f) * pixel_;
                const float outside = shape(at);
                // Leaps half of the free distance and then the loop's own step: 10 pixels beyond
                // the rim, x moves on by 6. The half leaves room for shapes that are up to twice
                // as steep as a distance; a steeper one could be leapt over.
                if (outside >= rim)
                    x += int((outside - rim) / pixel_ / 2);  // nothing of it is that near
                else
                    picture.at(x, y) = mixed(picture.at(x, y), paint.at({at, 0}), eased(rim, -rim, outside));
            }
    }
    // The shape is given for positive x and mirrored for the other side. The paint still gets the
    // real point, not the mirrored one.
    void fillPair(const Shape& right, const Paint& paint, float blur = 0) {
        for (float side : {-1.0f, 1.0f}) fill([&](Vector2 at) { return right({at.x * side, at.y}); }, paint, blur);
    }

    Picture picture;

private:
    Vector2 corner_;
    float pixel_;
};

Sheet faceSheet(int pixels, Color32 color) { return {pixels, {-faceSide / 2, faceBottom}, faceSide, color}; }

constexpr Color32 lashes = rgb(0x4d2a45), lips = rgb(0xd9707c);
const Vector2 eye(0.092f, 1.298f), cheek(0.125f, 1.235f);

void openEyes(Sheet& sheet) {
    const Shape socket = oval(eye, {0.049f, 0.05f}),
                iris = both(socket, oval(eye + Vector2(-0.003f, -0.001f), {0.038f, 0.05f}));
    sheet.fillPair(socket, [](Vector3 at) { return mixed(white, rgb(0xdcd2ee), eased(1.315f, 1.345f, at.y)); });
    sheet.fillPair(iris, rgb(0x53307e));
    // Adding to a distance shrinks the shape, so a dark ring 0.0035 wide remains of the fill
    // before.
    sheet.fillPair([&](Vector2 at) { return iris(at) + 0.0035f; },
                   [](Vector3 at) { return mixed(rgb(0xd9a8f7), rgb(0x5a3596), eased(1.25f, 1.32f, at.y)); });
    sheet.fillPair(oval(eye + Vector2(-0.003f, 0.004f), {0.018f, 0.025f}), rgb(0x3a2060), 0.001f);
    sheet.fillPair(oval(eye + Vector2(-0.003f, -0.033f), {0.018f, 0.008f}), rgb(0xf7dcff), 0.005f);
    for (float side : {-1.0f, 1.0f}) {  // both see the same light
        const Vector2 middle(side * (eye.x - 0.003f), eye.y);
        sheet.fill(oval(middle + Vector2(-0.014f, 0.019f), {0.0135f, 0.0145f}), white);
        sheet.fill(oval(middle + Vector2(0.018f, -0.017f), {0.006f, 0.006f}), white);
    }
    sheet.fillPair(stroke({{0.044f, 1.318f, 0.001f},
                           {0.064f, 1.342f, 0.005f},
                           {0.098f, 1.349f, 0.007f},
                           {0.13f, 1.334f, 0.0075f},
                           {0.146f, 1.304f, 0.002f}}),
                   lashes);
    sheet.fillPair(stroke({{0.128f, 1.334f, 0.005f}, {0.145f, 1.331f, 0.004f}, {0.159f, 1.338f, 0.0005f}}), lashes);
    sheet.fillPair(stroke({{0.118f, 1.342f, 0.004f}, {0.133f, 1.346f, 0.003f}, {0.143f, 1.356f, 0.0005f}}), lashes);
    sheet.fillPair(stroke({{0.078f, 1.248f, 0.0003f}, {0.1f, 1.248f, 0.0013f}, {0.121f, 1.257f, 0.0003f}}),
                   rgb(0xb87c88));
}

/// The lids are bent up or down.
void shutEyes(Sheet& sheet, float bend) {
    // The ends stay put while the middle moves by the whole bend: to 1.313 for a laugh with 0.026,
    // to 1.273 for a blink with -0.014. The lashes take a fraction of it, to stay on the lid.
    sheet.fillPair(stroke({{0.048f, 1.284f, 0.002f},
                           {0.07f, 1.286f + bend * 0.8f, 0.005f},
                           {0.094f, 1.287f + bend, 0.006f},
                           {0.118f, 1.287f + bend * 0.75f, 0.0055f},
                           {0.142f, 1.286f, 0.003f}}),
                   lashes);
    sheet.fillPair(stroke({{0.134f, 1.287f + bend * 0.3f, 0.004f},
                           {0.146f, 1.289f + bend * 0.2f, 0.003f},
                           {0.157f, 1.296f, 0.0005f}}),
                   lashes);
}

/// Wider for a laugh.
Shape openMouth(float size) {
    // An oval cut off above a curve that runs at 1.213 in the middle and rises to the sides, so
    // the corners point up. The size changes the oval alone; the cut stays where it is.
    return both(oval({0, 1.218f}, Vector2(0.021f, 0.022f) * size),
                [](Vector2 at) { return at.y - 1.213f - at.x * at.x * 6; });
}

}  // namespace

Picture facePicture(Mood mood) {
    Sheet sheet = faceSheet(512, skinColor);
    sheet.fill([](Vector2 at) { return 1.385f - at.y; }, rgb(0xf8cdbf), 0.03f);  // under the fringe
    sheet.fillPair(oval(cheek, {0.036f, 0.02f}), rgb(0xffc4bd), 0.018f);
    mood == Mood::awake ? openEyes(sheet) : shutEyes(sheet, mood == Mood::laughing ? 0.026f : -0.014f);
    sheet.fillPair(stroke({{0.058f, 1.381f, 0.001f}, {0.095f, 1.389f, 0.0026f}, {0.132f, 1.379f, 0.0006f}}),
                   rgb(0xb9808a));
    sheet.fill(oval({0, 1.248f}, {0.004f, 0.003f}), rgb(0xeeab9e), 0.001f);
    const Shape open = openMouth(mood == Mood::laughing ? 1.45f : 1);
    // The mouth grown by 0.0016 goes first; the next fill leaves just its rim visible as lips.
    sheet.fill([&](Vector2 at) { return open(at) - 0.0016f; }, lips);
    sheet.fill(open, [](Vector3 at) { return mixed(rgb(0xffa8ac), rgb(0xe06c7c), eased(1.197f, 1.212f, at.y)); });
    return sheet.picture;
}

Picture makeUpRegions() {
    // Half the pixels of the face picture but the same square, so the regions lie over the
    // features at the same texture positions.
    Sheet sheet = faceSheet(256, rgb(0));
    sheet.fillPair(stroke({{0.062f, 1.358f, 0.004f}, {0.1f, 1.364f, 0.009f}, {0.14f, 1.348f, 0.011f}}), rgb(0x0000ff),
                   0.008f);
    sheet.fillPair(oval(cheek - Vector2(0, 0.004f), {0.036f, 0.024f}), rgb(0x00ff00), 0.016f);
    sheet.fill([open = openMouth(1)](Vector2 at) { return open(at) - 0.002f; }, rgb(0xff0000));
    return sheet.picture;
}

Picture starDust() {
    constexpr int pixels = 512, inRow = 20;
    auto toStar = [](Vector2 at, int column, int row) {
        // A number between -1 and 1 that depends on the star alone, so that pixels around it agree
        // on where it is and how it is turned.
        const float chance = std::sin(float(column * 37 + row * 101) * 12.9898f);
        const Vector2 away = at - Vector2(column + row % 2 * 0.5f + chance * 0.15f, row + chance * chance * 0.2f);
        // 1.2566 is a fifth of a turn, so this is the angle to the nearest of five rays, at most
        // 0.628. Along a ray the value grows with the distance, halfway between two rays about 2.2
        // times as fast, which gives the star its points.
        const float toRay = std::abs(std::remainder(std::atan2(away.x, away.y) + chance, 1.2566f));
        return glm::length(away) * (std::cos(toRay) + 2.4f * std::sin(toRay)) + chance * 0.1f;
    };
    Picture picture(pixels, pixels);
    for (int y = 0; y < pixels; ++y)
        for (int x = 0; x < pixels; ++x) {
            const Vector2 at = Vector2(x, y) * float(inRow) / float(pixels);
            float nearest = 9;
            for (int row = int(at.y) - 1; row <= int(at.y) + 1; ++row)
                for (int column = int(at.x) - 1; column <= int(at.x) + 1; ++column)
                    nearest = std::min(nearest, toStar(at, column, row));
            // Her head goes a little before her feet.
            const float late = 0.5f + 0.5f * std::cos((float(y) / pixels - 0.15f) * 6.2831853f);
            // A star's middle has 183 where `late` is 0, and is capped at 255 where it is 1. The
            // lower limit keeps gray at 5 or more.
            const int gray = int(std::clamp(0.72f - nearest * 0.55f + late * 0.36f, 0.02f, 1.0f) * 255);
            picture.at(x, y) = {gray, gray, gray};
        }
    return picture;
}

Picture stickerPicture(Sticker sticker) {
    // Clear, yet white: soft edges change in opacity and don't darken.
    Sheet sheet(128, Vector2(-1), 2, {255, 255, 255, 0});
    if (sticker == Sticker::dot) sheet.fill(oval({0, 0}, {0.42f, 0.42f}), white);
    if (sticker == Sticker::heart)
        sheet.fillPair(stroke({{0.19f, 0.1f, 0.23f}, {0.11f, -0.14f, 0.15f}, {0, -0.38f, 0.03f}}), white);
    if (sticker == Sticker::star)
        for (int ray = 0; ray < 5; ++ray) {
            // The tips are lowered by 0.06 like the middle, so a change to one must be made to the
            // other.
            const Vector2 tip = Vector2(std::sin(ray * 1.2566f), std::cos(ray * 1.2566f)) * 0.42f - Vector2(0, 0.06f);
            sheet.fill(stroke({{0, -0.06f, 0.2f}, {tip, 0.03f}}), white);
        }
    return sheet.picture;
}

}  // namespace dorvo::girl
