/*
 * Fills the face of a card from the card, its asset and the chosen skin. Show sets most of it in
 * one pass; the cost is set separately because it also depends on a hero, and the title is fitted
 * again whenever part of the card is covered. Flavour text can appear in two places: under the
 * rules if there is room, and in a panel that fades in instead of the attributes. The title's
 * first width and the cost's first colour are remembered, since later calls overwrite both on the
 * labels.
 */
#include "client/hud/cards/CardFace.h"

#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/DiceAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/cards/CardText.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/window/Screen.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

namespace {

// The tables are keyed by the names of enumerators. A name without an entry gives a default Value,
// so the caller needs no check of its own.
template <class Value, class Key>
Value ByName(const std::map<std::string, Value>& table, Key key) {
    const auto entry = table.find(std::string(NameOf(key)));
    return entry == table.end() ? Value() : entry->second;
}

// As narrow as it can be without a further line, so that its lines are about equally long.
void SetBalancedText(UILabel& label, std::string_view text, float width) {
    constexpr float Step = 10;
    label.SetSize({width, 0});
    label.SetText(text);
    // The count at full width is the one to keep. With two lines at 300 the loop tries 290, then
    // 280; if 280 makes three lines, the width goes back to 290.
    const int lines = label.LineCount();
    // A single line has nothing to balance. The limit of ten steps, here 100, ends the loop for a
    // text that never breaks into a further line.
    for (; lines > 1 && label.LineCount() == lines && width > 10 * Step; width -= Step)
        label.SetWidth(width - Step);
    // Takes back only a step that changed the number of lines; if the loop ended at the limit, the
    // last width stays.
    if (label.LineCount() != lines) label.SetWidth(width + Step);
}

}  // namespace

SAVED_MEMBERS(CardFace, TitleLabel, ActionLabel, DescriptionLabel, CostLabel, _border, _costSprite,
              _cardActionSprite, _symbolIcon, _costBadge, _page, _asideLabel, _cardAttributesPanel,
              _cardDevourPanel, _cardFlavorTextPanel, _flavorIcon, _flavorTextGold,
              _flavorTextCardRarityLabel, _flavorTextAuthorLabel, _flavorTextWithoutDropCap,
              _flavorTextQuoteDropCap, _flavorTextQuoteLabel1, _flavorTextQuoteLabel2, _creditsLabel,
              _artistSignature, _animatorSignature, _perilSymbolsAnchor, _perilSymbolPrefab,
              _perilSymbolOffset, _costSprites, _actionSprites, _symbolChangeParticleEffects, _lightInk,
              _darkInk, _symbolSwell, _symbolSwellSeconds, _attributesFlavorAppearTweenConfig,
              _attributesFlavorDisappearTweenConfig)

std::string_view CardFace::GetBorderByType(CardType type) {
    switch (type) {
        case CardType::Follower: return "kit/card-frame-follower";
        case CardType::Item: return "kit/card-frame-item";
        case CardType::Treasure: return "kit/card-frame-treasure";
        case CardType::KingTreasure: return "kit/card-frame-king";
        case CardType::Spell: return "kit/card-frame-spell";
        case CardType::Trickery: return "kit/card-frame-trickery";
        case CardType::PalacePeril: return "kit/card-frame-palace";
        default: return "";
    }
}

void CardFace::OnWake() {
    Vantle::UIEventListener& icon = Vantle::UIEventListener::Of(*_flavorIcon.Target());
    icon.Hovered.Add(this, &CardFace::OnFlavorIconHover);
    icon.Clicked.Add(this, &CardFace::OnFlavorIconClick);
}

// Hovering shows the flavour text only while the pointer is on the icon, and only off mobile
// platforms, where tapping takes its place.
void CardFace::OnFlavorIconHover(Vantle::SceneObject*, bool isOver) {
    if (!Common::Platform::IsMobilePlatform()) ShowFlavorText(isOver);
}

// On mobile a tap has no matching end, so each one toggles the panel.
void CardFace::OnFlavorIconClick() {
    if (Common::Platform::IsMobilePlatform()) ShowFlavorText(!_isShowFlavorText);
}

