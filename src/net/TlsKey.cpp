/*
 * Provides the certificate and private key that a server proves itself with, and the fingerprint
 * of its public key. LoadTlsKey looks at which of the two files the folder holds, then either
 * takes their text or has Make create a self-signed pair and writes it down. Both ways end in
 * FingerprintOf, which reads the certificate back from its PEM text, so an unreadable one is
 * noticed at loading. Failures are thrown as std::runtime_error.
 */
#include "net/TlsKey.h"

#include "base/Files.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509.h>

#include <memory>
#include <stdexcept>
#include <vector>

namespace vorlan {
namespace {

template <auto Free>
struct Freer {
    void operator()(auto* object) const { Free(object); }
};
using Key = std::unique_ptr<EVP_PKEY, Freer<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Freer<X509_free>>;
using Memory = std::unique_ptr<BIO, Freer<BIO_free_all>>;

constexpr long TwentyYears = 20L * 365 * 24 * 3600;

}  // namespace

// The bytes belong to the BIO and have no closing zero, so they are copied by their length while
// it still lives.
static std::string TextOf(BIO* memory) {
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory, &text);
    return std::string(text, size_t(size));
}

static void Make(TlsKey& result) {
    const Key key(EVP_EC_gen("P-256"));
    const Certificate certificate(X509_new());
    uint64_t serial = 0;
    RAND_bytes(reinterpret_cast<uint8_t*>(&serial), sizeof serial);
    X509_set_version(certificate.get(), X509_VERSION_3);
    // The shift clears the highest bit, which keeps the serial number positive and within eight
    // bytes.
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate.get()), serial >> 1);
    // Valid since yesterday, so a peer whose clock runs some hours behind accepts it too.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -24 * 3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), TwentyYears);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("Vorlan"), -1, -1, 0);
    // Issuer and subject are the same, as the certificate is signed with its own key. Signing
    // comes last because it covers all the fields set before.
    X509_set_issuer_name(certificate.get(), name);
    if (!key || X509_sign(certificate.get(), key.get(), EVP_sha256()) == 0)
        throw std::runtime_error("no certificate could be made");

    const Memory text(BIO_new(BIO_s_mem())), secret(BIO_new(BIO_s_mem()));
    PEM_write_bio_X509(text.get(), certificate.get());
    PEM_write_bio_PrivateKey(secret.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    result.Certificate = TextOf(text.get());
    result.PrivateKey = TextOf(secret.get());
}

// Only the public key is hashed, so another certificate for the same key keeps the fingerprint.
static std::string FingerprintOf(const std::string& pem) {
    const Memory text(BIO_new_mem_buf(pem.data(), int(pem.size())));
    const Certificate certificate(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr));
    if (!certificate) throw std::runtime_error("certificate.pem holds no certificate");
    // The first call only measures. The second one moves the pointer it is given, so it gets a
    // copy of the vector's.
    std::vector<uint8_t> bytes(size_t(i2d_X509_PUBKEY(X509_get_X509_PUBKEY(certificate.get()), nullptr)));
    uint8_t* end = bytes.data();
    i2d_X509_PUBKEY(X509_get_X509_PUBKEY(certificate.get()), &end);
    uint8_t hash[32];
    EVP_Digest(bytes.data(), bytes.size(), hash, nullptr, EVP_sha256(), nullptr);
    // The 32 bytes of the hash become 44 characters of base64 and a closing zero.
    char fingerprint[64];
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(fingerprint), hash, sizeof hash);
    return std::string("sha256//") + fingerprint;
}

TlsKey LoadTlsKey(const std::filesystem::path& folder) {
    const auto certificateFile = folder / "certificate.pem", keyFile = folder / "key.pem";
    TlsKey key;
    const auto certificate = ReadTextFileIfThere(certificateFile), secret = ReadTextFileIfThere(keyFile);
    // A key.pem that also holds the certificate is enough alone, which is how Make's result is
    // stored first.
    const bool hasBoth = secret && secret->find("BEGIN CERTIFICATE") != std::string::npos;
    if (secret && (certificate || hasBoth)) {
        key.Certificate = certificate.value_or(*secret);
        key.PrivateKey = *secret;
    } else if (!certificate && !secret) {
        Make(key);
        // Both in one file, since the server may end before it has written the other.
        if (!WriteFile(keyFile, key.PrivateKey + key.Certificate) || !WriteFile(certificateFile, key.Certificate))
            throw std::runtime_error("the certificate can't be written to " + folder.string());
    } else {
        throw std::runtime_error("of certificate.pem and key.pem in " + folder.string() + " one is missing");
    }
    key.Fingerprint = FingerprintOf(key.Certificate);
    return key;
}

}  // namespace vorlan
