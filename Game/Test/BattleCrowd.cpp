/*
 * Fills a field with two sides of ships, joins some of them by beams and keeps a pool of shots
 * flying, as a load for the renderer. The render pass and its layers are made on creation, and the
 * ships, beams and empty shot slots follow on the first frame. Afterwards each frame advances the
 * time, moves the ships, and only then redraws the beams and starts shots, because both read the
 * places of the ships. Beams refer to the ships directly, so the list of ships must stay as it is
 * once they exist.
 */
#include "Game/Test/BattleCrowd.h"
#include "Game/Test/BattleRenderPass.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(BattleCrowd)
DESCRIBE(SmallerBattleCrowd)

static constexpr Vector2 FIELD_SIZE{610, 360};  // half of the field's width and height
static constexpr Color32 OWN(0x25, 0xBF, 0xFF), ENEMY(0xFF, 0x55, 0x02), SHIELD(0x82, 0xE6, 0xFF), DARK(4, 10, 22, 200);

void BattleCrowd::OnCreated() {
    mPass = &AddBattleRenderPass(Object(), "Battle");
    AddBattleLayers(*mPass);
}

void BattleCrowd::OnFirstFrame() {
    // beams hold references to the ships, so the vector must not reallocate
    mShips.reserve(static_cast<size_t>(m_Ships));
    while (mShips.size() < mShips.capacity()) AddShip(mShips.size());
    // The slots start empty. `Shoot` fills them over many frames and refills them later.
    mShots.resize(static_cast<size_t>(m_Shots));
    const Ref<const BeamWeaponParams> beam = GameFactory::Inst().CreateBeamWeapon("solarminingpower/descriptor.txt");
    // Beam 0 joins ships 0 and 3, beam 1 joins ships 1 and 10. The two numbers differ by 6 * i +
    // 3, which is odd, so with an even number of ships a beam always runs between enemies.
    for (size_t i = 0; beam && i < static_cast<size_t>(m_Beams); ++i)
        mBeams.push_back({mShips[i % mShips.size()], mShips[(i * 7 + 3) % mShips.size()],
            GameFactory::Inst().CreateBeamShapes(beam)});
}

void BattleCrowd::OnZelDestroy() {
    for (Ship& ship : mShips) {
        ship.Shown->Dispose();
        ship.Name->Dispose();
        for (const Ref<GfxShape>& bar : {ship.Back, ship.Health, ship.Shield}) bar->Dispose();
    }
    for (Beam& beam : mBeams)
        for (const Ref<GfxShape>& stroke : beam.Strokes) stroke->Dispose();
    mShips.clear();
    mBeams.clear();
    FxManager::Inst().Reset();
    // `mPass` is a weak reference and may already be empty here.
    if (mPass) RemovePass(*mPass);
    ZelBehaviour::OnZelDestroy();
}

void BattleCrowd::AddShip(size_t number) {
    struct Hull {
        std::string_view Name, Engine;
    };

    static constexpr Hull SIDES[2][4] = {{{"rebel_cruiser", "engines/rebel"}, {"rebel_frigate", "engines/rebel"},
                                             {"ivra_battleship", "engines/ivra"}, {"ivra_cutter", "engines/ivra"}},
        {{"alien_cruiser", "engines/alien"}, {"alien_destroyer", "engines/alien"}, {"alien_corvette", "engines/alien"},
            {"alien_frigate", "engines/alien"}}};
    static constexpr float SCALES[] = {10.5f, 6, 9, 5};
    // Even numbers are the player's side on the left, odd ones the enemy on the right. The kind
    // changes after each pair: ships 0 and 1 have kind 0, ships 2 and 3 kind 1, and ships 8 and 9
    // kind 0 again.
    const bool isEnemy = number % 2;
    const size_t kind = number / 2 % std::size(SCALES);
    // The seed depends only on the ship's number, so a ship gets the same place, direction and
    // turn in each run. Another order of the draws below would change the field.
    Random random(static_cast<uint32_t>(number) + 7);
    Ship& ship = mShips.emplace_back();
    ship.Place = {random.Range(0.f, FIELD_SIZE.x) * (isEnemy ? 1.f : -1.f), random.Range(-FIELD_SIZE.y, FIELD_SIZE.y)};
    // Own ships head to the right, give or take 60 degrees; 180 degrees more make the enemies face
    // them.
    ship.Degrees = random.Range(-60.f, 60.f) + (isEnemy ? 180 : 0);
    ship.Turn = random.Range(-40.f, 40.f);
    ship.Shown = New<FlyingShip>(
        FlyingShip::Look{SIDES[isEnemy][kind].Name, SIDES[isEnemy][kind].Engine, "ships", SCALES[kind]});
    ship.Name = Gfx::Inst().CreateText(11, "texts");
    ship.Name->SetText("Kestrel " + ToText(number));
    ship.Name->SetSize({80, 14});
    ship.Name->SetAlignment(GfxText::AlignCenter);
    ship.Back = GameFactory::Inst().CreateShape("unifiedHealthBarBackground", "ui");
    ship.Health = GameFactory::Inst().CreateShape("unifiedHealthBar", "ui1");
    ship.Shield = ship.Health->Clone("ui1");
    ship.Back->SetColor(DARK);
    ship.Back->SetWidth(10);
    ship.Health->SetColor(isEnemy ? ENEMY : OWN);
    ship.Health->SetWidth(4);
    ship.Shield->SetColor(SHIELD);
    ship.Shield->SetWidth(3);
}

