#pragma once
#include "launch/expansion/Loading_base.h"

namespace dorvo {

/// The expansion in two packages, "main.pkg" and "patch.pkg". They never bring the script archive.
class Loading5 : public Loading_base {
public:
    static void describe(ClassOf<Loading5>& it);
    Loading5() : Loading_base("Loading5") {}

    void init();

    static inline bool bIsLoadingExp = false;  // from `init` until it hands back

private:
    std::vector<Package> packages() const override;
    double totalSize() const override;
    void parserAllPath() override;
};

}  // namespace dorvo
