/*
 * Types, taps and drags on text fields and compares their value, caret, selection and shown part.
 * The fixture loads a field of one line into an InterfaceStage and lets an Ear collect its events;
 * the tests for a whole dialog and for TextArea load their own objects. Characters in the tables
 * are turned into key codes or typed text and sent to the stage, and then the results are read
 * from the field or its label. Pointer::Shared() tells which field has the focus.
 */
#include "Platform/Device/Application.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/TextArea.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

class InputFieldTest : public testing::Test {
protected:
    // Writes down events as words in one string, so that a single comparison checks which came and
    // in what order.
    struct Ear : ZelObject {
        void Change() { Heard += "change "; }

        void Submit() { Heard += "submit "; }

        void Select(bool isSelected) { Heard += isSelected ? "in " : "out "; }

        // Gives the character to insert, or 0 to refuse it: 'a' is 97 and becomes 65, 'A', while
        // the space in "ab c" is dropped.
        char32_t Capital(std::string_view, int, char32_t typed) {
            if (typed == ' ') return 0;
            return typed >= 'a' && typed <= 'z' ? typed - 32 : typed;
        }

        std::string Heard;
    };

    InputFieldTest() {
        mField->OnValueChanged.Add<&Ear::Change>(mEar.Get());
        mField->OnSubmitted.Add<&Ear::Submit>(mEar.Get());
        mField->OnSelected.Add<&Ear::Select>(mEar.Get());
        mStage.Frame();
    }

    std::string Shown() const { return mField->GetLabel()->Text(); }

    // Members are made from top to bottom: the stage must exist to load the object, and the object
    // to look up its field.
    InterfaceStage mStage;
    SceneObject& mObject = mStage.Load(R"({"id": "Name", "size": [200, 30], "input": {}, "children": [
        {"id": "Label", "anchor": [5, 0, 5, 0], "label": {"Align": "LEFT", "Overflow": "CLAMP", "MaxLines": 1}}, {"id": "Placeholder", "size": [9, 9]}, {"id": "Caret", "size": [2, 20]}]})");
    InputField* mField = mObject.Get<InputField>();
    Ref<Ear> mEar = New<Ear>();
};

// The characters stand for keys: < and > are left and right, [ and ] home and end, # backspace, - delete, ! return, ~
// escape.
TEST_F(InputFieldTest, EditsTextByKeys) {
    const std::pair<char, int> KEYS[] = {{'<', KeyCode::LEFT}, {'>', KeyCode::RIGHT}, {'[', KeyCode::HOME},
        {']', KeyCode::END}, {'#', KeyCode::BACKSPACE}, {'-', KeyCode::DELETE}, {'!', KeyCode::RETURN},
        {'~', KeyCode::ESCAPE}};

    const struct {
        std::string_view Typed, Value;
        // A byte index into the UTF-8 value. After äß中 it is 7. Left moves it over the three bytes
        // of 中 to 4, and backspace removes ß and leaves 2.
        int Caret;
        // 0 sets no limit. With 3, a and the emoji's two fill the field, so b is refused, though
        // the caret is then at byte 5.
        int Limit = 0;
        bool OnlyCapitals = false;
    } ROWS[] = {
        {"abc", "abc", 3}, {"abc<<x", "axbc", 2}, {"äß中<#", "ä中", 2},  // the caret moves by characters, not by bytes
        // an emoji counts as two characters
        {"abc[-]#", "b", 1}, {"#-<>", "", 0}, {"abcdef", "abcd", 4, 4}, {"a😀b", "a😀", 5, 3},
        {"ab c", "ABC", 3, 0, true}, {"a~b", "a", 1},  // escape removes the focus from the field
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Typed);
        mField->SetValue("");
        mField->SetCharacterLimit(row.Limit);
        // The rows share one field, so the validator of an earlier row must not stay.
        mField->Validate.Clear();
        if (row.OnlyCapitals) mField->Validate.Set<&Ear::Capital>(mEar.Get());
        mStage.Tap({0, 0});
        for (std::string_view rest = row.Typed; !rest.empty();) {
            std::string text;
            AppendCharacter(text, NextCharacter(rest));
            // The first byte is enough to look up a key, as the keys are ASCII and the bytes of
            // longer characters are not.
            const auto key = std::ranges::find(KEYS, text[0], &std::pair<char, int>::first);
            if (key != std::end(KEYS)) mStage.Type(key->second);
            else mStage.Type(0, text);
        }
        EXPECT_EQ(mField->GetValue(), row.Value);
        EXPECT_EQ(mField->CaretIndex(), row.Caret);
    }
}

