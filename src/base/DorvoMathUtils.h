#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Collections.h"

namespace dorvo {

class DorvoComponent;

/// Arithmetic for vectors, angles, chance and sizes, and a few lookups of UI positions. Angles are in degrees.
class DorvoMathUtils : public Object {
public:
    static void describe(ClassOf<DorvoMathUtils>& it);

    static constexpr double EARTH_RADIUS = 6371.393;  // in kilometres

    // Vectors and rotations.
    static Vector3 plusVector(Vector3 vector);
    static Vector3 oppositeVector(Vector3 vector);
    static Vector3 cloneVector3(Vector3 vector) { return vector; }
    static Vector2 cloneVector2(Vector2 vector) { return vector; }
    static Quaternion cloneQuaternion(Quaternion rotation) { return rotation; }
    static float getPositiveFloat(float number);
    static Quaternion Vector3ToQuaternion(Vector3 angles);
    static Quaternion getQuat(Vector3 angles) { return Vector3ToQuaternion(angles); }
    /// Looks from `b` towards `a`.
    static Quaternion getAngle(Vector3 a, Vector3 b);
    /// A point and an offset that is turned first.
    static Vector3 getVector2(Vector3 point, Vector3 angles, Vector3 offset);
    static Vector3 GetBetweenPoint(Vector3 start, Vector3 end, float distance);
    static Vector3 GetCenterPoint(Vector3 a, Vector3 b);
    /// Between the leftmost and the rightmost.
    static Vector3 GetCenterPoints(const std::vector<Vector3>& points);
    /// The nearest of the points; the first one on a tie.
    static Vector3 getNestVector3(const std::vector<Vector3>& points, Vector3 point);
    /// Where a stick points, from up clockwise.
    static float Axis2Angle(Vector2 axis, bool inDegree);
    /// Anywhere on a circle that lies flat.
    static Vector3 RandomCircle(Vector3 center, float radius);

    static bool EqualsVector3(Vector3 vector);
    static bool EqualsVector3(Vector3 a, Vector3 b);
    /// Also when they are at most `distance` apart.
    static bool EqualsVector3(Vector3 a, Vector3 b, float distance);
    static bool EqualsVector3(const std::string& a, Vector3 b) { return strtoVector3(a) == b; }
    static bool EqualsVector3(const std::string& a, const std::string& b) { return strtoVector3(a) == strtoVector3(b); }
    static bool EqualsVector2(Vector2 vector);
    /// Whether it turns nothing.
    static bool EqualsQuaternion(Quaternion rotation);

    // Texts.
    static std::string vector3tostr(Vector3 vector);
    /// Fails unless it starts with three numbers.
    static Vector3 strtoVector3(const std::string& text);
    /// The size of a package given in KiB; all small ones are "1M".
    static std::string toPKGSize(std::uint32_t kib);

    // Numbers. Scripts count on the odd ones as they are.
    /// True for even numbers.
    static bool IsOdd(std::int32_t number) { return number % 2 == 0; }
    static float sin(float angle);
    static float cos(float angle);
    static double ConvertDegreesToRadians(double degrees);
    static double ConvertRadiansToDegrees(double radians);
    static double HaverSin(double radians);
    /// Kilometres from the device's last known position.
    static double Distance(double latitude, double longitude);
    static std::int32_t getInt(std::int32_t a, std::int32_t b);
    static float getInt(float a, float b);
    /// 2, 4, 8 and so on; not 1.
    static bool binaryIs2Power(std::int32_t number) { return number > 1 && GetFlag(number); }
    /// The same with 1.
    static bool GetFlag(std::int32_t number) { return number > 0 && (number & (number - 1)) == 0; }
    static float shortToFloat(std::int16_t number) { return number; }
    static std::int16_t floatToShort(float number);
    /// A number written with an exponent; 0 for one without.
    static double ChangeDataToD(const std::string& text);

    /// From `min` up to and without `max`.
    static std::int32_t Random(std::int32_t min, std::int32_t max);
    static float Random(float min, float max);
    static bool Bool();
    /// Draws from "id_weight,id_weight,…"; -1 from an empty text.
    static std::int32_t getPowerValue(const std::string& weights);

    // Collections.
    static Bytes CopyToBig(const Bytes& a, const Bytes& b);
    /// What an enumerator has not yet passed.
    static Ref<List> EnumeratorToArray(Enumerator& enumerator);
    static Ref<Dictionary> DictionarySortByKey(const Ref<Dictionary>& dictionary);

    // The scene. Objects are found by name or path while they are active.
    /// Where an object is below "UI Root".
    static Vector3 getScreenPostionByName(const std::string& name);
    /// Where an object of a 3D scene shows in the UI.
    static Vector3 get3DScreenPostionByName(const std::string& name);
    static Ref<DorvoComponent> getSceneObjectByPath(const std::string& path);
    /// Changes the depth of everything below a widget, and gives a component to what has none.
    static void addTransformDepth(DorvoComponent& widget, std::int32_t delta);
    static void restoneTransformDepth(DorvoComponent& widget, std::int32_t delta) { addTransformDepth(widget, -delta); }
    /// Of the display, while the height is the game's own.
    static float getScreenWidth();
    static float getScreenHeight();
};

}  // namespace dorvo
