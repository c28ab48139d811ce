#include "script/FrameworkClasses.h"

#include "base/DorvoMathUtils.h"
#include "base/StringSplitter.h"
#include "base/StringUtils.h"
#include "config/DorvoCore.h"
#include "config/PackConfig.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/object/ClassOf.h"
#include "launch/GameLoading.h"
#include "sdk/SDK.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

template <class T>
void add() {
    ClassRegistry::add(classOf<T>());
}

}  // namespace

void registerFrameworkClasses() {
    add<DorvoCore>();
    add<DorvoMathUtils>();
    add<GameLoading>();
    add<PackConfig>();
    add<ProfilerPanel>();
    add<SDK>();
    add<StringSplitter>();
    add<StringUtils>();
    add<VersionListVO>();
}

}  // namespace dorvo
