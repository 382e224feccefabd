#include "Game/Visual/PowerLines.h"
#include "Game/Visual/GameFactory.h"
#include "Platform/Base/Random.h"

namespace qd {

static constexpr float PAUSE_MIN = 4, PAUSE_MAX = 8, PULSE = 1.2f;  // seconds

void PowerLines::Dispose() {
    SetLines({});
    Disposable::Dispose();
}

void PowerLines::Remove(Drawn& drawn) {
    for (Ref<GfxShape>* shapes : {drawn.Halves, drawn.Ends, drawn.Pulses})
        for (const Part part : {SOURCE, TARGET}) SafeDispose(shapes[part]);
}

void PowerLines::SetLines(const std::vector<PowerGrid::Line>& lines) {
    std::vector<Drawn> old = std::exchange(mLines, {});
    for (const PowerGrid::Line& line : lines) {
        const auto same = std::ranges::find_if(old, [&](const Drawn& drawn) {
            return drawn.Line.Start == line.Start && drawn.Line.End == line.End
                && drawn.Line.IsStartHidden == line.IsStartHidden && drawn.Line.IsEndHidden == line.IsEndHidden;
        });
        if (same == old.end()) {
            mLines.push_back(Draw(line));
            continue;
        }
        mLines.push_back(std::move(*same));
        old.erase(same);
    }
    for (Drawn& drawn : old) Remove(drawn);
}

PowerLines::Drawn PowerLines::Draw(const PowerGrid::Line& line) {
    constexpr float END = 16, BLEED = 2.5f;
    Drawn drawn{.Line = line, .Halves = {}, .Ends = {}, .Pulses = {}, .Pause = PAUSE_MAX * Random::Shared().Unit()};
    const Vector2 middle = (line.Start + line.End) / 2.f;
    const float time = 10 * Random::Shared().Unit();
    for (const Part part : {SOURCE, TARGET}) {
        const std::string_view layer = (part == SOURCE ? line.IsStartHidden : line.IsEndHidden) ? "buildingsbot"
                                                                                                : "buildingstop2";
        const Vector2 end = part == SOURCE ? line.Start : line.End;
        const auto make = [&](std::string_view name, const Vector2& from, const Vector2& to) {
            const Ref<GfxShape> shape = GameFactory::Inst().CreateShape(name, layer);
            if (!shape) return shape;
            shape->SetTextureBleedOffset(BLEED);
            shape->SetLine(from, to);
            return shape;
        };
        drawn.Halves[part] = part == SOURCE ? make("powerspacing/line", end, middle)
                                            : make("powerspacing/line", middle, end);
        drawn.Ends[part] = make("powerspacing/connection", end - END, end + END);
        drawn.Pulses[part] = part == SOURCE ? make("powerspacing/activebridge", middle, end)
                                            : make("powerspacing/activebridge", end, middle);
        if (drawn.Halves[part]) drawn.Halves[part]->SetTimeAccum(time);
        if (drawn.Pulses[part]) drawn.Pulses[part]->SetVisible(false);
    }
    return drawn;
}

void PowerLines::Update(float dt) {
    for (Drawn& drawn : mLines) {
        for (const Part part : {SOURCE, TARGET}) {
            if (drawn.Halves[part]) drawn.Halves[part]->Update(dt);
            if (drawn.Ends[part]) drawn.Ends[part]->Update(dt);
        }
        drawn.Pause -= dt;
        const bool isRunning = drawn.Pause <= 0;
        bool hasEnded = false;
        for (const Ref<GfxShape>& pulse : drawn.Pulses) {
            if (!pulse) continue;
            pulse->SetVisible(isRunning);
            if (isRunning && pulse->Update(dt)) hasEnded = true;
        }
        if (!hasEnded && drawn.Pause > -PULSE) continue;
        drawn.Pause = Random::Shared().Range(PAUSE_MIN, PAUSE_MAX);
        for (const Ref<GfxShape>& pulse : drawn.Pulses)
            if (pulse) {
                pulse->ResetAnim();
                pulse->SetVisible(false);
            }
    }
}

}  // namespace qd
