#pragma once
#include "engine/object/Call.h"

namespace dorvo {

/// A static object that is there from the first look on, and that may be replaced. Statics are constant-initialised,
/// so the object itself is made when somebody asks for it.
///
///     constinit FirstUse<Lamp> Hall::lamp{+[] { return create<Lamp>(60); }};
template <class T>
class FirstUse {
public:
    constexpr explicit FirstUse(Ref<T> (*make)()) : make_(make) {}
    FirstUse(const FirstUse&) = delete;

    const Ref<T>& get() {
        if (make_) {
            auto make = std::exchange(make_, nullptr);
            object_ = make();
        }
        return object_;
    }
    operator const Ref<T>&() { return get(); }
    explicit operator bool() { return static_cast<bool>(get()); }
    T* operator->() { return get().operator->(); }
    /// None is kept too: the object is made only once.
    FirstUse& operator=(Ref<T> object) {
        make_ = nullptr;
        object_ = std::move(object);
        return *this;
    }

private:
    Ref<T> (*make_)();
    Ref<T> object_;
};

template <class T>
struct Convert<FirstUse<T>> : Convert<Ref<T>> {
    static void write(Call& call, FirstUse<T>& value) { call.answerObject(value.get().object()); }
};

}  // namespace dorvo
