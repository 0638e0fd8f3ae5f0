#pragma once

#include "app/DebuggableComponent.h"

namespace vorlan {

class CatalogItemWrapper;

// A screen that sells the items of a store.
class AbstractStoreUIManager : public DebuggableComponent {
public:
    virtual bool AlreadyBoughtItem(const CatalogItemWrapper&) const { return false; }  // today, where that is the limit
};

}  // namespace vorlan
