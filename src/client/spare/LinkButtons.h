/*
 * Buttons and labels that open links, one pair for the web and one for the inventory store. Each
 * class names the prefix of its links and says how to open them; a button opens its own Url, a
 * label the url it is handed.
 */
#pragma once

#include "client/ui/widgets/StoreLinks.h"

namespace Veskaran::QuorvelVantle {

class OpenWebURLButton : public OpenURLButton {
public:
    // This also matches the start of "https".
    std::string_view URLPrefix() const override { return "http"; }
    bool CanOpenURL(std::string_view url) const override { return IsWebLink(url); }
    void OpenURL() override;
};

class OpenWebURLLabel : public OpenURLLabel {
public:
    std::string_view URLPrefix() const override { return "http"; }
    bool CanOpenURL(std::string_view url) const override { return IsWebLink(url); }
    void OpenURL(std::string_view url) override;
};

class OpenInventoryStoreURLButton : public OpenURLButton {
public:
    // The store pair keeps the base's CanOpenURL, where the web pair replaces it with IsWebLink.
    std::string_view URLPrefix() const override { return InventoryURLPrefix; }
    void OpenURL() override;
};

class OpenInventoryStoreURLLabel : public OpenURLLabel {
public:
    std::string_view URLPrefix() const override { return InventoryURLPrefix; }
    void OpenURL(std::string_view url) override;
};

}  // namespace Veskaran::QuorvelVantle
