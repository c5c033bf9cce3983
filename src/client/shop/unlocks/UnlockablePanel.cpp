/*
 * Shows a sorted list of earnables one at a time and claims the reward of the one shown. Setup
 * fills the list; the buttons and the slider then go through Turn, which moves the index and has
 * Show redraw everything from Current. A claim runs from Offer to Request to Outcome and back to
 * Offer, and Enter shows and hides the widgets to fit each phase. The answer to a request comes
 * later through callbacks, and counts only while Awaits still holds for that asset.
 */
#include "client/shop/unlocks/UnlockablePanel.h"

#include <algorithm>
#include <cmath>

#include "assets/LoadoutItemAsset.h"
#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/fx/ParticleSystemController.h"
#include "client/session/MetaGame.h"
#include "client/shop/inventory/InventoryShelf.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "localisation/StringTable.h"
#include "services/inventory/Inventory.h"
#include "services/store/Catalog.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UISlider.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(UnlockablePanel, _title, _allDoneLabel, _name, _progress, _unlockConditions, _pageLabel,
              _itemDetails, _navButtonContainer, _loadingAnimation, _claimLock, _focusMarker, _prevButton,
              _nextButton, _claimButton, _pageSlider, _iconPanel, _iconBackground, _iconForeground,
              _iconToolTip, _barSprite, _barMaskingPanel, _unlockedParticles, _loadSuccessLabel, _shardsLabel,
              _royalsLabel, _claimAudio)

namespace {

std::string ClaimCaption(std::string_view key) {
    return Common::ToUpper(StringTable::Instance()->GetText(key));
}

void ShowRewardAmount(UILabel& label, int amount) {
    label.SetText(Common::Format("+{0}", amount));
    // The parent is switched, not the label alone, so an amount of zero hides whatever surrounds
    // the number as well.
    label.Transform().Parent()->SceneObject().SetActive(amount > 0);
}

}  // namespace

void UnlockablePanel::OnWake() {
    _prevButton->Clicked.Add(this, &UnlockablePanel::Prev);
    _nextButton->Clicked.Add(this, &UnlockablePanel::Next);
    _claimButton->Clicked.Add(this, &UnlockablePanel::Claim);
    _pageSlider->Changed.Add(this, &UnlockablePanel::OnPageSlid);
}

// May be called again at any time: Offer puts the phase back, so a request still running for the
// old list is no longer awaited.
void UnlockablePanel::Setup(std::vector<Earnable> earnables, std::string_view assetTypeString) {
    SceneObject().SetActive(true);
    _title->SetText(assetTypeString);
    _allDoneLabel->SetText(StringTable::Text("UI_CHALLENGES_ALL_COMPLETE", assetTypeString));
    _allEarnables = std::move(earnables);
    // Stable, so entries with equal keys keep the order in which the caller listed them.
    std::ranges::stable_sort(_allEarnables, {}, &Earnable::SortKey);
    _currentEarnableIndex = 0;
    Offer();
}

const Earnable* UnlockablePanel::Current() const {
    return _allEarnables.empty() ? nullptr : &_allEarnables[size_t(_currentEarnableIndex)];
}

void UnlockablePanel::Turn(int pages) {
    // While an outcome is showing, a turn only cuts it short and shows the current entry without
    // moving on. Past this line, IsClaiming can only mean a running request.
    if (_phase == Phase::Outcome) return Offer();
    const int count = int(_allEarnables.size());
    if (count == 0 || IsClaiming()) return;
    // Adding the count first keeps the remainder from going negative. With 5 entries, Prev from 0
    // gives (0 - 1 + 5) % 5 = 4, and Next from 4 gives 0.
    _currentEarnableIndex = (_currentEarnableIndex + pages + count) % count;
    Show();
}

void UnlockablePanel::OnPageSlid(float value) {
    // Turns the slider's place into a step from the current entry. With 5 entries a value of 0.5
    // means index 2, so from index 1 the step is 1, and from index 4 it is -2.
    Turn(int(std::lround(value * float(_allEarnables.size() - 1))) - _currentEarnableIndex);
}

