/*
 * Turns the bytes of a glTF file into a `Model`. The JSON description is measured and parsed once
 * by our own reader before tinygltf gets it, with callbacks that fetch neighbouring files only
 * through `FilesBeside`. A `Reader` then builds looks, shapes, nodes, skins and clips in that
 * order, since later steps index into what earlier ones made, and mirrors coordinates on the way.
 * Budgets for data, numbers and pixels are shared by the whole model, so that a small file can't
 * unfold into a huge one.
 */
#include "engine/models/Gltf.h"

#include <curl/curl.h>

#include <algorithm>
#include <cstring>
#include <glm/gtc/type_ptr.hpp>
#include <glm/gtx/matrix_decompose.hpp>
#include <map>
#include <memory>
#include <numeric>
#include <set>

#include "engine/data/Json.h"
#include "engine/models/GltfNumbers.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

constexpr int deepest = 128;  // of nodes within nodes
constexpr std::size_t largestDescription = 16 << 20, largestData = 256 << 20, longestName = 256;
constexpr std::size_t mostClips = 2048;
constexpr std::size_t recordsOfAnyModel = 20'000, bytesPerRecord = 24;  // the library makes kilobytes of a "{}"
constexpr std::size_t pixelsOfAnyModel = 24 << 20, pixelsPerByte = 16, mostPixels = 64 << 20;
constexpr std::size_t numbersPerVertex = 5;  // it has a colour, a normal and so on, even where the file gives none

// From the file's coordinates to ours.
const Vector4 mirror(1, 1, -1, 1), mirrorTurn(-1, -1, 1, 1);
Vector2 fromTop(Vector4 uv) { return {uv.x, 1 - uv.y}; }
// Mirrors before and after the matrix: row r of column c is multiplied by mirror[r] * mirror[c].
// The third row and the third column change sign, but not where they cross, as two changes cancel
// out there.
glm::mat4 mirrored(glm::mat4 matrix) {
    for (int column = 0; column < 4; ++column) matrix[column] *= mirror * mirror[column];
    return matrix;
}
/// Files give colours as amounts of light.
Color asSeen(Vector4 light) {
    // A negative part would give NaN under this power, so it counts as 0. An amount of 0.5 is seen
    // as about 0.73. Alpha is no light and stays as it is.
    auto seen = [](float part) { return std::pow(std::max(part, 0.0f), 1 / 2.2f); };
    return {seen(light.r), seen(light.g), seen(light.b), light.a};
}

// `vector` holds the defaults: parts that the file leaves out keep them. Three numbers for a
// translation leave w alone, and no numbers at all leave the whole default.
Vector4 vectorOf(const std::vector<double>& numbers, Vector4 vector) {
    for (int i = 0; i < std::min(int(numbers.size()), 4); ++i) vector[i] = float(numbers[i]);
    return vector;
}

bool isBinary(const Bytes& file) { return view(file).starts_with("glTF"); }

std::string_view descriptionIn(const Bytes& file) {
    std::string_view text = view(file);
    if (isBinary(file)) {
        if (text.size() < 20) throw FormatError("the model is cut short");
        std::uint32_t length;
        // A binary file has a header of 12 bytes, then the length and the type of its first chunk,
        // then the JSON from byte 20 on. A length that reaches past the end is cut down to what is
        // there.
        std::memcpy(&length, text.data() + 12, sizeof length);
        text = text.substr(20, length);
    }
    // Counting braces bounds the objects before anything is built of them. A text of 1,200,000
    // bytes may have 50,000; one below 480,000 bytes may have 20,000 however short it is.
    const std::size_t records = std::ranges::count(text, '{');
    if (text.size() > largestDescription || records > std::max(recordsOfAnyModel, text.size() / bytesPerRecord))
        throw FormatError("the model is too large");
    return text;
}

// Other pictures and buffers hold their bytes in the address itself or have none, as they lie in
// the file's own data.
bool namesFile(const std::string& address) { return !address.empty() && !address.starts_with("data:"); }

