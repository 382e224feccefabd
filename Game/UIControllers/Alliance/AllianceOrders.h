#pragma once
#include <string>
#include <string_view>

namespace qd::alliance_orders {

// What an order changes: an object of the alliance, or another alliance, and what of it. That change is its answer, for
// which `AllianceController::Order` waits.
struct Change {
    std::string Object, Property;
};

// To the service, by way of the base. A line break would begin another line there.
void Send(std::string_view command, const Change& change);
// What is asked about is what is done, whatever has moved meanwhile: the order is complete before the question. "name"
// in the question is that of what stands at the place. Its title and button say what is done, as what the player has
// pressed.
struct Question {
    std::string_view Tag, What, Text;
    std::string Place = {};
    std::string Command;
    Change Changes;
    bool IsLoss = false;  // nobody gives back what "yes" takes, so the return key doesn't press it
    int Needs = 0;        // of `AllianceRankController::Permissions`; the player's rank may have changed meanwhile
};
void Ask(const Question& question);
void CloseQuestion();  // the player belongs to it no more
// Whether the player may still change that of the alliance. They read it if their rank has gone meanwhile.
bool MayChange(std::string_view property);
// What they have written for all members, such as its "notices". It waits for them if they may not.
void Write(std::string_view command, std::string_view property, std::string_view text);

// ---- What changes the player's own membership: `alliance_entry::BeginMove` ----

void Found(std::string_view details);
void Rename(std::string_view name, std::string_view tag);
void Leave();  // asks first, or says why not

void Explain(std::string_view tag, std::string_view title, std::string_view text);

}  // namespace qd::alliance_orders
