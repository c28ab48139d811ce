#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/Texture.h"
#include "engine/object/FirstUse.h"

namespace dorvo {

class DorvoHttp;
class DorvoHttp2;
class DorvoImage;

/// The photos that wait for their upload, and the form that they go with. One is posted at a time.
///
/// The app hears how it went: "uploadIconServerSucceedEvent" with the server's answer, "uploadIconServerErrorEvent"
/// with what went wrong, "choiceUploadIconErrorEvent" when there is no photo. After either result the photo that was
/// sent leaves the queue, wherever it stands by then.
class uploadingPhoto : public Object {
public:
    static void describe(ClassOf<uploadingPhoto>& it);

    // The queue, counted from 0. A photo is a whole JPEG or PNG file.
    static std::int32_t getCount() { return static_cast<std::int32_t>(photoBytesList.size()); }
    static std::optional<Bytes> getPhotoBytes(std::int32_t index);
    static std::int32_t getPhotoBytesLen(std::int32_t index);
    static void addPhotoBytes(const Bytes& photo);
    static void removePhoto(std::int32_t index);
    static void clearPhotoList() { photoBytesList.clear(); }
    /// Shows a photo, counted from 1.
    static void drawImage(const Ref<DorvoImage>& image, std::int32_t number);
    /// Fails when the bytes are no picture.
    static Bytes getScalePhotoToJPG(const Bytes& photo, std::int32_t width, std::int32_t height,
                                    Texture::Filter filter);

    // What the scripts add to the form. Each is sent in the order in which it first came.
    static void addParam(const std::string& key, const Value& value) { params_m->set(key, value.toText()); }
    static void removeParam(const std::string& key) { params_m->remove(key); }
    static void addHeadParam(const std::string& key, const Value& value) { head_params_m->set(key, value.toText()); }
    static void removeHeadParam(const std::string& key) { head_params_m->remove(key); }
    /// The key is "field|file name".
    static void addBinaryParam(const std::string& key, const Bytes& file) { binary_params_m->set(key, file); }
    static void removeBinaryParam(const std::string& key) { binary_params_m->remove(key); }

    /// An upload of the same type that still runs is given up without a word.
    static void iconUpload(std::int32_t photoIndex);
    /// Forgets the photos and what belongs to one upload, and gives up what runs. Who uploads, and how, stays.
    static void clearData();

    static inline std::vector<Bytes> photoBytesList;
    static inline std::string _url;
    /// 1 is the photo form. Any other sends only what the scripts have added, and its result drops the first photo.
    static inline std::int32_t http_type = 1;
    static inline bool delEnabled = true;  // a result drops a photo

    // The fixed parts of the photo form.
    static inline std::string binaryKey = "f";  // the photo's field
    static inline std::string iconNmae;         // its file name, also sent as "fileName"
    static inline std::string gid = "30";
    static inline std::int32_t serverId = 0, uid = 0;  // "oprid" and "roleid"
    static inline std::string relativePath;
    static inline std::string md5Encrypt;  // "sign"

    static FirstUse<Dictionary> params_m, head_params_m, binary_params_m;
    static Ref<DorvoHttp> http;
    static Ref<DorvoHttp2> http2;

private:
    static bool has(std::int32_t index) { return index >= 0 && index < getCount(); }
    static void postPhoto(std::int32_t index);
    static void postParams();
};

}  // namespace dorvo
