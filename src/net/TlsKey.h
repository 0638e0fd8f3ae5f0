#pragma once

#include <filesystem>
#include <string>

namespace vorlan {

// What a server proves itself with. Nobody has to buy a certificate: who knows the key's fingerprint needs no authority.
struct TlsKey {
    std::string Certificate;  // PEM
    std::string PrivateKey;   // PEM; a secret
    std::string Fingerprint;  // "sha256//...", as addresses of the server end
};

// Reads certificate.pem and key.pem of the folder. When both are missing, they are made.
TlsKey LoadTlsKey(const std::filesystem::path& folder);

}  // namespace vorlan