std::string fileAt(const std::string& address) {
    // Undoes escapes such as `%20`. The text belongs to curl and must go back through `curl_free`,
    // which the pointer does on the way out.
    const std::unique_ptr<char, decltype(&curl_free)> name(curl_easy_unescape(nullptr, address.c_str(), 0, nullptr),
                                                           curl_free);
    return name ? name.get() : "";
}

/// What the library reads in place of the device's files. Pictures aren't its business.
struct DataBeside {
    const FilesBeside& files;
    std::size_t left = largestData;  // a model can name one file again and again

    /// Newer versions of the library refuse an incomplete set, and then open the files that a model names.
    tinygltf::FsCallbacks callbacks() {
        // Names come to `read` unexpanded, and writing is refused. The callbacks carry a pointer
        // to this object, which must therefore stay in place until the library is done.
        tinygltf::FsCallbacks all{has, [](const std::string& name, void*) { return name; }, read,
                                  [](std::string*, const std::string&, const Bytes&, void*) { return false; }};
        all.user_data = this;
        addSize(all);
        return all;
    }
    /// They first ask how large a file is. `read` has the limit.
    static void addSize(auto& callbacks) {
        // Asks whether the struct has this member, so that it compiles with versions of the
        // library that lack it too.
        if constexpr (requires { callbacks.GetFileSizeInBytes; })
            callbacks.GetFileSizeInBytes = [](std::size_t* size, std::string*, const std::string&, void*) {
                *size = 0;
                return true;
            };
    }
    // Nothing but `.bin` exists for the library, and only if somebody gives data. Pictures come
    // later, through `beside.picture`.
    static bool has(const std::string& name, void* self) {
        return static_cast<DataBeside*>(self)->files.data && name.ends_with(".bin");
    }
    static bool read(Bytes* data, std::string*, const std::string& name, void* self) {
        DataBeside& beside = *static_cast<DataBeside*>(self);
        *data = beside.files.data(name);
        // The size is known only once the data has come, so one file may be in memory before it is
        // refused. What is left counts for all files together, and a file that is read twice is
        // paid for twice.
        if (data->size() > beside.left) throw FormatError("the model is too large");
        beside.left -= data->size();
        return true;
    }
};

/// Those of materials and lights only refine a look; numbers are read however they are stored.
bool isUnderstood(const std::string& extension) {
    return extension.starts_with("KHR_materials_") || extension == "KHR_lights_punctual" ||
           extension == "KHR_mesh_quantization" || extension == "KHR_texture_transform";
}

tinygltf::Model parse(const Bytes& bytes, const FilesBeside& beside) {
    json::parse(descriptionIn(bytes));  // the library follows brackets as deep as they go; our own reader stops in time
    tinygltf::TinyGLTF library;
    DataBeside data{beside};
    library.SetFsCallbacks(data.callbacks());
    // Keeps a picture packed as it came instead of decoding it here. `pictureOf` unpacks it once a
    // look needs it, and cuts those in buffer views out by itself, within the bounds of the
    // buffer.
    library.SetImageLoader(
        [](tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* file, int size,
           void*) {
            if (image->bufferView < 0) image->image.assign(file, file + size);  // the others aren't checked yet
            return true;
        },
        nullptr);
    tinygltf::Model file;
    std::string error, warning;
    const auto size = static_cast<unsigned>(bytes.size());
    if (!(isBinary(bytes) ? library.LoadBinaryFromMemory(&file, &error, &warning, bytes.data(), size)
                          : library.LoadASCIIFromString(&file, &error, &warning, view(bytes).data(), size, "")))
        throw FormatError("it is no glTF file: " + text::trim(error).substr(0, 200));
    // Only extensions that the file requires can stop it. Those that it merely uses are optional
    // by the standard and are passed over.
    for (const std::string& extension : file.extensionsRequired)
        if (!isUnderstood(extension)) throw FormatError("the model needs " + extension.substr(0, 200));
    return file;
}

