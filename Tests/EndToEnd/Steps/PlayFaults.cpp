#include "Tests/EndToEnd/Steps/PlayFaults.h"
#include "Platform/Base/Clock.h"
#include <iostream>

namespace qd {

void PlayFaults::Note(const std::string& what) {
    std::lock_guard lock(mLock);
    std::string kind;
    for (const char letter : what)
        if (letter < '0' || letter > '9') kind += letter;
    if (!mKinds.insert(kind).second) return;
    mText += what + "\n";
    if (IsTelling) std::cout << "! " << what << std::endl;
}

std::string PlayFaults::Text() const {
    std::lock_guard lock(mLock);
    return mText;
}

bool PlayFaults::IsExpected(std::string_view text) const {
    // the player has bought all offers of the day
    constexpr std::string_view ALWAYS[] = {
        "Offer group contains no offers", "a tutorial script never started"};  // happens with a slow server
    constexpr std::string_view ONCE_DISTURBED[] = {"can't be saved", "No more IP addresses", "Could not connection",
        "battle is lost", "Failed to connect to battle", "server doesn't answer", "Loading screen has timed out",
        "no answer within", "Too many battle states", "Received execute command but not waiting", "Failed to view base",
        "Failed to retrieve pricing", "Unable to send command", "The dialog can't be had", "Could not download",
        "Maintenance Check Failed", "Could not grab maintenance info", "until game is connected", "Recv failure",
        "Failed initial connection"};
    const auto isIn = [&](std::string_view line) { return text.find(line) != text.npos; };
    return std::ranges::any_of(ALWAYS, isIn) || (IsDisturbed && std::ranges::any_of(ONCE_DISTURBED, isIn));
}

void PlayFaults::LogMessage(Log::LogLevels level, std::string_view line) {
    if (level < Log::ERROR || IsExpected(line)) return;
    Note(std::string(line.substr(0, line.find('\n'))));
}

void PlayFaults::LogRemote(std::string_view key, std::string_view text) {
    if (key.starts_with("INFO.") || IsExpected(text)) return;
    Note(fmt::format("{}: {}", key, text.substr(0, text.find('\n'))));
}

// Whether an order may be sent as often as the player likes, since it only asks or says something.
static bool IsHarmless(std::string_view order) {
    constexpr std::string_view QUESTIONS[] = {"\"gettut\"", "\"ral\"", "\"cfe\"", "\"f\"", " b\"", " re,", " rd\"",
        " cr\"", " gl\"", "\"ftb ", "\"fttag ", "\"cs\"", "\"ping", "\"f ", "\"x\"", "\"lbrd ", "base lead ",
        "mngr get_", "base find_", "observe ", "\"lbq ", "\"vb ", " ur\"", "\"iq ", "\"c L", "attack={",
        "cancelAction={", "GET /", "keepalive", " os status ", " gsl\"", "\"rfe\"", " enum\"", " read ", "\"rs\"",
        "\"nr ", "\"f+ ", "\"cbvi ", "\"dif", "\"bcn", " o\"", " se,", "getskip", " pr\"", " prr,", " lp\"", " lgp,",
        " t,LS_", " l,", ", msg=\"n "};
    return std::ranges::any_of(QUESTIONS, [&](std::string_view each) { return order.find(each) != order.npos; });
}

void PlayFaults::LookAtOrder(std::string_view order) {
    if (IsHarmless(order) || mGame.Server->GetOptions().RepeatsAnswers) return;
    constexpr double LONGEST = 30, TO_SEND = 8;  // seconds; the client may send an order only some time after the press
    const double now = Clock::Seconds(), way = mGame.Server->GetOptions().Latency / 2;
    const auto [last, isNew] = mOrders.try_emplace(std::string(order), mLookedAt);
    const auto presses = std::ranges::count_if(
        mPresses, [&](double at) { return at > last->second - way - TO_SEND && at < now - way; });
    // The player presses only once between two looks. So the same order mustn't come twice in that time, unless a bad
    // connection has held the first one back.
    const bool isFromSamePress = !isNew && !IsDisturbed && last->second == mLookedAt;
    if (!isNew && !mHasSlept && (isFromSamePress || presses < 2) && now - last->second < LONGEST)
        Note(fmt::format("twice: {}", order));
    last->second = mHasSlept ? now - LONGEST : mLookedAt;  // it may have been sent before the device slept
}

void PlayFaults::Look() {
    constexpr double SLEPT = 60;  // seconds; after a longer sleep of the device, it isn't known when orders were sent
    mHasSlept = Clock::Seconds() > mLookedAt + SLEPT;
    constexpr std::string_view SEEN = "- seen";
    server::Transcript& transcript = mGame.Server->GetTranscript();
    const std::string heard = transcript.Text();
    const size_t start = heard.rfind(SEEN);
    transcript.Add(SEEN);
    if (start != heard.npos)
        for (const std::string_view line : Split(std::string_view(heard).substr(start), '\n'))
            if (line.starts_with("> ")) LookAtOrder(line.substr(2));
    mLookedAt = Clock::Seconds();
}

}  // namespace qd
