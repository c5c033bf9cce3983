// The cards that the player draws and equips.

#include "engine/ai/OldAIPlayer.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// One pass over the cards in hand: which to equip, and which equipped ones may give way to them.
struct OldAIPlayer::EquipPass {
    CardType Type;
    bool IsPreferred;
    CardType Replaced = CardType::Invalid;  // nothing: only free slots will do
    bool IsReplacedPreferred = false;
};

CardType OldAIPlayer::ChooseDeck(float drawn) const {
    const float itemShare = _aiConfig.DrawItemChance;
    const float trickeryShare = itemShare + _aiConfig.DrawTrickeryChance;
    drawn *= trickeryShare + _aiConfig.DrawSpellChance;
    return drawn > trickeryShare ? CardType::Spell : drawn > itemShare ? CardType::Trickery : CardType::Item;
}

// A card can be in both sets, so there are four results: 25 if preferred, 5 if in neither set, 10
// if in both, and -10 if only marked as not to be used.
float OldAIPlayer::ScoreSpecificCardReward(GameDatabaseAssetId cardAssetId) const {
    return (HasPreferredCard(cardAssetId) ? 25.0f : 5.0f) - (HasDoNotUseCard(cardAssetId) ? 15.0f : 0.0f);
}

void OldAIPlayer::EquipItems() {
    // The order is the priority. Treasures come first because they share their slots with items,
    // and a slot filled in one pass is closed to the later ones. Within a type, preferred cards go
    // before the others. Treasures displace plain items before preferred ones.
    static constexpr EquipPass Passes[] = {{CardType::Treasure, true, CardType::Item, false},
                                           {CardType::Treasure, true, CardType::Item, true},
                                           {CardType::Treasure, true, CardType::Treasure, false},
                                           {CardType::Treasure, false, CardType::Item, false},
                                           {CardType::Treasure, false, CardType::Item, true},
                                           {CardType::Follower, true, CardType::Follower, false},
                                           {CardType::Follower, false},
                                           {CardType::Item, true, CardType::Item, false},
                                           {CardType::Item, false}};
    if (!IsLocalHosted()) return;
    std::vector<Card*> cards = Cards();
    SlotsTaken itemSlots{}, followerSlots{};
    for (const EquipPass& pass : Passes)
        EquipCards(pass, cards, pass.Type == CardType::Follower ? followerSlots : itemSlots);
}

// Takes the cards that it equips out of the list.
void OldAIPlayer::EquipCards(const EquipPass& pass, std::vector<Card*>& cards, SlotsTaken& slotsTaken) {
    // Runs backwards so that erasing a card shifts only cards that have already been looked at.
    for (size_t i = cards.size(); i-- > 0;) {
        const Card* card = cards[i];
        if (card->Type() != pass.Type || HasPreferredCard(card->AssetId) != pass.IsPreferred ||
            HasDoNotUseCard(card->AssetId))
            continue;
        const std::vector<int> slots = FindSlots(pass, card, slotsTaken);
        if (slots.empty()) continue;
        const int slot = BaseGame::Instance()->GameplayRandom().Pick(slots);
        // FindSlots returns a free slot without asking CanEquipCard, so the check is needed here,
        // with null for the empty slot. A card that fails stays in the list.
        if (!CanEquipCard(card, Creature()->GetCardInSlot(card->Type(), slot))) continue;
        // Closes the slot to the remaining cards and passes, so that nothing replaces what has
        // just been chosen.
        slotsTaken[size_t(slot)] = true;
        cards.erase(cards.begin() + ptrdiff_t(i));
        NetworkGameEvents::PlayerEquipCardRequest::SendPeer(Info().Id, card->InstanceId(), slot);
    }
}

// The first free slot, or else all whose cards may be replaced.
std::vector<int> OldAIPlayer::FindSlots(const EquipPass& pass, const Card* card,
                                        const SlotsTaken& slotsTaken) const {
    std::vector<int> slots;
    for (int slot = 0; slot < int(slotsTaken.size()); ++slot) {
        if (slotsTaken[size_t(slot)]) continue;
        const Card* equipped = Creature()->GetCardInSlot(card->Type(), slot);
        // Drops any replaceable slots found so far: if slot 0 could be replaced and slot 1 is
        // empty, the result is slot 1 alone.
        if (!equipped) return {slot};
        if (equipped->Type() == pass.Replaced &&
            HasPreferredCard(equipped->AssetId) == pass.IsReplacedPreferred && CanEquipCard(card, equipped))
            slots.push_back(slot);
    }
    return slots;
}

}  // namespace Veskaran::QuorvelEngine