void UnlockablePanel::Show() {
    const Earnable* earnable = Current();
    _itemDetails->SetActive(earnable != nullptr);
    _allDoneLabel->SceneObject().SetActive(!earnable);
    if (!earnable) return;

    const int count = int(_allEarnables.size());
    SetScrollButtonsEnabled(count > 1);
    _pageSlider->SceneObject().SetActive(count > 1);
    _pageSlider->Steps = count;
    // The reverse of OnPageSlid: index 2 of 5 entries gives 2 / 4 = 0.5. The lower bound of 1
    // avoids dividing by zero when a single entry is left.
    _pageSlider->ShowValue(float(_currentEarnableIndex) / float(std::max(count - 1, 1)));
    _pageLabel->SetText(StringTable::Text("UI_CHALLENGES_PAGE", _currentEarnableIndex + 1, count));
    // Quick paging can come before the last 0.3 seconds are over; without the stop, two tweens
    // would work on the same scale.
    Tween::StopAll(_iconPanel);
    _iconPanel->SetLocalScale(Vector3::One * 0.7f);
    Tween::To(_iconPanel, 0.3f).Scale(1).Ease(EaseType::BackOut);
    _iconBackground->SetSprite(earnable->Sprite());
    _iconForeground->SetSprite(earnable->Sprite());
    _barMaskingPanel->ClipTexture = earnable->Sprite();
    _barSprite->SetEnabled(earnable->IsCounted());
    _iconToolTip->SetEnabled(earnable->LoadoutItem != nullptr);
    if (earnable->LoadoutItem)
        _iconToolTip->UpdateToolTip(earnable->LoadoutItem->LocalizedName(),
                                    earnable->LoadoutItem->Description);

    _name->SetText(earnable->Name());
    _unlockConditions->SetText(earnable->Conditions());
    SetFillAmount(earnable->CurrentProgress());
    SetClaimable(earnable->IsClaimable());
    ShowRewardAmount(*_shardsLabel.Target(), RewardAmount(HardCurrencyCode));
    ShowRewardAmount(*_royalsLabel.Target(), RewardAmount(SoftCurrencyCode));
}

void UnlockablePanel::SetScrollButtonsEnabled(bool enabled) const {
    _prevButton->SetInteractive(enabled);
    _nextButton->SetInteractive(enabled);
}

void UnlockablePanel::SetFillAmount(Earnable::Progress progress) const {
    // A progress of 0 / 0 counts as complete, and so never reaches the division.
    const bool isComplete = progress.Current >= progress.Total;
    const float share = isComplete ? 0 : float(progress.Current) / float(progress.Total);
    const float height = _iconBackground->Size().y;
    // Once complete, the background itself appears in colour, so the coloured foreground isn't
    // needed and its fill is 0.
    _iconBackground->SetGreyscale(!isComplete);
    _iconForeground->SetFillAmount(share);
    // The bar sits at the edge of the fill, measured from the middle of the picture. At a height
    // of 100, a share of 0.75 puts it at 25 and a share of 0.25 at -25; when complete it moves
    // down by the full height.
    _barSprite->Transform().SetLocalPosition({0, isComplete ? -height : height * (share - 0.5f), 0});
    _progress->SetText(Common::Format("{0} / {1}", progress.Current, progress.Total));
}

void UnlockablePanel::SetClaimable(bool isClaimable) const {
    if (isClaimable)
        _unlockedParticles->Play();
    else
        _unlockedParticles->StopAndClear();
    _claimLock->SetActive(!isClaimable);
    _claimButton->SetInteractive(isClaimable);
    _claimButton->SetText(ClaimCaption(isClaimable ? "UI_CLAIM" : "UI_LOCKED"));
}

// Needs a current entry: Show returns before this when there is none, and OnClaim runs only after
// Awaits has found one. An entry without a reward, a reward without a catalog bundle and a bundle
// without this currency all give 0.
int UnlockablePanel::RewardAmount(const char* currencyCode) const {
    const InventoryAsset* reward = Current()->EarnedAsset();
    const CatalogItem* entry =
        reward ? MetaGame::Instance()->Service<Catalog>()->FindItem(reward->AssetIdString()) : nullptr;
    if (!entry || !entry->Bundle) return 0;
    const auto amount = entry->Bundle->BundledVirtualCurrencies.find(currencyCode);
    return amount == entry->Bundle->BundledVirtualCurrencies.end() ? 0 : int(amount->second);
}

