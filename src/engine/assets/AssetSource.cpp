#include "engine/assets/AssetSource.h"

#include <algorithm>

#include "engine/assets/Asset.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/threads/Background.h"

namespace dorvo {
namespace {

std::vector<AssetSource*>& sources() {
    static std::vector<AssetSource*> all;
    return all;
}

/// A template's parts may refer to its root, so that it would live on without anybody. Therefore all are kept in sight.
struct Template {
    Ref<SceneObject> root;
    std::int32_t own = 0;  // references from its parts
};
std::vector<Template>& templates() {
    static std::vector<Template> all = [] {
        Object::atEnd([] {
            for (const Template& one : std::exchange(templates(), {})) one.root->destroyNow();
        });
        return std::vector<Template>();
    }();
    return all;
}

std::int32_t count(const Value& value, const Object* sought) {
    Ref<Object> object = value.object();
    std::int32_t found = object.behind() == sought;
    if (auto* list = dynamic_cast<List*>(object.behind()))
        for (const Value& item : list->items) found += count(item, sought);
    return found;
}

std::int32_t countOwn(const SceneObject& root) {
    std::int32_t found = 0;
    for (const Ref<Component>& component : root.getBelow<Component>(true))
        for (const Property* field : component->classInfo().savedProperties())
            found += count(field->getter.operations.front().call(component.behind(), {}), &root);
    return found;
}

std::string_view extensionOf(std::string_view name) {
    std::size_t dot = name.rfind('.');
    return dot == name.npos || name.find('/', dot) != name.npos ? std::string_view() : name.substr(dot);
}

void end(const Ref<Object>& loaded) {
    if (auto* asset = dynamic_cast<Asset*>(loaded.get())) asset->destroy();
    if (auto* object = dynamic_cast<SceneObject*>(loaded.get())) object->destroyNow();
}

void warn(const std::string& name, const std::exception& error) {
    log::warning("the asset " + name + " can't be loaded: " + error.what());
}

}  // namespace

AssetSource::AssetSource() { sources().push_back(this); }
AssetSource::~AssetSource() { std::erase(sources(), this); }

void AssetSource::setNames(std::vector<std::string> names, bool shortNamesToo) {
    names_ = std::move(names);
    indices_.clear();
    for (std::size_t i = 0; i < names_.size(); ++i) {
        std::string_view name = names_[i], extension = extensionOf(name);
        while (true) {
            indices_[std::string(name)].push_back(i);
            if (!extension.empty()) indices_[std::string(name.substr(0, name.size() - extension.size()))].push_back(i);
            std::size_t slash = name.find('/');
            if (!shortNamesToo || slash == name.npos) break;
            name.remove_prefix(slash + 1);
        }
    }
}

std::optional<AssetSource::Found> AssetSource::find(std::string_view name, const ClassInfo& wanted) const {
    auto candidates = indices_.find(text::toLower(name));
    if (candidates == indices_.end()) return std::nullopt;
    std::optional<Found> sure, perhaps;
    for (std::size_t index : candidates->second) {
        for (const AssetKind& kind : assetKinds()) {
            if (kind.extension != extensionOf(names_[index])) continue;
            if (kind.classInfo().isA(wanted)) sure = sure.value_or(Found{index, &kind});
            else if (!perhaps && wanted.isA(kind.classInfo())) perhaps = Found{index, &kind};  // it tells its class
        }
    }
    if (!sure || !perhaps) return sure ? sure : perhaps;
    // A description beside a file says more than the file does: a sprite's knows its borders.
    const std::string &plain = names_[sure->index], &described = names_[perhaps->index];
    if (plain.substr(0, plain.rfind('.')) != described.substr(0, described.rfind('.'))) return sure;
    auto loaded = loaded_.find({perhaps->index, perhaps->kind});
    const ClassInfo* info = loaded != loaded_.end() && loaded->second ? &loaded->second->classInfo()
                                                                      : classDescribedBy(reader(perhaps->index));
    return info && info->isA(wanted) ? perhaps : sure;
}

/// Runs the last step and remembers what comes of it.
Ref<Object> AssetSource::finish(const Found& found, const FinishAsset& finish) {
    Key key{found.index, found.kind};
    Ref<Object>& loaded = loaded_[key];
    if (loaded) return loaded;
    const std::string& name = names_[found.index];
    if (std::find(unfinished_.begin(), unfinished_.end(), key) != unfinished_.end())
        throw FormatError(name + " refers back to itself");
    unfinished_.push_back(key);
    Ref<Object> asset;
    try {
        asset = finish(*this);
        unfinished_.pop_back();
    } catch (...) {
        unfinished_.pop_back();
        throw;
    }
    if (!asset) throw FormatError("the file is damaged");
    if (auto* named = dynamic_cast<Asset*>(asset.behind()); named && named->name().empty()) {
        std::string_view file = std::string_view(name).substr(name.rfind('/') + 1);
        named->setName(std::string(file.substr(0, file.size() - extensionOf(file).size())));
    }
    if (auto* root = dynamic_cast<SceneObject*>(asset.behind())) templates().push_back({Ref<SceneObject>(root)});
    return loaded = asset;
}

Ref<Object> AssetSource::load(std::string_view name, const ClassInfo& wanted) {
    requireAlive();
    std::optional<Found> found = find(name, wanted);
    if (!found) return nullptr;
    try {
        Ref<Object> asset = loaded_[{found->index, found->kind}];
        if (!asset) asset = finish(*found, found->kind->open({names_[found->index], reader(found->index)()}));
        return asset->classInfo().isA(wanted) ? asset : nullptr;
    } catch (const Error& error) {
        warn(names_[found->index], error);
        return nullptr;
    }
}

Ref<Object> AssetSource::require(std::string_view name, const ClassInfo& wanted) {
    Ref<Object> asset = load(name, wanted);
    if (!asset && this != Resources::source().behind()) asset = Resources::load(name, wanted);
    if (!asset) throw FormatError("there is no " + wanted.name + " " + std::string(name));
    return asset;
}

Ref<AssetRequest> AssetSource::loadLater(std::string_view name, const ClassInfo& wanted) {
    requireAlive();
    struct Work {
        Read read;
        FinishAsset finish;
        std::string failure;
    };
    Ref<AssetRequest> request = create<AssetRequest>();
    std::optional<Found> found = find(name, wanted);
    auto work = std::make_shared<Work>();
    if (found && !loaded_[{found->index, found->kind}]) work->read = reader(found->index);
    std::string file = found ? names_[found->index] : "";
    Background::run(
        [work, file, kind = found ? found->kind : nullptr] {
            try {
                if (work->read) work->finish = kind->open({file, work->read()});
            } catch (const Error& error) {
                work->failure = error.what();
            }
            work->read = nullptr;
        },
        [work, request, found, self = Ref<AssetSource>(this), wanted = &wanted] {
            request->done_ = true;
            if (!found || !self) return;
            try {
                if (!work->failure.empty()) throw FormatError(work->failure);
                Ref<Object> asset = self->loaded_[{found->index, found->kind}];
                if (!asset && work->finish) asset = self->finish(*found, work->finish);
                if (asset && asset->classInfo().isA(*wanted)) request->asset_ = asset;
            } catch (const Error& error) {
                warn(self->names_[found->index], error);
            }
        });
    return request;
}

void AssetSource::release(const Ref<Object>& asset) {
    for (AssetSource* source : sources())
        std::erase_if(source->loaded_, [&](auto& one) { return one.second.behind() == asset.behind(); });
}

void AssetSource::dropUnused() {
    if (!std::exchange(releasing_, false)) return;
    for (Template& one : templates()) one.own = countOwn(*one.root);
    std::unordered_map<const Object*, std::int32_t> uncounted;  // references that don't count as use
    for (const Template& one : templates()) uncounted[one.root.behind()] = one.own + 1;
    auto isUnused = [&](const Ref<Object>& asset) {
        if (!asset) return true;
        auto found = uncounted.find(asset.behind());
        return asset->references() == 1 + (found == uncounted.end() ? 0 : found->second);
    };
    for (bool more = true; more;) {  // an asset may be the last to hold another
        Object::freeUnreferenced();
        more = false;
        for (AssetSource* source : sources())
            more |= std::erase_if(source->loaded_, [&](auto& one) { return isUnused(one.second); }) > 0;
        more |= std::erase_if(templates(), [](const Template& one) {
            if (one.root && one.root->references() == one.own + 1) one.root->destroyNow();
            return !one.root;
        }) > 0;
    }
}

void AssetSource::destroyAll() {
    for (auto& [key, loaded] : std::exchange(loaded_, {})) end(loaded);
}

void AssetSource::describe(ClassOf<AssetSource>& it) {
    it.extends<Object>();
    it.abstract();
    it.operation("GetAllAssetNames", &AssetSource::names);
    it.operation("Contains", +[](AssetSource& self, std::string name) {
        return self.find(name, classOf<Object>()).has_value();
    });
    it.operation("LoadAsset", +[](AssetSource& self, std::string name, std::optional<std::string> className) {
        return self.load(name, className ? ClassRegistry::require(*className) : classOf<Object>());
    });
    it.operation("LoadAssetAsync", +[](AssetSource& self, std::string name, std::optional<std::string> className) {
        return self.loadLater(name, className ? ClassRegistry::require(*className) : classOf<Object>());
    });
}

void AssetRequest::describe(ClassOf<AssetRequest>& it) {
    it.extends<PendingOperation>();
    it.abstract();
    it.property("asset", &AssetRequest::asset);
}
DORVO_CLASS(AssetSource);
DORVO_CLASS(AssetRequest);

}  // namespace dorvo
