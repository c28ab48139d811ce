#include "base/SEncrypt.h"

#include "base/DES.h"
#include "base/DorvoIO.h"
#include "base/dorvoComm.h"
#include "config/CacheFolder.h"
#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "engine/data/Zip.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"

namespace dorvo {

const std::string& dorvoComm::secretKey() { return PackConfig::GetInstance()->Secret_Key; }

std::string SEncrypt::ByteDecrypt(std::u16string& characters) {
    const std::string& key = dorvoComm::secretKey();
    for (std::size_t i = 0, k = 0; i < characters.size() && !key.empty(); ++i, k = k + 1 < key.size() ? k + 1 : 0)
        characters[i] ^= static_cast<unsigned char>(key[k]);
    return text::fromUnits(characters);
}

std::string SEncrypt::ByteEncrypt(const std::string& text) {
    std::u16string characters = text::toUnits(text);
    return ByteDecrypt(characters);
}

Bytes SEncrypt::ByteEncrypt(const Bytes& text) {
    std::u16string characters = text::toUnits(view(text));
    std::string result = ByteDecrypt(characters);
    return {result.begin(), result.end()};
}

std::string SEncrypt::decrypt(const Bytes& data, const std::string& key, bool unzip) {
    DorvoDebug::Log("decrypt", data.size(), unzip);
    if (unzip) return decrypt(UnZipConfig(data), key, false);
    // The key has as many bytes as it has characters; any more take no part.
    Bytes keyBytes(key.begin(), key.begin() + text::length(key));
    Bytes plain = DES(std::move(keyBytes)).decrypt(data);
    return text::fromUnits(text::toUnits(view(plain)));
}

Bytes SEncrypt::UnZipConfig(const Bytes& archive) {
    DorvoDebug::Log("inStreamlength:" + std::to_string(archive.size()));
    DorvoDebug::Log("test");
    const std::string& cache = CacheFolder::path;
    ZipReader zip = ZipReader::fromMemory(archive);
    for (std::size_t i = 0; i < zip.entries().size(); ++i) {
        const std::string& name = zip.entries()[i].name;
        if (zip.entries()[i].leadsOut()) throw FormatError("the archive has a file outside its folder: " + name);
        std::string path = cache + "/" + name;
        DorvoDebug::Log("directoryName:" + Files::above(path));
        DorvoDebug::Log("fileName:" + name.substr(name.rfind('/') + 1));
        Files::createFolder(Files::above(path));
        if (name.empty() || name.ends_with('/')) continue;
        Files::write(path, zip.read(i));
        DorvoDebug::Log(path);
        return Files::read(path);
    }
    throw FormatError("the archive holds no file");
}

}  // namespace dorvo
