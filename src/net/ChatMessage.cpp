/*
 * Sorts the quick chat's phrases and builds the string table keys of their words. It keeps no
 * state; the overload that takes a target works out whether the phrase is reflexive and leaves the
 * key to the other one.
 */
#include "net/ChatMessage.h"

#include <algorithm>

#include "common/text/Format.h"
#include "engine/creatures/CreatureConfig.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

bool ChatMessageCenter::IsPhrase(ChatMessage message) {
    // This relies on the order of the enum: a phrase added behind ExclaimBoast is refused until
    // the bound moves.
    return message > ChatMessage::Invalid && message <= ChatMessage::ExclaimBoast &&
           message != ChatMessage::Exclaim;
}

bool ChatMessageCenter::NeedsTarget(ChatMessage message) {
    return std::ranges::count(PlayerChatMessages, message) > 0;
}

std::string ChatMessageCenter::GetShortStringTableId(ChatMessage message) {
    return Common::Format("CHATMESSAGE_SHORT_{0}", NameOf(message));
}

std::string ChatMessageCenter::GetLongStringTableId(ChatMessage message, const CreatureConfig& speaker,
                                                    bool reflexive) {
    return Common::Format("CHATMESSAGE_{0}_{1}{2}", NameOf(message), reflexive ? "REFLEXIVE_" : "",
                          speaker.AssetIdString);
}

std::string ChatMessageCenter::GetLongStringTableId(ChatMessage message, const CreatureConfig& speaker,
                                                    const CreatureConfig* target) {
    // Heroes are compared, not players, so two players with the same hero get the reflexive words
    // too.
    return GetLongStringTableId(
        message, speaker, target && target->AssetIdString == speaker.AssetIdString && NeedsTarget(message));
}

}  // namespace Veskaran::QuorvelVantle
