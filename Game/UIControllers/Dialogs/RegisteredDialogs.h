#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include <span>

namespace qd {

struct RegisteredDialog {
    std::string_view Tag;
    int Queue, SubPriority;
    std::string_view Path;
    void (*Register)(DialogRegistration& registration, const RegisteredDialog& row);
};

// The dialogs of one family, such as those about ships. A dialog is opened with an object of its `…InitData` class. The
// family's source file has a table that says which dialog belongs to which class. A row contains the dialog's tag, the
// number of its layer, its priority within this layer, its template, and the two classes:
//     static const RegisteredDialog SHIP_DIALOGS[] = {{"RenameShip", 50, 3, "UIAssets/Ships/RenameShipDialog.template",
//         &RegisteredDialogs::Add<RenameShipDialog, RenameShipInitData>}};
//     static const RegisteredDialogs SHIPS(SHIP_DIALOGS);
// If a class isn't in any table, its objects open the dialog of its base class.
class RegisteredDialogs {
public:
    explicit RegisteredDialogs(std::span<const RegisteredDialog> rows) : mRows(rows), mNext(sFirst) { sFirst = this; }
    template <class Dialog, class Record> static void Add(
        DialogRegistration& registration, const RegisteredDialog& row) {
        registration.Register<Dialog, Record>(row.Path, row.Tag, row.Queue, row.SubPriority);
    }
private:
    friend void InitUIManager(SceneObject& uiRoot);
    static const RegisteredDialogs* sFirst;  // the first list; each list has a pointer to the next one
    const std::span<const RegisteredDialog> mRows;
    const RegisteredDialogs* const mNext;
};

}  // namespace qd
