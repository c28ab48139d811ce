/*
 * Keeps names and values in memory and on disk as one JSON object. The constructor loads from the
 * nine possible places and enters the object in the registry that all() holds; set() and remove()
 * only change the map and mark it unsaved. save() writes the whole map through write() and turns
 * an exception into a later attempt, while saveDue() and saveAll() walk the registry. Entries of
 * other places are merged while loading, but those places are deleted only after the merged file
 * is written.
 */
#include "engine/files/SettingsFile.h"

#include <unistd.h>

#include <vector>

#include "engine/data/Base64.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/NewFile.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Collections.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr double secondsBetweenAttempts = 5;

// The file is one JSON object. An entry that JSON can't spell stands there as "bytes:NAME": [VALUE], with its name and
// its text in Base64.
constexpr std::string_view bytesMark = "bytes:";

std::vector<SettingsFile*>& all() {
    static std::vector<SettingsFile*> files;
    return files;
}

std::string decoded(std::string_view letters) { return std::string(view(base64::decode(letters))); }

std::string written(const std::map<std::string, Value>& entries) {
    Ref<Dictionary> content = create<Dictionary>();
    for (auto& [key, value] : entries) {
        // A name that itself starts with the mark is wrapped too, so the mark in the file stands
        // only before encoded names.
        if (!key.starts_with(bytesMark) && json::canSpell(key) && json::canSpell(value.text())) {
            content->set(key, value);
            continue;
        }
        Ref<List> wrapped = create<List>();
        wrapped->items.push_back(value.isText() ? Value(base64::encode(value.text())) : value);
        content->set(std::string(bytesMark) + base64::encode(key), wrapped);
    }
    return json::write(content);
}

using Entries = std::map<std::string, Value>;

Entries entriesIn(const std::string& text) {
    Ref<Dictionary> content = json::parse(text).as<Dictionary>();
    if (!content) throw FormatError("it holds no JSON object");
    Entries entries;
    for (auto& [key, value] : content->entries) {
        if (value.isText() || value.isNumber()) entries[key.text()] = value;
        Ref<List> wrapped = value.as<List>();
        // A list counts only with exactly one item and a marked name, which also makes front()
        // below legal. Anything else that is neither text nor number is skipped without an error.
        if (!wrapped || wrapped->items.size() != 1 || !key.text().starts_with(bytesMark)) continue;
        const Value& inner = wrapped->items.front();
        std::string name = decoded(key.text().substr(bytesMark.size()));
        entries[name] = inner.isText() ? Value(decoded(inner.text())) : Value(inner.int64());
    }
    return entries;
}

enum class State { missing, sound, damaged, unread };

struct Found {
    State state;
    Entries entries;
};

// FormatError means that the content is wrong and the file may be put aside. Any other exception
// says nothing about the content, so the file counts as unread and must not be touched.
Found read(const std::string& path) {
    try {
        if (Files::isMissing(path)) return {State::missing, {}};
        return {State::sound, entriesIn(Files::readText(path))};
    } catch (const FormatError& error) {
        log::warning(path + " is damaged: " + error.what());
        return {State::damaged, {}};
    } catch (const std::exception& error) {
        log::warning(path + " can't be read for now: " + error.what());
        return {State::unread, {}};
    }
}

/// With the entries of the file before it, where that has to take its place.
Found look(const std::string& path) {
    Found found = read(path);
    // It is missing beside a damaged one when the run that put that aside couldn't write.
    if (found.state == State::sound || (found.state == State::missing && !Files::isFile(path + ".damaged")))
        return found;
    Found before = read(path + ".before");
    // A damaged file counts as unread while its .before file can't be read, because the entries
    // there may yet turn out to be sound.
    return {before.state == State::unread ? State::unread : found.state, std::move(before.entries)};
}

}  // namespace

std::vector<std::string> SettingsFile::places(const std::string& path) {
    std::vector<std::string> all{path};
    for (char number = '2'; number <= '9'; ++number) all.push_back(path + "." + number);
    return all;
}

SettingsFile::SettingsFile(const std::string& name, std::function<void()> prepare) : prepare_(std::move(prepare)) {
    if (!Folders::settings().empty()) load(Folders::settings() + "/" + name);
    // Comes last, since a constructor that throws runs no destructor, and the registry would keep
    // a dangling pointer.
    all().push_back(this);
}

