#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class PathFollowerFix;

/// Sends a role to a point. It sends "onCompleteEvent" when the role is there, or as near as there is a way. Before its
/// start, which gives the role a follower, it does nothing.
class DorvoPathFollowControl : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoPathFollowControl>& it);

    void moveToPos(Vector3 point);
    /// The role stands where it is and forgets where it was going.
    void stopMoveByJoystick();
    void OnTargetReached();

    const Ref<PathFollowerFix>& getPathFollowerFixScript() const { return m_path_follower; }
    void setMaxSpeed(float speed);
    void setPathFollowerFixGravy(Vector3 gravity);
    void setPathFollowerFixGroundMask(std::int32_t layers);

protected:
    void myAwake() override;

private:
    Ref<PathFollowerFix> m_path_follower;
};

}  // namespace dorvo
