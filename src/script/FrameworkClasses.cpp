#include "script/FrameworkClasses.h"

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

template <class T>
void add() {
    ClassRegistry::add(classOf<T>());
}

}  // namespace

void registerFrameworkClasses() {
}

}  // namespace dorvo
