#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Font;

/// Lets a template carry a font.
class UIFont : public DorvoBehaviour {
public:
    static void describe(ClassOf<UIFont>& it);
    void onStart() override { trace("111"); }

    Ref<Font> font;
};

}  // namespace dorvo
