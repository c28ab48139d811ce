/*
 * Offers an open file to scripts: the entries forward to what is inherited from File, so scripts
 * and native code move the same position.
 */
#include "engine/files/FileStream.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {

void FileStream::describe(ClassOf<FileStream>& it) {
    it.extends<Object>();
    it.constructor<std::string, Mode>();
    // Scripts see the modes as numbers in the order of the enum, from 0 for Read to 3 for Append;
    // reordering the enum changes them.
    it.constant("Read", static_cast<std::int32_t>(Mode::read));
    it.constant("Write", static_cast<std::int32_t>(Mode::write));
    it.constant("Update", static_cast<std::int32_t>(Mode::update));
    it.constant("Append", static_cast<std::int32_t>(Mode::append));
    it.property("Length", +[](FileStream& self) { return self.size(); });
    it.property(
        "Position", +[](FileStream& self) { return self.position(); },
        +[](FileStream& self, std::int64_t position) { self.setPosition(position); });
    // A negative count becomes 0, since -1 converted to size_t would ask for the largest read
    // there is.
    it.operation("Read", +[](FileStream& self, std::int32_t count) { return self.read(std::max(count, 0)); });
    it.operation("Write", +[](FileStream& self, Bytes content) { self.write(content); });
    it.operation("Close", +[](FileStream& self) { self.close(); });
}
DORVO_CLASS(FileStream);

}  // namespace dorvo
