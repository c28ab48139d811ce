/*
 * Turns the JSON form of scenes and templates into objects. The text is parsed once, and `build`
 * then goes through the result in two passes: `Builder::make` creates the whole tree with its
 * components and puts their fields aside, and `Builder::setFields` fills them in when all objects
 * exist. `FieldWriter` does the filling, and turns plain values into records, objects of the file,
 * shaders or assets. An error collects the place where it happened on its way out.
 */
#include "engine/assets/SceneFile.h"

#include <algorithm>

#include "engine/assets/AssetSource.h"
#include "engine/data/Json.h"
#include "engine/drawing/Shader.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// Runs a step, and says where it failed.
template <class F>
void at(const std::string& place, F&& step) {
    // Nested steps build the place from the outside in: a bad layer of the child "txt" of "okBtn"
    // is reported as "okBtn: txt: layer: " and the reason.
    try {
        step();
    } catch (const Error& error) {
        throw FormatError(place + ": " + error.what());
    }
}

/// The object that a path leads to, from another one; a leading "/" starts at the root of that name.
Ref<Transform> follow(std::string_view path, const SceneObject& origin, const std::vector<Ref<SceneObject>>& roots) {
    Ref<Transform> here(&origin.transform());
    if (path.starts_with('/')) {
        // For "/UI Root/a" `end` is 8, the root's name is the 7 characters after the slash, and 9
        // are removed, which leaves "a". For "/UI Root" alone `end` is the size, and the limit
        // below leaves an empty path, which means the root itself.
        std::size_t end = std::min(path.find('/', 1), path.size());
        auto root = std::find_if(roots.begin(), roots.end(),
                                 [&](const Ref<SceneObject>& one) { return one->name() == path.substr(1, end - 1); });
        if (root == roots.end()) return nullptr;
        here = Ref<Transform>(&(*root)->transform());
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    // Steps up count only at the start of a path. "../noBtn" goes to the parent and leaves
    // "noBtn"; "." and ".." are shorter than the 3 characters to remove, hence the limit. Above a
    // root there is no parent, which ends the loop with none.
    while (here && (path == "." || path == ".." || path.starts_with("../"))) {
        if (path != ".") here = here->parent();
        path.remove_prefix(std::min<std::size_t>(path.size(), 3));
    }
    return !here || path.empty() ? here : here->find(path);
}

/// Sets fields as files have them.
class FieldWriter {
public:
    FieldWriter(AssetSource& assets, const SceneObject* origin, const std::vector<Ref<SceneObject>>& roots)
        : assets_(assets), origin_(origin), roots_(roots) {}

    void set(Object& object, const Value& fields) const {
        Ref<Dictionary> given = fields.as<Dictionary>();
        if (!given) throw FormatError("its fields must stand in {}");
        const ClassInfo& info = object.classInfo();
        // All names are checked before the first setter runs, so an unknown field fails with the
        // object still unchanged.
        for (auto& [name, value] : given->entries) {
            const Property* property = info.findProperty(name.text());
            if (!property || !property->saved) throw FormatError(info.name + " has no field " + name.text());
        }
        for (const Property* property : info.savedProperties()) {  // in their own order: some build on others
            const Value* value = given->find(property->name);
            if (!value) continue;
            // The setter's parameter decides what the plain value is turned into; `refer` is
            // handed along for values that stand for objects.
            const Operation& setter = property->setter.operations.front();
            at(info.name + "." + property->name, [&] {
                setter.call(&object, {json::adapt(setter.parameters->front(), *value,
                                                  [this](auto& wanted, auto& plain) { return refer(wanted, plain); })});
            });
        }
    }

private:
    /// The object that a value stands for: a record, something in the file, or an asset.
    Value refer(const ClassInfo& wanted, const Value& plain) const {
        bool isComponent = wanted.isA(classOf<Component>());
        if (plain.as<Dictionary>()) {
            if (!wanted.make || isComponent) throw FormatError("a " + wanted.name + " can't stand in a file");
            Ref<Object> record = wanted.make();
            set(*record, plain);
            return record;
        }
        if (!plain.isText()) throw FormatError("must be a " + wanted.name + ", by its path or name");
        const std::string& name = plain.text();
        // The ending tells a template from an object of the file: "txt" is followed as a path,
        // "gui/row.template" goes to the asset source.
        if ((isComponent || &wanted == &classOf<SceneObject>()) && !name.ends_with(".template")) {
            // A data asset has no origin, so there each path to an object fails.
            Ref<Transform> found = origin_ ? follow(name, *origin_, roots_) : nullptr;
            if (!found) throw FormatError("there is no object " + name);
            if (!isComponent) return found->owner();
            Ref<Component> component = found->sceneObject().get(wanted);
            if (!component) throw FormatError(name + " has no " + wanted.name);
            return component;
        }
        if (&wanted == &classOf<Shader>()) {  // it is code, and no source has a file of it
            if (Ref<Shader> shader = Shader::find(name)) return shader;
            throw FormatError("there is no shader " + name);
        }
        // A component is no asset of its own, so its template is asked for, which also makes the
        // cast below valid. The answer is the component of the template itself, not of a copy.
        Ref<Object> found = assets_.require(name, isComponent ? classOf<SceneObject>() : wanted);
        if (!isComponent) return found;
        Ref<Component> component = static_cast<SceneObject&>(*found).get(wanted);
        if (!component) throw FormatError(name + " has no " + wanted.name);
        return component;
    }

    AssetSource& assets_;
    const SceneObject* origin_;
    const std::vector<Ref<SceneObject>>& roots_;
};

/// Makes the objects first and sets the fields then, so that these may refer to any object of the file.
class Builder {
public:
    explicit Builder(AssetSource& assets) : assets_(assets) {}
    std::vector<Ref<SceneObject>> roots;

    void make(const Value& description, const Ref<Transform>& parent) {
        Ref<Dictionary> given = description.as<Dictionary>();
        if (!given) throw FormatError("an object must stand in {}");
        Value name = given->get("name");
        if (!name.isText()) throw FormatError("an object has no name");
        Ref<SceneObject> object = begin(name.text(), given->get("from"));
        if (parent)
            object->transform().setParent(parent);
        else
            roots.push_back(object);
        at(name.text(), [&] {
            for (auto& [key, value] : given->entries) {
                const std::string& word = key.text();
                // `begin` has used the first two; the children follow below, after the components
                // of their parent.
                if (word == "name" || word == "from" || word == "children") continue;
                auto as = [&](ParameterKind kind) {
                    Value plain;
                    // These kinds refer to no object, so no function to find one is given.
                    at(word, [&] { plain = json::adapt({kind}, value, nullptr); });
                    return plain;
                };
                if (word == "active")
                    object->setActive(as(ParameterKind::flag).flag());
                else if (word == "static")
                    object->setStatic(as(ParameterKind::flag).flag());
                else if (word == "layer")
                    object->setLayer(as(ParameterKind::number).int32());
                else if (word == "tag")
                    object->setTag(as(ParameterKind::text).text());
                else
                    addComponents(*object, word, value);
            }
            Value children = given->get("children");
            if (children.isNone()) return;
            Ref<List> list = children.as<List>();
            if (!list) throw FormatError("children must be a list");
            for (const Value& child : list->items) make(child, Ref<Transform>(&object->transform()));
        });
    }

    void setFields() {
        // Each component's own object is the origin of its paths, and the roots are those of the
        // whole file.
        for (auto& [component, fields] : fields_)
            at(component->sceneObject().path(),
               [&] { FieldWriter(assets_, &component->sceneObject(), roots).set(*component, fields); });
    }

private:
    Ref<SceneObject> begin(const std::string& name, const Value& from) {
        if (from.isNone()) return SceneObject::make(name);
        // The loaded asset is shared with others who ask for it, so the file's changes go to a
        // copy, which then takes the name given here.
        Ref<SceneObject> copy = as<SceneObject>(assets_.require(from.text(), classOf<SceneObject>()))->copy();
        copy->setName(name);
        return copy;
    }

    void addComponents(SceneObject& object, const std::string& className, const Value& value) {
        const ClassInfo& info = ClassRegistry::require(className);
        if (Ref<List> several = value.as<List>()) {
            // A list of two adds two components and an empty list adds none, whereas a plain {}
            // adds one and sets nothing on it.
            for (const Value& fields : several->items) fields_.emplace_back(object.add(info), fields);
        } else {
            fields_.emplace_back(object.add(info), value);
        }
    }

    AssetSource& assets_;
    // In the order of creation, a parent's components before those of its children; the setters
    // run in this order too.
    std::vector<std::pair<Ref<Component>, Value>> fields_;
};

}  // namespace

SceneFile::SceneFile(std::string_view text) {
    Value content = json::parse(text);
    if (Ref<List> roots = content.as<List>())
        roots_ = roots->items;
    else
        roots_ = {content};
}

std::vector<Ref<SceneObject>> SceneFile::build(const SceneObject::Assembly&, AssetSource& assets) const {
    Builder builder(assets);
    for (const Value& root : roots_) builder.make(root, nullptr);
    // Only after the last root, since a path like "/UI Root/a" may lead into any of them.
    builder.setFields();
    return std::move(builder.roots);
}

void setFields(Object& object, const Value& fields, AssetSource& assets) {
    // With no origin and no roots, only records, shaders and assets can be referred to. The writer
    // keeps a reference to the empty list, which lives just to the end of this statement.
    FieldWriter(assets, nullptr, {}).set(object, fields);
}

}  // namespace dorvo
