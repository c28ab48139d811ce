#pragma once
#include <tiny_gltf.h>

#include <vector>

#include "engine/object/Error.h"
#include "engine/object/Math.h"

namespace dorvo {

/// The entry of one of a file's lists that another part of it names.
template <class T>
const T& entryOf(const std::vector<T>& list, int index) {
    if (index < 0 || index >= std::ssize(list)) throw FormatError("the model refers to something that it lacks");
    return list[index];
}

/// In bytes, wherever it lies.
std::size_t sizeOfData(const tinygltf::Model& file);

/// The lists of numbers in a glTF file, whichever way they are stored. It trusts no size that the file names, and hands
/// out only so many in all, by the size of its data: a small file can name the same bytes again and again, or none.
class GltfNumbers {
public:
    explicit GltfNumbers(const tinygltf::Model& file);

    /// In entries of `width` numbers, one behind the other. All are finite.
    std::vector<float> read(int accessor, int width);
    /// Entries of up to four; what they lack is 0, and 1 in the last place.
    std::vector<Vector4> vectors(int accessor);
    /// Counts what is made without being read.
    void spend(std::size_t numbers);

private:
    struct Stored {
        int view;
        std::size_t offset;
        int type;
        bool normalized;
    };
    std::vector<float> unpack(const Stored& stored, std::size_t count, int width) const;
    int widthOf(int accessor) const;

    const tinygltf::Model& file_;
    std::size_t left_;
};

}  // namespace dorvo
