#pragma once
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/ClassInfo.h"

/// The last line of a class's source, in `namespace dorvo`. Everybody else needs only the class's name to describe an
/// operation that takes one. An interface needs the line when scripts meet it, a class in an unnamed namespace never.
#define DORVO_CLASS(...)                                                                               \
    const ClassInfo& described(ClassName<__VA_ARGS__>) { return detail::describeOnce<__VA_ARGS__>(); } \
    static_assert(true)

namespace dorvo {

/// The name of a type as it is written, with its namespace.
template <class T>
constexpr std::string_view fullTypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("T = ") + 4);
    return text.substr(0, text.find_first_of(";]"));
}

/// The same without its namespace.
template <class T>
consteval std::string_view typeName() {
    std::string_view text = fullTypeName<T>();
    auto colon = text.rfind("::");
    return colon == text.npos ? text : text.substr(colon + 2);
}

// Every operation of every class goes through what follows, so it is cut to make as little code as can be: one thunk a
// signature, and whatever doesn't depend on a type stands in the source file.
namespace detail {

/// What a parameter is kept as while the operation runs: objects by reference, everything else by value.
template <class A>
using Stored = std::conditional_t<std::is_lvalue_reference_v<A> && std::is_base_of_v<Object, std::remove_cvref_t<A>>,
                                  std::remove_const_t<std::remove_reference_t<A>>&, std::remove_cvref_t<A>>;

template <class... A>
inline constexpr Parameter parameterArray[] = {Convert<Stored<A>>::parameter..., {ParameterKind::any}};  // never empty
template <class... A>
inline constexpr Parameters parametersOf{parameterArray<A...>, sizeof...(A)};
template <class R>
inline constexpr const Parameter* answerOf = parameterArray<R>;
template <>
inline constexpr const Parameter* answerOf<void> = nullptr;

Binding bindBytes(const void* target, std::size_t size, Binding::Thunk thunk, const Parameters& parameters,
                  const Parameter* answer);

template <class R, class Indices, class... A>
struct Thunks;
template <class R, std::size_t... I, class... A>
struct Thunks<R, std::index_sequence<I...>, A...> {
    template <class C, class F>
    static void member(const Binding& binding, Object* self, Call& call) {
        F target;
        std::memcpy(&target, binding.target, sizeof target);
        C& receiver = dynamic_cast<C&>(*self);  // costs nothing but for interfaces
        if constexpr (std::is_void_v<R>)
            (receiver.*target)(Convert<Stored<A>>::read(call, I)...);
        else
            Convert<Stored<R>>::write(call, (receiver.*target)(Convert<Stored<A>>::read(call, I)...));
    }
    template <class T>
    static void extension(const Binding& binding, Object* self, Call& call) {
        R (*target)(T&, A...);
        std::memcpy(&target, binding.target, sizeof target);
        if constexpr (std::is_void_v<R>)
            target(static_cast<T&>(*self), Convert<Stored<A>>::read(call, I)...);
        else
            Convert<Stored<R>>::write(call, target(static_cast<T&>(*self), Convert<Stored<A>>::read(call, I)...));
    }
    static void function(const Binding& binding, Object*, Call& call) {
        R (*target)(A...);
        std::memcpy(&target, binding.target, sizeof target);
        if constexpr (std::is_void_v<R>)
            target(Convert<Stored<A>>::read(call, I)...);
        else
            Convert<Stored<R>>::write(call, target(Convert<Stored<A>>::read(call, I)...));
    }
    static void callback(const void* callback, Call& call) {
        auto& target = *static_cast<const Callback<R(A...)>*>(callback);
        if constexpr (std::is_void_v<R>)
            target(Convert<Stored<A>>::read(call, I)...);
        else
            Convert<Stored<R>>::write(call, target(Convert<Stored<A>>::read(call, I)...));
    }
};
template <class R, class... A>
using ThunksOf = Thunks<R, std::index_sequence_for<A...>, A...>;

/// A data member of an object, or a static one.
template <class M, class Place>
struct Variable {
    static M& place(const Binding& binding, Object* self) {
        Place place;
        std::memcpy(&place, binding.target, sizeof place);
        if constexpr (std::is_pointer_v<Place>)
            return *place;
        else
            return self->*place;
    }
    static void get(const Binding& binding, Object* self, Call& call) {
        Convert<std::remove_const_t<M>>::write(call, place(binding, self));
    }
    static void set(const Binding& binding, Object* self, Call& call) {
        place(binding, self) = Convert<M>::read(call, 0);
    }
    static void empty(const Binding& binding, Object* self, Call&) { place(binding, self) = M(); }
};

/// As whose a member is called: the one thunk of a signature serves all classes, but an interface isn't an `Object`.
template <class C>
using Receiver = std::conditional_t<std::is_base_of_v<Object, C>, Object, C>;

template <class T, class C, class R, class... A>
Binding bind(R (C::*member)(A...)) {
    auto target = static_cast<R (Receiver<C>::*)(A...)>(member);
    return bindBytes(&target, sizeof target, &ThunksOf<R, A...>::template member<Receiver<C>, decltype(target)>,
                     parametersOf<A...>, answerOf<R>);
}
template <class T, class C, class R, class... A>
Binding bind(R (C::*member)(A...) const) {
    auto target = static_cast<R (Receiver<C>::*)(A...) const>(member);
    return bindBytes(&target, sizeof target, &ThunksOf<R, A...>::template member<Receiver<C>, decltype(target)>,
                     parametersOf<A...>, answerOf<R>);
}
/// A free function whose first parameter is the object.
template <class T, class R, class First, class... A>
Binding bind(R (*target)(First&, A...)) {
    static_assert(std::is_base_of_v<std::remove_const_t<First>, T>);
    return bindBytes(&target, sizeof target, &ThunksOf<R, A...>::template extension<First>, parametersOf<A...>,
                     answerOf<R>);
}
// clang-format off
template <class T, class Lambda>
    requires std::is_class_v<Lambda>
Binding bind(Lambda target) {
    // clang-format on
    return bind<T>(+target);
}
template <class R, class... A>
Binding bindFunction(R (*target)(A...)) {
    return bindBytes(&target, sizeof target, &ThunksOf<R, A...>::function, parametersOf<A...>, answerOf<R>);
}
template <class M, class Place>
Binding bindGetter(Place place) {
    return bindBytes(&place, sizeof place, &Variable<M, Place>::get, parametersOf<>, answerOf<M>);
}
template <class M, class Place>
Binding bindSetter(Place place) {
    return bindBytes(&place, sizeof place, &Variable<M, Place>::set, parametersOf<M>, nullptr);
}
template <class M>
Binding bindEmptier(M Object::* place) {
    return bindBytes(&place, sizeof place, &Variable<M, M Object::*>::empty, parametersOf<>, nullptr);
}

template <class R, class... A>
Operation makeFunction(std::string_view name, R (*target)(A...)) {
    return {name, bindFunction(target)};
}

}  // namespace detail

