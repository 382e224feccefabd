#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Lets a field show what the player has begun to write to somebody, and keeps there (`Drafts`) what they type. So the
// field can turn to another one at any time, or go. Main thread.
class DraftField : public Disposable {
public:
    void Begin(InputField& field);
    // For whom the text is from now on; without an id nothing is kept. `otherwise` stands in the field until the player
    // changes it.
    void Show(std::string_view id, std::string_view otherwise = {});
    void ShowAgain();  // the draft has changed, as a message came back unsent
    void Forget();     // it is sent, or given up
private:
    void Keep();
    WeakRef<InputField> mField;
    std::string mId, mOtherwise;
    std::string mRest;  // the end of a draft that is too long for the field: it follows when the field is empty
};

}  // namespace qd
