#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class DorvoMotion;

/// The layer of short animations that answer a click, above everything else.
class DorvoClickUI : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoClickUI>& it);
    void onCreated() override { instance = Ref<DorvoClickUI>(this); }

    /// Keeps its atlas for good and puts its panel on top. Only the first call of a run acts, whichever layer gets it.
    void startLoad();
    /// Plays an idle animation at the pointer; nothing when all are busy.
    void showClick();
    void hideAll();

    static Ref<DorvoClickUI> instance;  // the one made last
    std::vector<Ref<DorvoMotion>> swfs;

private:
    static constexpr std::int32_t depth_n = 30000;
    static inline bool inited_ = false;
};

}  // namespace dorvo
