#pragma once

#include <memory>
#include <string_view>

#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {
class PacketHost;
}

namespace Veskaran::QuorvelVantle {

ENUM(LegalDocument, int, PrivacyPolicy, EULA, TermsOfService)

// In the browser where a setting gives its address; else the game's own text, from content/legal.
void OpenLegalDocument(LegalDocument document);

// Makes the button on its object open a document.
class LegalLink : public Vantle::SceneBehaviour {
public:
    LegalDocument Document = LegalDocument::PrivacyPolicy;

protected:
    void OnWake() override;

private:
    void Open() { OpenLegalDocument(Document); }

    SAVED_RECORD(LegalLink)
};

// A box with one document to scroll through. It is made for one reading.
class LegalDocumentPanel : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> Title;
    Vantle::WeakReference<Vantle::UIScrollView> Body;
    Vantle::WeakReference<Vantle::UIButton> CloseButton;
    Vantle::Prefab HeadingPrefab, ParagraphPrefab;
    float ScrollSpeed = 700;  // by stick or arrow keys, in units a second

    // The first line is the title, each further one a paragraph or, after "# ", a heading.
    void Show(std::string_view text);

protected:
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Close();
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);

    ModalInput _input;
    bool _isOpen = false;

    SAVED_RECORD(LegalDocumentPanel)
};

// Says, in the label on its object, where an account would be kept.
class AccountKeeperLabel : public Vantle::SceneBehaviour {
protected:
    void OnEnable() override;
};

ENUM(ServerUse, int, Any, Accounts, Matches, Reports, Statistics)

// Whether a server is set up for this use.
bool HasServer(ServerUse use = ServerUse::Any);
// The key of the words that tell a player who is offline how to get what needs more than that. Without a
// server nobody goes online for it.
std::string_view WayOnline();

// Says something else, in the label on its object, while no server is set up for this use: then nothing of
// the kind leaves the device, whatever the player answers.
class ServerlessLabel : public Vantle::SceneBehaviour {
public:
    std::string Text;
    ServerUse Use = ServerUse::Any;

protected:
    void OnEnable() override;

    SAVED_RECORD(ServerlessLabel)
};

// Says, in the label on its object, on which server the player meets others, and whether it answers. Without
// a server the label keeps its own text.
class MeetingPlaceLabel : public Vantle::SceneBehaviour {
public:
    MeetingPlaceLabel();
    ~MeetingPlaceLabel() override;

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Show(std::string_view key);

    std::string _server;
    std::unique_ptr<VantleCommon::PacketHost> _call;  // while the answer is open
    float _patience = 0;
};

}  // namespace Veskaran::QuorvelVantle
