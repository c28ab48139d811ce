#include "engine/files/ProtectedStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sys/stat.h>

#include <memory>

#include "engine/data/Base64.h"
#include "engine/data/Json.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

constexpr std::size_t keySize = 32, startSize = 12, sealSize = 16;

std::string path() { return Folders::settings() + "/protected.json"; }

Bytes random(std::size_t size) {
    Bytes bytes(size);
    if (RAND_bytes(bytes.data(), static_cast<int>(size)) != 1) throw Error("this device has no random numbers");
    return bytes;
}

/// Made at the first use. Only this user may read it.
Bytes deviceKey() {
    std::string path = Folders::settings() + "/device.key";
    if (Files::size(path) != keySize) {
        Files::write(path, "");
        ::chmod(path.c_str(), S_IRUSR | S_IWUSR);
        File(path, File::Mode::write).write(random(keySize));
    }
    return Files::read(path);
}

/// AES-256-GCM with the entry's name sealed in, so that entries can't be exchanged. None when the seal is broken.
std::optional<Bytes> run(bool encrypting, std::string_view name, const Bytes& start, const Bytes& content, Bytes& seal) {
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

Ref<Dictionary> entries() {
    if (Files::isFile(path())) {
        try {
            if (Ref<Dictionary> saved = json::parse(Files::readText(path())).as<Dictionary>()) return saved;
        } catch (const FormatError&) {
            // A damaged store holds nothing that could be saved.
        }
    }
    return create<Dictionary>();
}

}  // namespace

std::string ProtectedStore::get(const std::string& key) {
    Value entry = entries()->get(key);
    if (!entry.isText()) return {};
    Bytes stored = base64::decode(entry.text());
    if (stored.size() < startSize + sealSize) return {};
    Bytes start(stored.begin(), stored.begin() + startSize), seal(stored.end() - sealSize, stored.end());
    std::optional<Bytes> secret = run(false, key, start, Bytes(stored.begin() + startSize, stored.end() - sealSize), seal);
    return secret ? std::string(secret->begin(), secret->end()) : "";
}

void ProtectedStore::set(const std::string& key, const std::string& secret) {
    Bytes stored = random(startSize), seal(sealSize);
    std::optional<Bytes> hidden = run(true, key, stored, Bytes(secret.begin(), secret.end()), seal);
    stored.insert(stored.end(), hidden->begin(), hidden->end());
    stored.insert(stored.end(), seal.begin(), seal.end());
    Ref<Dictionary> all = entries();
    all->set(key, base64::encode(stored));
    Files::write(path(), json::write(all));
}

void ProtectedStore::remove(const std::string& key) {
    Ref<Dictionary> all = entries();
    if (all->remove(key)) Files::write(path(), json::write(all));
}

}  // namespace dorvo
