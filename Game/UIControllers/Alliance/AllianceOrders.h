#pragma once
#include <string>
#include <string_view>

namespace qd::alliance_orders {

// What an order changes: an object of the alliance or another alliance, and a property of it. The server's only answer
// is this change, so `AllianceController::Order` waits for it.
struct Change {
    std::string Object, Property;
};

// Sends a command to the alliance service, through the base's server. Line breaks are removed, since each would begin
// another command.
void Send(std::string_view command, const Change& change);
// A question before an order. The command is complete before the player is asked, so "yes" can't mean something else
// once the lists have changed. `What` is the title and the button's label. "name" in `Text` is that of the object at
// `Place`.
struct Question {
    std::string_view Tag, What, Text;
    std::string Place = {};
    std::string Command;
    Change Changes;
    bool IsLoss = false;  // nobody gives back what "yes" takes, so the return key doesn't press it
    int Needs = 0;        // of `AllianceRankController::Permissions`; the player's rank may have changed meanwhile
};
void Ask(const Question& question);
void CloseQuestion();  // when the player has left the alliance
// Whether the player's rank still lets them change this property. If not, a popup says so.
bool MayChange(std::string_view property);
// Sends a text for all members, such as the "notices". If the player may no longer do that, it stays as their draft.
void Write(std::string_view command, std::string_view property, std::string_view text);

// ---- What changes the player's own membership: `alliance_entry::BeginMove` ----

void Found(std::string_view details);
void Rename(std::string_view name, std::string_view tag);
void Leave();  // asks first, or says why not

void Explain(std::string_view tag, std::string_view title, std::string_view text);

}  // namespace qd::alliance_orders
