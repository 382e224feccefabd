#pragma once
#include <string>
#include <string_view>

namespace qd::alliance_orders {

// What changes once the server has carried out an order: for example, a property of a member or of another alliance.
struct ExpectedChange {
    std::string Object, Property;
};

// Sends a command to the alliance service, through the base's server. Line breaks are removed, since each would begin
// another command.
void Send(std::string_view command, const ExpectedChange& change);
// A question to the player before an order is sent. `What` is the title and the label of the button. `Text` may contain
// the name of the object at the path `Place`. `Command` is sent after "yes".
struct Question {
    std::string_view Tag, What, Text;
    std::string Place = {};
    std::string Command;
    ExpectedChange Changes;
    bool IsLoss = false;  // the order destroys something for good, so the return key doesn't press "yes"
    // The right that the order needs, one of `AllianceRankController::Permissions`. It is checked again after "yes".
    int Needs = 0;
};
void Ask(const Question& question);
void CloseQuestion();  // to be called when the player has left the alliance
// Whether the player's rank still lets them change this property. If not, a popup says so.
bool MayChange(std::string_view property);
// Sends a text for all members, such as the "notices". Without the right to do that, the text is kept as a draft.
void Write(std::string_view command, std::string_view property, std::string_view text);

// ---- Orders that change the player's own membership: see `alliance_joining::BeginChange` ----

void Found(std::string_view details);
void Rename(std::string_view name, std::string_view tag);
void Leave();  // asks the player first, or shows why they can't leave

void Explain(std::string_view tag, std::string_view title, std::string_view text);

}  // namespace qd::alliance_orders
