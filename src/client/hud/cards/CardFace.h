#pragma once

#include <map>

#include "assets/Forward.h"
#include "client/fx/TweenConfig.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
struct CardArt;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// All that is written and stamped on the front of a card. Its page shows the rules, or the flavour text, or
// the caption of a devour.
class CardFace : public Vantle::SceneBehaviour {
public:
    // The picture of the frame; empty for a type that no card has.
    static std::string_view GetBorderByType(QuorvelEngine::CardType type);

    void Show(const QuorvelEngine::Card& card, const QuorvelEngine::CardAsset& asset, int skinIndex);
    // Keeps the name within so much of the card from its left edge, or gives it the whole band again.
    void FitTitle(std::optional<float> uncoveredWidth);
    void SetCostLabel(const QuorvelEngine::Card& card, const QuorvelEngine::BaseHero* hero);
    // With a swell and a spark.
    void ChangeSymbol(QuorvelEngine::DiceSymbol symbol);
    void ShowPerilSymbols(const std::vector<QuorvelEngine::DiceSymbol>& symbols);
    void ShowFlavorText(bool isShown);
    bool IsShowingFlavorText() const { return _isShowFlavorText; }
    const Vantle::UISprite* SymbolIcon() const;
    void ShowDevourCaption(bool isShown);
    // Whether the pointer meets the parts of the face, rather than the card as a whole.
    void SetToolTipsEnabled(bool enabled);
    // The same for the words of its rules alone.
    void SetLinksEnabled(bool enabled);
    void SetShown(bool isShown) { SceneObject().SetActive(isShown); }

    Vantle::WeakReference<UILabel> TitleLabel, ActionLabel, DescriptionLabel, CostLabel;

protected:
    void OnWake() override;

private:
    void ShowSymbol(QuorvelEngine::DiceSymbol symbol);
    void ShowRules(const std::string& description, std::string_view flavorText);
    void ShowCredits(const QuorvelEngine::CardArt& art);
    void OnFlavorIconHover(Vantle::SceneObject* icon, bool isOver);
    void OnFlavorIconClick();

    Vantle::WeakReference<Vantle::UISprite> _border, _costSprite, _cardActionSprite, _symbolIcon;
    Vantle::WeakReference<Vantle::UIWidget> _costBadge, _page;
    Vantle::WeakReference<UILabel> _asideLabel;  // the flavour text again, where the rules leave room for it
    Vantle::WeakReference<Vantle::UIWidget> _cardAttributesPanel, _cardDevourPanel, _cardFlavorTextPanel;
    Vantle::WeakReference<Vantle::SceneObject> _flavorIcon, _flavorTextGold;
    Vantle::WeakReference<UILabel> _flavorTextCardRarityLabel, _flavorTextAuthorLabel,
        _flavorTextWithoutDropCap;
    Vantle::WeakReference<UILabel> _flavorTextQuoteDropCap, _flavorTextQuoteLabel1, _flavorTextQuoteLabel2;
    Vantle::WeakReference<UILabel> _creditsLabel;
    Vantle::WeakReference<Vantle::UISprite> _artistSignature, _animatorSignature;
    Vantle::WeakReference<Vantle::Transform> _perilSymbolsAnchor;
    Vantle::Prefab _perilSymbolPrefab;
    Vantle::Vector2 _perilSymbolOffset{48, 0};
    // By the names of stats, actions and symbols.
    std::map<std::string, std::string> _costSprites, _actionSprites;
    std::map<std::string, Vantle::Prefab> _symbolChangeParticleEffects;
    Vantle::Color _lightInk = Vantle::Color::White, _darkInk = Vantle::Color::Black;  // on the frame
    float _symbolSwell = 1.3f, _symbolSwellSeconds = 0.3f;
    TweenConfig _attributesFlavorAppearTweenConfig, _attributesFlavorDisappearTweenConfig;

    std::optional<Vantle::Color> _costLabelColor;  // of a cost as it is printed
    std::optional<float> _titleWidth;              // as authored
    bool _isShowFlavorText = false;

    SAVED_RECORD(CardFace)
};

}  // namespace Veskaran::QuorvelVantle
