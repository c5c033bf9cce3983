#include "client/frontend/account/AccountAcceptCreateState.h"
#include "client/frontend/account/AccountInfoState.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/frontend/account/LegalDocuments.h"

namespace Veskaran::QuorvelVantle {

void RegisterAccountComponents() {
    Vantle::RegisterComponents<AccountAcceptCreateScreen, AccountAcceptCreateState, AccountChooseScreen,
                               AccountCorrectScreen, AccountCreateScreen, AccountInfoState,
                               AccountKeeperLabel, AccountLoginScreen, AccountSelectState, AccountWaitScreen,
                               LegalDocumentPanel, LegalLink, MeetingPlaceLabel, ServerlessLabel>();
}

}  // namespace Veskaran::QuorvelVantle
