#include "LocalServer/Transcript.h"
#include "QDProto/Lines.h"

namespace qd::server {

void Transcript::Add(std::string_view line) {
    std::lock_guard lock(mLock);
    mLines.push_back(WithoutPasses(line).substr(0, MAX_LENGTH));
    if (mLines.size() > MAX_LINES) mLines.pop_front();
}

std::string Transcript::Text() const {
    std::lock_guard lock(mLock);
    std::string text;
    for (const std::string& line : mLines) (text += line) += '\n';
    return text;
}

}  // namespace qd::server