void CardFace::Show(const Card& card, const CardAsset& asset, int skinIndex) {
    const CardArt& art = asset.Art(skinIndex);
    // Only treasures get the dark ink, on the title and the action alike.
    const Vantle::Color ink = card.Type() == CardType::Treasure ? _darkInk : _lightInk;
    _border->SetSprite(GetBorderByType(card.Type()));
    TitleLabel->SetText(asset.LocalizedName());
    TitleLabel->SetColor(ink);
    ActionLabel->SetText(Common::ToUpper(StringTable::TextOrItself(asset.TargetText)));
    ActionLabel->SetColor(ink);
    _cardActionSprite->SetSprite(ByName(_actionSprites, card.Action()));
    // An asset without a tool tip text of its own falls back to the localized name of the card's
    // type.
    TitleLabel->SceneObject().Component<ToolTipController>()->UpdateToolTip(
        asset.LocalizedName(),
        asset.ToolTipBodyText.empty() ? std::string(ToLocalizedString(card.Type())) : asset.ToolTipBodyText);
    // The id is built from the enumerator's name in lower case after a fixed prefix. If the
    // database has no such tool tip, the icon keeps the one it had.
    const GameDatabaseAssetId actionToolTip("cardtype" + Common::ToLower(NameOf(card.Action())));
    if (const auto* toolTip = GameDatabase::Lookup<ToolTipAsset>(actionToolTip))
        _cardActionSprite->SceneObject().Component<ToolTipController>()->UpdateToolTipAsset(toolTip);
    ShowSymbol(card.Symbol());
    ShowPerilSymbols(card.PerilSymbols());
    // Looked up once for two uses: ShowRules decides whether it fits below the rules, and the
    // flavour panel gets it in any case.
    const std::string flavorText = StringTable::TextOrItself(art.FlavorText);
    ShowRules(Links::ExpandTags(CardText::WithBoldAmounts(StringTable::TextOrItself(asset.Description))),
              flavorText);

    // Takes two lookups: the enumerator's name leads to the word for the rarity, and that word and
    // the card type are then set into a common line.
    const std::string rarityKey = "UI_CARD_RARITY_" + Common::ToUpper(NameOf(asset.Rarity()));
    _flavorTextCardRarityLabel->SetText(StringTable::Text("UI_CARD_RARITY_LINE", StringTable::Text(rarityKey),
                                                          ToLocalizedString(card.Type())));
    CardText::ShowWithDropCap(
        {*_flavorTextGold.Target(), *_flavorTextQuoteDropCap.Target(), *_flavorTextQuoteLabel1.Target(),
         *_flavorTextQuoteLabel2.Target(), *_flavorTextWithoutDropCap.Target()},
        flavorText);
    _flavorTextAuthorLabel->SetText(CardText::AuthorLine(StringTable::TextOrItself(art.FlavorTextAuthor)));
    ShowCredits(art);
}

// The name of a covered card may take two lines, close together, where its letters are larger then; with
// hardly any room it shows its first word, large enough to be read.
void CardFace::FitTitle(std::optional<float> uncoveredWidth) {
    constexpr float Margins = 16, ShortenedScale = 0.85f;
    constexpr float SmallestLetters = 9.5f;  // in pixels
    constexpr float TightLines = -4;
    // Must be read before the first SetWidth below, because every later width and shift is
    // reckoned from it.
    if (!_titleWidth) _titleWidth = TitleLabel->Width();
    const float width = uncoveredWidth ? std::min(*_titleWidth, *uncoveredWidth - Margins) : *_titleWidth;
    TitleLabel->SetWidth(std::max(width, 1.f));
    TitleLabel->SetMaxLines(uncoveredWidth ? 2 : 1);
    TitleLabel->SetSpacing({0, uncoveredWidth ? TightLines : 0});
    // Shrinking has to be on before the layout is read, as the size it settles on for this width
    // is what the test below measures.
    TitleLabel->SetOverflow(Vantle::TextOverflow::ShrinkContent);
    // Pixels per interface unit. A screen 1280 pixels wide that shows 1920 units gives 2/3, so
    // letters of size 12 come to 8 pixels, which is below the limit, and a covered title is
    // shortened.
    const float pixels = float(Vantle::Screen::Width()) / Vantle::UIRoot::VisibleSize().x;
    const bool isShortened =
        uncoveredWidth && TitleLabel->Layout().CurrentFormat().Size * pixels < SmallestLetters;
    if (isShortened) {
        TitleLabel->SetOverflow(Vantle::TextOverflow::ClampContent);
        TitleLabel->SetMaxLines(1);
        // Dividing by the scale makes up for the smaller scale set below: a width of 77 gives 85 /
        // 0.85 = 100 units, which are drawn as 85.
        TitleLabel->SetWidth(std::max(width + Margins / 2, 1.f) / ShortenedScale);
    }
    Vantle::Transform& place = TitleLabel->Transform();
    // Set on every call, so that a card uncovered again returns to full scale and to its middle
    // position.
    place.SetLocalScale(Vantle::Vector3::One * (isShortened ? ShortenedScale : 1));
    // Holds the left edge still while the title narrows. With a full width of 200 and 120
    // uncovered, the width is 104 and the shift -48, so a label placed by its middle still begins
    // at -100.
    place.SetLocalPosition({(width - *_titleWidth) / 2, place.LocalPosition().y, 0});
}

