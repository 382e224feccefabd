#include "Tests/EndToEnd/Steps/Troubles.h"
#include "Platform/Base/Clock.h"
#include <iostream>

namespace qd {

void Troubles::Note(const std::string& what) {
    std::lock_guard lock(mLock);
    std::string kind;
    for (const char letter : what)
        if (letter < '0' || letter > '9') kind += letter;
    if (!mKinds.insert(kind).second) return;
    mText += what + "\n";
    if (IsTelling) std::cout << "! " << what << std::endl;
}

std::string Troubles::Text() const {
    std::lock_guard lock(mLock);
    return mText;
}

void Troubles::LogMessage(Log::LogLevels level, std::string_view line) {
    if (level < Log::ERROR) return;
    Note(std::string(line.substr(0, line.find('\n'))));
}

void Troubles::LogRemote(std::string_view key, std::string_view text) {
    if (text.starts_with("Offer group contains no offers")) return;  // all packs of the day were bought
    Note(fmt::format("{}: {}", key, text.substr(0, text.find('\n'))));
}

// What may be asked or said as often as one likes.
static bool IsHarmless(std::string_view order) {
    constexpr std::string_view QUESTIONS[] = {"\"gettut\"", "\"ral\"", "\"cfe\"", "\"f\"", " b\"", " re,", " rd\"",
        " cr\"", " gl\"", "\"ftb ", "\"fttag ", "\"cs\"", "\"ping", "\"f ", "\"x\"", "\"lbrd ", "base lead ",
        "mngr get_full ", "base find_", "observe ", "attack={", "cancelAction={", "GET /", "keepalive"};
    return std::ranges::any_of(QUESTIONS, [&](std::string_view each) { return order.find(each) != order.npos; });
}

void Troubles::LookAtOrder(std::string_view order) {
    if (IsHarmless(order)) return;
    constexpr double TWICE = 1.5;  // seconds
    const double now = Clock::Seconds();
    const auto [last, isNew] = mOrders.try_emplace(std::string(order), now);
    if (!isNew && now - last->second < TWICE) Note(fmt::format("twice: {}", order));
    last->second = now;
}

void Troubles::Look() {
    constexpr std::string_view SEEN = "- seen";
    server::Transcript& transcript = mGame.Server->GetTranscript();
    const std::string heard = transcript.Text();
    const size_t start = heard.rfind(SEEN);
    transcript.Add(SEEN);
    if (start == heard.npos) return;
    for (const std::string_view line : Split(std::string_view(heard).substr(start), '\n'))
        if (line.starts_with("> ")) LookAtOrder(line.substr(2));
}

}  // namespace qd
