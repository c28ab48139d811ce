#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class AssetSource;

/// The readable form of scenes and templates: named objects with their components and fields, in JSON. A template is
/// one object, a scene a list of them.
///
///     {"name": "okBtn", "active": false,
///      "RectTransform": {"sizeDelta": [160, 60]},
///      "Image": {"sprite": "gui/button.png"},
///      "DorvoButton": {"label": "txt"},
///      "children": [{"name": "txt", "Text": {"text": "OK"}}]}
///
/// Each key that isn't `name`, `active`, `layer`, `tag`, `static` or `children` is a component class; several
/// components of one class stand in a list. A field refers to an object or to a component of it by path: "txt" and
/// "a/b" below its own object, "." that itself, "../noBtn" beside it, "/UI Root/a" from a root of the file. It refers
/// to an asset by its name with extension, and to a shader by its name.
///
/// One more key is no class: with `"from": "people/girl.glb"` the object starts as a copy of that model or template.
class SceneFile {
public:
    /// On any thread. Fails with a `FormatError` when the text isn't such a file.
    explicit SceneFile(std::string_view text);

    /// Makes the objects, and answers the roots. They wake up with the assembly. Fails with a `FormatError` that says
    /// where and what; then the assembly drops what there is.
    std::vector<Ref<SceneObject>> build(const SceneObject::Assembly& assembly, AssetSource& assets) const;

private:
    std::vector<Value> roots_;
};

/// Sets the described fields of a data asset from the same readable form.
void setFields(Object& object, const Value& fields, AssetSource& assets);

}  // namespace dorvo
