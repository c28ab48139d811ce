#pragma once
#include <functional>
#include <memory>
#include <variant>
#include <vector>

#include "engine/scene/Transform.h"
#include "engine/tween/Excursion.h"
#include "engine/tween/Tween.h"

namespace dorvo {

enum class RotateMode {
    fast,           // the shorter way round
    fastBeyond360,  // as far as the angles say
    worldAxisAdd,   // the angles are added to where it starts, about the world's axes
    localAxisAdd    // or about its own
};

/// Moves, turns, scales or shakes an object. It starts from where the object is when it is first shown.
class TransformTween : public Tween {
public:
    static void describe(ClassOf<TransformTween>& it);
    using Show = std::function<void(Transform&, float part)>;
    enum class Property { position, localPosition, localAngles, scale };
    /// The way of most tweens. It is plain numbers, because thousands may be shown in a frame.
    struct Line {
        Property property;
        Vector3 start, end;
    };
    /// Through offsets from where it rests, and back there. It can be moved meanwhile, or shaken a second time.
    struct Swing {
        Property property;
        std::vector<Vector3> offsets;  // with a 0 at both ends
        std::unique_ptr<Excursion> excursion = std::make_unique<Excursion>();
    };
    using Way = std::variant<Line, Show, Swing>;
    /// Looks at where the object starts, and answers how it goes on from there.
    using Plan = std::function<Way(Transform&)>;
    TransformTween(const Ref<Transform>& target, float duration, Plan plan);

    static Ref<Tween> to(const Ref<Transform>& target, Property property, Vector3 end, float duration);
    /// `knownStart` tells -30 from 330 degrees, which the object can't. It counts if the object is turned so.
    static Ref<Tween> rotate(const Ref<Transform>& target, Vector3 angles, float duration, RotateMode mode,
                             Vector3 knownStart);

    struct Shaking {
        Vector3 strength{0};       // by axis
        std::int32_t vibrato = 0;  // swings a second
        float randomness = 0;      // degrees by which a swing may miss the opposite side
        bool fadeOut = false;
    };
    /// It ends where it began, also when it is killed.
    static Ref<Tween> shake(const Ref<Transform>& target, Property property, const Shaking& shaking, float duration);
    /// Out by `punch`, and back in ever smaller swings. With an elasticity of 1 they go as far to the other side.
    static Ref<Tween> punchScale(const Ref<Transform>& target, Vector3 punch, std::int32_t vibrato, float elasticity,
                                 float duration);

    void kill() override;

protected:
    void show(float part) override;

private:
    void showOtherWay(float part);

    Way way_ = Show();  // empty until it is first shown
    Plan plan_;
};

}  // namespace dorvo
