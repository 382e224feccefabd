#include "Game/Controllers/Social/Drafts.h"
#include "Lib/Core/Config.h"

namespace qd {

std::string& Drafts::Of(Text id) {
    static std::map<std::string, std::string, std::less<>> texts;
    return texts[Config::Inst().USER_ID + " " + std::string(id)];
}

void Drafts::Send(Text id, Text text) {
    mOutboxes[std::string(id)].Sent.emplace_back(text);
    Wait(id);
}

// Waits for the answer to the oldest text that was sent. The time limit for the next text begins only after this
// answer.
void Drafts::Wait(Text id) {
    Outbox& outbox = mOutboxes.find(id)->second;
    if (!outbox.Sent.empty()) (void)outbox.Waiting->Begin(id, Call::Make<&Drafts::ReturnSent>(this, std::string(id)));
}

const std::vector<std::string>& Drafts::Sent(Text id) const {
    static const std::vector<std::string> NOTHING;
    const auto found = mOutboxes.find(id);
    return found == mOutboxes.end() ? NOTHING : found->second.Sent;
}

void Drafts::Accept(Text id) {
    const auto found = mOutboxes.find(id);
    if (found == mOutboxes.end()) return;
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
    if (const auto found = mOutboxes.find(id); found != mOutboxes.end()) found->second.Waiting->End();
}

void Drafts::Return(Text id, Text text) {
    std::string& draft = Of(id);
    draft = std::string(text) + (draft.empty() ? "" : " ") + draft;
    OnReturned.Raise();
}

void Drafts::ReturnSent(Text id) {
    Outbox& outbox = mOutboxes.find(id)->second;
    if (outbox.Sent.empty()) return;
    outbox.Returned = std::exchange(outbox.Sent, {});
    std::string all;
    for (const std::string& text : outbox.Returned) (all += all.empty() ? "" : " ") += text;
    Return(id, all);
}

void Drafts::Dispose() {
    for (const auto& [id, outbox] : mOutboxes) {
        ReturnSent(id);
        outbox.Waiting->Dispose();
    }
    mOutboxes.clear();
    Disposable::Dispose();
}

}  // namespace qd
