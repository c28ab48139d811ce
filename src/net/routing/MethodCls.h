#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class ByteArray;
class DorvoSocketReceiveDataProxy;

/// An operation of an object that was found by its name: a parser or a handler of the framework's own.
struct MethodCls {
    /// Those that the object's class describes, inherited ones included, whose name is wanted.
    static std::vector<MethodCls> allOf(const Ref<Object>& object, bool (*isWanted)(const std::string& name));

    /// As a parser. None when it answers anything but a record.
    Ref<DorvoSocketReceiveDataProxy> invokeMethod(const Ref<ByteArray>& buffer) const;
    /// As a handler.
    void invokeMethod2(const Value& record) const;

    std::string name;
    Ref<Object> obj;
};

}  // namespace dorvo
