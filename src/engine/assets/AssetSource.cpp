/*
 * Finds assets by name and class, loads them and remembers them. setNames() builds the index that
 * find() searches; load() answers with a remembered asset or runs open() and then finish(). The
 * last step may come back through require() for other assets, so loading is recursive, and
 * unfinished_ tracks the chain. The living sources stand in one shared list, by which release()
 * and dropUnused() reach what each of them remembers.
 */
#include "engine/assets/AssetSource.h"

#include <algorithm>
#include <numeric>
#include <unordered_set>

#include "engine/assets/Asset.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Templates.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

constexpr std::size_t longestChain = 64;  // each link takes a piece of the stack

std::vector<AssetSource*>& sources() {
    // Made on first use, inside the constructor of the first source, so it also outlives sources
    // that are static objects.
    static std::vector<AssetSource*> all;
    return all;
}

std::string_view extensionOf(std::string_view name) {
    std::size_t dot = name.rfind('.');
    // A dot before the last slash belongs to a folder: v1.2/readme has no extension. Otherwise the
    // dot is part of the answer.
    return dot == name.npos || name.find('/', dot) != name.npos ? std::string_view() : name.substr(dot);
}

std::string_view withoutExtension(std::string_view name) {
    return name.substr(0, name.size() - extensionOf(name).size());
}

// Templates are scene objects and not assets, so each sort is ended in its own way.
void end(const Ref<Object>& loaded) {
    if (auto* asset = dynamic_cast<Asset*>(loaded.get())) asset->destroy();
    if (auto* object = dynamic_cast<SceneObject*>(loaded.get())) object->destroyNow();
}

}  // namespace

AssetSource::AssetSource() { sources().push_back(this); }
AssetSource::~AssetSource() { std::erase(sources(), this); }

void AssetSource::setNames(std::vector<std::string> names, bool shortNamesToo) {
    names_ = std::move(names);
    // The keys are views into names_, so the index must be rebuilt whenever the names change.
    indices_.clear();
    std::vector<std::size_t> order(names_.size());
    std::iota(order.begin(), order.end(), 0);
    // Shorter paths come first, so the plain name a means ui/a.png rather than old/menu/a.png.
    // Among equal lengths a .jpeg goes last, and the rest keep their order.
    std::ranges::stable_sort(order, {}, [this](std::size_t i) {
        // A forgotten ".jpeg" takes the place of no other picture.
        return std::pair(withoutExtension(names_[i]).size(), extensionOf(names_[i]) == ".jpeg");
    });
    for (std::size_t i : order) {
        std::string_view name = names_[i], extension = extensionOf(name);
        // With short names, ui/icons/a.png is entered as itself, icons/a.png and a.png, each also
        // without the extension. Otherwise only the full name is, with and without it.
        while (true) {
            indices_[name].push_back(i);
            if (!extension.empty()) indices_[name.substr(0, name.size() - extension.size())].push_back(i);
            std::size_t slash = name.find('/');
            if (!shortNamesToo || slash == name.npos) break;
            name.remove_prefix(slash + 1);
        }
    }
}

std::optional<AssetSource::Found> AssetSource::find(std::string_view name, const ClassInfo& wanted) const {
    auto candidates = indices_.find(text::toLower(name));
    if (candidates == indices_.end()) return std::nullopt;
    // The first is a file whose kind surely gives the wanted class, the second one whose kind has
    // a broader class, such as a .data file, where only the content tells what it makes.
    std::optional<Found> sure, perhaps;
    for (std::size_t index : candidates->second) {
        for (const AssetKind& kind : assetKinds()) {
            if (kind.extension != extensionOf(names_[index])) continue;
            if (kind.classInfo().isA(wanted))
                sure = sure.value_or(Found{index, &kind});
            else if (!perhaps && wanted.isA(kind.classInfo()))
                perhaps = Found{index, &kind};  // it tells its class
        }
    }
    if (!sure || !perhaps) return sure ? sure : perhaps;
    // A description beside a file says more than the file does: a sprite's knows its borders.
    const std::string &plain = names_[sure->index], &described = names_[perhaps->index];
    // A description wins only if it lies in the same folder under the same name: ui/a.data may
    // replace ui/a.png, but not other/a.png.
    if (plain.substr(0, plain.rfind('.')) != described.substr(0, described.rfind('.'))) return sure;
    // A remembered asset knows its class; without one the description has to be read and parsed
    // just for that.
    auto loaded = loaded_.find({perhaps->index, perhaps->kind});
    const ClassInfo* info = loaded != loaded_.end() && loaded->second ? &loaded->second->classInfo()
                                                                      : classDescribedBy(reader(perhaps->index));
    return info && info->isA(wanted) ? perhaps : sure;
}

/// Does the long work, unless that was done in the background.
AssetSource::Finish AssetSource::open(const Found& found) {
    // Taken out and not merely looked up, because a last step may move its content away and can't
    // run again.
    if (auto opened = opened_.extract(found)) return std::move(opened.mapped());
    return found.kind->open({names_[found.index], reader(found.index)()});
}

