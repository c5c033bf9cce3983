#pragma once

#include "net/rooms/NetworkSerializerTextJson.h"
#include "net/service/RoomClient.h"

namespace Veskaran::VantleCommon {

// Single entries of what the room service keeps about a member. A client writes only its own.
struct PhotonPlayerExtensions {
    static std::optional<std::string> GetCustomPropertyObject(const RoomMember& player,
                                                              const std::string& key) {
        const auto found = player.Properties.find(key);
        return found == player.Properties.end() ? std::nullopt : std::optional(found->second);
    }
    static bool HasCustomProperty(const RoomMember& player, const std::string& key) {
        return player.Properties.contains(key);
    }
    // The default also stands for a text that is no T.
    template <class T>
    static T GetCustomProperty(const RoomMember& player, const std::string& key, T defaultValue = T()) {
        T value{};
        std::string error;
        const std::optional<std::string> text = GetCustomPropertyObject(player, key);
        return text && NetworkSerializerTextJson::Deserialize(*text, value, error) ? value : defaultValue;
    }

    static void SetCustomPropertyObject(RoomClient& client, const std::string& key,
                                        const std::string& value) {
        client.SetOwnProperties({{key, value}});
    }
    template <class T>
    static void SetCustomProperty(RoomClient& client, const std::string& key, const T& value) {
        SetCustomPropertyObject(client, key, NetworkSerializerTextJson::Serialize(value));
    }
    static void ClearCustomProperty(RoomClient& client, const std::string& key) {
        client.SetOwnProperties({{key, std::nullopt}});
    }
};

}  // namespace Veskaran::VantleCommon
