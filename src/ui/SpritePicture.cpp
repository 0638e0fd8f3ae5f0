#include "ui/SpritePicture.h"
#include "app/OptionalParts.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "net/WebRequest.h"

namespace vorlan {

static constexpr size_t MostBytes = 2 << 20;

static bool IsWebAddress(const std::string& address) {
    return address.starts_with("https://") || address.starts_with("http://");
}

static Sprite* Keep(const std::string& name, const std::string& file) {
    AssetLibrary& assets = AssetLibrary::Current();
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    auto sprite = std::make_unique<Sprite>();
    sprite->texture = assets.Add(name + "/texture", DecodeTexture({bytes, file.size()}));
    return &assets.Add(name, std::move(sprite));
}

void SpritePicture::GetSprite(Component& source, Image& image, SceneObject* loadingObject) {
    if (!loading.IsRunning()) imageColor = image.colour;
    source.StopRoutine(loading);
    image.colour = imageColor;
    if (!sprite) sprite = AssetLibrary::Current().Load<Sprite>(IsWebAddress(URL) ? "web/" + URL : URL);
    SetShown(loadingObject, !sprite && IsWebAddress(URL));
    if (sprite) image.sprite = sprite;
    else if (IsWebAddress(URL)) loading = source.StartRoutine(CRLoad(URL, image, imageColor, loadingObject));
}

Routine SpritePicture::CRLoad(std::string address, Ref<Image> image, glm::vec4 colour, Ref<SceneObject> loadingObject) {
    if (image) image->colour.a = 0;
    auto request = std::make_shared<WebRequest>(WebRequest::Get(address, {.MaxBytes = MostBytes}));
    co_await Until([request] { return request->IsDone(); });
    Sprite* loaded = nullptr;
    try {
        if (request->Response().IsOk()) loaded = Keep("web/" + address, request->Response().Body);
    } catch (const std::exception& error) { LogWarning("The picture {0} can't be read: {1}", address, error.what()); }
    if (image && loaded) image->sprite = loaded;
    if (image) image->colour = colour;
    SetShown(loadingObject, false);
}

}  // namespace vorlan