/// What a description says without knowing its class.
class Description {
public:
    /// The name that scripts and templates use where it isn't the class's own.
    void name(std::string_view name);
    void alias(std::string_view name);
    /// The script table that it stands in, in place of the global one.
    void module(std::string_view name);
    /// An object has one such component at most. Adding another answers the first.
    void single() { info_.single = true; }
    /// Not to be made by name, though it could be.
    void abstract() { info_.make = nullptr; }
    /// A component that can't do without another: an object that gets this one gets that one first.
    template <class Other>
    void needs() {
        addNeed([] { return &classOf<Other>(); });
    }

    /// An operation on the class itself.
    template <class F>
    void function(std::string_view name, F target) {
        addOverload(info_.functions, name, detail::bindFunction(+target));
    }
    /// A static variable, which scripts and the remote configuration write.
    template <class M>
    void variable(std::string_view name, M* variable) {
        Binding getter = detail::bindGetter<M>(variable), setter = detail::bindSetter<M>(variable);
        addProperty(info_.statics, name, getter, setter).member = true;
    }
    /// A static value behind functions; read-only without a setter.
    template <class G>
    void staticProperty(std::string_view name, G getter) {
        addProperty(info_.statics, name, detail::bindFunction(+getter));
    }
    template <class G, class S>
    void staticProperty(std::string_view name, G getter, S setter) {
        addProperty(info_.statics, name, detail::bindFunction(+getter), detail::bindFunction(+setter));
    }
    void constant(std::string_view name, const Value& value);
    /// Lets 0/0 and infinity through to operations, functions and properties that are described above, and that either
    /// have a use for them or pass over them. All others refuse them.
    void takeAnyNumber(std::initializer_list<std::string_view> names);
    /// The same for a library that only calculates: all its functions.
    void takeAnyNumber();

