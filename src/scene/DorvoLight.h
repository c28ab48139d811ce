#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Makes the light on its object the scene's main one, `DorvoCore::light`. It begins switched off.
class DorvoLight : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoLight>& it);
    void onCreated() override;
};

}  // namespace dorvo
