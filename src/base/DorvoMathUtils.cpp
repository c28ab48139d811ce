/*
 * Gives scripts a set of helpers for vectors, angles, random draws, number texts, sorted
 * dictionaries and scene lookups. The functions keep no state of their own; what varies comes from
 * the random source, the device position in GameMain, the screen and the scene. Several answer a
 * zero vector when there is nothing to work on, so a caller can't tell that from a real zero.
 * Scripts enter through describe, where overloaded names are either spelled out by signature or
 * replaced by one function that takes plain numbers.
 */
#include "base/DorvoMathUtils.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <numbers>

#include "app/GameMain.h"
#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "scene/DorvoCameraUtils.h"
#include "ui/DorvoComponent.h"

namespace dorvo {
namespace {

// Used by sin and cos below in place of the exact constant, so their results are slightly off: the
// sine of 180 degrees comes out near 0.0016 and not at zero. The conversions between degrees and
// radians use the exact value.
constexpr double roughPi = 3.14f;

std::string twoDecimals(double number) {
    // The largest double has 309 digits before the point; with sign, point and two decimals that
    // makes 313 characters, so the buffer can't run out. to_chars ignores the locale and writes no
    // terminator, hence the end pointer.
    char digits[400];
    return {digits, std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed, 2).ptr};
}

template <class T>
T parsed(std::string_view text) {
    std::optional<T> number = text::to<T>(text);
    if (!number) throw ArgumentError("'" + std::string(text) + "' isn't a number");
    return *number;
}

bool isWhole(double number) { return number == std::trunc(number); }

/// Scripts have one kind of number: whole ones get the whole form.
Value randomFromScript(double min, double max) {
    // The values decide, not how they were written: 0 and 1 go to the whole form, 0.5 and 1 to the
    // fractional one.
    if (isWhole(min) && isWhole(max)) return DorvoMathUtils::Random(Value(min).int32(), Value(max).int32());
    return DorvoMathUtils::Random(static_cast<float>(min), static_cast<float>(max));
}

}  // namespace

Vector3 DorvoMathUtils::plusVector(Vector3 vector) { return glm::abs(vector); }
// Subtracting from zero leaves a zero component at plus zero. A plain negation would make it minus
// zero, which vector3tostr would print as \"-0.00\".
Vector3 DorvoMathUtils::oppositeVector(Vector3 vector) { return Vector3(0) - vector; }
float DorvoMathUtils::getPositiveFloat(float number) { return std::abs(number); }
Quaternion DorvoMathUtils::Vector3ToQuaternion(Vector3 angles) { return fromEulerAngles(angles); }
// The direction runs from b to a, so swapping the arguments turns the view around.
Quaternion DorvoMathUtils::getAngle(Vector3 a, Vector3 b) { return lookRotation(a - b); }

Vector3 DorvoMathUtils::getVector2(Vector3 point, Vector3 angles, Vector3 offset) {
    // The offset is turned by the angles first and then added, so it is measured along the turned
    // axes.
    return point + fromEulerAngles(angles) * offset;
}

Vector3 DorvoMathUtils::GetBetweenPoint(Vector3 start, Vector3 end, float distance) {
    // Equal points have no direction, and normalizing a zero vector would give NaN. The distance
    // isn't limited to the end: a larger one goes past it, a negative one backwards from the
    // start.
    return start == end ? start : start + glm::normalize(end - start) * distance;
}

Vector3 DorvoMathUtils::GetCenterPoint(Vector3 a, Vector3 b) { return a + (b - a) * 0.5f; }

// The middle between the points with the smallest and the largest x, not an average. For (0,0,0),
// (1,9,0) and (4,2,0) it is (2,1,0), and the second point has no influence.
Vector3 DorvoMathUtils::GetCenterPoints(const std::vector<Vector3>& points) {
    if (points.empty()) return Vector3(0);
    auto isLeft = [](Vector3 a, Vector3 b) { return a.x < b.x; };
    Vector3 leftmost = *std::min_element(points.begin(), points.end(), isLeft);
    return GetCenterPoint(leftmost, *std::max_element(points.begin(), points.end(), isLeft));
}

Vector3 DorvoMathUtils::getNestVector3(const std::vector<Vector3>& points, Vector3 point) {
    // Of equally near points the first wins. With no points the search returns the end, which must
    // not be read.
    auto nearest = std::min_element(points.begin(), points.end(), [&](Vector3 a, Vector3 b) {
        return glm::distance(a, point) < glm::distance(b, point);
    });
    return nearest == points.end() ? Vector3(0) : *nearest;
}

