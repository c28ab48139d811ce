/*
 * Keeps a queue of photos and posts them with a form that the scripts can extend. iconUpload()
 * chooses between postPhoto() and postParams(); both use post(), which replaces a running client
 * of the same type, adds the headers, lets a callback fill the form, sets the listeners and sends.
 * A success, an error event and an exception all end in report(), which tells the app and then
 * drops the photo. The state is static and open to the scripts, so the queue may have changed by
 * the time a result arrives.
 */
#include "media/uploadingPhoto.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>

#include "app/AppNotices.h"
#include "core/DorvoEventEnum.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "media/paint/tailor.h"
#include "net/DorvoHttp.h"
#include "net/DorvoHttp2.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {
namespace {

Ref<Dictionary> newMap() { return create<Dictionary>(); }

/// Takes out of the queue what an upload is done with.
using Drop = std::function<void()>;

/// Scripts add and remove photos while one is on its way, so it is known by its content.
Drop dropping(const Bytes& photo, std::int32_t index) {
    // Both listeners and each report hold copies of this function; the shared pointer lets them
    // use one copy of the photo's bytes.
    return [sent = std::make_shared<const Bytes>(photo), index] {
        std::vector<Bytes>& queue = uploadingPhoto::photoBytesList;
        // The old place is tried first, so that of two equal photos the one that was sent goes if
        // it hasn't moved. If B was sent from place 1 of A, B, C and a script then removes A,
        // place 1 holds C, and the search finds B at 0. A photo that has already left the queue
        // erases nothing.
        bool hasStayed = index < std::ssize(queue) && queue[index] == *sent;
        auto place = hasStayed ? queue.begin() + index : std::ranges::find(queue, *sent);
        if (place != queue.end()) queue.erase(place);
    };
}

void delCurData(const Drop& drop) {
    // delEnabled counts as it stands when the result comes, not when the upload began. The drop is
    // empty when the photo asked for didn't exist.
    if (uploadingPhoto::delEnabled && drop) drop();
}

/// The drop is a copy: a listener may end the client that holds it.
void report(void (*tell)(const Value&), const std::string& text, Drop drop) {
    // Told first, so a listener that reads the queue at once still finds the photo in it.
    tell(text);
    delCurData(drop);
}

template <class Client>
void giveUp(Ref<Client>& client) {
    // The member is emptied before Dispose(), so whatever that sets off no longer finds the old
    // client there.
    if (Ref<Client> running = std::exchange(client, nullptr)) running->Dispose();
}

/// Has a new client post the form that `fill` gives it, with the scripts' headers.
template <class Client>
void post(Ref<Client>& client, const Drop& drop, const std::function<void(Client&)>& fill) {
    giveUp(client);
    client = create<Client>();
    try {
        for (const auto& [name, value] : uploadingPhoto::head_params_m->entries)
            client->AddHeader(name.toText(), value.toText());
        // This may throw, for a missing photo or a malformed key, and comes before the sending, so
        // a form that can't be filled isn't posted.
        fill(*client);
        // The listeners are set before the post starts, so that even an immediate result finds
        // them. They hold their own copy of the drop and don't depend on the caller's.
        client->addEventListener(DorvoEventEnum::onCompleteEvent, [drop](DorvoEvent& event) {
            report(&AppNotices::uploadIconServerSucceed, event.data.toText(), drop);
        });
        client->addEventListener(DorvoEventEnum::onErrorEvent, [drop](DorvoEvent& event) {
            report(&AppNotices::uploadIconServerError, event.data.toText(), drop);
        });
        DorvoDebug::loadLog("DorvoHttp,post", secrets::address(uploadingPhoto::_url));
        client->post(uploadingPhoto::_url);
    } catch (const Error& error) {
        // An upload that can't start ends like one that the server refused, drop included, so the
        // app has one kind of failure to handle.
        report(&AppNotices::uploadIconServerError, error.what(), drop);
    }
}

void addScriptFields(HttpForm& form) {
    for (const auto& [name, value] : uploadingPhoto::params_m->entries) form.AddField(name.toText(), value.toText());
}

void addScriptFiles(HttpForm& form) {
    for (const auto& [key, file] : uploadingPhoto::binary_params_m->entries) {
        // "pic|a.png" gives the field "pic" and the file name "a.png"; parts after a second bar
        // are ignored.
        std::vector<std::string> names = text::split(key.toText(), "|");
        if (names.size() < 2) throw ArgumentError("'" + key.toText() + "' is not 'field|file name'");
        // What a script writes into the map by itself comes as a text.
        const std::string& text = file.text();
        form.AddBinaryData(names[0], file.isText() ? Bytes(text.begin(), text.end()) : file.bytes(), names[1]);
    }
}

}  // namespace

// constinit rules out set-up code at program start, so other static objects can use the maps
// whatever the order. The dictionaries themselves are left to newMap().
constinit FirstUse<Dictionary> uploadingPhoto::params_m{&newMap};
constinit FirstUse<Dictionary> uploadingPhoto::head_params_m{&newMap};
constinit FirstUse<Dictionary> uploadingPhoto::binary_params_m{&newMap};
constinit Ref<DorvoHttp> uploadingPhoto::http;
constinit Ref<DorvoHttp2> uploadingPhoto::http2;

// The queue -----------------------------------------------------------------------------------------------------------

std::optional<Bytes> uploadingPhoto::getPhotoBytes(std::int32_t index) {
    return has(index) ? std::optional(photoBytesList[index]) : std::nullopt;
}

std::int32_t uploadingPhoto::getPhotoBytesLen(std::int32_t index) {
    // 0 stands for a missing photo as well as for an empty one; getPhotoBytes() tells them apart.
    return has(index) ? static_cast<std::int32_t>(photoBytesList[index].size()) : 0;
}

