#pragma once
#include "engine/files/File.h"
#include "engine/object/Object.h"

namespace dorvo {

/// An open file that scripts can hold.
class FileStream : public Object, public File {
public:
    using File::File;
    static void describe(ClassOf<FileStream>& it);
};

}  // namespace dorvo
