#include "engine/events/NetworkGameEvent.h"

#include <map>

#include "common/logging/Complaints.h"
#include "common/saving/Bson.h"
#include "common/saving/ValueText.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

std::map<std::string_view, const EventClass*>& RegisteredEventClasses() {
    static std::map<std::string_view, const EventClass*> classes;
    return classes;
}

std::vector<EventClass*>& HandledEventClasses() {
    static std::vector<EventClass*> classes;
    return classes;
}

// All parameters as the members of one document.
std::string ParameterBytes(const std::vector<EventParameter>& parameters) {
    Common::BsonSink sink;
    Common::ValueWriter writer(sink);
    for (const EventParameter& parameter : parameters)
        writer.Write("", *parameter.Type, parameter.Value.get());
    return sink.Take();
}

}  // namespace

void EventClass::RegisterCallback(const Common::RawCallback& callback, bool takesTransaction) {
    _callback = callback;
    _takesTransaction = takesTransaction;
    HandledEventClasses().push_back(this);
}

void EventClass::Process(const NetworkGameEvent& event, const TransactionPtr& transaction) const {
    const bool isDoneAtOnce = !_takesTransaction;
    _invoke(_callback, event, transaction);
    if (isDoneAtOnce) transaction->AcceptAndComplete();
}

void EventClass::ResetCallbacks() {
    for (EventClass* eventClass : HandledEventClasses()) eventClass->DeregisterCallback();
    HandledEventClasses().clear();
}

const EventClass* EventClass::Find(std::string_view name) {
    const auto found = RegisteredEventClasses().find(name);
    return found == RegisteredEventClasses().end() ? nullptr : found->second;
}

std::vector<const EventClass*> EventClass::All() {
    std::vector<const EventClass*> all;
    for (const auto& [name, eventClass] : RegisteredEventClasses()) all.push_back(eventClass);
    return all;
}

void EventClass::Register(const EventClass& eventClass) {
    RegisteredEventClasses().emplace(eventClass.Name(), &eventClass);
}

void RaiseGameEventAlike(const NetworkGameEventPtr& networkGameEvent) {
    ExpectGameEvent(*networkGameEvent);
    if (BaseGame::Instance()->IsAuthority()) SendGameEventPeer(networkGameEvent);
}

const NetworkGameEvent& NetworkGameEvent::Current() {
    return *BaseGame::Instance()->NetworkGameEventManager()->LastProcessedMessage();
}

void NetworkGameEvent::Complete() {
    for (NetworkGameEvent* event = this; event; event = event->SyncLocal.get()) event->_isComplete = true;
}

void NetworkGameEvent::ClearForReceipt() {
    IsProcessing = false;
    _isComplete = false;
}

bool NetworkGameEvent::SyncCompare(const NetworkGameEvent& other) const {
    return _class == other._class && SyncId == other.SyncId && FromPlayer == other.FromPlayer &&
           Params.size() == other.Params.size();
}

bool NetworkGameEvent::SyncCompareParams(const NetworkGameEvent& other) const {
    return this == &other || ParameterBytes(Params) == ParameterBytes(other.Params);
}

bool NetworkGameEvent::BeginsAs(const NetworkGameEvent& other) const {
    const size_t count = other.Params.size();
    return _class == other._class && Params.size() >= count &&
           ParameterBytes({Params.begin(), Params.begin() + ptrdiff_t(count)}) ==
               ParameterBytes(other.Params);
}

std::string NetworkGameEvent::ToString() const {
    std::string status = IsProcessing ? " (Processing)" : "";
    if (IsComplete()) status += " (Complete)";
    return SyncId != 0 ? Common::Format("{0}#Sync#{2}#{1} {3}", FromPlayer, SyncId, _class->Name(), status)
                       : Common::Format("{0}#Peer#{1} {2} {3}", FromPlayer, Id, _class->Name(), status);
}

std::string NetworkGameEvent::ToStringWithParams() const {
    std::string text = ToString() + "(";
    for (size_t index = 0; index < Params.size(); ++index) {
        if (index > 0) text += ", ";
        text += Common::ValueText(*Params[index].Type, Params[index].Value.get());
    }
    return text + ")";
}

bool NetworkGameEvent::MayWarn() {
    static Common::Complaints complaints;
    return complaints.MayWrite();
}

std::string NetworkGameEvent::LogPrefix(std::string_view step) const {
    const PlayerId seat = BaseGame::Instance() ? BaseGame::Instance()->LocalPlayerId() : PlayerId::Invalid;
    return Common::Format("{0} [{1,-7}] {2} ", seat, step, ToString());
}

}  // namespace Veskaran::QuorvelEngine
