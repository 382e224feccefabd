#include "Game/Controllers/Base/WhatsNewManagerController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Base64.h"

namespace qd {

const LineTable<WhatsNewManagerController> WhatsNewManagerController::EVENTS(
    {
        // a note, and the ids of the notes before and after it
        {decltype(EVENTS)::On<&WhatsNewManagerController::ProcessData>("wnr")},
    },
    2);

static constexpr struct {
    std::string_view Key, ContextName;
    bool IsBase64;
} FIELDS[] = {{"L", "language", true}, {"H", "heading", true}, {"T", "title", true}, {"YL", "youtube_link", true},
    {"IL", "image_link", true}, {"TX", "text", true}, {"BT", "button_text", true}, {"I", "item", true},
    {"AD", "announce_date", false}, {"ET", "event_time", false}, {"DT", "dialog_type", false}};

WhatsNewManagerController* WhatsNewManagerController::Current() {
    return doors::RootView::TutorialState() == TutorialStateType::Inactive ? FindInBase<WhatsNewManagerController>()
                                                                           : nullptr;
}

bool WhatsNewManagerController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void WhatsNewManagerController::OnPropertySet(Text name, const Value& value) {
    if (name == "newest") mLatestNews = ToText(value);
    else if (name == "lastSeen") mLatestSeen = ToText(value);
    BaseObjectController::OnPropertySet(name, value);
}

void WhatsNewManagerController::RequestWhatsNew(Text index, int dir, AskedBy askedBy) {
    if (askedBy == AskedBy::FEED) {
        mIsForFeed = true;
        return Comms()->RequestWhatsNew(Id(), index, dir);
    }
    mAskedIn = std::nullopt;
    if (DialogController* dialog = UIManager::Inst().FrontDialog()) mAskedIn = dialog;
    if (askedBy != AskedBy::GAME && !mAsking->Begin(Id())) return;
    mAskedBy = askedBy;
    Comms()->RequestWhatsNew(Id(), index, dir);
}

void WhatsNewManagerController::ProcessData(LineSubject, Text noteId, Text previous, Text next, Text data) {
    const std::vector<Text> parts = Split(data, ':');
    std::vector<std::pair<Text, std::string>> values;
    for (size_t i = 0; i + 1 < parts.size(); i += 2) {
        const auto* field = std::ranges::find(FIELDS, parts[i], [](const auto& row) { return row.Key; });
        if (field == std::end(FIELDS)) continue;
        std::string value(parts[i + 1]);
        if (field->IsBase64 && !FromBase64(parts[i + 1], value))
            throw BadLine("a note's " + std::string(field->ContextName) + " isn't Base64");
        values.emplace_back(field->ContextName, std::move(value));
    }
    const std::string id(noteId);
    const bool isKnown = Note(id) != nullptr;  // the server may send a note twice
    const Ref<Context> note = Node().Get(id);
    note->SetPlainText("prev", previous);
    note->SetPlainText("next", next);
    for (const auto& [name, value] : values) note->SetPlainText(name, value);
    AskedBy askedBy = std::exchange(mAskedBy, AskedBy::GAME);
    if (askedBy == AskedBy::GAME && std::exchange(mIsForFeed, false)) askedBy = AskedBy::FEED;
    const bool hasLeft = mAskedIn && !*mAskedIn;
    mAsking->End();
    OnNewDataRecieved.Raise(id);
    if ((askedBy == AskedBy::PLAYER && !hasLeft) || (askedBy == AskedBy::GAME && id == mLatestNews && !isKnown))
        OnShowNote.Raise(id, askedBy == AskedBy::PLAYER);
}

}  // namespace qd
