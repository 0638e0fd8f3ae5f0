/*
 * Checks against a local server that a later request wins over a slow earlier one, and that a
 * second image gets a fetched picture without another request. The semaphore holds the slow answer
 * back until the quick picture is in place.
 */
#include "ui/SpritePicture.h"

#include "base/TemporaryFolder.h"
#include "net/HttpServer.h"
#include "ui/UiWidgetsTest.h"

#include <atomic>
#include <filesystem>
#include <semaphore>
#include <thread>

namespace vorlan {
namespace {

TEST_F(UiWidgetsTest, PictureComesOnceFromTheWebAndNeverInPlaceOfALaterOne) {
    const TlsKey key = LoadTlsKey(TemporaryFolder().Path);
    std::binary_semaphore slow(0);
    std::atomic<int> requests = 0, answers = 0;
    HttpServer server({.Key = key}, [&](const HttpRequest& request) -> HttpAnswer {
        ++requests;
        // The quick picture has to be served while this one waits, so the server must handle both
        // at once.
        if (request.Path == "/slow.png") slow.acquire();
        ++answers;
        return {200, "P6 1 1 255 abc", "image/x-portable-pixmap"};
    });
    auto address = [&](const std::string& file) {
        return "https://localhost:" + std::to_string(server.Port()) + "/" + file + "#" + key.Fingerprint;
    };
    // Gives up after 10,000 rounds, at least ten seconds, and then asks the condition a last time.
    auto waitUntil = [&](const auto& holds) {
        for (int i = 0; i < 10'000 && !holds(); ++i) {
            Wait(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return holds();
    };
    SceneObject& canvas = Show(R"({"name": "Chest", "components": [{"type": "Rectangle"}, {"type": "Image"}]},
        {"name": "Gift", "components": [{"type": "Rectangle"}, {"type": "Image"}]},
        {"name": "Waiting", "components": [{"type": "Rectangle"}]})");
    Image& chest = *canvas.Find("Chest")->GetComponent<Image>();
    SceneObject& waiting = *canvas.Find("Waiting");

    SpritePicture::Show(chest, address("slow.png"), &waiting);
    // Only now is it certain that the second Show interrupts a download under way.
    EXPECT_TRUE(waitUntil([&] { return requests == 1; }));
    EXPECT_TRUE(waiting.IsActive());
    EXPECT_FALSE(chest.IsEnabled());
    SpritePicture::Show(chest, address("quick.png"), &waiting);
    EXPECT_TRUE(waitUntil([&] { return chest.IsEnabled(); }));
    EXPECT_FALSE(waiting.IsActive());
    const Ref<Sprite> quick = chest.sprite;
    slow.release();
    EXPECT_TRUE(waitUntil([&] { return answers == 2; }));
    // The counter rises before the answer is sent, so the client gets a while longer to receive
    // it.
    Wait(100);
    EXPECT_EQ(chest.sprite, quick);

    Image& gift = *canvas.Find("Gift")->GetComponent<Image>();
    SpritePicture::Show(gift, address("quick.png"));
    EXPECT_EQ(gift.sprite, quick);
    // One for slow.png and one for quick.png; the gift caused none.
    EXPECT_EQ(requests, 2);
}

}  // namespace
}  // namespace vorlan
