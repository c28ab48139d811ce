/*
 * Finds the operations of an object that fit a name test and calls them later by that name. Each
 * result holds a reference to its object, so the object lives as long as the result does.
 */
#include "net/routing/MethodCls.h"

#include "engine/object/ClassOf.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"

namespace dorvo {

std::vector<MethodCls> MethodCls::allOf(const Ref<Object>& object, bool (*isWanted)(const std::string& name)) {
    std::vector<MethodCls> found;
    const ClassInfo& own = object->classInfo();
    for (const ClassInfo* info = &own; info; info = info->base) {
        for (const Overloads& operation : info->operations) {
            // The lookup starts at the object's own class. If it ends at another entry, a derived
            // class has described the name again, and the inherited one is left out so that it
            // isn't listed twice.
            bool isHidden = own.findOperation(operation.name) != &operation;
            if (!isHidden && isWanted(operation.name)) found.push_back({operation.name, object});
        }
    }
    return found;
}

Ref<DorvoSocketReceiveDataProxy> MethodCls::invokeMethod(const Ref<ByteArray>& buffer) const {
    return ClassInfo::call(*obj, name, {buffer}).as<DorvoSocketReceiveDataProxy>();
}

void MethodCls::invokeMethod2(const Value& record) const { ClassInfo::call(*obj, name, {record}); }

}  // namespace dorvo
