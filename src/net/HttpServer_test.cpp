/*
 * Starts servers on real ports, without sending them a request, to see how they take a busy port
 * and a missing certificate.
 */
#include "net/HttpServer.h"

#include "base/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

TEST(HttpServer, NamesAPortThatIsTaken) {
    const TlsKey key = LoadTlsKey(TemporaryFolder().Path);
    // No request comes, so an empty callback will do.
    const HttpServer first({.Key = key}, {});
    EXPECT_THAT([&] { HttpServer({.Port = first.Port(), .Key = key}, {}); },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("TCP port " + std::to_string(first.Port()))));
}

TEST(HttpServer, StartsAgainThoughItDiedBeforeItHadWrittenItsNewCertificate) {
    const TemporaryFolder folder;
    const std::string fingerprint = LoadTlsKey(folder.Path).Fingerprint;
    // Whatever else is in the folder stays, and has to lead to the same fingerprint.
    std::filesystem::remove(folder.Path / "certificate.pem");
    const TlsKey key = LoadTlsKey(folder.Path);
    EXPECT_EQ(key.Fingerprint, fingerprint);
    EXPECT_NO_THROW(HttpServer({.Key = key}, {}));
}

}  // namespace
}  // namespace vorlan