// Claiming.

bool UnlockablePanel::CanClaim() const {
    const Earnable* earnable = Current();
    // The Outcome phase is let through, so the next claim can start while the last result is still
    // showing. The earned asset is tested because Claim dereferences it.
    return _phase != Phase::Request && earnable && earnable->EarnedAsset() && earnable->IsClaimable();
}

void UnlockablePanel::Claim() {
    if (!CanClaim()) return;
    // Stops the timer of the last result. Left running, it would return the panel to Offer in the
    // middle of the new request, and Awaits would then turn the answer away.
    if (_phase == Phase::Outcome) Offer();
    const InventoryAsset& asset = *Current()->EarnedAsset();
    Enter(Phase::Request);
    _claimButton->SetInteractive(false);
    _claimButton->SetText(ClaimCaption("UI_CLAIMING"));
    // The answer may come after the panel is gone, so the callbacks hold it weakly and test it
    // before use.
    const WeakReference<UnlockablePanel> self = this;
    CurrentInventory().ItemGranter().UnlockItem(
        asset, false,
        [self, &asset](const InventoryAddedItem&) {
            if (self && self->Awaits(asset)) self->OnClaim(asset);
        },
        [self, &asset] {
            if (self && self->Awaits(asset)) self->ShowResult("UI_CLAIM_FAILED");
        });
}

void UnlockablePanel::Enter(Phase phase) {
    _phase = phase;
    _unlockConditions->SceneObject().SetActive(phase == Phase::Offer);
    _loadingAnimation->SetActive(phase == Phase::Request);
    // Navigation is hidden only during the request. It stays during the outcome, where a turn ends
    // the message early.
    _navButtonContainer->SetActive(phase != Phase::Request);
    _loadSuccessLabel->SceneObject().SetActive(phase == Phase::Outcome);
    _claimButton->SceneObject().SetActive(phase != Phase::Outcome);
}

void UnlockablePanel::Offer() {
    StopAllRoutines();
    Enter(Phase::Offer);
    Show();
}

bool UnlockablePanel::Awaits(const InventoryAsset& claimed) const {
    const Earnable* current = Current();
    // Compares addresses, not contents: the answer has to be for the very asset that the current
    // entry earns.
    return _phase == Phase::Request && current && current->EarnedAsset() == &claimed;
}

void UnlockablePanel::OnClaim(const InventoryAsset& claimed) {
    _claimAudio.PlayOneShot();
    // The amounts have to be read before the entry is erased below, since RewardAmount looks at
    // Current, which is then another entry or null. An amount of 0 plays no effect.
    for (const auto& [code, label] :
         {std::pair(HardCurrencyCode, _shardsLabel), std::pair(SoftCurrencyCode, _royalsLabel)})
        if (const int amount = RewardAmount(code))
            UIVirtualCurrencyController::PlayCurrencyAddedEffect(code, label->Transform().Position(), amount);
    // A signet may be listed for another clan too, and can't be claimed twice.
    std::erase_if(_allEarnables, [&](const Earnable& other) { return other.EarnedAsset() == &claimed; });
    // More than one entry may have gone, so the old index could lie past the end. Zero fits
    // whatever is left, and Current gives null for an empty list.
    _currentEarnableIndex = 0;
    ShowResult("UI_CLAIM_SUCCESS");
}

void UnlockablePanel::ShowResult(std::string_view message) {
    if (!SceneObject().ActiveInHierarchy()) return;
    Enter(Phase::Outcome);
    _loadSuccessLabel->SetText(message);
    // Offer also stops this timer, so a turn, a new claim or another Setup before the time is up
    // replaces the automatic return.
    After(ResultSeconds, [this] { Offer(); });
}

}  // namespace Veskaran::QuorvelVantle
