#pragma once

#include "base/Describe.h"

#include <memory>
#include <string>

namespace vorlan {

class CatalogItemWrapper;

// Something that is unlocked by owning an item of the catalogue: a fighter, a palette.
struct UnlockableStoreItem {
    bool enabled = true;  // otherwise nobody has it
    std::string itemId;   // empty when everybody has it

    std::shared_ptr<const CatalogItemWrapper> Item() const;  // from the catalogue, else from what the player owns
    bool HasLinkedItem() const { return !itemId.empty(); }
    bool Unlocked() const;
};
VORLAN_DESCRIBE(UnlockableStoreItem, (), (enabled, itemId))

}  // namespace vorlan
