/*
 * Plays clips from JSON on a manual clock and compares the whole course with one line of text.
 * ClipRecorder appends to sHeard both what it is told to show and what the events say, so their
 * order is checked as well. Each round acts first, then runs a frame and then moves the clock by
 * half a second, so the first frame sees time 0.
 */
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/Animator.h"
#include "Platform/Scene/World.h"
#include <gtest/gtest.h>

namespace qd {

static std::string sHeard;

// Records what it shows, and its events.
class ClipRecorder : public Animator {
    DESCRIBED(ClipRecorder, Animator)
    FIELD(std::vector<AnimationClip>, m_Clips);
    // Events name these methods as text: [0.25, "Say", "tick"] calls Say("tick") a quarter of a
    // second into the clip.
    METHOD(Say);
    METHOD(Hold);
    METHOD(Leave);
    DESCRIBED_END
public:
    void Say(std::string text) { sHeard += text + " "; }

    void Hold() { SetSpeed(0); }

    void Leave() { Object().Destroy(); }
private:
    size_t ClipCount() const override { return m_Clips.size(); }

    const AnimationClip& ClipAt(size_t index) const override { return m_Clips[index]; }

    void Show(const AnimationClip& clip, float time) override { sHeard += clip.Name + "@" + ToText(time) + " "; }
};
DESCRIBE(ClipRecorder)

// Each row begins a new animator. It lists what happens before each half second, and which events must follow.
TEST(Animator, PlaysClipsAndRaisesTheirEvents) {
    // A clip without "Then" that doesn't loop leads back to the idle clip. "fire" lasts 0.75
    // seconds, so the frame at 1 second shows its end at 0.75 and raises "over", and the frame
    // after that begins "idle" at 0. The flag Open chooses between "Open 1" and "Open 0" by its
    // value.
    constexpr std::string_view CONTENT = R"({"m_StartsWith": "idle", "m_Clips": [
        {"Name": "idle", "Length": 1, "Loops": true, "Events": [[0.25, "Say", "tick"]]},
        {"Name": "fire", "Length": 0.75, "Events": [[0, "Say", "bang"], [0.75, "Say", "over"]]},
        {"Name": "show", "Length": 0.5, "Then": "leave"}, {"Name": "leave", "Length": 0.5, "Events": [[0.5, "Leave"]]},
        {"Name": "wait", "Length": 1, "Events": [[0.5, "Hold"]]},
        {"Name": "Open 1", "Length": 9}, {"Name": "Open 0", "Length": 9}]})";
    using Act = void (*)(ClipRecorder&);
    const Act nothing = [](ClipRecorder&) {};

    const struct {
        std::string_view What;
        std::vector<Act> Acts;
        std::string_view Heard;
    } ROWS[] = {
        {"a loop tells its events each time", {nothing, nothing, nothing, nothing},
            "idle@0 idle@0.5 tick idle@0 idle@0.5 tick "},
        {"a trigger, then back to the loop", {[](ClipRecorder& r) { r.SetTrigger("fire"); }, nothing, nothing, nothing},
            "fire@0 bang fire@0.5 fire@0.75 over idle@0 "},
        {"one after the other, until it destroys its object",
            {[](ClipRecorder& r) { r.Play("show"); }, nothing, nothing, nothing}, "show@0 show@0.5 leave@0 leave@0.5 "},
        {"an event holds it",
            {[](ClipRecorder& r) { r.Play("wait"); }, nothing, nothing, [](ClipRecorder& r) { r.SetSpeed(1); }},
            "wait@0 wait@0.5 wait@0.5 wait@1 "},
        {"only a new value plays",
            {[](ClipRecorder& r) { r.SetFlag("Open", true); }, [](ClipRecorder& r) { r.SetFlag("Open", true); },
                [](ClipRecorder& r) { r.SetFlag("Open", false); }},
            "Open 1@0 Open 1@0.5 Open 0@0 "},
        {"off", {[](ClipRecorder& r) { r.SetEnabled(false); }, nothing, [](ClipRecorder& r) { r.SetEnabled(true); }},
            "idle@0 "},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.What);
        Clock::Manual clock;
        World world;
        auto& recorder = New<SceneObject>("Toast")->Add<ClipRecorder>();
        // The animator starts a clip when it is enabled, so it stays off until its clips have been
        // read.
        recorder.SetEnabled(false);
        Json fields;
        ASSERT_TRUE(ParseJson(CONTENT, fields));
        Reading reading;
        ASSERT_TRUE(ReadFields(recorder, fields, reading)) << reading.Problems.front();
        recorder.SetEnabled(true);
        // There are seven clips but six triggers, as the two clips for Open count as one.
        EXPECT_EQ(recorder.Triggers().size(), 6u);
        // Drops what was shown during the preparation.
        sHeard.clear();
        for (const Act act : row.Acts) {
            act(recorder);
            world.RunFrame();
            clock.Advance(0.5);
        }
        EXPECT_EQ(sHeard, row.Heard);
    }
}

}  // namespace qd
