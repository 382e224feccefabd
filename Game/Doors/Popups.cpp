#include "Game/Doors/Popups.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void PopupMessage::FindWords() {
    if (Title.empty() && Message.empty() && ContextString.empty()) ContextString = "/dialog.messagebox." + Tag;
}

PopupMessageInitData::PopupMessageInitData(PopupMessage message, std::string_view tagPrefix)
    : Shown(std::move(message)) {
    Shown.FindWords();
    DialogTagOverride = std::string(tagPrefix) + Shown.Tag;
}

PopupMessageInitData::~PopupMessageInitData() = default;

GenericPopupInitData::GenericPopupInitData(PopupMessage message)
    : PopupMessageInitData(std::move(message), "GenericPopup_") {}

ErrorPopupInitData::ErrorPopupInitData(PopupMessage message)
    : PopupMessageInitData(std::move(message), "ErrorPopup_") {}

PriorityErrorPopupInitData::PriorityErrorPopupInitData(PopupMessage message)
    : PopupMessageInitData(std::move(message), "ErrorPopup_") {}

void PopupMessageInitData::OnDialogLoaded(DialogController* dialog) {
    if (!dialog && Shown.Callback) std::exchange(Shown.Callback, nullptr)->Process({});
}

void GenericInputStringPopupInitData::OnDialogLoaded(DialogController* dialog) {
    if (!dialog && CompleteCallback) std::exchange(CompleteCallback, nullptr)->Process(CANCEL_CODE);
}

const ButtonSetup popups::OK{"[/s.ok:U]", "ok"},
    popups::CANCEL{"[/s.contextbutton_cancel:U]", "cancel", ButtonType::Red}, popups::YES{"[/s.yes:U]", "yes"},
    popups::NO{"[/s.no:U]", "no"};

namespace doors::Popups {

template <class Record> static bool Queue(
    PopupMessage message, Force force, std::optional<DialogInitLayerOverride> layer = std::nullopt) {
    const Ref<Record> record = New<Record>(std::move(message));
    record->DialogLayerOverride = layer;
    if (force == Force::NO && IsBlitzOpen()) return record->OnDialogLoaded(nullptr), false;
    if (UIManager::Inst().QueueDialog(record)) return true;
    return record->OnDialogLoaded(nullptr), false;
}

bool Add(PopupMessage message, Force force) { return Queue<GenericPopupInitData>(std::move(message), force); }

bool Add(PopupMessage message, DialogInitLayerOverride layer, Force force) {
    return Queue<GenericPopupInitData>(std::move(message), force, layer);
}

// Finds the first of these layers that has an open dialog. Returns the place in front of all dialogs in that layer.
static std::optional<DialogInitLayerOverride> InFrontOf(std::initializer_list<int> layers) {
    for (const int priority : layers)
        if (const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(priority);
            queue && queue->DialogCount() > 0)
            return DialogInitLayerOverride{priority, -1};
    return std::nullopt;
}

bool Show(PopupMessage message) {
    // The first layers are for dialogs that the player must answer, such as the one that asks for a name.
    const DialogInitLayerOverride place = InFrontOf({1, 2, 20, 25}).value_or(DialogInitLayerOverride{30, 0});
    return message.IsError ? Queue<ErrorPopupInitData>(std::move(message), Force::YES, place)
                           : Queue<GenericPopupInitData>(std::move(message), Force::YES, place);
}

// Processes `onYes` if the player agrees. If the target of `onYes` no longer exists, a popup says so.
static void OnAnswer(std::string_view button, Ref<Call> onYes) {
    if (button != "yes") return;
    if (onYes->IsCallbackTargetDisposed()) ShowTargetGone();
    else onYes->Process();
}

bool Ask(PopupMessage question, Ref<Call> onYes) {
    question.Callback = PopupCall::Make<&OnAnswer>(nullptr, std::move(onYes));
    for (const int priority : {30, 35})  // the layers of dialogs that would cover the question
        if (const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(priority);
            queue && queue->DialogCount() > 0)
            return Show(std::move(question));
    return Add(std::move(question));
}

bool AddError(PopupMessage message, Force force) { return Queue<ErrorPopupInitData>(std::move(message), force); }

bool AddPriorityError(PopupMessage message, Force force) {
    WebView::Inst().CloseForAlarm();
    return Queue<PriorityErrorPopupInitData>(std::move(message), force, InFrontOf({20, 25, 30}));
}

}  // namespace doors::Popups
}  // namespace qd
