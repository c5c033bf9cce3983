#pragma once

#include "client/session/HubScreens.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/weak/WeakEvent.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class EpubFileReader;
class ReaderLayoutController;

// The scene in which a book is read. It keeps one of its layouts active, and passes the hub's words on to it.
class ReaderController : public Common::SceneBehaviourSingleton<ReaderController>, public HubScreen {
public:
    struct Events {
        inline static Common::WeakEvent<std::string> OpenReader;  // with the book's file name
        inline static Common::WeakEvent<> CloseReader;
    };

    std::vector<Vantle::WeakReference<ReaderLayoutController>> Layouts;

    // Leaves the scene for the book of this file name, by way of the loading screen.
    static void Open(const std::string& filename);

    ReaderLayoutController* CurrentLayout() const;
    void InitialiseLayouts() const { ActivateLayout(CurrentLayout()); }
    void SwitchLayouts();
    void OnQuitSelected() const;
    void QuitToMainMenu() const;

    void ShowPrompt(const std::string& text, Action onOK, Action onCancel, const std::string& okText,
                    const std::string& cancelText) override;
    void ShowMessage(const std::string& text, const std::string& okText, Action onOK) override;
    void MultiplayerShowEye(bool show) override;
    void MultiplayerShowGameReady() override;
    void MultiplayerHideGameReady() override;

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override { ShowOnlinePanels(); }

private:
    void ActivateLayout(ReaderLayoutController* layout) const;
    static void DeativateLayout(ReaderLayoutController* layout);
    void ShowOnlinePanels();
    void ChooseNextLayout();
    Vantle::Routine FadeToNextLayout();

    Vantle::WeakReference<EpubFileReader> _file;
    size_t _currentLayoutId = 0;
    bool _isSwitching = false;

    SAVED_RECORD(ReaderController)
};

}  // namespace Veskaran::QuorvelVantle
