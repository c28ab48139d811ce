#pragma once
#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/object/Error.h"

namespace dorvo {

class ClassInfo;
template <class T>
class ClassOf;
template <class T>
class Ref;
template <class T, class = void>
struct Convert;

/// The root of everything that scripts, events or templates can hold. It counts its references and knows its class.
///
/// An object is freed at the end of the frame in which its last reference goes, on the main thread: it may be
/// running its own code at that moment, or the reference may have been a worker's.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    static void describe(ClassOf<Object>& it);

    /// The class it was created as; `Object`'s own while its constructor runs.
    const ClassInfo& classInfo() const;
    /// Its engine side is gone. Its own fields and operations still answer.
    bool isDestroyed() const { return destroyed_; }
    /// Text for people: the class name, or what a class finds more useful.
    virtual std::string toText() const;
    /// Lets go of every object it holds, so that cycles end. Called after the last quit hook at the latest. It empties
    /// the members that the class describes, and those that it names in `holds`: override it only to do more.
    virtual void releaseHeld();
    /// The same as the last thing in this frame, so that code which is under way still finds what it needs.
    void releaseHeldSoon();

    /// How many references there are.
    std::int32_t references() const { return references_.load(std::memory_order_relaxed); }
    void retain() const { references_.fetch_add(1, std::memory_order_relaxed); }
    void release() const {
        if (references_.fetch_sub(1, std::memory_order_acq_rel) == 1) freeLater();
    }

    /// Frees what lost its last reference. The frame loop calls it last; a program without frames may call it too.
    static void freeUnreferenced();
    /// For statics that hold objects and that no class describes: empties them when `releaseAllHeld` runs.
    static void atEnd(void (*emptyStatics)());
    /// After the last quit hook: every remaining object lets go of what it holds.
    static void releaseAllHeld();

protected:
    /// For engine classes: marks the engine side as gone, so that references test as none.
    void markDestroyed() { destroyed_ = true; }
    /// For engine classes: fails when the engine side is gone.
    void requireAlive() const {
        if (destroyed_) throw NullReference("the " + toText() + " was destroyed");
    }
    /// The start hook: `create` runs it once the whole object stands.
    virtual void onMade() {}

private:
    template <class T, class... A>
    friend Ref<T> create(A&&... arguments);
    friend class ClassInfo;

    void created(const ClassInfo& info);
    void freeLater() const;

    mutable std::atomic<std::int32_t> references_{1};  // the creator's, so that a constructor may refer to itself
    bool destroyed_ = false;
    const ClassInfo* class_ = nullptr;
    mutable const Object* nextFreed_ = nullptr;
    mutable std::atomic<bool> queued_ = false;  // to be freed
    Object* previousLiving_ = nullptr;
    Object* nextLiving_ = nullptr;
    friend std::vector<struct LivingCount> livingObjects();
};

/// Throws a `NullReference` that names the class which an empty reference misses.
[[noreturn]] void failEmpty(const std::type_info& reference);

/// The one way to hold an object. A reference to a destroyed object tests as none.
///
/// `T` is a class or an interface: a plain class with virtual functions, which objects have beside their base. It may
/// be only declared where the reference is stored. Pass it as `const Ref<T>&`.
template <class T>
class Ref {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    /// Shares a living object, `this` included.
    Ref(T* object) {
        auto* plain = const_cast<std::remove_const_t<T>*>(object);
        if constexpr (std::is_base_of_v<Object, T>)
            object_ = plain;
        else
            object_ = dynamic_cast<Object*>(plain);
        if (object_) object_->retain();
    }
    Ref(const Ref& other) : object_(other.object_) {
        if (object_) object_->retain();
    }
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    // clang-format off
    template <class U>
        requires(!std::same_as<T, U> && (std::same_as<T, Object> || std::convertible_to<U*, T*>))
    Ref(const Ref<U>& other) : object_(other.object()) {
        // clang-format on
        if (object_) object_->retain();
    }
    ~Ref() {
        if (object_) object_->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    /// The object, or none when it is empty or destroyed.
    T* get() const { return object_ && !object_->isDestroyed() ? behind() : nullptr; }
    /// The object itself, destroyed or not: for queues and listeners that outlive it.
    T* behind() const {
        if constexpr (std::is_base_of_v<Object, T>)
            return static_cast<T*>(object_);
        else
            return dynamic_cast<T*>(object_);
    }
    /// The same, where `T` is only declared.
    Object* object() const { return object_; }
    explicit operator bool() const { return object_ && !object_->isDestroyed(); }

    /// Reaches destroyed objects too: their fields still answer, and their engine side says that it is gone.
    T* operator->() const {
        if (!object_) failEmpty(typeid(Ref));
        return behind();
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.object_ == b.object_ || (!a && !b); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    template <class U, class... A>
    friend Ref<U> create(A&&... arguments);
    template <class U, class>
    friend struct Convert;
    struct Adopt {};
    Ref(Object* object, Adopt) : object_(object) {}

    Object* object_ = nullptr;
};

/// Makes an object, then runs its start hook, which a base constructor couldn't reach.
template <class T, class... A>
Ref<T> create(A&&... arguments);

/// The object as another class or an interface; none when it isn't one.
template <class T, class U>
Ref<T> as(const Ref<U>& object) {
    return Ref<T>(dynamic_cast<T*>(object.get()));
}

/// How many objects of one class live, for leak reports.
struct LivingCount {
    std::string className;
    std::size_t count;
};
std::vector<LivingCount> livingObjects();

}  // namespace dorvo
