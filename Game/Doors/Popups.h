// Short messages with buttons, for every room:
//
//     doors::Popups::Add({.Tag = "scrap", .Title = "[/s.scrap_title]", .Message = "[/s.scrap_message]",
//         .Buttons = {popups::YES, popups::NO}, .Callback = PopupCall::Make<&Hangar::OnScrapAnswer>(this, shipId)});
//     void Hangar::OnScrapAnswer(std::string_view button, int shipId) { if (button == "yes") Scrap(shipId); }
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Gets the id of the button that was pressed, once for each press; an empty one when the popup goes away without an
// answer.
using PopupCall = CallWith<std::string_view>;

enum class ButtonType { Blue, GenBlue, Instant, Gold, Red };

struct ButtonSetup {
    std::string Label = "[/s.close:U]";
    std::string Id = {};  // none: the label in lower case
    ButtonType Type = ButtonType::GenBlue;
    std::string ContextPath = {};
    bool IsBackButtonDefault = false;  // the Back key presses it
};

struct PopupMessage {
    std::string Tag;                        // one that is open already isn't opened again
    std::string Title = {}, Message = {};   // with places to fill
    std::vector<ButtonSetup> Buttons = {};  // in their order
    Ref<PopupCall> Callback = nullptr;
    std::string ContextPath = {};  // where relative places in the message are
    // the path of a message's node, in place of title, message and buttons
    std::string ContextString = {};
    // The Back key presses the only button, or the one that says no: "no", "cancel", or what is named here. Where there
    // is none, it does nothing unless the popup is dismissable.
    bool Dismissable = false;
    bool ForceInteractableInTutorial = false;
    bool CanCloseOnButtonInput = true;
    bool QuitGameOnClose = false;         // "Quit game" stands beside its buttons; the Back key does the same
    std::string BackButtonCallback = {};  // the id of the button that the Back key presses
};

// The kinds of popups. Each has its place and its template; the records may say others.
struct PopupMessageInitData : DialogInitProperties {
    PopupMessageInitData(PopupMessage message, std::string_view tagPrefix);
    ~PopupMessageInitData() override;
    void OnDialogLoaded(DialogController* dialog) override;
    PopupMessage Shown;
};
struct GenericPopupInitData : PopupMessageInitData {
    explicit GenericPopupInitData(PopupMessage message);
};
struct ErrorPopupInitData : PopupMessageInitData {
    explicit ErrorPopupInitData(PopupMessage message);
};
struct PriorityErrorPopupInitData : PopupMessageInitData {
    explicit PriorityErrorPopupInitData(PopupMessage message);
};

// One line of text from the player. The callback gets it, or `CANCEL_CODE`, which nobody can write.
struct GenericInputStringPopupInitData : DialogInitProperties {
    static constexpr std::string_view CANCEL_CODE = "\x18";
    enum class Field { LINE, TEXT };  // one line, or paragraphs
    std::string TitleTextContext, BodyTextContext, InputDefault;
    std::string DraftId = {};  // where `Drafts` keeps what was begun, should the popup go without an answer
    Field Input = Field::LINE;
    Ref<CallWith<std::string_view>> CompleteCallback;
    bool CanCancel = false;
    int MinChars = 0;  // as other systems count characters
    int MaxChars = std::numeric_limits<int>::max();
    void OnDialogLoaded(DialogController* dialog) override;
};

namespace popups {
extern const ButtonSetup OK, CANCEL, YES, NO;
}

namespace doors::Popups {

// All answer whether the request was taken; the callback is told in any case. What comes by itself, and is also told
// elsewhere, isn't forced: it stays away from the Blitz dialog, whose time runs.
enum class Force { NO, YES };
bool Add(PopupMessage message, Force force = Force::YES);
bool Add(PopupMessage message, DialogInitLayerOverride layer, Force force = Force::YES);
// What the player has just asked to know, or the server's no, or its silence, on what they have ordered: in front of
// whatever is open.
bool Answer(PopupMessage message);
bool Ask(PopupMessage question, Ref<Call> onYes);  // with buttons "yes" and "no", or others of these ids
bool AddError(PopupMessage message, Force force = Force::YES);
bool AddPriorityError(PopupMessage message, Force force = Force::YES);

// Of a popup's own tag, for the dialog manager.
inline std::string GetGenericPopupTag(std::string_view tag) { return "GenericPopup_" + std::string(tag); }
inline std::string GetErrorPopupTag(std::string_view tag) { return "ErrorPopup_" + std::string(tag); }

inline Slot<bool()> IsBlitzOpen;

}  // namespace doors::Popups

}  // namespace qd
