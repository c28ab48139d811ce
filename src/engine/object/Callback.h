#pragma once
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/object/Object.h"

namespace dorvo {

template <class Signature>
class Callback;

/// An object and one of its operations, or a script function. Two are equal when both halves are, so listeners can
/// be de-duplicated and removed. A lambda serves where nothing is ever compared; it equals only its own copies.
///
///     Callback<void(DorvoEvent&)>(this, &DorvoButton::onPress)
///
/// Name a virtual operation by the class that declares it.
template <class R, class... A>
class Callback<R(A...)> {
    using Operation = R (Object::*)(A...);

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    // clang-format off
    template <class T, class C>
        requires std::is_base_of_v<C, T>
    Callback(T* target, R (C::*operation)(A...))
        // clang-format on
        : target_(target), operation_(static_cast<Operation>(static_cast<R (T::*)(A...)>(operation))) {}
    // clang-format off
    template <class T, class C>
        requires std::is_base_of_v<C, T>
    Callback(const Ref<T>& target, R (C::*operation)(A...)) : Callback(target.behind(), operation) {}
    template <class F>
        requires(std::is_invocable_r_v<R, F&, A...> && !std::is_same_v<std::decay_t<F>, Callback>)
    Callback(F&& function) : function_(std::make_shared<std::function<R(A...)>>(std::forward<F>(function))) {}
    // clang-format on
    /// A function that belongs to an object, such as a script function: equal when the objects are.
    template <class F>
    static Callback of(const Ref<Object>& target, F&& function) {
        Callback callback(std::forward<F>(function));
        callback.target_ = target;
        return callback;
    }

    explicit operator bool() const { return operation_ || function_; }
    /// Its object, destroyed or not; none for a lambda.
    const Ref<Object>& target() const { return target_; }

    R operator()(A... arguments) const {
        // The callee may drop the callback that is calling it. An object outlives that: it is freed at the frame's end.
        if (operation_) return (target_.behind()->*operation_)(std::forward<A>(arguments)...);
        if (!function_) throw NullReference("an empty callback was called");
        auto function = function_;
        return (*function)(std::forward<A>(arguments)...);
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        if (a.target_.behind() != b.target_.behind()) return false;
        if (a.operation_ || b.operation_) return a.operation_ == b.operation_;
        return a.target_.behind() ? static_cast<bool>(a.function_) == static_cast<bool>(b.function_)
                                  : a.function_ == b.function_;
    }

private:
    Ref<Object> target_;
    Operation operation_ = nullptr;
    std::shared_ptr<std::function<R(A...)>> function_;
};

}  // namespace dorvo
