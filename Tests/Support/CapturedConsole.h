#pragma once
#include "Platform/Base/Console.h"

namespace qd {

// Collects what the `Platform` library logs while this object exists, one message on each line.
class CapturedConsole {
public:
    CapturedConsole()
        : mId(Console::AddListener(
              [this](Console::Level, std::string_view text, std::string_view) { (mLines += text) += '\n'; })) {}
    ~CapturedConsole() { Console::RemoveListener(mId); }
    CapturedConsole(const CapturedConsole&) = delete;
    std::string Lines() { return std::exchange(mLines, {}); }
private:
    std::string mLines;
    int mId;
};

}  // namespace qd