// The rules stand in the middle of the page, together with the flavour text if both fit at their full size.
void CardFace::ShowRules(const std::string& description, std::string_view flavorText) {
    const float room = _page->Height();
    SetBalancedText(*DescriptionLabel.Target(), description, _page->Width());
    SetBalancedText(*_asideLabel.Target(), flavorText, _page->Width());
    const float rulesHeight = DescriptionLabel->Height();
    // On a page of 100, rules of 60 leave room for an aside of 20, but rules of 90 do not. The
    // aside then counts as 0 and its text is cleared.
    const float asideHeight = rulesHeight + _asideLabel->Height() <= room ? _asideLabel->Height() : 0;
    if (asideHeight == 0) _asideLabel->SetText("");
    // Rules that are too tall by themselves get the page as a fixed frame. The aside is already
    // gone in that case, since the sum was too large as well.
    if (rulesHeight > room) DescriptionLabel->SetSize(_page->Size());
    // With heights of 60 and 20 the rules are centred at 10 and the aside at -30. They cover 40 to
    // -20 and -20 to -40, so the pair as a whole is in the middle.
    DescriptionLabel->Transform().SetLocalPosition({0, asideHeight / 2, 0});
    _asideLabel->Transform().SetLocalPosition({0, -rulesHeight / 2, 0});
}

// Someone who did both jobs is named once, because the animator is then not looked up. An artist
// or animator not found leaves out the name and signature, and the dot appears only between two
// names.
void CardFace::ShowCredits(const CardArt& art) {
    const auto* artist = GameDatabase::Lookup<ArtistAsset>(art.ArtistAssetId);
    const auto* animator =
        art.ArtistSameAsAnimator ? nullptr : GameDatabase::Lookup<ArtistAsset>(art.AnimatorAssetId);
    _artistSignature->SetSprite(artist ? artist->SignatureTextureName : "");
    _animatorSignature->SetSprite(animator ? animator->SignatureTextureName : "");
    _creditsLabel->SetPlayerText((artist ? artist->Name : "") + (artist && animator ? " · " : "") +
                                 (animator ? animator->Name : ""));
}

void CardFace::SetCostLabel(const Card& card, const BaseHero* hero) {
    const CardCost& printed = card.Cost();
    // A cost needs both a kind and a stat to pay it with. Without either, the badge is hidden and
    // the label emptied before any amount is worked out.
    const bool hasCost = printed.Type != CardCostType::None && printed.StatsType != CreatureStatsType::None;
    _costSprite->SetSprite(ByName(_costSprites, printed.StatsType));
    _costBadge->SceneObject().SetActive(hasCost);
    if (!hasCost) return CostLabel->SetText("");

    const int cost = card.GetCurrentCostValue(hero);
    // A negative amount stands for a variable cost and is shown as X. A gain of 2 is shown as +2,
    // other costs as the bare number.
    CostLabel->SetText(cost < 0 ? "X"
                                : (printed.Type == CardCostType::Gain ? "+" : "") + std::to_string(cost));
    _costBadge->SceneObject().Component<ToolTipController>()->UpdateToolTip(
        std::string(ToLocalizedString(printed.Type)),
        Common::Format("{0} {1}", CostLabel->Text(), ToLocalizedString(printed.StatsType)));
    // Kept before the first recolouring, so that a cost back at its printed value can get its own
    // colour again.
    if (!_costLabelColor) _costLabelColor = CostLabel->Color();
    // The colours come from the config of the game, so outside a game the label keeps the colour
    // it has.
    if (!BaseGame::HasInstance()) return;
    const GameConfig& config = *BaseGame::Instance()->Config();
    // For a printed cost of 3, a current 2 gets the positive colour, 4 the negative one and 3 the
    // remembered one. ConsumeAll gets the positive colour whatever its amount.
    if (printed.Type == CardCostType::ConsumeAll || cost < printed.Value)
        CostLabel->SetColor(config.BuffPositiveColor);
    else
        CostLabel->SetColor(cost > printed.Value ? config.BuffNegativeColor : *_costLabelColor);
}