    /// A new table, which lives as long as the program: objects point to it to the very end.
    static ClassInfo& begin();
    static const ClassInfo& finish(ClassInfo& info, std::string_view typeName, std::size_t size);

protected:
    explicit Description(ClassInfo& info) : info_(info) {}
    void addNeed(const ClassInfo* (*other)());
    void addHeld(const Binding& emptier);
    void addMaker(const Binding& binding);
    static void addOverload(std::vector<Overloads>& all, std::string_view name, const Binding& binding);
    static Property& addProperty(std::vector<Property>& all, std::string_view name, const Binding& getter);
    static Property& addProperty(std::vector<Property>& all, std::string_view name, const Binding& getter,
                                 const Binding& setter);

    ClassInfo& info_;
};

/// Describes a class, once, at the end of its own source file. Everything else that is known of it by name comes
/// from here: the scripts' view, templates, copies, JSON, reports.
template <class T>
class ClassOf : public Description {
public:
    explicit ClassOf(ClassInfo& info) : Description(info) {}

    template <class Base>
    void extends() {
        static_assert(std::is_base_of_v<Base, T> && !std::is_same_v<Base, T>);
        info_.base = &classOf<Base>();
    }
    /// `New` with these parameters.
    template <class... A>
    void constructor() {
        addMaker(detail::bindFunction(+[](A... arguments) { return create<T>(std::forward<A>(arguments)...); }));
    }

    /// An operation on an object: a member, or a function that takes the object first. Repeat the name to overload.
    template <class F>
    void operation(std::string_view name, F target) {
        addOverload(info_.operations, name, detail::bind<T>(target));
    }

    /// A value that scripts read, and write when there is a setter.
    // clang-format off
    template <class G>
        requires(!std::is_member_object_pointer_v<G>)
    Property& property(std::string_view name, G getter) {
        // clang-format on
        return addProperty(info_.properties, name, detail::bind<T>(getter));
    }
    template <class G, class S>
    Property& property(std::string_view name, G getter, S setter) {
        return addProperty(info_.properties, name, detail::bind<T>(getter), detail::bind<T>(setter));
    }
    // clang-format off
    template <class M, class C>
        requires std::is_member_object_pointer_v<M C::*>
    Property& property(std::string_view name, M C::*member) {
        // clang-format on
        auto place = static_cast<M Object::*>(static_cast<M T::*>(member));
        Binding getter = detail::bindGetter<M>(place), setter = detail::bindSetter<M>(place);
        Property& added = addProperty(info_.properties, name, getter, setter);
        added.member = true;
        return added;
    }
    template <class M, class C>
    void readOnly(std::string_view name, M C::* member) {
        auto place = static_cast<M Object::*>(static_cast<M T::*>(member));
        addProperty(info_.properties, name, detail::bindGetter<M>(place)).member = true;
    }

    /// Like a property, and scenes and templates set it, and copies carry it.
    template <class... F>
    void field(std::string_view name, F... accessors) {
        property(name, accessors...).saved = true;
    }

