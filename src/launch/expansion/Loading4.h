#pragma once
#include "launch/expansion/Loading_base.h"

namespace dorvo {

/// The expansion in one package, "exp.pkg". It may bring the script archive with it.
class Loading4 : public Loading_base {
public:
    static void describe(ClassOf<Loading4>& it);
    Loading4() : Loading_base("Loading4") {}

    void init();

    static inline bool bIsLoadingExp = false;  // from `init` until it hands back

private:
    std::vector<Package> packages() const override;
    double totalSize() const override;
    void parserAllPath() override;
};

}  // namespace dorvo