float DorvoMathUtils::Axis2Angle(Vector2 axis, bool inDegree) {
    // With x as the first argument the angle starts at the y axis and grows towards x: (0,1) gives
    // 0 and (1,0) gives 90 degrees.
    return std::atan2(axis.x, axis.y) * (inDegree ? 57.29578f : 1);
}

// The point lies on the edge of the circle, not inside it, and keeps the height of the centre.
Vector3 DorvoMathUtils::RandomCircle(Vector3 center, float radius) {
    float angle = dorvo::Random::unit() * 360 * 0.017453292f;
    return center + Vector3(std::sin(angle) * radius, 0, std::cos(angle) * radius);
}

bool DorvoMathUtils::EqualsVector3(Vector3 vector) { return vector == Vector3(0); }
bool DorvoMathUtils::EqualsVector3(Vector3 a, Vector3 b) { return a == b; }
bool DorvoMathUtils::EqualsVector3(Vector3 a, Vector3 b, float distance) {
    // Exact equality is tested first, so a distance of zero or less still accepts identical
    // vectors and nothing else.
    return a == b || (distance > 0 && glm::distance(a, b) <= distance);
}
bool DorvoMathUtils::EqualsVector2(Vector2 vector) { return vector == Vector2(0); }
// The constructor takes w first, so this is the rotation that turns nothing.
bool DorvoMathUtils::EqualsQuaternion(Quaternion rotation) { return rotation == Quaternion(1, 0, 0, 0); }

// Two decimals are kept, so a vector read back by strtoVector3 may differ from the original in the
// later digits.
std::string DorvoMathUtils::vector3tostr(Vector3 vector) {
    return twoDecimals(vector.x) + "," + twoDecimals(vector.y) + "," + twoDecimals(vector.z);
}

Vector3 DorvoMathUtils::strtoVector3(const std::string& text) {
    std::vector<std::string> parts = text::split(text, ",");
    // Parts after the third are ignored; fewer than three are an error.
    if (parts.size() < 3) throw ArgumentError("'" + text + "' isn't three numbers");
    return {parsed<float>(parts[0]), parsed<float>(parts[1]), parsed<float>(parts[2])};
}

// Anything below one mebibyte is shown as \"1M\". 1536 gives \"1.50M\", and 2097152, which is 2048
// mebibytes, gives \"2.00G\".
std::string DorvoMathUtils::toPKGSize(std::uint32_t kib) {
    float mib = static_cast<float>(kib) / 1024;
    if (mib < 1) return "1M";
    return mib / 1024 >= 1 ? twoDecimals(mib / 1024) + "G" : twoDecimals(mib) + "M";
}

float DorvoMathUtils::sin(float angle) { return static_cast<float>(std::sin(angle / 180.0 * roughPi)); }
float DorvoMathUtils::cos(float angle) { return static_cast<float>(std::cos(angle / 180.0 * roughPi)); }
double DorvoMathUtils::ConvertDegreesToRadians(double degrees) { return degrees * std::numbers::pi / 180; }
double DorvoMathUtils::ConvertRadiansToDegrees(double radians) { return radians * 180 / std::numbers::pi; }

double DorvoMathUtils::HaverSin(double radians) {
    double half = std::sin(radians / 2);
    return half * half;
}

// The great-circle distance from the device's position to the given one, by the haversine formula
// and in the unit of EARTH_RADIUS. Arguments are in degrees and are converted before each
// trigonometric call.
double DorvoMathUtils::Distance(double latitude, double longitude) {
    Ref<GameMain> device = GameMain::Instance();
    double north = device->North, between = ConvertDegreesToRadians(std::abs(longitude - device->East));
    double height =
        HaverSin(ConvertDegreesToRadians(std::abs(latitude - north))) +
        std::cos(ConvertDegreesToRadians(latitude)) * std::cos(ConvertDegreesToRadians(north)) * HaverSin(between);
    return 2 * EARTH_RADIUS * std::asin(std::sqrt(height));
}

std::int32_t DorvoMathUtils::getInt(std::int32_t a, std::int32_t b) {
    // Subtracted in 64 bits because the difference may not fit in 32: 2147483647 and -1 lie
    // 2147483648 apart.
    return Value(std::abs(std::int64_t(a) - b)).int32();
}
float DorvoMathUtils::getInt(float a, float b) { return std::abs(a - b); }

// The last cast keeps the low 16 bits, so numbers outside the short range wrap around: 40000
// becomes -25536.
std::int16_t DorvoMathUtils::floatToShort(float number) { return static_cast<std::int16_t>(Value(number).int64()); }

