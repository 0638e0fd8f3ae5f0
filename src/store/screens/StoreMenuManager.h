#pragma once

#include "store/screens/AbstractStoreUIManager.h"
#include "ui/MenuManager.h"
#include "ui/TabPanel.h"

#include <string>

namespace vorlan {

// What the menu has one of, whether it is shown or not. None outside the menu.
template <class T>
T* FindInMenu() {
    MenuManager* menu = MenuManager::Instance();
    return menu ? menu->Object().GetComponentInChildren<T>(true) : nullptr;
}

// The screen with all stores.
class StoreMenuManager : public Component {
public:
    static StoreMenuManager* Instance() { return FindInMenu<StoreMenuManager>(); }

    Ref<TabPanel> storeContent;

    void ShowStore(AbstractStoreUIManager* store);
    void ShowItem(std::string itemId);  // with its popup, in the store that sells it
    void ShowCoinsStore();

private:
    AbstractStoreUIManager* FindStore(std::string_view storeId) const;
    Routine CRShowPopup(Ref<AbstractStoreUIManager> store, std::string itemId);
};

void ShowStoreError();  // nothing was bought

}  // namespace vorlan
