/*
 * Reads the lists of numbers in a glTF model as floats, whatever type they are stored in. `read`
 * checks the shape of a list, pays for it from a budget, unpacks it and then lays sparse changes
 * over it; `vectors` pads the result to four parts. Ranges are checked before any byte is touched.
 * The budget is shared by all calls on one object, and `spend` lets others charge to it too.
 */
#include "engine/models/GltfNumbers.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace dorvo {
namespace {

constexpr std::size_t numbersOfAnyModel = 4 << 20, numbersPerByte = 4;
constexpr std::size_t mostNumbers = 16 << 20;  // whole numbers are exact as floats up to here

template <class T>
float numberAt(const unsigned char* bytes, bool normalized) {
    T number;
    // Stored numbers needn't be aligned for their type, so they are copied out rather than read in
    // place.
    std::memcpy(&number, bytes, sizeof number);
    // A signed byte of -128 would give -1.008 and is held at -1; 127 gives 1.
    return normalized ? std::max(float(number) / float(std::numeric_limits<T>::max()), -1.0f) : float(number);
}

float numberAt(const unsigned char* bytes, int type, bool normalized) {
    switch (type) {
        case TINYGLTF_COMPONENT_TYPE_BYTE: return numberAt<std::int8_t>(bytes, normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return numberAt<std::uint8_t>(bytes, normalized);
        case TINYGLTF_COMPONENT_TYPE_SHORT: return numberAt<std::int16_t>(bytes, normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return numberAt<std::uint16_t>(bytes, normalized);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return numberAt<std::uint32_t>(bytes, normalized);
        case TINYGLTF_COMPONENT_TYPE_FLOAT: return numberAt<float>(bytes, false);
        // An unknown type needs no check of its own: `unpack` refuses what isn't finite.
        default: return NAN;
    }
}

}  // namespace

std::size_t sizeOfData(const tinygltf::Model& file) {
    std::size_t size = 0;
    for (const tinygltf::Buffer& buffer : file.buffers) size += buffer.data.size();
    return size;
}

GltfNumbers::GltfNumbers(const tinygltf::Model& file)
    : file_(file), left_(std::clamp(sizeOfData(file) * numbersPerByte, numbersOfAnyModel, mostNumbers)) {}

void GltfNumbers::spend(std::size_t numbers) {
    if (numbers > left_) throw FormatError("the model is too large");
    left_ -= numbers;
}

int GltfNumbers::widthOf(int accessor) const {
    return tinygltf::GetNumComponentsInType(entryOf(file_.accessors, accessor).type);
}

std::vector<float> GltfNumbers::unpack(const Stored& stored, std::size_t count, int width) const {
    const tinygltf::BufferView& view = entryOf(file_.bufferViews, stored.view);
    const std::vector<unsigned char>& bytes = entryOf(file_.buffers, view.buffer).data;
    // For unknown types the library answers with a negative size, which would become huge as an
    // unsigned number.
    const std::size_t size = std::max(tinygltf::GetComponentSizeInBytes(stored.type), 1);
    const std::size_t stride = view.byteStride > 0 ? view.byteStride : size * width;
    if (count == 0) return {};
    // Sizes are compared by subtracting what has already been checked, so that no sum can wrap.
    // The last entry needs only its own size, not a full stride: ten entries of 12 bytes, 32
    // apart, take 9 * 32 + 12 = 300.
    if (view.byteOffset > bytes.size() || view.byteLength > bytes.size() - view.byteOffset || stride > 256 ||
        stored.offset > view.byteLength || (count - 1) * stride + size * width > view.byteLength - stored.offset)
        throw FormatError("the model's numbers lie outside of its data");
    const unsigned char* first = bytes.data() + view.byteOffset + stored.offset;
    std::vector<float> numbers(count * width);
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        // With three numbers to an entry, number 4 is the second one of entry 1: one stride and
        // one size from the start.
        numbers[i] = numberAt(first + i / width * stride + i % width * size, stored.type, stored.normalized);
        if (!std::isfinite(numbers[i])) throw FormatError("the model has a number that is none");
    }
    return numbers;
}

std::vector<float> GltfNumbers::read(int accessor, int width) {
    const tinygltf::Accessor& list = entryOf(file_.accessors, accessor);
    if (widthOf(accessor) != width || width < 1) throw FormatError("a list in the model has entries of the wrong kind");
    // Paid one part at a time, since `count * width` could overflow with a false count, and before
    // any memory is taken.
    for (int i = 0; i < width; ++i) spend(list.count);
    std::vector<float> numbers =
        list.bufferView < 0
            ? std::vector<float>(list.count * width)
            : unpack({list.bufferView, list.byteOffset, list.componentType, list.normalized}, list.count, width);
    if (!list.sparse.isSparse) return numbers;

    const auto& where = list.sparse.indices;
    const auto& what = list.sparse.values;
    const std::size_t count = std::min<std::size_t>(list.sparse.count, list.count);
    std::vector<float> places =
        unpack({where.bufferView, std::size_t(where.byteOffset), where.componentType}, count, 1);
    std::vector<float> values =
        unpack({what.bufferView, std::size_t(what.byteOffset), list.componentType, list.normalized}, count, width);
    for (std::size_t i = 0; i < count; ++i) {
        if (places[i] < 0 || places[i] >= float(list.count))
            throw FormatError("the model changes an entry that it lacks");
        // If a place is named twice, the later value stays.
        std::copy_n(&values[i * width], width, &numbers[std::size_t(places[i]) * width]);
    }
    return numbers;
}

std::vector<Vector4> GltfNumbers::vectors(int accessor) {
    const int width = std::min(widthOf(accessor), 4);
    std::vector<float> numbers = read(accessor, width);
    // Missing parts become 0, and w becomes 1: a colour of three parts is solid. `read` has
    // refused widths below 1 by now, so the division is sound.
    std::vector<Vector4> vectors(numbers.size() / width, Vector4(0, 0, 0, 1));
    for (std::size_t i = 0; i < vectors.size(); ++i)
        std::memcpy(&vectors[i], &numbers[i * width], width * sizeof(float));
    return vectors;
}

}  // namespace dorvo