double DorvoMathUtils::ChangeDataToD(const std::string& text) {
    // Only a text with a capital E is parsed: \"1.5E3\" gives 1500, while \"1500\" gives 0.
    return text.find('E') == text.npos ? 0 : parsed<double>(text);
}

std::int32_t DorvoMathUtils::Random(std::int32_t min, std::int32_t max) {
    if (max < min) throw ArgumentError("a random number from " + std::to_string(min) + " to " + std::to_string(max));
    return dorvo::Random::whole(min, max);
}
float DorvoMathUtils::Random(float min, float max) { return dorvo::Random::between(min, max); }
bool DorvoMathUtils::Bool() { return dorvo::Random::whole(0, 2) == 0; }

// Draws an id from a text such as \"1_30,2_70\", where each entry is an id and its weight. The
// running sums are 30 and 100, and the first sum that reaches the drawn number decides: 30 still
// gives id 1, 31 gives id 2. An empty text gives -1.
std::int32_t DorvoMathUtils::getPowerValue(const std::string& weights) {
    if (weights.empty()) return -1;
    std::vector<std::int32_t> ids;
    std::vector<std::int64_t> sums;
    // Sums are kept in 64 bits, as several 32-bit weights together could overflow.
    std::int64_t total = 0;
    for (const std::string& entry : text::split(weights, ",")) {
        std::vector<std::string> parts = text::split(entry, "_");
        if (parts.size() < 2) throw ArgumentError("'" + entry + "' isn't an id and a weight");
        ids.push_back(parsed<std::int32_t>(parts[0]));
        sums.push_back(total += parsed<std::int32_t>(parts[1]));
    }
    // The first entry also has 0, one number more than its weight.
    auto drawn = static_cast<std::int64_t>(std::floor(dorvo::Random::unit() * static_cast<float>(total)));
    if (drawn <= 0) return ids.front();
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (sums[i] >= drawn) return ids[i];
    return -1;
}

Bytes DorvoMathUtils::CopyToBig(const Bytes& a, const Bytes& b) {
    Bytes both = a;
    both.insert(both.end(), b.begin(), b.end());
    return both;
}

// Takes what is left from the enumerator's current place and uses it up.
Ref<List> DorvoMathUtils::EnumeratorToArray(Enumerator& enumerator) {
    Ref<List> rest = create<List>();
    while (enumerator.MoveNext()) rest->items.push_back(enumerator.Current());
    return rest;
}

Ref<Dictionary> DorvoMathUtils::DictionarySortByKey(const Ref<Dictionary>& dictionary) {
    // An empty dictionary is returned itself, not as a copy, so adding to that result also changes
    // the argument. Otherwise the entries go into a new dictionary and the argument keeps its
    // order.
    if (dictionary->entries.empty()) return dictionary;
    Ref<Dictionary> sorted = create<Dictionary>();
    sorted->entries = dictionary->entries;
    sorted->entries.sort([](const ValueMap::Entry& a, const ValueMap::Entry& b) {
        const Value &one = a.first, &other = b.first;
        // Numbers come before texts, which keeps the comparison consistent for mixed keys.
        if (one.isNumber() != other.isNumber()) return one.isNumber();
        if (!one.isNumber()) return text::compare(one.text(), other.text()) < 0;
        // Ids of 64 bits differ in digits that a fraction doesn't keep.
        if (one.real() == other.real()) return one.int64() < other.int64();
        return one.real() < other.real();
    });
    return sorted;
}

Vector3 DorvoMathUtils::getScreenPostionByName(const std::string& name) {
    Ref<SceneObject> object = SceneObject::find(name);
    // The position is given relative to \"UI Root\", which has to exist whenever the named object
    // is found, as it is used without a check.
    return object ? SceneObject::find("UI Root")->transform().toLocal(object->transform().position()) : Vector3(0);
}

Vector3 DorvoMathUtils::get3DScreenPostionByName(const std::string& name) {
    Ref<SceneObject> object = SceneObject::find(name);
    return object ? DorvoCameraUtils::worldToScreen2(object->transform().position()) : Vector3(0);
}

Ref<DorvoComponent> DorvoMathUtils::getSceneObjectByPath(const std::string& path) {
    Ref<SceneObject> object = SceneObject::find(path);
    return object ? object->get<DorvoComponent>() : nullptr;
}

// Shifts the depth of everything visited below the widget but not of the widget itself. An object
// without a component gets one, so a call can add components to the scene.
void DorvoMathUtils::addTransformDepth(DorvoComponent& widget, std::int32_t delta) {
    widget.sceneObject().visit([&](const SceneObject& below) {
        if (&below == &widget.sceneObject()) return true;
        Ref<DorvoComponent> component = below.get<DorvoComponent>();
        if (!component) component = const_cast<SceneObject&>(below).add<DorvoComponent>();
        component->depth += delta;
        return true;
    });
}

