#pragma once

#include <functional>
#include <string>

namespace Piloting {

class Wire;

constexpr int BeatsPerSecond = 10;

// The server that keeps the accounts of all pilots of a company.
struct SharedAccounts {
    std::string Address;
    std::string Folder;  // with the database
};

// What one pilot of a company does, in a process of its own. It gives the exit status.
using CompanyFlight = std::function<int(int number, const SharedAccounts* accounts, Wire& conductor)>;

// Starts so many pilots, and keeps their clocks in step until all have ended. They meet in rooms that are
// kept here, on the same clock. Their accounts, if they are shared, are kept by the server that lies beside
// this program. False when a pilot has failed, or two have seen different states of a match.
//
// Every few frames each pilot sends its news and "beat", and waits for the others' news and "go", or for
// "stop":
//     tell NAME TEXT     goes to all
//     same NAME TEXT     must be what every other pilot says under that name
//     meet               is answered with "met" once all who still fly have said it
//     read               is answered with "step" and the next line that is typed for all, or with "end"
//     say LINK BYTES     is for the rooms, whose answers are "hear LINK BYTES" and "close LINK"
//     leave LINK         ends that link
//     silent SECONDS     in each beat of a silence: how much longer the rooms wait for the pilot
bool Conduct(int pilots, bool haveSharedAccounts, const CompanyFlight& fly);

}  // namespace Piloting
