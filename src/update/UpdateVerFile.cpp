/*
 * Reads one entry out of its package and can keep the packed bytes for a while. Both ways of
 * reading end in UpdateVerOpenFile::read with the entry's start and fileLength; read unpacks
 * scripts on the way out, while read2 stores the bytes untouched. The kept bytes and their time
 * are accessed under the package's lock, and Update drops them once they are old enough.
 */
#include "update/UpdateVerFile.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "engine/data/Compression.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"
#include "update/UpdateVerControl.h"
#include "update/UpdateVerOpenFile.h"

namespace dorvo {
namespace {

constexpr double keepingTime = 10;  // seconds

}  // namespace

UpdateVerFile::UpdateVerFile() : UpdateVerFile(create<UpdateVerOpenFile>("")) {}
UpdateVerFile::UpdateVerFile(const Ref<UpdateVerOpenFile>& package)
    : updateFile(package->updateFile), package_(package) {}
UpdateVerFile::~UpdateVerFile() = default;

Bytes UpdateVerFile::readBody() const {
    // The package's shared reader serves only while updateFile still equals the package's path;
    // otherwise a separate opener is made for this one call.
    if (updateFile == package_->updateFile) return package_->read(start, fileLength);
    return create<UpdateVerOpenFile>(updateFile)->read(start, fileLength);  // a script has named another
}

Bytes UpdateVerFile::read() const {
    Bytes body = readBody();
    if (isLua()) return compression::gunzip(view(body), UpdateVerControl::largestText);
    return body;
}

void UpdateVerFile::read2() {
    std::shared_ptr<const Bytes> bytes = fileBy();
    // Bytes already kept are reused without reading the file; keep then only renews their time,
    // which restarts the ten seconds.
    if (!bytes) {
        try {
            bytes = std::make_shared<const Bytes>(readBody());
        } catch (const Error& error) {
            // Returns before keep and watch, so a failed read leaves nothing to be watched.
            return DorvoDebug::LogWarning("pkg file", fullPath, error.what());
        }
        DorvoDebug::Log("pkg file", fullPath, fileLength);
    }
    keep(std::move(bytes), Clock::time());
    UpdateVerControl::watch(*this);
}

std::shared_ptr<const Bytes> UpdateVerFile::fileBy() const {
    std::lock_guard guard(package_->lock);
    return fileBy_;
}

void UpdateVerFile::keep(std::shared_ptr<const Bytes> bytes, double time) {
    std::lock_guard guard(package_->lock);
    fileBy_ = std::move(bytes);
    startTime_ = time;
}

void UpdateVerFile::Update(double tim) {
    std::lock_guard guard(package_->lock);
    // dropBytes takes the same lock again through keep, which works because the mutex is
    // recursive. Bytes kept at 100 survive Update(110) and go at 110.5.
    if (tim - startTime_ > keepingTime) dropBytes();
}

void UpdateVerFile::Dispose() {
    dropBytes();
    DorvoDebug::loadLog("UpdateVerFile dispose", fullPath);
}

std::string UpdateVerFile::getLuaStr() const {
    std::string name = fullPath;
    // "/a\b.lua" first becomes ".a.b.lua"; then one leading dot is cut.
    std::ranges::replace_if(name, [](char character) { return character == '/' || character == '\\'; }, '.');
    return name.starts_with('.') ? name.substr(1) : name;
}

void UpdateVerFile::describe(ClassOf<UpdateVerFile>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("read", &UpdateVerFile::read);
    it.operation("read2", &UpdateVerFile::read2);
    it.operation("Update", &UpdateVerFile::Update);
    it.operation("Dispose", &UpdateVerFile::Dispose);
    it.operation("isLua", &UpdateVerFile::isLua);
    it.operation("getLuaStr", &UpdateVerFile::getLuaStr);
    it.property("fullPath", &UpdateVerFile::fullPath);
    it.property("updateFile", &UpdateVerFile::updateFile);
    it.property("start", &UpdateVerFile::start);
    it.property("end", &UpdateVerFile::end);
    it.property("fileLength", &UpdateVerFile::fileLength);
    it.property("index", &UpdateVerFile::index);
    it.property(
        "fileBy",
        +[](UpdateVerFile& self) {
            const auto bytes = self.fileBy();
            return bytes ? Value(*bytes) : Value();
        },
        +[](UpdateVerFile& self, std::optional<Bytes> bytes) {
            self.keep(bytes ? std::make_shared<const Bytes>(std::move(*bytes)) : nullptr, Clock::time());
        });
}
DORVO_CLASS(UpdateVerFile);

}  // namespace dorvo