// The width is read from a device fact kept as text, and is 0 when that isn't a number. The height
// comes from Screen, so the two have different sources.
float DorvoMathUtils::getScreenWidth() { return text::to<float>(DeviceFacts::get("displayWidth")).value_or(0); }
float DorvoMathUtils::getScreenHeight() { return static_cast<float>(Screen::height()); }

void DorvoMathUtils::describe(ClassOf<DorvoMathUtils>& it) {
    using It = DorvoMathUtils;
    it.extends<Object>();
    it.constructor();
    it.function("toPKGSize", &It::toPKGSize);
    it.function("CopyToBig", &It::CopyToBig);
    it.function("Axis2Angle", &It::Axis2Angle);
    it.function("IsOdd", &It::IsOdd);
    it.function("sin", &It::sin);
    it.function("cos", &It::cos);
    it.function("plusVector", &It::plusVector);
    it.function("oppositeVector", &It::oppositeVector);
    it.function("Bool", &It::Bool);
    it.function("binaryIs2Power", &It::binaryIs2Power);
    it.function("cloneVector3", &It::cloneVector3);
    it.function("cloneVector2", &It::cloneVector2);
    it.function("Vector3ToQuaternion", &It::Vector3ToQuaternion);
    it.function("cloneQuaternion", &It::cloneQuaternion);
    it.function("getPositiveFloat", &It::getPositiveFloat);
    it.function("getNestVector3", &It::getNestVector3);
    it.function("EqualsVector2", &It::EqualsVector2);
    it.function("EqualsQuaternion", &It::EqualsQuaternion);
    it.function("RandomCircle", &It::RandomCircle);
    it.function("getVector2", &It::getVector2);
    it.function("GetBetweenPoint", &It::GetBetweenPoint);
    it.function("getAngle", &It::getAngle);
    it.function("GetCenterPoint", &It::GetCenterPoint);
    it.function("GetCenterPoints", &It::GetCenterPoints);
    it.function("getPowerValue", &It::getPowerValue);
    it.function("getQuat", &It::getQuat);
    it.function("vector3tostr", &It::vector3tostr);
    it.function("strtoVector3", &It::strtoVector3);
    it.function("getScreenPostionByName", &It::getScreenPostionByName);
    it.function("get3DScreenPostionByName", &It::get3DScreenPostionByName);
    it.function("getSceneObjectByPath", &It::getSceneObjectByPath);
    it.function("addTransformDepth", &It::addTransformDepth);
    it.function("restoneTransformDepth", &It::restoneTransformDepth);
    it.function("getScreenWidth", &It::getScreenWidth);
    it.function("getScreenHeight", &It::getScreenHeight);
    it.function("EnumeratorToArray", &It::EnumeratorToArray);
    it.function("DictionarySortByKey", &It::DictionarySortByKey);
    it.function("ConvertDegreesToRadians", &It::ConvertDegreesToRadians);
    it.function("ConvertRadiansToDegrees", &It::ConvertRadiansToDegrees);
    it.function("Distance", &It::Distance);
    it.function("HaverSin", &It::HaverSin);
    it.function("GetFlag", &It::GetFlag);
    it.function("shortToFloat", &It::shortToFloat);
    it.function("floatToShort", &It::floatToShort);
    it.function("ChangeDataToD", &It::ChangeDataToD);
    // Registered through the wrapper, since a script number doesn't tell which of the two
    // overloads is wanted.
    it.function("Random", &randomFromScript);
    // One function on doubles stands in for both the whole and the fractional overload.
    it.function("getInt", +[](double a, double b) { return std::abs(a - b); });
    // The signature picks the overload; without it the member's name would be ambiguous.
    it.function<bool (*)(Vector3)>("EqualsVector3", &It::EqualsVector3);
    it.function<bool (*)(Vector3, Vector3)>("EqualsVector3", &It::EqualsVector3);
    it.function<bool (*)(Vector3, Vector3, float)>("EqualsVector3", &It::EqualsVector3);
    it.function<bool (*)(const std::string&, Vector3)>("EqualsVector3", &It::EqualsVector3);
    it.function<bool (*)(const std::string&, const std::string&)>("EqualsVector3", &It::EqualsVector3);
    it.takeAnyNumber();
}
DORVO_CLASS(DorvoMathUtils);

}  // namespace dorvo