SettingsFile::~SettingsFile() { std::erase(all(), this); }

void SettingsFile::load(const std::string& path) {
    Entries standIn;  // from before a file that can't be read, for as long as there is nothing else
    for (const std::string& place : places(path)) {
        Found found = look(place);
        if (found.state == State::unread) {
            if (path_.empty() && !found.entries.empty()) standIn = std::move(found.entries);
            continue;
        }
        if (path_.empty())
            path_ = place, damaged_ = found.state == State::damaged;
        else if (found.state != State::missing || !found.entries.empty())
            takenOver_.push_back(place);
        if (found.state == State::sound) standIn.clear();
        entries_.merge(found.entries);  // which leaves behind what both have
        // Without settle the value already in entries_ stays, which came from a lower place.
        for (auto& [key, later] : found.entries)
            if (settle) entries_[key] = settle(entries_[key], later);
    }
    if (path_.empty()) path_ = places(path).back();
    if (entries_.empty()) entries_ = std::move(standIn);
    // Loading itself writes nothing; this makes the next save replace a damaged file or fold in
    // the other places.
    unsaved_ = damaged_ || !takenOver_.empty();
}

Value SettingsFile::get(const std::string& key) const {
    auto found = entries_.find(key);
    return found == entries_.end() ? Value() : found->second;
}

void SettingsFile::set(const std::string& key, Value value) {
    // Even a call that changes nothing lets a failed save be tried at the next saveDue() instead
    // of after the five seconds.
    due_ = 0;
    Value& entry = entries_[key];
    if (entry.kind() == value.kind() && entry == value) return;
    entry = std::move(value);
    unsaved_ = true;
}

void SettingsFile::remove(const std::string& key) {
    due_ = 0;
    if (entries_.erase(key) > 0) unsaved_ = removed_ = true;
}

void SettingsFile::removeAll() {
    due_ = 0;
    entries_.clear();
    unsaved_ = removed_ = true;
}

bool SettingsFile::save() {
    if (!unsaved_) return true;
    try {
        if (!path_.empty()) write();
    } catch (const std::exception& error) {
        if (!std::exchange(failing_, true)) log::warning(path_ + " can't be saved for now: " + error.what());
        // A failure at time 100 keeps saveDue() away until 105, unless a call sets due_ back to 0.
        // unsaved_ and removed_ stay set for the next attempt.
        due_ = Clock::realTime() + secondsBetweenAttempts;
        return false;
    }
    if (std::exchange(failing_, false)) log::information(path_ + " is saved now");
    unsaved_ = removed_ = false;
    return true;
}

void SettingsFile::write() {
    if (damaged_ && Files::exists(path_)) Files::move(path_, path_ + ".damaged");
    // Cleared as soon as the move is done: if a later step throws, the next attempt must not put
    // aside whatever lies at the path by then.
    damaged_ = false;
    if (prepare_) prepare_();
    std::string content = written(entries_), before = path_ + ".before";
    NewFile file(path_);
    file.write(content);
    // link() fails when the new name exists, so the old .before goes first; the copy serves where
    // a link can't be made.
    if (Files::isFile(path_)) {
        // A second name costs no room, and the settings are never away from their place.
        Files::remove(before);
        if (::link(path_.c_str(), before.c_str()) != 0) Files::copy(path_, before);
    }
    file.finish();
    // Only after finish(): until then both names may be the same file, and writing to one could
    // change the other.
    if (removed_) Files::write(before, content);  // what was removed must not come back from there
    // A throw before this point leaves these places on disk and in takenOver_ for the next
    // attempt.
    for (const std::string& place : takenOver_) Files::remove(place + ".before"), Files::remove(place);
    takenOver_.clear();
}

void SettingsFile::saveDue() {
    for (std::size_t i = 0; i < all().size(); ++i)  // whoever hears the log may open another
        if (all()[i]->unsaved_ && Clock::realTime() >= all()[i]->due_) all()[i]->save();
}

void SettingsFile::saveAll() {
    for (std::size_t i = 0; i < all().size(); ++i) all()[i]->save();
}

}  // namespace dorvo
