#pragma once
#include <limits>
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/ClassInfo.h"

namespace dorvo {

/// The name of a type as it is written, without its namespace.
template <class T>
constexpr std::string_view typeName() {
    std::string_view text = std::source_location::current().function_name();
    text = text.substr(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    auto colon = text.rfind("::");
    return colon == text.npos ? text : text.substr(colon + 2);
}

namespace detail {

/// What a parameter is kept as while the operation runs: objects by reference, everything else by value.
template <class A>
using Stored = std::conditional_t<std::is_lvalue_reference_v<A> && std::is_base_of_v<Object, std::remove_cvref_t<A>>,
                                  std::remove_const_t<std::remove_reference_t<A>>&, std::remove_cvref_t<A>>;

template <class... A>
const std::vector<Parameter>& parametersOf() {
    static const std::vector<Parameter> parameters{Convert<Stored<A>>::parameter...};
    return parameters;
}

template <class R, class F>
void answerWith(Call& call, F&& run) {
    if constexpr (std::is_void_v<R>) run();
    else Convert<Stored<R>>::write(call, run());
}

// One thunk a signature: the target itself stays in the operation.
template <class F, class R, class... A, std::size_t... I>
void callMember(const Operation& operation, Object* self, Call& call, std::index_sequence<I...>) {
    auto target = operation.target<F>();
    answerWith<R>(call, [&]() -> R { return (self->*target)(Convert<Stored<A>>::read(call, I)...); });
}
template <class F, class R, class... A, std::size_t... I>
void callFunction(const Operation& operation, Call& call, std::index_sequence<I...>) {
    auto target = operation.target<F>();
    answerWith<R>(call, [&]() -> R { return target(Convert<Stored<A>>::read(call, I)...); });
}
template <class F, class R, class T, class... A, std::size_t... I>
void callExtension(const Operation& operation, Object* self, Call& call, std::index_sequence<I...>) {
    auto target = operation.target<F>();
    answerWith<R>(call, [&]() -> R {
        return target(static_cast<T&>(*self), Convert<Stored<A>>::read(call, I)...);
    });
}

template <class T, class R, class... A>
Operation makeOperation(std::string name, R (T::*target)(A...)) {
    using F = R (Object::*)(A...);
    return {std::move(name), static_cast<F>(target),
            [](const Operation& operation, Object* self, Call& call) {
                callMember<F, R, A...>(operation, self, call, std::index_sequence_for<A...>{});
            },
            parametersOf<A...>()};
}
template <class T, class R, class... A>
Operation makeOperation(std::string name, R (T::*target)(A...) const) {
    using F = R (Object::*)(A...) const;
    return {std::move(name), static_cast<F>(target),
            [](const Operation& operation, Object* self, Call& call) {
                callMember<F, R, A...>(operation, self, call, std::index_sequence_for<A...>{});
            },
            parametersOf<A...>()};
}
/// A free function whose first parameter is the object.
template <class T, class R, class First, class... A>
Operation makeOperation(std::string name, R (*target)(First&, A...)) {
    static_assert(std::is_base_of_v<std::remove_const_t<First>, T>);
    using F = R (*)(First&, A...);
    return {std::move(name), target,
            [](const Operation& operation, Object* self, Call& call) {
                callExtension<F, R, First, A...>(operation, self, call, std::index_sequence_for<A...>{});
            },
            parametersOf<A...>()};
}
template <class R, class... A>
Operation makeFunction(std::string name, R (*target)(A...)) {
    using F = R (*)(A...);
    return {std::move(name), target,
            [](const Operation& operation, Object*, Call& call) {
                callFunction<F, R, A...>(operation, call, std::index_sequence_for<A...>{});
            },
            parametersOf<A...>()};
}

/// Takes a member inherited from an interface as the class's own.
template <class T, class C, class R, class... A>
auto own(R (C::*target)(A...)) -> R (T::*)(A...) { return target; }
template <class T, class C, class R, class... A>
auto own(R (C::*target)(A...) const) -> R (T::*)(A...) const { return target; }
template <class T, class F>
    requires(!std::is_member_function_pointer_v<F>)
auto own(F target) { return +target; }

}  // namespace detail

/// Describes a class, once, at the end of its own source file. Everything else that is known of it by name comes
/// from here: the scripts' view, templates, copies, JSON, reports.
template <class T>
class ClassOf {
public:
    explicit ClassOf(ClassInfo& info) : info_(info) {}

    template <class Base>
    void extends() {
        static_assert(std::is_base_of_v<Base, T> && !std::is_same_v<Base, T>);
        info_.base = &classOf<Base>();
    }
    /// The name that scripts and templates use where it isn't the class's own.
    void name(std::string name) { info_.name = std::move(name); }
    void alias(std::string name) { info_.aliases.push_back(std::move(name)); }
    /// The script table that it stands in, in place of the global one.
    void module(std::string name) { info_.module = std::move(name); }
    /// A component that can't do without another: an object that gets this one gets that one first.
    template <class Other>
    void needs() {
        info_.needs.push_back(+[] { return &classOf<Other>(); });
    }
    /// An object has one such component at most. Adding another answers the first.
    void single() { info_.single = true; }
    /// Not to be made by name, though it could be.
    void abstract() { info_.make = nullptr; }
    /// `New` with these parameters.
    template <class... A>
    void constructor() {
        info_.makers.operations.push_back(detail::makeFunction("New", +[](A... arguments) {
            return create<T>(std::forward<A>(arguments)...);
        }));
    }

    /// An operation on an object: a member, or a function that takes the object first. Repeat the name to overload.
    template <class F>
    void operation(const std::string& name, F target) {
        overloads(info_.operations, name).push_back(detail::makeOperation<T>(name, detail::own<T>(target)));
    }
    /// An operation on the class itself.
    template <class F>
    void function(const std::string& name, F target) {
        overloads(info_.functions, name).push_back(detail::makeFunction(name, +target));
    }

    /// A value that scripts read, and write when there is a setter.
    template <class G>
        requires(!std::is_member_object_pointer_v<G>)
    void property(const std::string& name, G getter) {
        info_.properties.push_back({name, one(detail::makeOperation<T>(name, detail::own<T>(getter)))});
    }
    template <class G, class S>
    void property(const std::string& name, G getter, S setter) {
        info_.properties.push_back({name, one(detail::makeOperation<T>(name, detail::own<T>(getter))),
                                    one(detail::makeOperation<T>(name, detail::own<T>(setter)))});
    }
    template <class M, class C>
        requires std::is_member_object_pointer_v<M C::*>
    void property(const std::string& name, M C::*member) {
        using Pointer = M T::*;
        Pointer pointer = member;
        info_.properties.push_back({name,
                                    one({name, pointer,
                                         [](const Operation& operation, Object* self, Call& call) {
                                             Convert<M>::write(call, static_cast<T*>(self)->*operation.target<Pointer>());
                                         },
                                         detail::parametersOf<>()}),
                                    one({name, pointer,
                                         [](const Operation& operation, Object* self, Call& call) {
                                             static_cast<T*>(self)->*operation.target<Pointer>() = Convert<M>::read(call, 0);
                                         },
                                         detail::parametersOf<M>()}),
                                    false, true});
    }
    template <class M, class C>
    void readOnly(const std::string& name, M C::*member) {
        property(name, member);
        info_.properties.back().setter.operations.clear();
    }

    /// Like a property, and scenes and templates set it, and copies carry it.
    template <class... F>
    void field(const std::string& name, F... accessors) {
        property(name, accessors...);
        info_.properties.back().saved = true;
    }

    /// Members that hold objects or callbacks and aren't described as such: `releaseHeld` empties them too.
    ///
    ///     it.holds(&DorvoHttp::task_, &DorvoHttp::onDone_);
    template <class... M, class... C>
    void holds(M C::*... members) {
        (info_.held.push_back([members](Object& self) { static_cast<T&>(self).*members = M(); }), ...);
    }

    /// A static variable, which scripts and the remote configuration write.
    template <class M>
    void variable(const std::string& name, M* variable) {
        info_.statics.push_back({name,
                                 one({name, variable,
                                      [](const Operation& operation, Object*, Call& call) {
                                          Convert<M>::write(call, *operation.target<M*>());
                                      },
                                      detail::parametersOf<>()}),
                                 one({name, variable,
                                      [](const Operation& operation, Object*, Call& call) {
                                          *operation.target<M*>() = Convert<M>::read(call, 0);
                                      },
                                      detail::parametersOf<M>()}),
                                 false, true});
    }
    /// A static value behind functions; read-only without a setter.
    template <class G>
    void staticProperty(const std::string& name, G getter) {
        info_.statics.push_back({name, one(detail::makeFunction(name, +getter))});
    }
    template <class G, class S>
    void staticProperty(const std::string& name, G getter, S setter) {
        info_.statics.push_back({name, one(detail::makeFunction(name, +getter)), one(detail::makeFunction(name, +setter))});
    }
    void constant(const std::string& name, Value value) { info_.constants.emplace_back(name, std::move(value)); }

private:
    static std::vector<Operation>& overloads(std::vector<Overloads>& all, const std::string& name) {
        for (Overloads& one : all)
            if (one.name == name) return one.operations;
        all.push_back({name, {}});
        return all.back().operations;
    }

    static Overloads one(Operation operation) {
        Overloads overloads{operation.name, {}};
        overloads.operations.push_back(std::move(operation));
        return overloads;
    }

    ClassInfo& info_;
};

template <class T>
const ClassInfo& classOf() {
    static const ClassInfo* const info = [] {
        auto* made = new ClassInfo;  // lives as long as the program: objects point to it to the very end
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
            made->make = [] { return Ref<Object>(create<T>()); };
        if constexpr (requires { T::template hooksOf<T>(); }) made->hooks = T::template hooksOf<T>();
        ClassOf<T> description(*made);
        T::describe(description);
        made->settle(made->base, made->name.empty() ? std::string(typeName<T>()) : made->name, sizeof(T));
        return made;
    }();
    return *info;
}

template <class T, class... A>
Ref<T> create(A&&... arguments) {
    Ref<T> object(static_cast<Object*>(new T(std::forward<A>(arguments)...)), typename Ref<T>::Adopt{});
    object.behind()->created(classOf<T>());
    return object;
}

template <class T>
std::vector<T> Convert<std::vector<T>, std::enable_if_t<!std::is_same_v<T, std::uint8_t>>>::read(const Call& call,
                                                                                                int index) {
    std::vector<T> values;
    if (Ref<List> list = call.list(index)) {
        static const Operation item("item", nullptr, nullptr, detail::parametersOf<T>());
        Call items(item, list->items);
        for (int i = 0; i < items.count(); ++i) values.push_back(Convert<T>::read(items, i));
    }
    return values;
}

template <class T>
void Convert<std::vector<T>, std::enable_if_t<!std::is_same_v<T, std::uint8_t>>>::write(Call& call,
                                                                                       const std::vector<T>& values) {
    Ref<List> list = create<List>();
    for (const auto& value : values) list->items.push_back(Value(value));
    call.answerObject(list.behind());
}

template <class R, class... A>
Callback<R(A...)> Convert<Callback<R(A...)>>::read(const Call& call, int index) {
    if (call.isNone(index)) return {};
    Ref<ScriptFunction> function = call.function(index);
    return Callback<R(A...)>::of(Ref<Object>(function.object()), [function](A... arguments) -> R {
        if constexpr (std::is_void_v<R>) {
            callScriptFunction(function, {toValue(arguments)...});
        } else {
            static const Operation answer("the function's answer", nullptr, nullptr, detail::parametersOf<R>());
            std::vector<Value> result{callScriptFunction(function, {toValue(arguments)...})};
            return Convert<R>::read(Call(answer, result), 0);
        }
    });
}

}  // namespace dorvo
