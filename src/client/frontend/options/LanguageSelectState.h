#pragma once

#include "client/frontend/MenuScreen.h"
#include "localisation/StringTableLanguage.h"

namespace Vantle {
class UIButton;
class UIText;
class UIToggle;
}

namespace Veskaran::QuorvelVantle {

// The languages of a phone or a tablet. In the menus it is a screen like any other; at the first start it
// stands alone, before there are texts or a store, and ends itself once a language is confirmed.
class LanguageSelectState : public MenuScreen {
public:
    using Language = VantleCommon::StringTableLanguage;

    Vantle::WeakReference<Vantle::UIText> LabelTitle;
    Vantle::Prefab ItemPrefab;
    Vantle::WeakReference<Vantle::Transform> ItemListRoot;
    Vantle::WeakReference<Vantle::UIButton> ConfirmButton;  // at the first start

    void StateEnter() override;

protected:
    void OnStart() override;

private:
    void ListLanguages(Language selected);
    void CreateItem(Language language, const std::string& languageName, bool isSelected);
    void OnItemChanged(bool isOn);
    void OnConfirmClick();
    static void SetLanguageByFirstRun(Language language);

    std::vector<std::pair<Language, Vantle::WeakReference<Vantle::UIToggle>>> _items;
    Language _selectedLanguage = Language::Unknown;

    SAVED_RECORD(LanguageSelectState)
};

}  // namespace Veskaran::QuorvelVantle
