#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

#include "base/text/ConvertExtensions.h"

namespace base {

/// Whoever can hash, encipher and sign. RSA keys are texts of the form RSAKeyValue.
class ICrypter {
public:
    virtual ~ICrypter() = default;
    virtual Bytes GetHashMD5(const Bytes& data, const std::string& key) = 0;
    virtual Bytes GetMD5(const Bytes& data) = 0;
    virtual Bytes EncryptRijndael(const Bytes& data, const std::string& password) = 0;
    virtual Bytes DecryptRijndael(const Bytes& data, const std::string& password) = 0;
    virtual Bytes EncryptTripleDES(const Bytes& data, const Bytes& key, const Bytes& iv) = 0;
    virtual Bytes DecryptTripleDES(const Bytes& data, const Bytes& key, const Bytes& iv) = 0;
    virtual Bytes EncryptRSA(const Bytes& data, const std::string& xmlRSAPublicKey) = 0;
    virtual Bytes DecryptRSA(const Bytes& data, const std::string& xmlRSAPrivateKey) = 0;
    virtual Bytes EncryptCombine(const Bytes& data, const std::string& xmlRSAPublicKey) = 0;
    virtual Bytes DecryptCombine(const Bytes& data, const std::string& xmlRSAPrivateKey) = 0;
    virtual void GenerateKeyPairRSA() = 0;
    virtual void GenerateKeyTripleDES() = 0;
    virtual Bytes SignData(const Bytes& data, const std::string& xmlPrivateKey) = 0;
    virtual bool VerifySign(const Bytes& data, const Bytes& signature, const std::string& xmlPublicKey) = 0;
};

/// The place of the program's provider. The game has none and needs none: it keeps no secrets. Without a provider each
/// operation raises an error.
class CryptoUtils {
public:
    /// Set by the host, who also owns it.
    static inline ICrypter* Crypter = nullptr;

    static Bytes GetHashMD5(const Bytes& data, const std::string& key) { return Use().GetHashMD5(data, key); }
    static Bytes GetMD5(const Bytes& data) { return Use().GetMD5(data); }
    static Bytes EncryptRijndael(const Bytes& data, const std::string& password) {
        return Use().EncryptRijndael(data, password);
    }
    static Bytes DecryptRijndael(const Bytes& data, const std::string& password) {
        return Use().DecryptRijndael(data, password);
    }
    static Bytes EncryptTripleDES(const Bytes& data, const Bytes& key, const Bytes& iv) {
        return Use().EncryptTripleDES(data, key, iv);
    }
    static Bytes DecryptTripleDES(const Bytes& data, const Bytes& key, const Bytes& iv) {
        return Use().DecryptTripleDES(data, key, iv);
    }
    static Bytes EncryptRSA(const Bytes& data, const std::string& xmlRSAPublicKey) {
        return Use().EncryptRSA(data, xmlRSAPublicKey);
    }
    static Bytes DecryptRSA(const Bytes& data, const std::string& xmlRSAPrivateKey) {
        return Use().DecryptRSA(data, xmlRSAPrivateKey);
    }
    static Bytes EncryptCombine(const Bytes& data, const std::string& xmlRSAPublicKey) {
        return Use().EncryptCombine(data, xmlRSAPublicKey);
    }
    static Bytes DecryptCombine(const Bytes& data, const std::string& xmlRSAPrivateKey) {
        return Use().DecryptCombine(data, xmlRSAPrivateKey);
    }
    static void GenerateKeyPairRSA() { Use().GenerateKeyPairRSA(); }
    static void GenerateKeyTripleDES() { Use().GenerateKeyTripleDES(); }
    static Bytes SignData(const Bytes& data, const std::string& xmlPrivateKey) {
        return Use().SignData(data, xmlPrivateKey);
    }
    static bool VerifySign(const Bytes& data, const Bytes& signature, const std::string& xmlPublicKey) {
        return Use().VerifySign(data, signature, xmlPublicKey);
    }

    /// Of the text in UTF-8, in lower-case hexadecimal.
    static std::string GetMD5Hash(std::string_view input) { return ToHexString(GetMD5(ToBytesFromUTF8(input))); }

private:
    static ICrypter& Use() {
        if (!Crypter) throw std::runtime_error("Set Crypter property first");
        return *Crypter;
    }
};

}   // namespace base