TEST_F(InputFieldTest, KeepsKeysFromTheGameWhileSelected) {
    EXPECT_FALSE(Pointer::Shared().IsTextFocused());
    EXPECT_TRUE(mObject.FindChild("Placeholder")->IsActive());
    mStage.Tap({0, 0});
    EXPECT_TRUE(Pointer::Shared().IsTextFocused());
    mStage.Type('x', "x");
    mStage.Type(KeyCode::RETURN);
    mStage.Type(KeyCode::ESCAPE);
    EXPECT_TRUE(Pointer::Shared().IsTextFocused());  // the field has used this key
    mStage.Frame();
    EXPECT_FALSE(Pointer::Shared().IsTextFocused());
    mField->SetSelected(true);
    mStage.Tap({0, 200});  // outside of the field
    mField->SetSelected(true);
    mObject.SetActive(false);
    // The tap, x, return and escape give the first four words. Selecting the field again and
    // tapping elsewhere give the next two, and selecting it and switching its object off the last
    // two.
    EXPECT_EQ(mEar->Heard, "in change submit out in out in out ");
    EXPECT_FALSE(Pointer::Shared().Focused());
}

// "^c" is c with Control. "<" and ">" are left and right, "L" and "R" the same with Shift, and "|" is Tab. The results
// are the field's text and the clipboard.
TEST_F(InputFieldTest, SelectsCutsCopiesAndPastes) {
    // In "abcL<x", L marks c and moves the caret to 2. The plain left key then ends the selection
    // at its left end without a further step, so x comes before c.
    const struct {
        const char *Typed, *Value, *Clipboard;
    } ROWS[] = {
        {"abc^ax", "x", ""},
        {"abc^a^cx^v", "xabc", "abc"},
        {"abc^a^x", "", "abc"},
        {"abcLL^c", "abc", "bc"},
        {"abcLLx", "ax", ""},
        {"abcL<x", "abxc", ""},
        {"abc^a<x", "xabc", ""},
        {"abc^a>x", "abcx", ""},
        {"abc^c", "abc", ""},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Typed);
        // The clipboard outlasts a row, so it is emptied to show what this row put there.
        Application::SetClipboard("");
        mField->SetValue("");
        mStage.Tap({0, 0});
        for (const char* key = row.Typed; *key; ++key) {
            const bool isCommand = *key == '^';
            if (isCommand) ++key;
            int code = *key;
            if (*key == '<' || *key == 'L') code = int(KeyCode::LEFT);
            if (*key == '>' || *key == 'R') code = int(KeyCode::RIGHT);
            // For arrow keys the code was changed, so they send no text. A command does send its
            // letter as text, and the field must not insert it.
            const std::string text = code == *key ? std::string(1, *key) : "";
            mStage.UserInput.AddKeyEvent(
                {.Key = code, .Text = text, .HasShift = *key == 'L' || *key == 'R', .HasControl = isCommand});
            mStage.Frame();
        }
        EXPECT_EQ(mField->GetValue(), row.Value);
        EXPECT_EQ(Application::Clipboard(), row.Clipboard);
    }
    mField->SetValue("kept");
    mField->SelectAll();
    mStage.UserInput.AddKeyEvent({.Key = 1000, .HasShift = true});  // a key without a character, such as Shift
    mStage.Frame();
    EXPECT_EQ(mField->GetValue(), "kept");
    mField->SetValue("all of it");
    // The drag starts to the right of this short text and ends at the left edge, so it passes over
    // the whole text.
    mStage.Drag({0, 0}, {-99, 0});
    EXPECT_EQ(mField->MarkedText(), "all of it") << "a finger marks text";
    mStage.Release({-99, 0});
    mField->SetPassword(true);
    mField->SetValue("secret");
    mField->SelectAll();
    Application::SetClipboard("");
    mStage.UserInput.AddKeyEvent({.Key = 'x', .HasControl = true});
    mStage.Frame();
    EXPECT_EQ(mField->GetValue() + Application::Clipboard(), "secret") << "nobody takes a password from there";
}