    /// Members that hold objects or callbacks and aren't described as such: `releaseHeld` empties them too.
    ///
    ///     it.holds(&DorvoHttp::task_, &DorvoHttp::onDone_);
    template <class... M, class... C>
    void holds(M C::*... members) {
        (addHeld(detail::bindEmptier(static_cast<M Object::*>(static_cast<M T::*>(members)))), ...);
    }
};

namespace detail {

template <class T>
const ClassInfo& describeOnce() {
    static const ClassInfo& described = []() -> const ClassInfo& {
        ClassInfo& info = Description::begin();
        if constexpr (std::is_base_of_v<Object, T> || !std::is_polymorphic_v<T>) {
            if constexpr (std::is_default_constructible_v<T>) info.make = [] { return Ref<Object>(create<T>()); };
            if constexpr (requires { T::template hooksOf<T>(); }) info.hooks = T::template hooksOf<T>();
            ClassOf<T> description(info);
            T::describe(description);
        } else {
            info.isImplementedBy = [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; };
        }
        return Description::finish(info, typeName<T>(), sizeof(T));
    }();
    return described;
}

}  // namespace detail

/// Declares the function that `DORVO_CLASS` defines. When the linker misses `described(ClassName<X>)`, that line is
/// missing from the source of X.
template <class T>
struct ClassName {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wpragmas"
#pragma GCC diagnostic ignored "-Wunknown-warning-option"
#pragma GCC diagnostic ignored "-Wnon-template-friend"
    friend const ClassInfo& described(ClassName);
#pragma GCC diagnostic pop
};

template <class T>
const ClassInfo& classOf() {
    if constexpr (fullTypeName<T>().find("anonymous") != std::string_view::npos)
        return detail::describeOnce<T>();
    else
        return described(ClassName<std::remove_const_t<T>>{});
}

template <class T, class... A>
Ref<T> create(A&&... arguments) {
    Ref<T> object(static_cast<Object*>(new T(std::forward<A>(arguments)...)), typename Ref<T>::Adopt{});
    object.object()->created(classOf<T>());
    return object;
}

template <class T>
std::vector<T> Convert<std::vector<T>, std::enable_if_t<!std::is_same_v<T, std::uint8_t>>>::read(const Call& call,
                                                                                                 int index) {
    std::vector<T> values;
    if (Ref<List> list = call.list(index)) {
        static const Operation item("item", {nullptr, detail::parametersOf<T>});
        Call items(item, list->items, call);
        for (int i = 0; i < items.count(); ++i) values.push_back(Convert<T>::read(items, i));
    }
    return values;
}

template <class T>
void Convert<std::vector<T>, std::enable_if_t<!std::is_same_v<T, std::uint8_t>>>::write(Call& call,
                                                                                        const std::vector<T>& values) {
    std::vector<Value> items;
    for (const auto& value : values) items.push_back(Value(value));
    call.answerList(std::move(items));
}

template <class R, class... A>
Callback<R(A...)> Convert<Callback<R(A...)>>::read(const Call& call, int index) {
    if (call.isNone(index)) return {};
    if (const void* native = call.nativeCallback(index, &detail::ThunksOf<R, A...>::callback))
        return *static_cast<const Callback<R(A...)>*>(native);
    Ref<ScriptFunction> function = call.function(index);
    return Callback<R(A...)>::of(function, [function](A... arguments) -> R {
        if constexpr (std::is_void_v<R>) {
            callScriptFunction(function, {toValue(arguments)...});
        } else {
            static const Operation answer("the function's answer", {nullptr, detail::parametersOf<R>});
            std::vector<Value> result{callScriptFunction(function, {toValue(arguments)...})};
            return Convert<R>::read(Call(answer, result), 0);
        }
    });
}

template <class R, class... A>
void Convert<Callback<R(A...)>>::write(Call& call, const Callback<R(A...)>& value) {
    if (!value || isScriptFunction(value.target().object())) return call.answerObject(value.target().object());
    call.answer(create<NativeCallback>(std::make_shared<Callback<R(A...)>>(value), &detail::ThunksOf<R, A...>::callback,
                                       detail::parametersOf<A...>));
}

}  // namespace dorvo