/// Scale in x and y, offset in z and w, for coordinates that count from the bottom.
Vector4 scaleOffsetOf(const tinygltf::TextureInfo& use) {
    const auto found = use.extensions.find("KHR_texture_transform");
    if (found == use.extensions.end()) return {1, 1, 0, 0};
    // Anything but an array of two counts as not given, and both parts take the default.
    auto pair = [&](const char* name, float unless) {
        const tinygltf::Value given = found->second.Has(name) ? found->second.Get(name) : tinygltf::Value();
        if (given.ArrayLen() != 2) return Vector2(unless);
        return Vector2(given.Get(0).GetNumberAsDouble(), given.Get(1).GetNumberAsDouble());
    };
    const Vector2 scale = pair("scale", 1), offset = pair("offset", 0);
    // The file computes s * v + o from the top. With v counted from the bottom that is s * v + (1
    // - s - o). For a scale of 0.5 and an offset of 0.25, the bottom edge lands at 0.75 from the
    // top, which is 0.25 from the bottom, and 1 - 0.5 - 0.25 gives the same.
    return {scale, offset.x, 1 - scale.y - offset.y};
}

/// Three corners for each, in our order, whether they come singly, as a strip or as a fan.
std::vector<std::uint32_t> trianglesOf(const std::vector<std::uint32_t>& corners, int mode) {
    std::vector<std::uint32_t> triangles;
    // Corners that don't fill a triangle are dropped: of five single ones, the last two.
    for (std::size_t i = 0; i + 2 < corners.size(); i += mode == TINYGLTF_MODE_TRIANGLES ? 3 : 1) {
        // The second and third corners are swapped because mirroring turns triangles over. In a
        // strip every other triangle runs the other way already, so it is swapped back: corners 0
        // 1 2 3 give 0 2 1 and 1 2 3. As a fan they give 0 2 1 and 0 3 2.
        const std::size_t turned = mode == TINYGLTF_MODE_TRIANGLE_STRIP ? i % 2 : 0;
        const std::uint32_t first = corners[mode == TINYGLTF_MODE_TRIANGLE_FAN ? 0 : i];
        triangles.insert(triangles.end(), {first, corners[i + 2 - turned], corners[i + 1 + turned]});
    }
    return triangles;
}

/// For a part without normals: each vertex faces as its triangles do together.
void smoothNormals(VertexList& list) {
    // Needs finished triangles whose corners are in range, as `cornersOf` leaves them. The cross
    // product grows with a triangle's area, so large ones count for more in the sum. The sums
    // aren't brought to length 1, and a vertex without triangles keeps a zero normal.
    list.normals.assign(list.vertices.size(), Vector3(0));
    for (std::size_t i = 0; i < list.indices.size(); i += 3) {
        auto corner = [&](int n) { return list.vertices[list.indices[i + n]].position; };
        const Vector3 facing = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
        for (int n = 0; n < 3; ++n) list.normals[list.indices[i + n]] += facing;
    }
}

/// Pictures of one colour pack to nothing. One that lies beside the model is a file with a limit of its own.
std::size_t pixelsAllowedIn(const tinygltf::Model& file) {
    std::size_t size = sizeOfData(file);
    for (const tinygltf::Image& image : file.images) {
        if (namesFile(image.uri)) return mostPixels;
        size += image.image.size();
    }
    // Two MiB of data allow 32 Mi pixels. Less than 1.5 MiB still gets 24 Mi, and more than 4 MiB
    // gets no more than 64 Mi.
    return std::clamp(size * pixelsPerByte, pixelsOfAnyModel, mostPixels);
}

// Good for one `read`, which moves the model out. It keeps references to the parsed file and to
// `FilesBeside`, so both must outlive it.
class Reader {
public:
    Reader(const tinygltf::Model& file, const FilesBeside& beside)
        : file_(file), beside_(beside), numbers_(file), nodeOf_(file.nodes.size(), -1) {}

