#pragma once
#include <functional>
#include <optional>

#include "engine/scene/Transform.h"

namespace dorvo {

/// Leads an object away from where it rests, for the picture only: it leaves before each drawing, and is back right
/// after. So whoever reads, moves or copies the object deals with the place where it rests, and several excursions of
/// one object don't disturb each other.
///
/// A camera, with what carries one, leaves at once and stays away: scripts place things over what it sees, such as
/// names over heads, and have to see the same. What else moves it then counts as a movement, not as a place.
class Excursion {
public:
    Excursion() = default;
    Excursion(const Excursion&) = delete;
    ~Excursion() { end(); }

    /// For this picture and those that follow, until it is led elsewhere. `way` moves, turns or scales it.
    using Way = std::function<void(Transform&)>;
    void lead(Transform& object, const Way& way);
    void end();

    /// For the engine: all are away while it draws.
    static void during(const std::function<void()>& drawing);

private:
    struct Placement {
        explicit Placement(const Transform& object);
        Vector3 place, scale;
        Quaternion rotation;
    };
    void leave();
    void comeBack();

    Ref<Transform> object_;
    Way way_;
    bool carriesCamera_ = false;
    struct Stay {
        Placement rest, left;  // where it belongs, and how it was left
    };
    std::optional<Stay> stay_;  // while it is away
};

}  // namespace dorvo
