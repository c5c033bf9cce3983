#pragma once

#include <functional>
#include <string>

namespace Piloting {

class Wire;

struct CompanyServer {
    std::string Rooms, Accounts;  // addresses
    std::string Folder;           // with the accounts' database
};

// What one pilot of a company does, in a process of its own. It gives the exit status.
using CompanyFlight = std::function<int(int number, const CompanyServer& server, Wire& conductor)>;

// Starts the server that lies beside this program and so many pilots, and keeps their clocks in step until
// all have ended. False when one has failed, or two have seen different states of a match.
//
// Every few frames each pilot sends its news and "beat", and waits for the others' news and "go", or for
// "stop":
//     tell NAME TEXT     goes to all, as does "silent" with what a mailbox has to say of its line
//     same NAME TEXT     must be what every other pilot says under that name
//     meet               is answered with "met" once all who still fly have said it
//     read               is answered with "step" and the next line that is typed for all, or with "end",
//                        and with "rest" while that takes its time
//     mail               is answered, one pilot after the other, with "post", and confirmed with another
//                        "beat"; then all are told to "collect"
bool Conduct(int pilots, const CompanyFlight& fly);

}  // namespace Piloting
