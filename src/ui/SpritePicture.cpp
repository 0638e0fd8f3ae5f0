/*
 * Puts a picture into an image, at once from the asset library or later from the web. Show finds
 * or adds the component beside the image and notes the address. Load looks in the library first
 * and starts CRLoad only for a web address that is missing there; both ways end in SetPicture. As
 * long as awaited isn't empty a request is open, and OnEnable takes it up again.
 */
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

// An address tells small letters from capitals, and what ends with .png from what ends with .jpg. Names of assets don't.
static std::string NameOf(const std::string& address) {
    return IsWebAddress(address) ? "web/" + std::to_string(std::hash<std::string>()(address)) : address;
}

static Sprite* Keep(const std::string& name, const std::string& file) {
    AssetLibrary& assets = AssetLibrary::Current();
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    auto sprite = std::make_unique<Sprite>();
    sprite->texture = assets.Add(name + "/texture", DecodeTexture({bytes, file.size()}));
    return &assets.Add(name, std::move(sprite));
}

void SpritePicture::Show(Image& image, const std::string& address, SceneObject* loadingObject) {
    auto* picture = image.Object().GetComponent<SpritePicture>();
    if (!picture) picture = &image.Object().AddComponent<SpritePicture>();
    picture->awaited = address;
    picture->loadingObject = loadingObject;
    picture->Load();
}

// A download ends where its image is hidden.
void SpritePicture::OnEnable() {
    if (!awaited.empty()) Load();
}

void SpritePicture::Load() {
    // Ends the routine of an earlier request, so that its late answer can't replace the newer
    // picture.
    StopRoutine(loading);
    Sprite* sprite = AssetLibrary::Current().Load<Sprite>(NameOf(awaited));
    // A name that is no web address is settled here even if nothing was found; the image is then
    // switched off.
    if (sprite || !IsWebAddress(awaited)) return SetPicture(sprite);
    Object().GetComponent<Image>()->SetEnabled(false);
    SetShown(loadingObject, true);
    loading = StartRoutine(CRLoad());
}

Routine SpritePicture::CRLoad() {
    auto request = std::make_shared<WebRequest>(WebRequest::Get(awaited, {.MaxBytes = MostBytes}));
    co_await Until([request] { return request->IsDone(); });
    Sprite* sprite = AssetLibrary::Current().Load<Sprite>(NameOf(awaited));  // others may have asked for it, too
    try {
        // A failed answer or an exception leaves sprite null, and SetPicture still runs, so the
        // loading object goes away.
        if (!sprite && request->Response().IsOk()) sprite = Keep(NameOf(awaited), request->Response().Body);
    } catch (const std::exception& error) { LogWarning("The picture {0} can't be read: {1}", awaited, error.what()); }
    SetPicture(sprite);
}

void SpritePicture::SetPicture(Sprite* sprite) {
    // Cleared after a failure, too, so OnEnable doesn't ask again until the next Show.
    awaited.clear();
    auto* image = Object().GetComponent<Image>();
    image->sprite = sprite;
    image->SetEnabled(sprite != nullptr);
    SetShown(loadingObject, false);
}

}  // namespace vorlan
