#pragma once

#include "engine/objects/Authored.h"
#include "engine/pictures/Sprite.h"

#include <string>

namespace vorlan {

enum class VorlanCurrencies { None, SC, QC };
VORLAN_DESCRIBE_ENUM(VorlanCurrencies, None, SC, QC)

// How a currency looks and what it is called.
struct CurrencyConfiguration {
    std::string code;  // "SC", silver coins, or "QC", the premium ones
    std::string name;
    bool premium = false;
    Ref<Sprite> texture;       // one coin
    Ref<Sprite> stackTexture;  // a pile of them

    std::string Plural() const;
    std::string NameFor(int64_t amount) const;
    const Ref<Sprite>& PictureOf(int64_t amount) const { return amount == 1 ? texture : stackTexture; }
};
VORLAN_DESCRIBE(CurrencyConfiguration, (), (code, name, premium, texture, stackTexture))

}  // namespace vorlan