    Model read() {
        if (file_.animations.size() > mostClips) throw FormatError("the model has too many clips");
        for (const tinygltf::Material& material : file_.materials) addLook(material);
        for (const tinygltf::Mesh& mesh : file_.meshes) addShape(mesh);
        // Only nodes that the scene reaches get into the model. A file that names no default
        // scene, which the library reports as -1, shows its first one; a file without scenes
        // yields no nodes.
        if (!file_.scenes.empty()) addNodes(entryOf(file_.scenes, std::max(file_.defaultScene, 0)).nodes, -1, 0);
        // Skins wait until the whole tree stands, because a joint may come after the node that
        // wears the skin. Clips need the tree too, for the paths of their bones.
        for (std::size_t i = 0; i < file_.nodes.size(); ++i)
            if (nodeOf_[i] >= 0 && file_.nodes[i].skin >= 0)
                addSkin(model_.nodes[nodeOf_[i]], entryOf(file_.skins, file_.nodes[i].skin));
        for (const tinygltf::Animation& animation : file_.animations) addClip(animation);
        return std::move(model_);
    }

private:
    Picture pictureOf(const tinygltf::Image& image) {
        if (namesFile(image.uri) && beside_.picture) return beside_.picture(fileAt(image.uri));
        Bytes bytes = image.image;
        if (image.bufferView >= 0) {
            const tinygltf::BufferView& part = entryOf(file_.bufferViews, image.bufferView);
            std::string_view all = view(entryOf(file_.buffers, part.buffer).data);
            // An offset behind the end gives no bytes and too great a length is cut, so a false
            // range reaches the decoder as an empty or partial picture rather than as a read
            // outside of the buffer.
            std::string_view own = all.substr(std::min(part.byteOffset, all.size()), part.byteLength);
            bytes.assign(own.begin(), own.end());
        }
        // Many images can share one part of a buffer. Each pays for its own unpacking, so
        // repeating them isn't free: a packed picture of 1 MiB costs 65,536 numbers.
        numbers_.spend(bytes.size() / 16);
        std::optional<Picture> picture = Picture::decode(bytes);
        if (!picture) throw FormatError("a picture of the model is damaged, too large, in CMYK, or lies outside of it");
        return std::move(*picture);
    }

    /// Only those that show are unpacked: most pictures of a file are of bumps and gloss. Each pixel is left out or
    /// solid, by its alpha, unless `cutOff` is below 0.
    int imageFor(int texture, float cutOff) {
        // The cut-off belongs to the key because it changes the pixels: one texture used with two
        // cut-offs becomes two images. The index is noted before the image exists, so nothing else
        // may be added to `images` until the end of this method.
        const auto [known, isNew] = imageOf_.try_emplace({texture, cutOff}, int(model_.images.size()));
        if (!isNew) return known->second;
        const tinygltf::Texture& given = entryOf(file_.textures, texture);
        const tinygltf::Sampler sampler =
            given.sampler < 0 ? tinygltf::Sampler() : entryOf(file_.samplers, given.sampler);
        // The picture repeats unless both directions clamp to the edge. If only one clamps, it
        // repeats in both. A texture without a sampler takes the library's defaults.
        Model::Image image{pictureOf(entryOf(file_.images, given.source)),
                           sampler.wrapS != TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE || sampler.wrapT != sampler.wrapS,
                           sampler.magFilter != TINYGLTF_TEXTURE_FILTER_NEAREST};
        if (image.picture.pixels.size() > pixelsLeft_) throw FormatError("the model's pictures are too large");
        pixelsLeft_ -= image.picture.pixels.size();
        if (cutOff >= 0)
            for (Color32& pixel : image.picture.pixels) pixel.a = pixel.a < cutOff * 255 ? 0 : 255;
        model_.images.push_back(std::move(image));
        return known->second;
    }

