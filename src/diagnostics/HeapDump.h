#pragma once
#include <string>
#include <unordered_map>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// Writes what keeps objects alive as XML: the static variables of each class, the registries, what the scripts hold,
/// and all that can be reached from there. An object stands in full where it is first met. A script starts it:
/// `HeapDump.DoStuff()`.
///
/// It knows what the classes describe, no more. What scripts have let go of stays in it until their next collection.
class HeapDump : public Object {
public:
    static void describe(ClassOf<HeapDump>& it);

    static void DoStuff() { create<HeapDump>()->DumpToXml(); }
    /// Logs "OK", or fails when the file can't be written.
    void DumpToXml();

    static inline std::string path;    ///< empty: "heap.xml" in the data folder
    static inline std::string filter;  ///< only the statics of classes with this in their names
    static inline bool SkipEmptyTypes = true;

private:
    void reportClass(const ClassInfo& type);
    void reportHeld(const std::string& owner, const std::string& name, const Value& objects);
    void ReportField(Object* root, const std::string& depth, const Property& field);
    void writeField(const std::string& depth, const std::string& type, const std::string& name, const Value& value);
    void writeContent(const std::string& depth, const Value& value);
    void writeArray(const std::string& depth, std::size_t length);
    void writeItems(const std::string& depth, const std::vector<Value>& items);
    void GatherFromRootRecursively(Object& root, const std::string& depth);
    bool WriteEngineObjectData(const std::string& depth, Object& object, bool seen);
    bool isSeen(Object& object);
    void write(const std::string& line) { report_ += line + "\n"; }

    std::unordered_map<Object*, Ref<Object>> seenObjects;  // held, or another could get the same address
    std::string report_;
};

}  // namespace dorvo
