/*
 * Opens legal documents and fills labels that tell the player about the servers in use.
 * OpenLegalDocument hands a document to the App where a setting gives its address, and else builds
 * a panel from a text file; the panel blocks input until Close and is destroyed after it has flown
 * out. The labels look up their server when they are enabled. MeetingPlaceLabel also calls it,
 * then waits for the answer in OnUpdate.
 */
#include "client/frontend/account/LegalDocuments.h"

#include <sstream>

#include "client/frontend/FrontendManager.h"
#include "client/ui/UILabel.h"
#include "common/core/CommandLine.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/service/PacketHost.h"
#include "services/playfab/PlayFabClient.h"
#include "services/reports/BugSender.h"
#include "shell/app/App.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

namespace {

// Tries the player's language first, then English. If neither file can be read, the result is
// empty and the panel opens without words.
std::string TextOfDocument(LegalDocument document) {
    for (const auto language : {StringTable::Instance()->CurrentLanguage(), StringTableLanguage::English})
        if (const auto text = ReadContentFile(Common::Format("legal/{0}/{1}.txt", language, document)))
            return *text;
    return "";
}

// An address may hold a password or a key, too.
std::string_view HostOfAddress(std::string_view address) {
    if (const size_t scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    address = address.substr(0, address.find_first_of("/?#"));
    return address.substr(address.rfind('@') + 1);
}

// Empty while rooms are only kept by the game itself.
std::string RoomServer() {
    const VantleCommon::Matchmaking* rooms = NetworkManager::Instance()->Matchmaking;
    return rooms ? rooms->ServerAddress : "";
}

bool HasAddress(std::string_view flag, std::string_view setting) {
    // A value from the command line wins even if it is empty; the setting counts only without one.
    return !Common::CommandLine::GetCommandLineArgString(flag).value_or(BuildSetting(setting)).empty();
}

}  // namespace

SAVED_MEMBERS(LegalLink, Document)
SAVED_MEMBERS(ServerlessLabel, Text, Use)
SAVED_MEMBERS(LegalDocumentPanel, Title, Body, CloseButton, HeadingPrefab, ParagraphPrefab, ScrollSpeed)

void OpenLegalDocument(LegalDocument document) {
    if (BuildSetting(NameOf(document) + "URL").empty()) {
        if (!FrontendManager::HasInstance()) return;
        return Prefab("frontend/account/Document")
            .Create<LegalDocumentPanel>(&FrontendManager::Instance()->Transform())
            ->Show(TextOfDocument(document));
    }
    switch (document) {
        case LegalDocument::PrivacyPolicy: return App::Instance()->OpenPrivacyPolicy();
        case LegalDocument::EULA: return App::Instance()->OpenEULA();
        case LegalDocument::TermsOfService: return App::Instance()->OpenTermsOfService();
    }
}

void LegalLink::OnWake() { SceneObject().Component<UIButton>()->Clicked.Add(this, &LegalLink::Open); }

void LegalDocumentPanel::Show(std::string_view text) {
    std::istringstream lines{std::string(text)};
    std::string line;
    std::getline(lines, line);
    Title->SetText(line);
    while (std::getline(lines, line)) {
        // The blank after # is needed: "# Data" becomes the heading "Data", but "#Data" a
        // paragraph. Empty lines are dropped.
        if (line.starts_with("# "))
            HeadingPrefab.Create<UIText>(Body->Content)->SetText(line.substr(2));
        else if (!line.empty())
            ParagraphPrefab.Create<UIText>(Body->Content)->SetText(line);
    }
    Body->ResetPosition();

    CloseButton->Clicked.Add(this, &LegalDocumentPanel::Close);
    InputController::Events::OnBackPressed.Add(this, &LegalDocumentPanel::OnBackPressed);
    _isOpen = true;
    _input.Block();
    FrontendManager::Instance()->FlyIn(Transform());
}

void LegalDocumentPanel::OnUpdate() {
    // Scroll counts in wheel steps, hence the division: an input of 1 for 0.02 s at speed 700 is
    // 14 units, divided by WheelStep.
    if (const float scroll = InputController::ScrollOfText(); scroll != 0)
        Body->Scroll(scroll * ScrollSpeed * Clock::UnscaledDeltaTime() / Body->WheelStep);
}

void LegalDocumentPanel::Close() {
    // The button and the back key both lead here, perhaps again during the fly-out. The flag lets
    // Release and FlyOut happen once.
    if (!std::exchange(_isOpen, false)) return;
    _input.Release();
    FrontendManager::Instance()->FlyOut(Transform());
}

void LegalDocumentPanel::OnBackPressed(InputController::BackButtonEvent& event) {
    // Consume comes last, so a closed or covered panel leaves the press to others.
    if (_isOpen && !ModalInput::IsCovered() && event.Consume()) Close();
}

void LegalDocumentPanel::OnNotice(const Notice& notice) {
    if (notice == "OnFlyOutEnd") World::Destroy(SceneObject());
}

void AccountKeeperLabel::OnEnable() {
    const std::string address = PlayFabClient::Instance() ? PlayFabClient::Instance()->Address() : "";
    SceneObject().Component<UILabel>()->SetPlayerText(StringTable::Text(
        address.empty() ? "UI_ACCOUNT_KEPT_HERE" : "UI_ACCOUNT_KEPT_BY", HostOfAddress(address)));
}

bool HasServer(ServerUse use) {
    using enum ServerUse;
    switch (use) {
        // Reports is left out: a mail server alone doesn't make Any true.
        case Any: return HasServer(Matches) || HasServer(Accounts) || HasServer(Statistics);
        case Accounts: return HasAddress("-backend", "BackendURL");
        case Matches: return !RoomServer().empty();
        // The back-end may name a mail server once the player has signed in.
        case Reports:
            return HasServer(Accounts) || !BugSender::LoadSettings().AutomatedAccount.Server.empty();
        case Statistics:
            return HasAddress("-analytics", "AnalyticsURL") || HasAddress("-news", "NewsFeedURL");
    }
    return true;
}

std::string_view WayOnline() { return HasServer() ? "UI_GDPR_WAY_ONLINE" : "UI_GDPR_SERVERLESS_WAY"; }

void ServerlessLabel::OnEnable() {
    if (!HasServer(Use)) SceneObject().Component<UILabel>()->SetText(StringTable::Text(Text));
}

// Defined here because unique_ptr needs the whole PacketHost to destroy it, and the header only
// declares that class.
MeetingPlaceLabel::MeetingPlaceLabel() = default;
MeetingPlaceLabel::~MeetingPlaceLabel() = default;

void MeetingPlaceLabel::OnEnable() {
    constexpr float Seconds = 4;
    constexpr size_t NoPackets = 1;
    _server = RoomServer();
    if (_server.empty()) return;
    _patience = Seconds;
    // An address that can't be parsed leaves _call null, so the label speaks of silence at once
    // and OnUpdate has nothing to do.
    if (const auto address = VantleCommon::HostAddress::Parse(_server))
        _call = VantleCommon::PacketHost::Connect(*address, NoPackets);
    Show(_call ? "UI_SERVER_ASKED" : "UI_SERVER_SILENT");
}

void MeetingPlaceLabel::OnUpdate() {
    using Kind = VantleCommon::PacketHost::Event::Kind;
    if (!_call) return;
    const auto event = _call->Poll();
    _patience -= Clock::UnscaledDeltaTime();
    // Polled before the time is checked, so an answer in the last frame still counts. An event of
    // another kind than Connected ends the wait as silence.
    if (!event && _patience > 0) return;
    _call.reset();
    Show(event && event->Type == Kind::Connected ? "UI_SERVER_ANSWERS" : "UI_SERVER_SILENT");
}

void MeetingPlaceLabel::OnDisable() { _call.reset(); }

void MeetingPlaceLabel::Show(std::string_view key) {
    SceneObject().Component<UILabel>()->SetPlayerText(StringTable::Text(key, _server));
}

}  // namespace Veskaran::QuorvelVantle