    // Adds exactly one look for each material, with or without a picture, so that a material's
    // number in the file is also its look's number in the model.
    void addLook(const tinygltf::Material& material) {
        const auto& surface = material.pbrMetallicRoughness;
        Model::Look look{material.name, asSeen(vectorOf(surface.baseColorFactor, Vector4(1)))};
        look.isSeeThrough = material.alphaMode == "BLEND";
        look.isTwoSided = material.doubleSided;
        if (!look.isSeeThrough) look.color.a = 1;
        if (surface.baseColorTexture.index >= 0) {
            // Blended looks keep the picture's alpha, masked ones cut at the file's border, and
            // opaque ones ignore it.
            const float cutOff = look.isSeeThrough              ? -1
                                 : material.alphaMode == "MASK" ? float(material.alphaCutoff)
                                                                : 0;
            look.image = imageFor(surface.baseColorTexture.index, cutOff);
            look.scaleOffset = scaleOffsetOf(surface.baseColorTexture);
        }
        model_.looks.push_back(look);
    }

    // Joins all parts of a mesh in one vertex list. `base` is where a part's vertices begin; its
    // triangles keep counting from 0 and carry `base` beside them.
    void addShape(const tinygltf::Mesh& mesh) {
        Model::Shape shape{mesh.name};
        for (const tinygltf::Primitive& primitive : mesh.primitives) {
            if (primitive.mode < TINYGLTF_MODE_TRIANGLES) continue;  // points and lines
            // The result isn't needed: the call stands here for its check of the index. A part
            // without a material has -1 and skips it.
            if (primitive.material != -1) entryOf(model_.looks, primitive.material);
            VertexList part = verticesOf(primitive);
            const std::uint32_t base = shape.vertices.append(part);
            addWeights(shape, primitive, base);
            addBlendShapes(shape, primitive, base);
            shape.subMeshes.push_back({std::move(part.indices), base});
            shape.looks.push_back(primitive.material);
        }
        // A shape has weights for all of its vertices or none. This fills up for parts without
        // weights at the end, as `addWeights` does for those before a weighted part.
        if (!shape.weights.empty()) shape.weights.resize(shape.vertices.vertices.size());
        const tinygltf::Value names = mesh.extras.IsObject() ? mesh.extras.Get("targetNames") : tinygltf::Value();
        // Names go to blend shapes by position. Surplus names are passed over, and shapes beyond
        // the last name stay unnamed.
        for (std::size_t i = 0; i < std::min(names.ArrayLen(), shape.blendShapes.size()); ++i)
            shape.blendShapes[i].name = names.Get(int(i)).Get<std::string>();
        model_.shapes.push_back(std::move(shape));
    }

    /// One entry for each of `count` vertices, or none.
    std::vector<Vector4> stream(const std::map<std::string, int>& streams, const std::string& name, std::size_t count) {
        auto found = streams.find(name);
        if (found == streams.end()) return {};
        std::vector<Vector4> entries = numbers_.vectors(found->second);
        if (entries.size() != count) throw FormatError(name + " must have one entry for each vertex");
        return entries;
    }

    VertexList verticesOf(const tinygltf::Primitive& primitive) {
        const auto& streams = primitive.attributes;
        if (!streams.contains("POSITION")) throw FormatError("a mesh has no positions");
        const std::vector<Vector4> positions = numbers_.vectors(streams.at("POSITION"));
        const std::size_t count = positions.size();
        // Paid on top of what reading the streams costs: 1,000 vertices take 5,000 numbers more.
        numbers_.spend(count * numbersPerVertex);
        VertexList list;
        for (Vector4 position : positions) list.add({position * mirror});
        for (std::size_t i = 0; Vector4 uv : stream(streams, "TEXCOORD_0", count)) list.vertices[i++].uv = fromTop(uv);
        for (std::size_t i = 0; Vector4 light : stream(streams, "COLOR_0", count))
            list.vertices[i++].color = asSeen(light);
        for (Vector4 uv : stream(streams, "TEXCOORD_1", count)) list.secondUvs.push_back(fromTop(uv));
        for (Vector4 normal : stream(streams, "NORMAL", count)) list.normals.emplace_back(normal * mirror);
        for (Vector4 tangent : stream(streams, "TANGENT", count))
            list.tangents.push_back(tangent * Vector4(1, 1, -1, -1));
        list.indices = cornersOf(primitive, count);
        // Has to follow the indices, since it works from the finished triangles.
        if (list.normals.empty()) smoothNormals(list);
        return list;
    }

