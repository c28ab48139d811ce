/*
 * Links objects into two chains: a doubly linked one of the living, under a mutex, and a lock-free
 * stack of those whose count fell to zero. The last release only pushes onto that stack;
 * `freeUnreferenced` later takes it whole and deletes what still has no references. At shutdown
 * `releaseAllHeld` empties the statics and frees, then makes the remaining objects let go of each
 * other and frees again.
 */
#include "engine/object/Object.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

std::atomic<const Object*> unreferenced{nullptr};
std::mutex livingLock;
Object* firstLiving = nullptr;

// Made at its first use, so that registering works while other statics are still being
// initialised.
std::vector<void (*)()>& emptyings() {
    static std::vector<void (*)()> all;
    return all;
}

std::vector<Ref<Object>>& releasing() {
    static std::vector<Ref<Object>> all;
    return all;
}

/// Whether a described variable can hold objects.
bool holdsObjects(const Property& property) {
    if (!property.member || property.setter.operations.empty()) return false;
    switch (property.setter.operations.front().parameters->front().kind) {
        case ParameterKind::any:
        case ParameterKind::object:
        case ParameterKind::function:
        case ParameterKind::list:
        case ParameterKind::rest: return true;
        default: return false;
    }
}

}  // namespace

void failEmpty(const std::type_info& reference) {
    std::unique_ptr<char, void (*)(void*)> written(abi::__cxa_demangle(reference.name(), nullptr, nullptr, nullptr),
                                                   free);
    std::string name = written ? written.get() : "<object>";  // "dorvo::Ref<dorvo::Camera>"
    // Cuts behind the last colon and then before the closing bracket, which leaves "Camera"; the
    // fallback comes out as "object".
    name = name.substr(name.find_last_of(":<") + 1);
    throw NullReference("there is no " + name.substr(0, name.find_first_of(" >")));
}

Object::Object() {
    std::lock_guard lock(livingLock);
    nextLiving_ = firstLiving;
    if (firstLiving) firstLiving->previousLiving_ = this;
    firstLiving = this;
}

Object::~Object() {
    std::lock_guard lock(livingLock);
    if (nextLiving_) nextLiving_->previousLiving_ = previousLiving_;
    (previousLiving_ ? previousLiving_->nextLiving_ : firstLiving) = nextLiving_;
}

const ClassInfo& Object::classInfo() const { return class_ ? *class_ : classOf<Object>(); }

std::string Object::toText() const { return classInfo().name; }

void Object::created(const ClassInfo& info) {
    class_ = &info;
    onMade();
}

void Object::freeLater() const {
    // A second push would overwrite the link and break the chain.
    if (queued_.exchange(true)) return;
    nextFreed_ = unreferenced.load(std::memory_order_relaxed);
    // A failed exchange puts the current head into `nextFreed_`, so the retry links to the right
    // object.
    while (
        !unreferenced.compare_exchange_weak(nextFreed_, this, std::memory_order_release, std::memory_order_relaxed)) {
    }
}

void Object::freeUnreferenced() {
    // Freeing an object may end others, or drop the last reference to them.
    while (!releasing().empty() || unreferenced.load(std::memory_order_relaxed)) {
        // The list is taken out first, as `releaseHeld` may add to it; what is added gets its turn
        // in the next round.
        for (const Ref<Object>& ended : std::exchange(releasing(), {})) ended->releaseHeld();
        const Object* object = unreferenced.exchange(nullptr, std::memory_order_acquire);
        while (object) {
            // Read before the flag falls: from then on a release may queue the object again and
            // overwrite its link.
            const Object* next = object->nextFreed_;
            object->queued_ = false;
            // Code that was still running may have taken a reference again.
            if (object->references_.load(std::memory_order_acquire) == 0) {
                // Far from zero, so that dropping such a reference doesn't queue the object again.
                object->references_ = 1 << 30;  // its destructor may refer to it for a moment
                delete object;
            }
            object = next;
        }
    }
}

void Object::releaseHeld() {
    static const std::vector<Value> none{Value()};
    for (const ClassInfo* info = &classInfo(); info; info = info->base) {
        for (const Property& property : info->properties)
            if (holdsObjects(property)) property.setter.operations.front().call(this, none);
        for (const Operation& empty : info->held) empty.call(this, std::vector<Value>());
    }
}

void Object::releaseHeldSoon() { releasing().emplace_back(this); }

void Object::atEnd(void (*emptyStatics)()) { emptyings().push_back(emptyStatics); }

void Object::releaseAllHeld() {
    for (auto empty : std::exchange(emptyings(), {})) empty();
    static const std::vector<Value> none{Value()};
    for (const ClassInfo* info : ClassRegistry::all())
        for (const Property& variable : info->statics)
            if (holdsObjects(variable)) variable.setter.operations.front().call(nullptr, none);
    freeUnreferenced();

    // These references keep the objects alive while they let go of each other. They are gathered
    // first because constructing or destroying an object takes the same lock, which isn't
    // recursive.
    std::vector<Ref<Object>> remaining;
    {
        std::lock_guard lock(livingLock);
        for (Object* object = firstLiving; object; object = object->nextLiving_) remaining.emplace_back(object);
    }
    for (const Ref<Object>& object : remaining) object->releaseHeld();
    // Drops these references, so that what nobody else holds is queued for the last pass.
    remaining.clear();
    freeUnreferenced();
}

std::vector<LivingCount> livingObjects() {
    std::map<std::string, std::size_t> counts;
    {
        std::lock_guard lock(livingLock);
        for (Object* object = firstLiving; object; object = object->nextLiving_) ++counts[object->classInfo().name];
    }
    std::vector<LivingCount> sorted;
    for (auto& [name, count] : counts) sorted.push_back({name, count});
    // Equal counts stay in the map's order, by name.
    std::stable_sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.count > b.count; });
    return sorted;
}

void Object::describe(ClassOf<Object>& it) {
    it.operation("toText", &Object::toText);
    it.property("isDestroyed", &Object::isDestroyed);
}
DORVO_CLASS(Object);

}  // namespace dorvo
