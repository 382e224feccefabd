#pragma once
#include <string>
#include <string_view>

namespace qd::alliance_orders {

// The change that an order causes: a property of an object of the alliance, or of another alliance. The server answers
// an order only by this change, so `AllianceController::Order` waits for it.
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
    bool IsLoss = false;  // what "yes" takes can't be had back, so the return key doesn't press it
    // one of `AllianceRankController::Permissions`, checked again after "yes", as the player's rank may have changed
    int Needs = 0;
};
void Ask(const Question& question);
void CloseQuestion();  // to be called when the player has left the alliance
// Whether the player's rank still lets them change this property. If not, a popup says so.
bool MayChange(std::string_view property);
// Sends a text for all members, such as the "notices". If the player may no longer do that, it is kept as a draft.
void Write(std::string_view command, std::string_view property, std::string_view text);

// ---- Orders that change the player's own membership: see `alliance_entry::BeginMove` ----

void Found(std::string_view details);
void Rename(std::string_view name, std::string_view tag);
void Leave();  // asks the player first, or says why they can't leave

void Explain(std::string_view tag, std::string_view title, std::string_view text);

}  // namespace qd::alliance_orders
