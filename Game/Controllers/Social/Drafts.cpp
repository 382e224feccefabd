#include "Game/Controllers/Social/Drafts.h"
#include "Lib/Core/Config.h"

namespace qd {

std::string& Drafts::Of(Text id) {
    static std::map<std::string, std::string, std::less<>> texts;
    return texts[Config::Inst().USER_ID + " " + std::string(id)];
}

void Drafts::Send(Text id, Text text) {
    mLetters[std::string(id)].Sent.emplace_back(text);
    Wait(id);
}

// Waits for the answer to the oldest text that was sent. The time limit for the next text begins only after this
// answer.
void Drafts::Wait(Text id) {
    Letters& letters = mLetters.find(id)->second;
    if (!letters.Sent.empty()) (void)letters.Waiting->Begin(id, Call::Make<&Drafts::ReturnSent>(this, std::string(id)));
}

const std::vector<std::string>& Drafts::Sent(Text id) const {
    static const std::vector<std::string> NOTHING;
    const auto found = mLetters.find(id);
    return found == mLetters.end() ? NOTHING : found->second.Sent;
}

void Drafts::Accept(Text id) {
    const auto found = mLetters.find(id);
    if (found == mLetters.end()) return;
    auto& [sent, returned, waiting] = found->second;
    if (!sent.empty()) {
        std::vector<std::string> others(sent.begin() + 1, sent.end());
        sent.clear();
        waiting->End();
        sent = std::move(others);
        return Wait(id);
    }
    if (returned.empty()) return;
    std::string& draft = Of(id);
    if (draft.starts_with(returned.front())) {
        draft.erase(0, returned.front().size());
        draft.erase(0, draft.find_first_not_of(' '));
        OnReturned.Raise();
    }
    returned.erase(returned.begin());
}

void Drafts::Refuse(Text id) {
    if (const auto found = mLetters.find(id); found != mLetters.end()) found->second.Waiting->End();
}

void Drafts::Return(Text id, Text text) {
    std::string& draft = Of(id);
    draft = std::string(text) + (draft.empty() ? "" : " ") + draft;
    OnReturned.Raise();
}

void Drafts::ReturnSent(Text id) {
    Letters& letters = mLetters.find(id)->second;
    if (letters.Sent.empty()) return;
    letters.Returned = std::exchange(letters.Sent, {});
    std::string all;
    for (const std::string& text : letters.Returned) (all += all.empty() ? "" : " ") += text;
    Return(id, all);
}

void Drafts::Dispose() {
    for (const auto& [id, letters] : mLetters) {
        ReturnSent(id);
        letters.Waiting->Dispose();
    }
    mLetters.clear();
    Disposable::Dispose();
}

}  // namespace qd