TEST(InputFields, TabSelectsTheNextFieldOfTheSameDialog) {
    InterfaceStage stage;
    constexpr std::string_view DIALOG = R"({"size": [400, 300], "panel": {"IsLayer": true}, "children": [
        {"id": "name", "size": [200, 30], "input": {"Value": "Ann"}, "children": [{"id": "Label", "anchor": "fill", "label": {}}]},
        {"id": "off", "active": false, "size": [200, 30], "input": {}, "children": [{"id": "Label", "anchor": "fill", "label": {}}]},
        {"id": "word", "size": [200, 30], "pos": [0, 50], "input": {"IsPassword": true}, "children": [{"id": "Label", "anchor": "fill", "label": {}}]}]})";
    SceneObject& dialog = stage.Load(DIALOG);
    // A second dialog with the same names would catch a Tab that leaves the first, as selected()
    // gives "?" for a field outside it.
    stage.Load(DIALOG);
    stage.Frame();
    const auto selected = [&] {
        return Pointer::Shared().Focused() && Pointer::Shared().Focused()->Parent() == &dialog
            ? Pointer::Shared().Focused()->Name()
            : "?";
    };
    dialog.FindChild("name")->Get<InputField>()->SetSelected(true);
    std::string way = selected();
    // Tab goes from name past the inactive field to word, then round to name. With Shift it goes
    // backwards, round to word.
    for (const bool hasShift : {false, false, true}) {
        stage.UserInput.AddKeyEvent({.Key = KeyCode::TAB, .Text = "\t", .HasShift = hasShift});
        stage.Frame();
        way += " " + selected();
    }
    EXPECT_EQ(way, "name word name word");
    // The letter goes to word, which has the focus. The name must have taken neither it nor the
    // tab characters sent before.
    stage.Type('x', "x");
    EXPECT_EQ(dialog.FindChild("name")->Get<InputField>()->GetValue(), "Ann");
}

TEST_F(InputFieldTest, ShowsThePartOfALongTextAroundTheCaret) {
    const std::string alphabet = "abcdefghijklmnopqrstuvwxyz abcdefghijklmnopqrstuvwxyz";
    mField->SetValue(alphabet);
    EXPECT_TRUE(Shown().starts_with("abcdefg") && Shown().ends_with("…")) << "nobody writes there: " << Shown();
    mField->SetSelected(true);
    // Selecting puts the caret at the end, so the label's text is now the last part of the 53
    // characters, not the first.
    EXPECT_TRUE(alphabet.ends_with(Shown()) && Shown().size() < 40) << Shown();
    // The anchor leaves 5 free on both sides of a field that is 200 wide.
    EXPECT_EQ(mField->GetLabel()->Width(), 190);
    mField->SetCaretIndex(0);
    EXPECT_TRUE(alphabet.starts_with(Shown()) && Shown().size() < 40) << Shown();
    mStage.Tap({95, 0});  // at the right end of the visible text
    // The shown part starts at index 0 here, so its length is the index at its right end. The tap
    // may fall on either side of the last letter.
    EXPECT_NEAR(mField->CaretIndex(), static_cast<int>(Shown().size()), 1);
    EXPECT_TRUE(mObject.FindChild("Caret")->IsActive());
    EXPECT_GT(mObject.FindChild("Caret")->LocalPosition().x, 75);
    mField->SetPassword(true);
    mField->SetValue("pä");
    // A dot stands for a character, not for a byte: pä has three bytes.
    EXPECT_EQ(Shown(), "••");
    // Pasted markup is shown as plain characters, but the line break becomes a space.
    Application::SetClipboard("[b]a\nb");
    mField->SetPassword(false);
    mField->SetValue("");
    mStage.UserInput.AddKeyEvent({.Key = 'v', .HasControl = true});
    mStage.Frame();
    EXPECT_EQ(Shown(), "[b]a b");
}

// In Hebrew, the caret must move in the direction of the arrow key. If parts with both directions are selected, the
// selection is shown in several pieces.
TEST_F(InputFieldTest, MovesTheCaretThroughHebrewText) {
    const std::string shalom = "שלום";
    mStage.Tap({0, 0});
    for (std::string_view rest = shalom; !rest.empty();) {
        std::string letter;
        AppendCharacter(letter, NextCharacter(rest));
        mStage.Type(0, letter);
    }
    SceneObject& caret = *mObject.FindChild("Caret");
    // Hebrew runs to the left, so the caret behind the last letter, at byte 8, stands at the left
    // end of the word.
    const float atEnd = caret.LocalPosition().x;
    // The key moves the caret over the last letter, which has two bytes. The index falls from 8 to
    // 6 although the caret goes right.
    mStage.Type(KeyCode::RIGHT);
    EXPECT_EQ(mField->CaretIndex(), 6);
    EXPECT_GT(caret.LocalPosition().x, atEnd + 5);
    mStage.Type(KeyCode::LEFT);
    EXPECT_EQ(mField->CaretIndex(), 8);
    EXPECT_EQ(caret.LocalPosition().x, atEnd);
    // Index 2 is behind the first letter. Its position within the label is turned into world
    // coordinates for the tap.
    mStage.Tap(Vector2(mField->GetLabel()->Object().ToWorld(Vector3(mField->GetLabel()->PositionOf(2), 0))));
    EXPECT_EQ(mField->CaretIndex(), 2) << "a tap sets it behind the first letter";

    mField->SetValue("ab " + shalom + " cd");
    // "ab " has three bytes and ש two, so 5 is behind ש, and Home with Shift marks the text from
    // there to the start.
    mField->SetCaretIndex(5);
    mStage.UserInput.AddKeyEvent({.Key = KeyCode::HOME, .HasShift = true});
    mStage.Frame();
    EXPECT_EQ(mField->MarkedText(), "ab ש");
    const std::vector<Rect> areas = mField->GetLabel()->AreasOf(0, 5);
    ASSERT_EQ(areas.size(), 2u);
    EXPECT_GT(areas[1].x, areas[0].Max().x + 10) << "its first letter stands at the right end of the word";
}

