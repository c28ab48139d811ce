#include "engine/files/ProtectedStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <memory>
#include <optional>

#include "engine/data/Base64.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/NewFile.h"
#include "engine/files/SettingsFile.h"

namespace dorvo {
namespace {

constexpr std::size_t keySize = 32, startSize = 12, sealSize = 16;

std::string keyPath() { return Folders::settings() + "/device.key"; }

Bytes random(std::size_t size) {
    Bytes bytes(size);
    if (RAND_bytes(bytes.data(), static_cast<int>(size)) != 1) throw Error("this device has no random numbers");
    return bytes;
}

std::optional<Bytes> unsavedKey;

/// Made at the first use, and anew when it is damaged.
Bytes deviceKey() {
    if (!unsavedKey && Files::size(keyPath()) != keySize) unsavedKey = random(keySize);
    return unsavedKey ? *unsavedKey : Files::read(keyPath());
}

/// Only this user may read it.
void saveKey() {
    if (!unsavedKey) return;
    if (Files::exists(keyPath())) Files::move(keyPath(), keyPath() + ".damaged");
    NewFile file(keyPath());
    ::chmod(file.path().c_str(), S_IRUSR | S_IWUSR);
    file.write(*unsavedKey);
    file.finish();
    unsavedKey.reset();
}

/// AES-256-GCM with the entry's name sealed in, so that entries can't be exchanged. None when the seal is broken.
std::optional<Bytes> run(bool encrypting, std::string_view name, const Bytes& start, const Bytes& content,
                         Bytes& seal) {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    Bytes result(content.size());
    int length = 0;
    EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, deviceKey().data(), start.data(), encrypting);
    EVP_CipherUpdate(cipher.get(), nullptr, &length, reinterpret_cast<const std::uint8_t*>(name.data()),
                     static_cast<int>(name.size()));
    EVP_CipherUpdate(cipher.get(), result.data(), &length, content.data(), static_cast<int>(content.size()));
    if (!encrypting) EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, sealSize, seal.data());
    std::uint8_t none;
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
    if (stored.size() < startSize + sealSize) return {};
    Bytes start(stored.begin(), stored.begin() + startSize), seal(stored.end() - sealSize, stored.end());
    std::optional<Bytes> secret =
        run(false, key, start, Bytes(stored.begin() + startSize, stored.end() - sealSize), seal);
    return secret ? std::string(secret->begin(), secret->end()) : "";
}

void ProtectedStore::set(const std::string& key, const std::string& secret) {
    Bytes stored = random(startSize), seal(sealSize);
    std::optional<Bytes> hidden = run(true, key, stored, Bytes(secret.begin(), secret.end()), seal);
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