/// Runs the last step and remembers what comes of it.
Ref<Object> AssetSource::finish(const Found& found, const Finish& finish) {
    const std::string& name = names_[found.index];
    // An entry is a file together with a kind, so a sprite may load the texture of its own file
    // without counting as a circle.
    if (std::find(unfinished_.begin(), unfinished_.end(), found) != unfinished_.end())
        throw FormatError(name + " refers back to itself");
    if (unfinished_.size() >= longestChain) throw FormatError(name + " ends too long a chain of assets");
    unfinished_.push_back(found);
    Ref<Object> asset;
    try {
        asset = finish(*this);
        // Nested loads take their own entries off again, on success and on failure, so the last
        // entry is this one.
        unfinished_.pop_back();
    } catch (...) {
        unfinished_.pop_back();
        throw;
    }
    if (!asset) throw FormatError("the file is damaged");
    // Sets a name only where the last step gave none: ui/a.png becomes a. Without a slash, rfind()
    // + 1 wraps to 0 and the whole name is used.
    if (auto* named = dynamic_cast<Asset*>(asset.behind()); named && named->name().empty())
        named->setName(std::string(withoutExtension(std::string_view(name).substr(name.rfind('/') + 1))));
    if (auto* root = dynamic_cast<SceneObject*>(asset.behind())) Templates::add(*root);
    return loaded_[found] = asset;
}

Ref<Object> AssetSource::load(const Found& found) {
    // The lookup leaves an empty entry behind when loading fails. That counts as not loaded, so
    // the next call tries again; dropUnused() clears such entries.
    if (Ref<Object> asset = loaded_[found]) return asset;
    try {
        requireAlive();
        return finish(found, open(found));
    } catch (const std::exception& error) {
        // When an asset inside another fails, it is logged here first; unless the built-in
        // resources have it, require() then throws and the outer asset is logged as well.
        log::warning("the asset " + names_[found.index] + " can't be loaded: " + error.what());
        return nullptr;
    }
}

Ref<Object> AssetSource::load(std::string_view name, const ClassInfo& wanted) {
    requireAlive();
    std::optional<Found> found = find(name, wanted);
    Ref<Object> asset = found ? load(*found) : nullptr;
    // find() may settle on a description of a broader class, so what was really made is tested
    // again.
    return asset && asset->classInfo().isA(wanted) ? asset : nullptr;
}

Ref<Object> AssetSource::require(std::string_view name, const ClassInfo& wanted) {
    Ref<Object> asset = load(name, wanted);
    // The built-in resources are the fallback, but not for themselves, as that would repeat the
    // same search.
    if (!asset && this != Resources::source().behind()) asset = Resources::load(name, wanted);
    if (!asset) throw FormatError("there is no " + wanted.name + " " + std::string(name));
    return asset;
}

Ref<AssetRequest> AssetSource::loadLater(std::string_view name, const ClassInfo& wanted) {
    requireAlive();
    return BackgroundLoad::start(*this, name, wanted);
}

void AssetSource::release(const Ref<Object>& asset) {
    // Forgets the object in each source, so that the next load makes it anew.
    for (AssetSource* source : sources())
        std::erase_if(source->loaded_, [&](auto& one) { return one.second.behind() == asset.behind(); });
}

void AssetSource::dropUnused() {
    // Does nothing unless releasing_ was set, and resets it, so one request leads to one sweep.
    if (!std::exchange(releasing_, false)) return;
    for (bool more = true; more;) {  // an asset may be the last to hold another
        Object::freeUnreferenced();
        more = false;
        // A count of 1 means that only this map still holds the asset. When a material goes that
        // was the last to hold a texture, the texture's count falls to 1 and the next round takes
        // it.
        for (AssetSource* source : sources())
            more |= std::erase_if(source->loaded_,
                                  [](auto& one) { return !one.second || one.second->references() == 1; }) > 0;
        if (more) continue;
        // Reached once no source has anything left to drop. Templates that a source still
        // remembers are reported as such to endUnused(); if it ends others, their assets may be
        // free now, so the loop goes round again.
        std::unordered_set<const Object*> remembered;
        for (AssetSource* source : sources())
            for (auto& [found, asset] : source->loaded_) remembered.insert(asset.behind());
        more = Templates::endUnused([&](const SceneObject& root) { return remembered.contains(&root); });
    }
}

void AssetSource::destroyAll() {
    // The map is emptied before the first asset ends, so nothing that this sets off can change the
    // map under the loop.
    for (auto& [key, loaded] : std::exchange(loaded_, {})) end(loaded);
}

void AssetSource::describe(ClassOf<AssetSource>& it) {
    it.extends<Object>();
    it.abstract();
    it.operation("GetAllAssetNames", &AssetSource::names);
    it.operation(
        "Contains",
        +[](AssetSource& self, std::string name) { return self.find(name, classOf<Object>()).has_value(); });
    it.operation(
        "LoadAsset", +[](AssetSource& self, std::string name, std::optional<std::string> className) {
            // Without a class any kind fits, and the first in the table for the extension is
            // taken.
            return self.load(name, className ? ClassRegistry::require(*className) : classOf<Object>());
        });
    it.operation(
        "LoadAssetAsync", +[](AssetSource& self, std::string name, std::optional<std::string> className) {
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
