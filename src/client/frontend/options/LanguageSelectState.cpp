#include "client/frontend/options/LanguageSelectState.h"

#include "client/session/options/OptionsController.h"
#include "client/session/options/StoredOptions.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UIToggle.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::LanguageAsset;
using VantleCommon::StringTable;

namespace {

const LanguageAsset& AssetOfLanguage(LanguageSelectState::Language language) {
    const LanguageAsset* asset = LanguageAsset::Find(language);
    return asset ? *asset : *StringTable::LoadDefaultLanguageAsset();
}

}  // namespace

SAVED_MEMBERS(UILanguageItem, Button)
SAVED_MEMBERS_OF(LanguageSelectState, MenuScreen, LabelTitle, ItemPrefab, ItemListRoot, ConfirmButton)

void UILanguageItem::Init(const std::string& text, StringTableLanguage languageType) {
    Button->SetText(text);
    LanguageType = languageType;
}

void UILanguageItem::SetSelected(bool isSelected) const { Button->SetValue(isSelected); }

bool UILanguageItem::GetSelected() const { return Button->Value(); }

void LanguageSelectState::OnStart() {
    if (StateMachine()) return;
    LabelTitle->SetText(AssetOfLanguage(Language::Unknown).SelectLanguageText);
    ConfirmButton->Clicked.Add(this, &LanguageSelectState::OnConfirmClick);
    ListLanguages(Language::Unknown);
}

void LanguageSelectState::StateEnter() {
    MenuScreen::StateEnter();
    ConfirmButton->SceneObject().SetActive(false);
    UINavigationPanel::Instance()->AddMainItem("OPTIONS_CONTROLLERS_CONFIRM_BINDING", "Select",
                                               [this] { OnConfirmClick(); });
    ListLanguages(StringTable::Instance()->CurrentLanguage());
}

void LanguageSelectState::ListLanguages(Language selected) {
    CreateItem(Language::Unknown, AssetOfLanguage(Language::Unknown).DefaultString,
               selected == Language::Unknown);
    for (const LanguageAsset& asset : LanguageAsset::All())
        CreateItem(asset.Language, asset.LanguageName, asset.Language == selected);
}

void LanguageSelectState::CreateItem(Language language, const std::string& languageName, bool isSelected) {
    auto* item = ItemPrefab.Create<UILanguageItem>(ItemListRoot);
    item->Init(languageName, language);
    item->Button->Changed.Add(this, &LanguageSelectState::OnItemChanged);
    _items.emplace_back(item);
    if (!isSelected) return;
    item->SetSelected(true);
    ItemListRoot->SceneObject().ComponentAbove<UIScrollView>()->ScrollIntoView(item->Transform());
}

// The button speaks the language that is chosen.
void LanguageSelectState::OnItemChanged(bool isOn) {
    if (!isOn) return;
    for (const UILanguageItem* item : _items)
        if (item->GetSelected()) _selectedLanguage = item->LanguageType;
    ConfirmButton->SetText(AssetOfLanguage(_selectedLanguage).ConfirmText);
}

void LanguageSelectState::OnConfirmClick() {
    if (StateMachine()) {
        OptionsController::Instance()->SetLanguage(_selectedLanguage);
        return Leave();
    }
    SetLanguageByFirstRun(_selectedLanguage);
    Tween::To(Transform(), TweenDuration).Scale(0.001f).Ease(EaseType::SineOut).Unscaled().OnComplete([this] {
        World::Destroy(SceneObject());
    });
}

void LanguageSelectState::SetLanguageByFirstRun(Language language) {
    OptionsController::CachedLanguage = language;
    OptionsController::MustSelectLanguage = false;
    Preferences::SetString(StoredOptions::LanguageKey, "1");
}

}  // namespace Veskaran::QuorvelVantle