// The characters stand for keys as above. "^" and "v" are up and down, "!" is return, and "_" a space.
TEST(TextAreas, ShowTheLinesAroundTheCaret) {
    InterfaceStage stage;
    SceneObject& object = stage.Load(R"({"size": [200, 70], "textArea": {}, "children": [
        {"id": "Label", "anchor": "fill", "label": {"Align": "LEFT", "Place": "TOP", "Overflow": "CLAMP"}, "children": [{"id": "Caret", "size": [2, 20], "sprite": {}}]}]})");
    auto* field = object.Get<TextArea>();
    // Characters found in KEYS are pressed as keys, so v can't be typed as text here.
    const auto type = [&](std::string_view typed) {
        const std::pair<char, int> KEYS[] = {{'^', KeyCode::UP}, {'v', KeyCode::DOWN}, {'!', KeyCode::RETURN},
            {'[', KeyCode::HOME}, {']', KeyCode::END}, {'#', KeyCode::BACKSPACE}};
        for (const char letter : typed) {
            const auto key = std::ranges::find(KEYS, letter, &std::pair<char, int>::first);
            if (key != std::end(KEYS)) stage.Type(key->second);
            else stage.Type(0, std::string(1, letter == '_' ? ' ' : letter));
        }
    };
    const struct {
        // Up keeps the column: from behind d in "ab!cd" it goes behind b, and on the first line it
        // goes to the start. There is room for three lines, so with five of them the shown part
        // follows the caret.
        std::string_view Typed, Value, Shown;
    } ROWS[] = {{"ab!cd", "ab\ncd", "ab\ncd"}, {"ab!cd^x", "abx\ncd", "abx\ncd"}, {"ab!cd[x", "ab\nxcd", "ab\nxcd"},
        {"abc!d^]x", "abcx\nd", "abcx\nd"}, {"a!!#b", "a\nb", "a\nb"}, {"a!b!c!d!e", "a\nb\nc\nd\ne", "c\nd\ne"},
        {"a!b!c!d!e^^^^x", "ax\nb\nc\nd\ne", "ax\nb\nc"}, {"a!b^^x", "xa\nb", "xa\nb"}, {"a!bvx", "a\nbx", "a\nbx"}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Typed);
        field->SetValue("");
        field->SetSelected(true);
        type(row.Typed);
        EXPECT_EQ(field->GetValue(), row.Value);
        EXPECT_EQ(field->GetLabel()->Text(), row.Shown);
    }

    field->SetValue("one long line that has no room beside itself, and goes on and on and on\nthe end");
    EXPECT_TRUE(field->GetLabel()->Text().ends_with(" on\nthe end")) << field->GetLabel()->Text();
    EXPECT_FALSE(field->GetLabel()->Text().starts_with("one")) << "it has four lines, and three are seen";
    // A positive amount scrolls towards the start, here as far as the first line.
    field->OnScroll(9);
    EXPECT_TRUE(field->GetLabel()->Text().starts_with("one")) << field->GetLabel()->Text();
    field->SelectAll();
    stage.Frame();
    int marks = 0;
    // A mark is told from the text and the caret by its alpha between 0 and 1. The selection
    // covers four lines, but the one out of view gets no mark.
    for (const Widget* mark : object.FindChild("Label")->GetAllInSubtree<Widget>())
        marks += mark->Alpha() < 1 && mark->Alpha() > 0;
    EXPECT_EQ(marks, 3) << "each line that is seen is marked";
}

}  // namespace qd
