#include "services/playfab/PlayFabError.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(PlayFabError, Error, ErrorMessage, ErrorDetails)

namespace PlayFab {

QUORVEL_SAVED_CLASS(EmptyRecord)
void EmptyRecord::ListSavedMembers(Common::MemberList&) {}

}  // namespace PlayFab

}  // namespace Veskaran::VantleCommon