void CardFace::ShowSymbol(DiceSymbol symbol) {
    const DiceSymbolAsset* asset = GetDiceSymbolAsset(symbol);
    _symbolIcon->SetSprite(asset ? asset->CardSymbolIconName : "");
}

// Swaps the symbol while the icon is swollen, between the two halves of the tween, so the old one
// stays visible until then.
void CardFace::ChangeSymbol(DiceSymbol symbol) {
    Vantle::Transform& icon = _symbolIcon->Transform();
    if (IsActiveAndEnabled())
        ParticleSystemController::PlayOnce(ByName(_symbolChangeParticleEffects, symbol), icon.Parent());
    // A change still running is stopped first, or its delayed ShowSymbol could put an older symbol
    // over this one. The new sequence ends at scale 1 from wherever the old one stopped.
    Tween::StopAll(icon);
    Tween::Sequence(icon)
        .Append(Tween::To(icon, _symbolSwellSeconds).Scale(_symbolSwell))
        .AppendCall([this, symbol] { ShowSymbol(symbol); })
        .Append(Tween::To(icon, _symbolSwellSeconds).Scale(1));
}

// Replaces the whole row, so it can be called again for another card without old dice adding up.
void CardFace::ShowPerilSymbols(const std::vector<DiceSymbol>& symbols) {
    for (Vantle::Transform* shown : _perilSymbolsAnchor->Children())
        Vantle::World::Destroy(shown->SceneObject());
    Vantle::Vector2 place;
    for (const DiceSymbol symbol : symbols) {
        auto* die = _perilSymbolPrefab.Create<Vantle::UIWidget>(_perilSymbolsAnchor);
        die->Transform().SetLocalPosition({place.x, place.y, 0});
        // A symbol without an asset keeps the icon of the prefab and still takes up its place in
        // the row.
        if (const DiceSymbolAsset* asset = GetDiceSymbolAsset(symbol))
            die->Transform().FindChild("Icon")->SceneObject().Component<Vantle::UISprite>()->SetSprite(
                asset->PerilSymbolIconName);
        // Each die stands one offset further than the last: the third is at twice the offset.
        place += _perilSymbolOffset;
    }
}

void CardFace::ShowFlavorText(bool isShown) {
    // Asking for the state already shown does nothing, so the fades are not started anew.
    if (std::exchange(_isShowFlavorText, isShown) == isShown) return;
    Vantle::UIWidget* coming = isShown ? _cardFlavorTextPanel : _cardAttributesPanel;
    Vantle::UIWidget* going = isShown ? _cardAttributesPanel : _cardFlavorTextPanel;
    _cardDevourPanel->SetAlpha(0);
    // Both panels may still be fading from the last switch, and an old fade left running would
    // work against the new one.
    Tween::StopAll(coming);
    Tween::StopAll(going);
    _attributesFlavorAppearTweenConfig.Play(coming).Alpha(1);
    _attributesFlavorDisappearTweenConfig.Play(going).Alpha(0);
}

const Vantle::UISprite* CardFace::SymbolIcon() const { return _symbolIcon; }

// Switches at once, without a fade, and sets the caption and the attributes to opposite alphas so
// that they do not overlap.
void CardFace::ShowDevourCaption(bool isShown) {
    _cardAttributesPanel->SetAlpha(isShown ? 0 : 1);
    _cardDevourPanel->SetAlpha(isShown ? 1 : 0);
}

// Works on every pick collider below this object. If the description is among them, its links are
// switched too, and the later of this call and SetLinksEnabled decides.
void CardFace::SetToolTipsEnabled(bool enabled) {
    for (Vantle::PickCollider* part : SceneObject().ComponentsBelow<Vantle::PickCollider>())
        part->SetEnabled(enabled);
}

// Touches only the collider of the description, so links can be turned off while the other tool
// tips stay on.
void CardFace::SetLinksEnabled(bool enabled) {
    DescriptionLabel->SceneObject().Component<Vantle::PickCollider>()->SetEnabled(enabled);
}

}  // namespace Veskaran::QuorvelVantle
