/*
 * Scatters grains at random over each lane when it is constructed, collects them in one mesh and
 * hands this to AddSceneMesh with a material of soft light. From then on the grains keep their
 * places within the mesh, and Show moves and turns the object as a whole. After Dispose, Show does
 * nothing.
 */
#include "Game/Visual/RingDust.h"
#include "Game/Visual/SceneMesh.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {

RingDust::RingDust(
    SceneObject& scene, std::string_view layer, std::span<const Lane> lanes, float size, Color32 brightest) {
    constexpr float SMALLEST = 0.4f, FAINTEST = 0.2f, TURN = 2 * std::numbers::pi_v<float>, MOST_IN_LANE = 100'000;
    const auto mesh = New<Mesh>();
    {
        SpriteWriter writer(*mesh);
        Random random(12);
        for (const Lane& lane : lanes) {
            // The area of the ring, of which each grain uses up `room`. A lane from 10 to 20 has
            // about 942, so a Room of 2 takes 4 for each grain and gives 236 grains.
            const float area = (lane.To * lane.To - lane.From * lane.From) * TURN / 2;
            // a server tells how large a map is, and it may be wrong
            const float room = std::max(lane.Room * lane.Room, area / MOST_IN_LANE);
            for (float used = 0; used < area; used += room) {
                // Most grains are small, and they are closest together in the middle of a lane.
                const float angle = random.Unit() * TURN, across = (random.Unit() + random.Unit()) / 2,
                            far = std::lerp(lane.From, lane.To, across), large = random.Unit() * random.Unit(),
                            side = size * std::lerp(SMALLEST, 1.f, large);
                Color32 color = brightest;
                color.a = static_cast<uint8_t>(static_cast<float>(color.a) * std::lerp(FAINTEST, 1.f, random.Unit()));
                const Vector2 place = Vector2(std::sin(angle), std::cos(angle)) * far;
                writer.Add({place.x - side / 2, place.y - side / 2, side, side}, {0, 0, 1, 1}, color);
            }
        }
    }
    mGrains = &AddSceneMesh(scene, layer, MakeLightLook(), mesh);
}

void RingDust::Dispose() {
    // The member is cleared before the object is destroyed, so a second call finds null and
    // destroys nothing.
    if (const Ref<SceneObject> grains = std::exchange(mGrains, nullptr)) grains->Destroy();
    Disposable::Dispose();
}

void RingDust::Show(const Vector2& middle, float turn) {
    if (!mGrains) return;
    mGrains->SetLocalPosition({middle, 0});
    mGrains->SetLocalRotation(Quaternion(Vector3(0, 0, turn)));
}

}  // namespace qd