    std::vector<std::uint32_t> cornersOf(const tinygltf::Primitive& primitive, std::size_t vertexCount) {
        // Without indices the vertices themselves are the corners in their order: 0, 1, 2 and so
        // on. With indices the list starts empty and is filled below.
        std::vector<std::uint32_t> corners(primitive.indices < 0 ? vertexCount : 0);
        std::iota(corners.begin(), corners.end(), 0);
        if (primitive.indices >= 0)
            for (float index : numbers_.read(primitive.indices, 1)) {
                // Indices come as floats. Those too large to be exact are also beyond any vertex
                // count that the budget allows, so this check stops them before rounding matters.
                if (index < 0 || index >= float(vertexCount))
                    throw FormatError("a triangle has a corner that its mesh lacks");
                corners.push_back(static_cast<std::uint32_t>(index));
            }
        return trianglesOf(corners, primitive.mode);
    }

    void addWeights(Model::Shape& shape, const tinygltf::Primitive& primitive, std::size_t base) {
        // The part was appended just before, so its vertices are all those from `base` to the end.
        const std::size_t count = shape.vertices.vertices.size() - base;
        std::vector<Vector4> bones = stream(primitive.attributes, "JOINTS_0", count);
        std::vector<Vector4> weights = stream(primitive.attributes, "WEIGHTS_0", count);
        if (bones.empty() || weights.empty()) return;
        // Earlier parts without weights get empty entries here, so that this part's weights begin
        // at its own first vertex.
        shape.weights.resize(base);
        for (std::size_t i = 0; i < count; ++i) {
            // Converting a float outside of the unsigned range is undefined in C++, hence the
            // clamp before it. The standard stores joints in at most 16 bits.
            const glm::uvec4 bone(glm::clamp(bones[i], 0.0f, 65535.0f));
            const Vector4 weight = weights[i];
            shape.weights.push_back({{bone.x, bone.y, bone.z, bone.w}, {weight.x, weight.y, weight.z, weight.w}});
        }
    }

    void addBlendShapes(Model::Shape& shape, const tinygltf::Primitive& primitive, std::size_t base) {
        shape.blendShapes.resize(std::max(shape.blendShapes.size(), primitive.targets.size()));
        for (std::size_t i = 0; i < primitive.targets.size(); ++i) {
            std::vector<Vector3>& offsets = shape.blendShapes[i].offsets;
            // Parts before this one may lack the blend shape; their vertices get zero offsets,
            // which are paid for. After 100 such vertices, 100 zeros come first. Offsets can't
            // reach beyond `base` yet, as earlier parts end there, so the subtraction doesn't
            // wrap.
            numbers_.spend(base - offsets.size());
            offsets.resize(base, Vector3(0));
            for (Vector4 offset : stream(primitive.targets[i], "POSITION", shape.vertices.vertices.size() - base))
                offsets.emplace_back(offset * mirror);
        }
    }