void BattleCrowd::Move(Ship& ship, float dt) const {
    constexpr float SPEED = 12, DEPTH = -300, LENGTH = 44;
    ship.Degrees += ship.Turn * dt;
    const float angle = glm::radians(ship.Degrees);
    // A positive angle lowers y. With the steady turn the path would be a circle, and the factor
    // 0.7 flattens it to an ellipse.
    ship.Place += Vector2(std::cos(angle), -std::sin(angle) * 0.7f) * (SPEED * dt);
    ship.Shown->Update({ship.Place, DEPTH}, ship.Degrees);
    ship.Shown->ReceiveLight();
    // The text is 80 units wide, so 40 to the left centres it over the ship.
    ship.Name->SetPosition(ship.Place + Vector2(-40, -52));
    const Vector2 left = ship.Place + Vector2(-LENGTH / 2, -32);
    // Swings between 0 and 1 in about 12.6 seconds. `Turn` serves as the phase, so that the bars
    // of the ships don't move in step.
    const float health = 0.5f + 0.5f * std::sin(mTime * 0.5f + ship.Turn);
    ship.Back->SetLine(left + Vector2(-1, 2), left + Vector2(LENGTH + 1, 2));
    // The root is never below the health itself, so the shield's bar is at least as long as the
    // health's: a health of 0.25 gives 22 units of shield and 11 of health.
    ship.Shield->SetLine(left, left + Vector2(LENGTH * std::sqrt(health), 0));
    ship.Health->SetLine(left + Vector2(0, 4.5f), left + Vector2(LENGTH * health, 4.5f));
}

void BattleCrowd::Shoot() {
    static constexpr std::string_view KINDS[] = {"projectiles/spec", "projectiles/pyro", "projectiles/grav",
        "projectiles/alien", "projectiles/plasma", "projectiles/voiddmg", "projectiles/blight"};
    // 2000 slots allow 51 new shots in a frame, 300 slots allow 8. Filling the pool is thus spread
    // over at least 40 frames, and the added 1 lets even a pool of fewer than 40 slots start.
    const size_t most = mShots.size() / 40 + 1;  // the highest number of shots that begin in one frame
    Random& random = Random::Shared();
    for (size_t i = 0, made = 0; i < mShots.size() && made < most; ++i) {
        if (mShots[i]) continue;
        // The target gets the other parity than the shooter, which makes it an enemy: shooter 4
        // picks an odd number, shooter 5 an even one.
        const int last = static_cast<int>(mShips.size()) - 1, from = random.Range(0, last),
                  to = random.Range(0, last / 2) * 2 + (from + 1) % 2;
        // Happens only with an odd number of ships: of 201 ships the last is 200, but an even
        // shooter can draw 201. The slot stays empty until a later frame.
        if (to > last) continue;
        mShots[i] = FxManager::Inst().CreateFxObject(KINDS[i % std::size(KINDS)],
            mShips[static_cast<size_t>(from)].Place, FxObject::DeathTypeHit | FxObject::TargetShip);
        // Counts an attempt that gave no effect too, so that a failing kind can't make the loop
        // try the whole pool in one frame.
        ++made;
        FxObject* shot = mShots[i].Get();
        if (!shot) continue;
        const Vector2 target = mShips[static_cast<size_t>(to)].Place;
        shot->SetLiveTime(random.Range(1.f, 2.5f));
        shot->SetTarget(target);
        shot->InitPath(target);
    }
}

void BattleCrowd::OnFrame() {
    TimeManager::Update();
    const float dt = TimeManager::GetDt();
    mTime += dt;
    for (Ship& ship : mShips) Move(ship, dt);
    for (Beam& beam : mBeams)
        for (const Ref<GfxShape>& stroke : beam.Strokes) {
            stroke->SetLine(beam.From.Place, beam.To.Place);
            stroke->SetScale(GameFactory::ScaleOfBeams());
            stroke->Update(dt);
        }
    Shoot();
    Gfx::Inst().Render(dt);
}

}  // namespace qd
