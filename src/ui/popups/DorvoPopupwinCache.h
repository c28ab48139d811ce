#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

class DorvoComponent;

/// The cells that pop-ups use again and again, by the pop-up's class. When that closes they are put aside and disposed
/// of one a second, so that closing a window full of them costs no frame.
class DorvoPopupwinCache {
public:
    void add(const std::string& popCls, const Ref<DorvoComponent>& cell);
    /// Puts the cells of a class aside.
    void disposePopwin(const std::string& popCls);
    /// In every frame.
    void disposePopUpdate();

private:
    std::map<std::string, std::vector<Ref<DorvoComponent>>> cells_;
    std::vector<Ref<DorvoComponent>> idle_;
    std::int32_t frames_ = 0;
};

}  // namespace dorvo