    void addNodes(const std::vector<int>& siblings, int parent, int depth) {
        // The empty name counts as taken, so node 5 without a name becomes `_5`. If a sibling is
        // called `arm` already, a second `arm` with number 7 becomes `arm_7`.
        std::set<std::string> names{""};
        for (int number : siblings) {
            const tinygltf::Node& given = entryOf(file_.nodes, number);
            // A node that is already placed has two parents or lies in a circle. The depth limit
            // also keeps this recursion from using up the stack.
            if (nodeOf_[number] >= 0 || depth > deepest) throw FormatError("the model's nodes make no tree");
            // Clips and parts find bones by their paths.
            Model::Node node{text::replace(text::cut(given.name, 0, longestName), "/", "_"), parent};
            while (!names.insert(node.name).second) node.name += "_" + std::to_string(number);
            place(node, given);
            if (given.mesh != -1) showShape(node, given);
            // Noted before the children are visited: a circle then comes back to a placed node and
            // is refused. Parents also stand before their children in the model's list.
            nodeOf_[number] = int(model_.nodes.size());
            model_.nodes.push_back(node);
            addNodes(given.children, nodeOf_[number], depth + 1);
        }
    }

    void showShape(Model::Node& node, const tinygltf::Node& given) {
        const tinygltf::Mesh& mesh = entryOf(file_.meshes, node.shape = given.mesh);
        // A node's own weights replace those of its mesh as a whole, not one by one.
        const std::vector<double>& weights = given.weights.empty() ? mesh.weights : given.weights;
        numbers_.spend(weights.size() + mesh.primitives.size());  // each part has its material in each renderer
        // The model counts weights in hundredths: 0.5 becomes 50. Before that they are held
        // between -1000 and 1000.
        for (double weight : weights) node.blendShapeWeights.push_back(float(std::clamp(weight, -1e3, 1e3) * 100));
    }

    static void place(Model::Node& node, const tinygltf::Node& given) {
        // A matrix wins over separate position, turn and scale. Skew and perspective are taken out
        // of it and dropped.
        if (given.matrix.size() == 16) {
            Vector3 skew;
            Vector4 perspective;
            glm::decompose(mirrored(glm::mat4(glm::make_mat4(given.matrix.data()))), node.scale, node.rotation,
                           node.position, skew, perspective);
            return;
        }
        // Seen in a mirror along z, turns about x and y go the other way and turns about z stay
        // the same.
        const Vector4 turn = vectorOf(given.rotation, {0, 0, 0, 1}) * mirrorTurn;
        node.position = vectorOf(given.translation, Vector4(0)) * mirror;
        // This constructor of glm takes w first, while the file stores it last.
        node.rotation = {turn.w, turn.x, turn.y, turn.z};
        node.scale = vectorOf(given.scale, Vector4(1));
    }

    void addSkin(Model::Node& node, const tinygltf::Skin& skin) {
        for (int joint : skin.joints) {
            // A joint is a node number of the file and is translated to one of the model. A joint
            // outside of the scene gives -1, which the next line checks against the model's nodes.
            node.bones.push_back(entryOf(nodeOf_, joint));
            entryOf(model_.nodes, node.bones.back());
        }
        // Paid for each node that wears the skin, as each gets bind poses of its own.
        numbers_.spend(node.bones.size() * 16);
        node.bindPoses.assign(node.bones.size(), glm::mat4(1));
        // Without matrices each bone keeps the identity, as the standard has it.
        if (skin.inverseBindMatrices < 0) return;
        const std::vector<float> numbers = numbers_.read(skin.inverseBindMatrices, 16);
        if (numbers.size() < node.bones.size() * 16) throw FormatError("a bone has no bind pose");
        for (std::size_t i = 0; i < node.bones.size(); ++i)
            node.bindPoses[i] = mirrored(glm::make_mat4(&numbers[i * 16]));
    }

    void addClip(const tinygltf::Animation& animation) {
        Model::Clip clip{animation.name.empty() ? "clip" + std::to_string(model_.clips.size()) : animation.name};
        if (animation.extras.Has("loop")) {
            const tinygltf::Value& loop = animation.extras.Get("loop");
            clip.loops = loop.Get<bool>() || loop.GetNumberAsDouble() != 0;  // Blender writes switches as numbers
        }
        for (const tinygltf::AnimationChannel& channel : animation.channels)
            if (channel.target_node >= 0 && entryOf(nodeOf_, channel.target_node) >= 0)
                addChannel(clip, nodeOf_[channel.target_node], channel.target_path,
                           entryOf(animation.samplers, channel.sampler));
        model_.clips.push_back(std::move(clip));
    }

