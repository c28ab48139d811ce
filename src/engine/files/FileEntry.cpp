/*
 * Cuts a listed path into its name and extension on request, and offers these to scripts beside
 * the stored path and size.
 */
#include "engine/files/FileEntry.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

// Without a slash, rfind gives npos, and npos + 1 wraps to 0, so a bare name comes back whole.
std::string FileEntry::name() const { return path.substr(path.rfind('/') + 1); }

std::string FileEntry::extension() const {
    std::string name = this->name();
    std::size_t dot = name.rfind('.');
    return dot == name.npos ? "" : name.substr(dot);
}

void FileEntry::describe(ClassOf<FileEntry>& it) {
    it.extends<Object>();
    it.property("FullName", +[](FileEntry& self) { return self.path; });
    it.property("Name", &FileEntry::name);
    it.property("Extension", &FileEntry::extension);
    it.property("Length", +[](FileEntry& self) { return self.size; });
}
DORVO_CLASS(FileEntry);

}  // namespace dorvo
