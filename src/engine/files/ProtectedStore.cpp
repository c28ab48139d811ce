/*
 * Keeps secrets encrypted in a settings file, under a random key that lies in a file of its own.
 * `set` seals with the first key that deviceKeys gives, and `get` tries them in turn until one
 * opens the entry. An entry is the base64 form of a 12-byte start, the hidden bytes and a 16-byte
 * seal, in this order. A new key waits in unsavedKey until saveKey, which the SettingsFile is
 * given as a callback, has written it.
 */
#include "engine/files/ProtectedStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/data/Base64.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/NewFile.h"
#include "engine/files/SettingsFile.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

// In bytes: an AES-256 key, the nonce length that OpenSSL takes for GCM by default, and a full GCM
// tag. They fix the layout of stored entries, so other values make existing ones unreadable.
constexpr std::size_t keySize = 32, startSize = 12, sealSize = 16;

Bytes random(std::size_t size) {
    Bytes bytes(size);
    if (RAND_bytes(bytes.data(), static_cast<int>(size)) != 1) throw Error("this device has no random numbers");
    return bytes;
}

struct Key {
    std::string path;
    Bytes bytes;
};
// Kept between calls, so that whatever is sealed before the key is on the disk uses the same key.
std::optional<Key> unsavedKey;

/// All that can be read just now. The first seals what is new; older secrets may need another. A key that can't be read
/// stays where it is, and one is made beside it.
std::vector<Bytes> deviceKeys() {
    std::vector<Bytes> keys;
    const std::vector<std::string> places = SettingsFile::places(Folders::settings() + "/device.key");
    const std::string* free = nullptr;
    for (const std::string& place : places) {
        try {
            // A missing file reads as empty and so counts as a free place, as does one of the
            // wrong size. The first free place wins.
            Bytes key = Files::isMissing(place) ? Bytes() : Files::read(place);
            if (key.size() == keySize)
                keys.push_back(std::move(key));
            else if (!free)
                free = &place;
        } catch (const FileError& error) {
            log::warning(std::string("a key can't be read for now: ") + error.what());
        }
    }
    // A new key is made only when none can be read and none is waiting. After the next two lines
    // the list has at least one key, which `set` relies on when it takes the front.
    if (keys.empty() && !unsavedKey) unsavedKey = {free ? *free : places.back(), random(keySize)};
    if (unsavedKey) keys.push_back(unsavedKey->bytes);
    return keys;
}

/// Only this user may read it.
void saveKey() {
    if (!unsavedKey) return;
    const std::string& path = unsavedKey->path;
    // What lies there, such as a key of the wrong size, is moved aside and not overwritten.
    if (Files::exists(path)) Files::move(path, path + ".damaged");
    NewFile file(path);
    ::chmod(file.path().c_str(), S_IRUSR | S_IWUSR);
    file.write(unsavedKey->bytes);
    file.finish();
    // Reached only when finish has worked. If it throws, the key stays in memory and the next call
    // tries again.
    unsavedKey.reset();
}

/// AES-256-GCM with the entry's name sealed in, so that entries can't be exchanged. None when the seal is broken.
std::optional<Bytes> run(bool encrypting, const Bytes& key, std::string_view name, const Bytes& start,
                         const Bytes& content, Bytes& seal) {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    Bytes result(content.size());
    int length = 0;
    EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), start.data(), encrypting);
    // Without an output buffer, GCM takes these bytes as additional data: they count for the seal
    // but aren't stored, so opening needs the same name again.
    EVP_CipherUpdate(cipher.get(), nullptr, &length, reinterpret_cast<const std::uint8_t*>(name.data()),
                     static_cast<int>(name.size()));
    EVP_CipherUpdate(cipher.get(), result.data(), &length, content.data(), static_cast<int>(content.size()));
    // The order is fixed by GCM: the tag must be set before the final call when decrypting, and
    // exists only after it when encrypting.
    if (!encrypting) EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, sealSize, seal.data());
    std::uint8_t none;
    // When decrypting, this is where the seal is checked. `result` is already filled by then, but
    // must not be handed out before. GCM writes nothing into `none`.
    if (EVP_CipherFinal_ex(cipher.get(), &none, &length) != 1) return std::nullopt;
    if (encrypting) EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, sealSize, seal.data());
    return result;
}

SettingsFile& file() {
    static SettingsFile file("protected.json", saveKey);
    return file;
}

/// Empty when there is none, or a damaged one.
Bytes sealed(const std::string& key) {
    try {
        return base64::decode(file().get(key).text());
    } catch (const FormatError&) {
        return {};
    }
}

}  // namespace

std::string ProtectedStore::get(const std::string& key) {
    Bytes stored = sealed(key);
    // Below 28 bytes there is no room for start and seal, and the iterators below would leave the
    // buffer. Exactly 28 is an empty secret.
    if (stored.size() < startSize + sealSize) return {};
    Bytes start(stored.begin(), stored.begin() + startSize), seal(stored.end() - sealSize, stored.end());
    Bytes hidden(stored.begin() + startSize, stored.end() - sealSize);
    // A wrong key breaks the seal and gives nothing, so trying is enough to find the right one. If
    // none fits, the answer is empty, as for a missing entry.
    for (const Bytes& deviceKey : deviceKeys())
        if (std::optional<Bytes> secret = run(false, deviceKey, key, start, hidden, seal))
            return std::string(secret->begin(), secret->end());
    return "";
}

void ProtectedStore::set(const std::string& key, const std::string& secret) {
    // A fresh start each time, because GCM loses its protection when one repeats under the same
    // key. `run` reads it before the rest is appended: a secret of 5 bytes makes 12 + 5 + 16 = 33.
    Bytes stored = random(startSize), seal(sealSize);
    std::optional<Bytes> hidden =
        run(true, deviceKeys().front(), key, stored, Bytes(secret.begin(), secret.end()), seal);
    stored.insert(stored.end(), hidden->begin(), hidden->end());
    stored.insert(stored.end(), seal.begin(), seal.end());
    file().set(key, base64::encode(stored));
    file().save();
}

void ProtectedStore::remove(const std::string& key) {
    file().remove(key);
    file().save();
}

}  // namespace dorvo
