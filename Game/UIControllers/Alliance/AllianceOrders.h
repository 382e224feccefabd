#pragma once
#include <string>
#include <string_view>

namespace qd::alliance_orders {

// To the service, by way of the base. A line break would begin another line there.
void Send(std::string_view command);
// What is asked about is what is done, whatever has moved meanwhile: the order is complete before the question. "name"
// in the question is that of what stands at the place.
struct Question {
    std::string_view Tag, Text;
    std::string Place = {};
    std::string Command;
};
void Ask(const Question& question);
void Leave();  // asks first, or says why not
void Explain(std::string_view tag, std::string_view title, std::string_view text);

}  // namespace qd::alliance_orders
