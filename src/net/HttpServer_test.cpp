#include "net/HttpServer.h"

#include "base/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

TEST(HttpServer, NamesAPortThatIsTaken) {
    const TlsKey key = LoadTlsKey(TemporaryFolder().Path);
    const HttpServer first({.Key = key}, {});
    EXPECT_THAT([&] { HttpServer({.Port = first.Port(), .Key = key}, {}); },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("TCP port " + std::to_string(first.Port()))));
}

}  // namespace
}  // namespace vorlan
