#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/RectTransform.h"

namespace dorvo {

class ClassInfo;

/// One object of a scene: a name, a place in the tree, and components that make it do something.
class SceneObject : public Object {
public:
    static void describe(ClassOf<SceneObject>& it);
    ~SceneObject() override { end(); }

    /// An empty root object in the running world.
    static Ref<SceneObject> make(const std::string& name = "New Object");
    /// An empty object for UI, with a rectangle, below another.
    static Ref<SceneObject> makeRect(const std::string& name, const Ref<Transform>& parent = nullptr);
    /// Anywhere, by bare name or by "/" path from a root. Only active objects are found, except that the steps of a
    /// path below its root also find inactive ones. None when absent.
    static Ref<SceneObject> find(std::string_view nameOrPath);

    const std::string& name() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    /// Its own flag. Whether it shows also depends on those above.
    bool isActive() const { return active_; }
    void setActive(bool active);
    bool isActiveInHierarchy() const { return activeInHierarchy_; }
    std::int32_t layer() const { return layer_; }
    void setLayer(std::int32_t layer) { layer_ = layer; }
    const std::string& tag() const { return tag_; }
    void setTag(const std::string& tag) { tag_ = tag; }
    /// A mark for those who build lighting and scenery; nothing moves differently for it.
    bool isStatic() const { return static_; }
    void setStatic(bool isStatic) { static_ = isStatic; }
    /// Unique in a run, and never 0.
    std::int32_t instanceId() const { return instanceId_; }
    /// Stays when another scene replaces this one.
    void keepAcrossScenes();
    /// The names from the root down, joined by "/".
    std::string path() const;

    Transform& transform() const;
    /// Its rectangle; none for an object outside the UI.
    Ref<RectTransform> rectTransform() const;

    // Components, in the order in which they were added.
    template <class T>
    Ref<T> add() {
        return Ref<T>(static_cast<T*>(add(classOf<T>()).behind()));
    }
    Ref<Component> add(const ClassInfo& info);
    /// The first of a class, base class or interface; none when there is none.
    template <class T>
    T* get() const {
        for (const Ref<Component>& component : components_)
            if (T* found = matching<T>(component)) return found;
        return nullptr;
    }
    Ref<Component> get(const ClassInfo& info) const;
    template <class T>
    std::vector<Ref<T>> getAll() const {
        std::vector<Ref<T>> all;
        for (const Ref<Component>& component : components_)
            if (T* found = matching<T>(component)) all.emplace_back(found);
        return all;
    }
    std::vector<Ref<Component>> getAll(const ClassInfo& info) const;
    /// On the nearest object from here upwards, itself first.
    template <class T>
    T* getAbove() const {
        for (const SceneObject* object = this; object; object = object->above())
            if (T* found = object->get<T>()) return found;
        return nullptr;
    }
    Ref<Component> getAbove(const ClassInfo& info) const;
    /// In hierarchy order from here down, itself included.
    template <class T>
    std::vector<Ref<T>> getBelow(bool inactiveToo = false) const {
        std::vector<Ref<T>> all;
        visit([&](const SceneObject& object) {
            if (!inactiveToo && !object.isActiveInHierarchy()) return false;
            for (Ref<T>& found : object.getAll<T>()) all.push_back(std::move(found));
            return true;
        });
        return all;
    }
    std::vector<Ref<Component>> getBelow(const ClassInfo& info, bool inactiveToo = false) const;
    const std::vector<Ref<Component>>& components() const { return components_; }
    /// Visits itself and all below, parents first; `false` leaves out what is below.
    template <class F>
    void visit(F&& visitor) const {
        if (isDying() || !visitor(*this)) return;
        for (std::size_t i = 0; i < transform_->children_.size(); ++i)
            Ref<SceneObject>(transform_->children_[i])->visit(visitor);
    }

    /// Calls an operation by name on each component that has it. Nobody needs to.
    void send(std::string_view operation, const std::vector<Value>& arguments = {});

    /// A complete copy, named after this object with "(Clone)" behind it. Saved fields are carried over, and references
    /// inside are led to the copies; run-time state starts fresh.
    Ref<SceneObject> copy(const Ref<Transform>& parent = nullptr, bool keepWorldPlacement = false) const;

    /// Takes a root that is being assembled out of the world. It never wakes up: copies are made of it. It lives as
    /// long as somebody refers to it or to a part of it.
    void becomeTemplate();

    /// Marks it with all below. It is gone at the end of the frame, and lookups skip it at once. What is taken
    /// out of it until then lives on, unless it was destroyed itself.
    void destroy();
    /// Its children end first, then its components. Those can't give it new children or components: that fails.
    void destroyNow();
    bool isDying() const { return dying_; }

    std::string toText() const override { return name_; }

    /// While one of these lives, new objects sleep: no hook runs and nothing is active. Then all wake up together, so
    /// that each finds every other. Scenes, templates and copies are made under it. When an error ends it, nothing of
    /// it wakes up, and all of it is dropped.
    class Assembly {
    public:
        Assembly();
        ~Assembly();
        Assembly(const Assembly&) = delete;

    private:
        std::size_t first_;
        int errors_;
    };

private:
    friend class Component;
    friend class Transform;
    friend class World;
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    explicit SceneObject(const std::string& name);
    static Ref<SceneObject> make(const std::string& name, const ClassInfo& transform);

    template <class T>
    static T* matching(const Ref<Component>& component) {
        if (component->isDying()) return nullptr;
        return dynamic_cast<T*>(component.get());
    }
    SceneObject* above() const;
    Ref<Component> attach(const ClassInfo& info);
    void refreshActive();
    void collectChanged(std::vector<Ref<SceneObject>>& changed);
    static void wake(const std::vector<Ref<SceneObject>>& changed);
    void refreshDying();
    void requireOpen() const;
    void endChildren();
    void end();

    enum class Life : std::uint8_t {
        living,
        doomed,  // destroyed itself, not only with one above
        ending,  // its children end
        closed   // it takes nothing new
    };

    std::string name_;
    std::vector<Ref<Component>> components_;  // the transform first
    Transform* transform_ = nullptr;
    std::int32_t instanceId_;
    std::int32_t layer_ = 0;
    bool active_ = true;
    bool activeInHierarchy_ = false;
    bool static_ = false;
    std::string tag_;
    bool kept_ = false;
    Life life_ = Life::living;
    bool dying_ = false;   // itself or one above
    bool asleep_ = false;  // a root that is being assembled
};

}  // namespace dorvo
