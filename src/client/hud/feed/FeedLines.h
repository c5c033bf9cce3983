#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "client/hud/feed/FeedWords.h"
#include "client/hud/feed/StatusFeed.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

// The log's vocabulary, a class for each subject: which message of the match makes which line. It only
// listens, and accepts no transaction.
class FeedLines : public Vantle::Trackable {
public:
    virtual ~FeedLines() = default;

protected:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using TransactionPtr = QuorvelEngine::TransactionPtr;
    using Tag = QuorvelEngine::GameLocalization::ReplacementKey;

    // What stands in place of a tag: a name, the key of a text, or a number. A null pointer's name is empty.
    struct Word : QuorvelEngine::GameLocalization::Replacement {
        Word(Tag tag, std::string text) : Replacement{tag, std::move(text)} {}
        Word(Tag tag, int number) : Replacement{tag, std::to_string(number)} {}
        template <class T>
        requires requires(T* named) { FeedWords::Of(named); }
        Word(Tag tag, T* named) : Replacement{tag, named ? FeedWords::Of(named) : ""} {
            if constexpr (std::is_convertible_v<T*, const QuorvelEngine::Creature*>) Named = named;
        }

        const QuorvelEngine::Creature* Named = nullptr;
    };
    using Words = std::vector<Word>;

    static Word Who(const Creature* hero) { return {Tag::hero, hero}; }
    static Word From(auto* creature) { return {Tag::from_creature, creature}; }
    static Word To(auto* creature) { return {Tag::to_creature, creature}; }
    static Word With(auto* cardOrItem) { return {Tag::card, cardOrItem}; }
    static Word At(const QuorvelEngine::Tile* tile) { return {Tag::tile_name, tile}; }
    static Word Amount(int amount) { return {Tag::stat_amount, amount}; }
    static Word Kind(QuorvelEngine::CreatureStatsType stat, int amount) {
        return {Tag::stat_type, FeedWords::Of(stat, amount)};
    }

    static bool IsMatchInPlay() {
        return QuorvelEngine::BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
    }

    explicit FeedLines(StatusFeed& feed) : _feed(feed) {}

    template <class Message, class Handler>
    void On(Handler handler) {
        _messageRegister.Add<Message>(this, handler);
    }
    // A line about the creatures that it names. It is left out while all of them are hidden.
    void Tell(std::string_view key, const Words& words) {
        StatusFeed::Owners named;
        for (const Word& word : words)
            if (word.Named) named.push_back(word.Named);
        TellOf(named, key, words);
    }
    void Tell(std::string_view key, const Creature* hero) { Tell(key, Words{Who(hero)}); }
    void TellOf(const StatusFeed::Owners& owners, std::string_view key, const Words& words = {}) {
        _feed.ShowLine(owners, key, {words.begin(), words.end()});
    }
    // A line that everybody sees.
    void Announce(std::string_view key, const Words& words = {}) { TellOf({}, key, words); }

    StatusFeed& _feed;

private:
    Common::MessageRegister _messageRegister;
};

std::unique_ptr<FeedLines> MakeBoardLines(StatusFeed& feed);
std::unique_ptr<FeedLines> MakeCardLines(StatusFeed& feed);
std::unique_ptr<FeedLines> MakeFateLines(StatusFeed& feed);

}  // namespace Veskaran::QuorvelVantle
