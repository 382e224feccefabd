#include "Game/Views/StandingRoom.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Views/MetaView.h"
#include <algorithm>

namespace qd {

void StandingRoom::MakeRoom(std::vector<Circle>& circles) {
    constexpr int ROUNDS = 12;
    constexpr float CLOSE = 0.82f;                      // rings may touch a little
    static constexpr Vector2 APART[] = {{1, 0.2f}, {-1, 0.25f}, {1, -0.3f}, {-1, -0.35f}};           // of what stands at the same place
    float largest = 0;
    for (size_t i = 0; i < circles.size(); ++i) {
        largest = std::max(largest, circles[i].Radius);
        if (circles[i].GivesWay) circles[i].Middle += APART[i % std::size(APART)];
    }
    for (int round = 0; round < ROUNDS; ++round) {
        std::ranges::stable_sort(circles, {}, [](const Circle& circle) { return circle.Middle.x; });
        bool hasMoved = false;
        for (size_t i = 0; i < circles.size(); ++i)
            for (size_t j = i + 1; j < circles.size() && circles[j].Middle.x - circles[i].Middle.x < circles[i].Radius + largest; ++j) {
                Circle &a = circles[i], &b = circles[j];
                const Vector2 way = b.Middle - a.Middle;
                const float far = length(way), missing = (a.Radius + b.Radius) * CLOSE - far;
                if (missing <= 0 || far <= 0 || !(a.GivesWay || b.GivesWay)) continue;
                const Vector2 step = way * (missing / far / (a.GivesWay && b.GivesWay ? 2.f : 1.f));
                if (a.GivesWay) a.Middle -= step;
                if (b.GivesWay) b.Middle += step;
                hasMoved = true;
            }
        if (!hasMoved) return;
    }
}

// In units of the interface, as the player sees them. Below each is its name, so they keep farther apart that way.
void StandingRoom::Update(float dt) {
    constexpr float PAUSE = 0.4f;
    if ((mWait -= dt) > 0) return;
    mWait = PAUSE;
    mCircles.clear();
    constexpr float HEIGHT = 1.5f, RING = 0.6f, NAME = 14;          // parts of its size; beyond its ring, so that both names have room
    const Vector2 unit = mView.UnitOnMap() * Vector2(1, HEIGHT), middle = mView.SeenMiddle();
    const auto seen = [&](const MetaObjectController& object) { return mView.Way(middle, object.Pos()) / unit; };
    mView.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
        const bool isFleet = shown.MayStandAside();
        if (isFleet && object.IsMoving()) return shown.StandAside({});
        mCircles.push_back({seen(object), shown.SeenSize() * RING + NAME, isFleet, &shown});
    });
    MakeRoom(mCircles);
    for (const Circle& circle : mCircles)
        if (circle.GivesWay) circle.Shown->StandAside((circle.Middle - seen(*circle.Shown->Shown())) * unit);
}

}  // namespace qd