    void addChannel(Model::Clip& clip, int node, const std::string& moves, const tinygltf::AnimationSampler& keys) {
        using Moves = BoneChannel::Moves;
        using Between = BoneChannel::Between;
        BoneChannel channel{model_.pathOf(node)};
        if (keys.interpolation == "STEP") channel.between = Between::step;
        if (keys.interpolation == "CUBICSPLINE") channel.between = Between::cubic;
        channel.times = numbers_.read(keys.input, 1);
        const std::vector<Vector4> values = numbers_.vectors(keys.output);
        // A cubic key has three values: the tangent coming in, the value itself and the tangent
        // going out. Ten such keys need 30 values.
        const std::size_t count = channel.times.size() * (channel.between == Between::cubic ? 3 : 1);
        // The test for 0 must come before the remainder, which would divide by it. Equal times in
        // a row pass as sorted.
        if (count == 0 || values.empty() || values.size() % count != 0 || !std::ranges::is_sorted(channel.times))
            throw FormatError("a clip's keys don't go with their times");

        channel.moves = moves == "translation" ? Moves::position
                        : moves == "rotation"  ? Moves::rotation
                        : moves == "scale"     ? Moves::scale
                                               : Moves::blendShape;
        const Vector4 ours = channel.moves == Moves::position   ? mirror
                             : channel.moves == Moves::rotation ? mirrorTurn
                                                                : Vector4(1);
        // The keys of blend shapes hold the values of all shapes in turn.
        const std::size_t turns = values.size() / count;
        // Ten plain keys for two blend shapes hold 20 values, so there are two turns; turn 1 takes
        // values 1, 3, 5 and so on. Each turn becomes a channel with its own copy of the path,
        // which is why each one pays.
        for (std::size_t turn = 0; turn < turns; ++turn) {
            numbers_.spend(channel.path.size() + 32);
            BoneChannel& added = clip.channels.emplace_back(channel);
            added.blendShape = std::int32_t(turn);
            for (std::size_t i = 0; i < count; ++i) added.values.push_back(values[i * turns + turn] * ours);
        }
    }

    const tinygltf::Model& file_;
    const FilesBeside& beside_;
    GltfNumbers numbers_;
    // Computed from `file_`, which must stay declared above it, as members are set up in the order
    // of their declaration.
    std::size_t pixelsLeft_ = pixelsAllowedIn(file_);
    std::map<std::pair<int, float>, int> imageOf_;  // by texture and cut-off
    std::vector<int> nodeOf_;                       // for each node of the file; -1 for those outside of its scene
    Model model_;
};

}  // namespace

// The parsed file is a temporary that lives until the end of this statement, so the reader's
// reference to it holds throughout `read`.
Model readGltf(const Bytes& file, const FilesBeside& beside) { return Reader(parse(file, beside), beside).read(); }

std::vector<std::string> filesBesideGltf(const Bytes& file) {
    std::vector<std::string> names;
    // A plain search spares parsing for models that hold everything themselves.
    if (descriptionIn(file).find(R"("uri")") == std::string_view::npos) return names;
    const Ref<Dictionary> description = json::parse(descriptionIn(file)).as<Dictionary>();
    for (const char* kind : {"buffers", "images"})
        if (const Ref<List> entries = description ? description->get(kind).as<List>() : nullptr)
            for (const Value& item : entries->items) {
                const Value address = item.as<Dictionary>() ? item.as<Dictionary>()->get("uri") : Value();
                // A name may come more than once if several entries share a file.
                if (address.isText() && namesFile(address.text())) names.push_back(fileAt(address.text()));
            }
    return names;
}

}  // namespace dorvo
