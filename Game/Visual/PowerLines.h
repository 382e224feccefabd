#pragma once
#include "Game/Utils/PowerGrid.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// Draws the lines that carry power from the bridge to the buildings of a base, each with a pulse from time to time.
// Main thread.
class PowerLines : public Disposable {
public:
    void Dispose() override;
    void SetLines(const std::vector<PowerGrid::Line>& lines);
    void Update(float dt);
    size_t Count() const { return mLines.size(); }
private:
    enum Part { SOURCE, TARGET };
    struct Drawn {
        PowerGrid::Line Line;
        Ref<GfxShape> Halves[2], Ends[2], Pulses[2];
        float Pause = 0;  // seconds until the next pulse
    };
    static Drawn Draw(const PowerGrid::Line& line);
    static void Remove(Drawn& drawn);
    std::vector<Drawn> mLines;
};

}  // namespace qd
