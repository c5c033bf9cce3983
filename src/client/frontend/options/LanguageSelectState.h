#pragma once

#include "client/frontend/MenuScreen.h"
#include "localisation/StringTableLanguage.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// A language in the list. That of the device is Unknown.
class UILanguageItem : public Vantle::SceneBehaviour {
public:
    using StringTableLanguage = VantleCommon::StringTableLanguage;

    Vantle::WeakReference<Vantle::UIToggle> Button;
    StringTableLanguage LanguageType = StringTableLanguage::Unknown;

    void Init(const std::string& text, StringTableLanguage languageType);
    void SetSelected(bool isSelected) const;
    bool GetSelected() const;

    SAVED_RECORD(UILanguageItem)
};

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

    std::vector<Vantle::WeakReference<UILanguageItem>> _items;
    Language _selectedLanguage = Language::Unknown;

    SAVED_RECORD(LanguageSelectState)
};

}  // namespace Veskaran::QuorvelVantle
