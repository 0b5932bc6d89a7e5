/*
 * Turns texts into authenticated ciphertext and back, with one random key kept in a file of the
 * writable folder. Both directions fetch the key first, which creates the file on first use, then
 * prepare a cipher that takes in the purpose as well. The purpose isn't stored in the result, so
 * the caller must give the same one again. Decryption tells a key that can't be had now, which
 * gives nothing, from a text that doesn't verify, which gives an empty string.
 */
#include "device/Encryption.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <cerrno>
#include <fstream>
#include <memory>
#include <mutex>
#include <openssl/evp.h>
#include <openssl/rand.h>

// AES-256 in Galois counter mode. An encrypted text is the nonce, the tag and the encrypted bytes.

namespace zu {
namespace {

// Nonce and tag add 12 + 16 = 28 bytes: a text of 5 bytes becomes 33, with the nonce at 0, the tag
// at 12 and the encrypted bytes at 28.
constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;

unsigned char* bytesOf(std::string& text, size_t from = 0)
{
    return reinterpret_cast<unsigned char*>(text.data()) + from;
}

const unsigned char* bytesOf(const std::string& text, size_t from = 0)
{
    return reinterpret_cast<const unsigned char*>(text.data()) + from;
}

std::string randomBytes(size_t count)
{
    std::string bytes(count, 0);
    return RAND_bytes(bytesOf(bytes), int(count)) == 1 ? bytes : "";
}

/// The cipher with key, nonce and purpose taken in; null when the library refuses.
std::shared_ptr<EVP_CIPHER_CTX> cipher(const std::string& key, const std::string& nonce, const std::string& purpose,
                                       bool encrypts)
{
    std::shared_ptr<EVP_CIPHER_CTX> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int ignored = 0;
    // Without an output buffer, the update takes the purpose as additional authenticated data: the
    // tag covers it, but it yields no bytes. The nonce has this mode's default length of 12, so no
    // length is set.
    const bool isReady =
        EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), bytesOf(nonce), encrypts) == 1 &&
        EVP_CipherUpdate(context.get(), nullptr, &ignored, bytesOf(purpose), int(purpose.size())) == 1;
    return isReady ? context : nullptr;
}

} // namespace

std::string Encryption::key()
{
    // One thread at a time, or two could both find no file at first use and create different keys.
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    const std::string path = pelio2d::Files::writableFolder() + "installation.key";
    std::ifstream file(path, std::ios::binary);
    // With too many open files, say. That passes, and a new key would cost what the old one has encrypted.
    if (!file && errno != ENOENT && errno != EACCES)
        return {};
    const bool isThere = file || errno == EACCES;
    // One byte more shows that a file is too long. An unreadable one gives none.
    std::string key(keySize + 1, 0);
    file.read(key.data(), std::streamsize(key.size()));
    key.resize(size_t(file.gcount()));
    if (key.size() == keySize)
        return key;
    if (isThere)
        pelio2d::setAside(path, "it holds no key");

    key = randomBytes(keySize);
    constexpr int ownerOnly = 0600;
    // A key that could not be stored is not handed out, as the next call would make another one
    // and texts encrypted with this one would be lost.
    return !key.empty() && pelio2d::replaceFile(path, key, ownerOnly) ? key : "";
}

std::string Encryption::encrypt(const std::string& text, const std::string& purpose)
{
    // A nonce must not repeat under the same key in this mode, so a new one is drawn for every
    // text. Equal texts therefore give different results.
    const std::string key = Encryption::key(), nonce = randomBytes(nonceSize);
    const auto context = key.empty() || nonce.empty() ? nullptr : cipher(key, nonce, purpose, true);
    std::string encrypted(text.size(), 0), tag(tagSize, 0);
    int size = 0;
    if (context && EVP_CipherUpdate(context.get(), bytesOf(encrypted), &size, bytesOf(text), int(text.size())) == 1 &&
        EVP_CipherFinal_ex(context.get(), bytesOf(encrypted, size_t(size)), &size) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, int(tagSize), tag.data()) == 1)
        return nonce + tag + encrypted;
    pelio2d::logError("%s cannot be encrypted and is not kept", purpose.c_str());
    return {};
}

std::optional<std::string> Encryption::decrypt(const std::string& encrypted, const std::string& purpose)
{
    const std::string key = Encryption::key();
    if (key.empty()) {
        pelio2d::logWarning("%s cannot be decrypted: the key is out of reach", purpose.c_str());
        return std::nullopt;
    }
    if (encrypted.size() > nonceSize + tagSize) {
        const auto context = cipher(key, encrypted.substr(0, nonceSize), purpose, false);
        std::string tag = encrypted.substr(nonceSize, tagSize), text(encrypted.size() - nonceSize - tagSize, 0);
        int size = 0;
        // The tag has to be set before the final step, which checks it. Until then the decrypted
        // bytes are unverified, so they are returned only after that step succeeds.
        if (context &&
            EVP_CipherUpdate(context.get(), bytesOf(text), &size, bytesOf(encrypted, nonceSize + tagSize),
                             int(text.size())) == 1 &&
            EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, int(tagSize), tag.data()) == 1 &&
            EVP_CipherFinal_ex(context.get(), bytesOf(text, size_t(size)), &size) == 1)
            return text;
    }
    pelio2d::logWarning("%s was changed, or comes from another installation, and is forgotten", purpose.c_str());
    return "";
}

} // namespace zu