void uploadingPhoto::addPhotoBytes(const Bytes& photo) {
    DorvoDebug::Log("Phptp len" + std::to_string(photo.size()));
    photoBytesList.push_back(photo);
    DorvoDebug::Log("photoBytesList len" + std::to_string(getCount()));
}

void uploadingPhoto::removePhoto(std::int32_t index) {
    if (has(index)) photoBytesList.erase(photoBytesList.begin() + index);
}

void uploadingPhoto::drawImage(const Ref<DorvoImage>& image, std::int32_t number) {
    DorvoDebug::Log("drawImage   " + std::to_string(getCount()) + "    |" + std::to_string(number));
    // With three photos, 1 to 3 draw the places 0 to 2. Any other number leaves the image as it
    // is.
    if (number < 1 || number > getCount()) return;
    image->setTextureByByte(photoBytesList[number - 1]);
    DorvoDebug::Log("drawImage Succ " + std::to_string(getPhotoBytesLen(number - 1)));
}

Bytes uploadingPhoto::getScalePhotoToJPG(const Bytes& photo, std::int32_t width, std::int32_t height,
                                         Texture::Filter filter) {
    Ref<Texture2D> original = create<Texture2D>();
    if (!original->load(photo))
        throw ArgumentError(
            "the photo can't be read: it is neither a JPEG nor a PNG file, or damaged, too large, or in CMYK");
    // The result has exactly the given width and height, so the proportions change unless the
    // caller keeps them.
    return tailor::ScaleTex(original, width, height, filter)->toJpeg(75);
}

// The upload ----------------------------------------------------------------------------------------------------------

void uploadingPhoto::iconUpload(std::int32_t photoIndex) {
    // The photo form alone needs a photo. The other type ignores photoIndex and is sent even when
    // the queue is empty.
    if (http_type != 1) return postParams();
    if (photoBytesList.empty()) return AppNotices::choiceUploadIconError();
    postPhoto(photoIndex);
}

void uploadingPhoto::postPhoto(std::int32_t index) {
    post<DorvoHttp>(http, has(index) ? dropping(photoBytesList[index], index) : Drop(), [index](DorvoHttp& form) {
        // Checked in here so that post() reports it as an upload error: with two photos, index 5
        // gives "there is no photo 5", and the empty drop leaves the queue alone. An upload that
        // was running has been given up by then.
        if (!has(index)) throw ArgumentError("there is no photo " + std::to_string(index));
        addScriptFiles(form);
        form.AddBinaryData(binaryKey, photoBytesList[index], iconNmae);
        form.AddField("gid", gid);
        form.AddField("oprid", std::to_string(serverId));
        form.AddField("roleid", std::to_string(uid));
        form.AddField("relativePath", relativePath);
        form.AddField("fileName", iconNmae);
        form.AddField("sign", md5Encrypt);
        addScriptFields(form);
    });
}

void uploadingPhoto::postParams() {
    // There is no photo in this form to compare with, so what goes is whichever is first when the
    // result comes. On an empty queue removePhoto() does nothing.
    Drop first = [] { removePhoto(0); };
    post<DorvoHttp2>(http2, first, [](DorvoHttp2& form) {
        addScriptFields(form);
        addScriptFiles(form);
    });
}

void uploadingPhoto::clearData() {
    // The test passes over a map that doesn't exist yet, as there is nothing in it to clear.
    for (FirstUse<Dictionary>* map : {&params_m, &head_params_m, &binary_params_m})
        if (*map) (*map)->entries.clear();
    photoBytesList.clear();
    relativePath = iconNmae = md5Encrypt = _url = "";
    // The queue is empty by now, so if ending a client still brought a result, its drop would find
    // nothing to erase.
    giveUp(http);
    giveUp(http2);
}

// The strings are the names that scripts use, so a member can be renamed in C++ alone as long as
// its string stays.
void uploadingPhoto::describe(ClassOf<uploadingPhoto>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("getCount", &getCount);
    it.function("getPhotoBytes", &getPhotoBytes);
    it.function("getPhotoBytesLen", &getPhotoBytesLen);
    it.function("addPhotoBytes", &addPhotoBytes);
    it.function("removePhoto", &removePhoto);
    it.function("clearPhotoList", &clearPhotoList);
    it.function("drawImage", &drawImage);
    it.function("getScalePhotoToJPG", &getScalePhotoToJPG);
    it.function("addParam", &addParam);
    it.function("removeParam", &removeParam);
    it.function("addHeadParam", &addHeadParam);
    it.function("removeHeadParam", &removeHeadParam);
    it.function("addBinaryParam", &addBinaryParam);
    it.function("removeBinaryParam", &removeBinaryParam);
    it.function("iconUpload", &iconUpload);
    it.function("clearData", &clearData);
    // From here on the scripts get the variables themselves and can change them without the
    // functions above, which is why places in the queue are checked at each use.
    it.variable("photoBytesList", &photoBytesList);
    it.variable("_url", &_url);
    it.variable("http_type", &http_type);
    it.variable("delEnabled", &delEnabled);
    it.variable("binaryKey", &binaryKey);
    it.variable("iconNmae", &iconNmae);
    it.variable("gid", &gid);
    it.variable("serverId", &serverId);
    it.variable("uid", &uid);
    it.variable("relativePath", &relativePath);
    it.variable("md5Encrypt", &md5Encrypt);
    it.variable("params_m", &params_m);
    it.variable("head_params_m", &head_params_m);
    it.variable("binary_params_m", &binary_params_m);
    it.variable("http", &http);
    it.variable("http2", &http2);
}
DORVO_CLASS(uploadingPhoto);

}  // namespace dorvo
