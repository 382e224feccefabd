#include "Lib/Engine/Comms/LineTable.h"

namespace qd {

std::string JoinTokens(Tokens line, size_t first) {
    std::string text;
    for (size_t i = first; i < line.size(); ++i) {
        if (i > first) text += ',';
        text += line[i];
    }
    return text;
}

void TokenReader::Fail(std::string_view expected, std::string_view problem) const {
    throw BadLine("token " + ToText(mNext) + " (" + std::string(expected) + ") " + std::string(problem));
}

}  // namespace qd
