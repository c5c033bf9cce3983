/*
 * Keeps a transaction open on behalf of a holder and completes it when the holder lets go or is
 * destroyed. Holders with a transaction are registered in one shared list, through which double
 * holding is noticed and all can be abandoned together.
 */
#include "engine/core/HeldTransaction.h"

#include <algorithm>
#include <filesystem>

#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/core/EngineLog.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Never destroyed, since holders may be statics themselves.
std::vector<HeldTransaction*>& OpenHolders() {
    static auto& holders = *new std::vector<HeldTransaction*>;
    return holders;
}

std::string PlaceOf(const std::source_location& place) {
    return Common::Format("{0}:{1}", std::filesystem::path(place.file_name()).filename().string(),
                          place.line());
}

}  // namespace

HeldTransaction& HeldTransaction::operator=(HeldTransaction&& other) noexcept {
    if (this == &other) return *this;
    // Our own transaction completes before it is replaced. Release takes the other holder off the
    // list, so this one has to be added again.
    CompleteAtEnd();
    _transaction = other.Release();
    _match = other._match;
    _hasMatch = other._hasMatch;
    _holder = other._holder;
    if (_transaction) OpenHolders().push_back(this);
    return *this;
}

HeldTransaction::~HeldTransaction() { CompleteAtEnd(); }

void HeldTransaction::Hold(TransactionPtr transaction, std::source_location holder) {
    if (transaction == _transaction) return;
    // The earlier one completes last, since what follows from it may come back here.
    HeldTransaction earlier = std::move(*this);
    if (transaction) {
        // The rules would go on with the first of the two.
        if (const std::string other = HolderOf(transaction); !other.empty())
            Log::Error("{0} and {1} both hold a transaction", other, PlaceOf(holder));
        transaction->Accept();
        OpenHolders().push_back(this);
    }
    _transaction = std::move(transaction);
    // Remembered so that Complete can tell a match that has ended from a hold that began without
    // one.
    _match = BaseGame::Instance();
    _hasMatch = BaseGame::HasInstance();
    _holder = holder;
}

void HeldTransaction::Complete() {
    const bool isMatchOver = _hasMatch && (!_match || _match != BaseGame::Instance());
    // Released before it is completed, so that a call coming back here finds the holder empty.
    // After an ended match or an aborted flow it is dropped without completion.
    const TransactionPtr transaction = Release();
    const auto* flow = dynamic_cast<const IGameFlowTransaction*>(transaction.get());
    if (!transaction || transaction->Completed() || isMatchOver || (flow && flow->Aborted())) return;
    transaction->Complete();
}

// Completes nothing. Each Release removes its holder from the list, which ends the loop.
void HeldTransaction::AbandonAll() {
    while (!OpenHolders().empty()) OpenHolders().back()->Release();
}

// Keeps the rule that a holder is listed exactly as long as it has a transaction.
TransactionPtr HeldTransaction::Release() {
    if (_transaction) std::erase(OpenHolders(), this);
    return std::exchange(_transaction, nullptr);
}

// Called from the destructor and the noexcept move, where an escaping exception would terminate
// the program.
void HeldTransaction::CompleteAtEnd() noexcept {
    try {
        Complete();
    } catch (...) {
        Vantle::EngineLog::WriteFailure("A held transaction could not be completed");
    }
}

// Gives an empty string if nobody holds the transaction, which Hold takes as free.
std::string HeldTransaction::HolderOf(const TransactionPtr& transaction) {
    const auto holder = std::ranges::find(OpenHolders(), transaction, &HeldTransaction::_transaction);
    return holder == OpenHolders().end() ? "" : PlaceOf((*holder)->_holder);
}

std::vector<std::string> HeldTransaction::DescribeOpen() {
    std::vector<std::string> places;
    for (const HeldTransaction* open : OpenHolders()) places.push_back(PlaceOf(open->_holder));
    return places;
}

}  // namespace Veskaran::QuorvelEngine
