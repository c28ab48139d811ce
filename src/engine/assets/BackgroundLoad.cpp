/*
 * Loads an asset with the files it refers to, in rounds. The worker opens the files from an index
 * on, then the main thread adds those that they named, and another round follows while one of
 * these has to be read. At the end the opened files are lent to their sources, and the ordinary
 * `load` puts the asset together.
 */
#include "engine/assets/BackgroundLoad.h"

#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/threads/Background.h"

namespace dorvo {

Ref<AssetRequest> BackgroundLoad::start(AssetSource& source, std::string_view name, const ClassInfo& wanted) {
    auto load = std::make_shared<BackgroundLoad>();
    load->request_ = create<AssetRequest>();
    load->wanted_ = &wanted;
    load->add(source, name, wanted);
    load->openFrom(0);
    return load->request_;
}

/// False when the source has no such file.
bool BackgroundLoad::add(AssetSource& source, std::string_view name, const ClassInfo& wanted) {
    std::optional<AssetSource::Found> found = source.find(name, wanted);
    // `known_` keeps files that name each other from being added without end. A known file still
    // counts as found, so `goOnFrom` doesn't look for it in the resources too.
    if (!found || !known_.emplace(&source, *found).second) return found.has_value();
    File file{Ref<AssetSource>(&source), *found, source.loaded_[*found], source.names_[found->index]};
    if (!file.loaded) file.read = source.reader(found->index);
    files_.push_back(std::move(file));
    return true;
}

/// What goes wrong is kept for the last step, which logs it if the file is needed at all.
void BackgroundLoad::File::open() {
    if (!read) return;
    try {
        AssetFile file{name, std::exchange(read, nullptr)()};
        if (found.kind->named) named = found.kind->named(file);
        finish = found.kind->open(std::move(file));
    } catch (const std::exception&) {
        // A damaged file names nothing, so nothing more is read for it.
        named.clear();
        finish = [error = std::current_exception()](AssetSource&) -> Ref<Object> { std::rethrow_exception(error); };
    }
}

void BackgroundLoad::openFrom(std::size_t first) {
    // Both steps hold the load, since `start` drops its own pointer on returning.
    std::shared_ptr<BackgroundLoad> self = shared_from_this();
    std::int64_t size = 0;
    for (std::size_t i = first; i < files_.size(); ++i)
        if (files_[i].read) size += files_[i].source->fileSize(files_[i].found.index);
    Background::run(
        size,
        [self, first] {
            for (std::size_t i = first; i < self->files_.size(); ++i) self->files_[i].open();
        },
        [self, first] { self->goOnFrom(first); });
}

void BackgroundLoad::goOnFrom(std::size_t first) {
    // `add` appends to `files_`, so the old end marks the next round: if file 0 names two new
    // files, `end` is 1 and the round covers 1 and 2.
    std::size_t end = files_.size();
    for (std::size_t i = first; i < end; ++i) {
        // Copied, because a growing `files_` moves its elements.
        Ref<AssetSource> source = files_[i].source;
        for (const std::string& name : std::exchange(files_[i].named, {}))
            if (source && !add(*source, name, classOf<Object>())) add(*Resources::source(), name, classOf<Object>());
    }
    for (std::size_t i = end; i < files_.size(); ++i)
        if (files_[i].read) return openFrom(end);

    // Set before `finish`, so the request ends even if that throws; its asset then stays none.
    request_->done_ = true;
    Ref<Object> asset = finish();
    if (asset && asset->classInfo().isA(*wanted_)) request_->asset_ = asset;
}

Ref<Object> BackgroundLoad::finish() {
    if (files_.empty()) return nullptr;
    const File& asked = files_.front();
    if (asked.loaded) return asked.loaded;
    for (File& file : files_)
        if (file.finish) file.source->opened_[file.found] = std::move(file.finish);
    Ref<Object> asset = asked.source->load(asked.found);
    for (const File& file : files_) file.source->opened_.erase(file.found);
    return asset;
}

}  // namespace dorvo
