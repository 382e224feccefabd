/*
 * Checks which status icons and commands ships and buildings report for the effects in the
 * server's states. SeenIcons listens to the StatusModifiers of one object and turns each event
 * into a short text, which Take returns and clears. The tests create the object with a first state
 * and a frame, attach the listener, send the effect and compare the texts. A listener hears
 * nothing from before it was attached, so that order decides what a test sees.
 */
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {

class SeenIcons : public ZelObject {
public:
    explicit SeenIcons(StatusModifiers& icons) {
        icons.OnStatusModifiersUpdate.Add<&SeenIcons::ResponseOnUpdate>(this);
        icons.OnProcessStatusCommand.Add<&SeenIcons::ResponseOnCommand>(this);
    }

    std::string Take() { return std::exchange(mText, {}); }
private:
    // An icon at exactly 1 gets no remark and one at exactly 0 is gone. Other values count as
    // running, so the expected texts don't depend on the exact time left.
    void ResponseOnUpdate(std::string_view name, float part) {
        mText += name;
        if (part == 0) mText += " gone";
        else if (part != 1) mText += " runs";
        mText += "; ";
    }

    void ResponseOnCommand(std::string_view name, const StatusModifiers::Parameters& command) {
        mText += std::string(name) + ":";
        for (const std::string& text : command) mText += " " + text;
        mText += "; ";
    }

    std::string mText;
};

struct CombatStatusTest : BattleTest {
    using Change = void (*)(comms::CombatEntityState& entity);

    // Without a value the field stays unset, which gives the plain name E, while a value of 3
    // gives E_3.
    static void Icon(comms::CombatEntityState& entity, const char* name, std::optional<uint32_t> value = {}) {
        comms::EffectMessage& icon = entity.effectIcons.Add();
        icon.iconId = name;
        if (value) icon.value = *value;
    }

    // The id 7 becomes part of the icon's name. The text of command 0 shows the interval and
    // damage type, that of commands 2 and 10 the interval ratio and number of ticks.
    static void Stack(comms::CombatEntityState& entity, uint32_t command) {
        comms::DotStack& stack = entity.dotStacks.Add();
        stack.id = "7", stack.command = command, stack.interval = 1, stack.damageType = "pyro",
        stack.intervalRatio = 0.5f, stack.numTicks = 3;
    }
};

// For each row, what a ship and a building must show after this state.
TEST_F(CombatStatusTest, ShipsAndBuildingsShowTheirEffects) {
    // Ships and buildings differ in three rows. A grade of 25 becomes E_10 on a ship but E_MODULE
    // on a building, and only the enraged ship's icon runs. If damage continues whose beginning
    // wasn't seen, the ship first reports a beginning, while the building reports just the
    // continuation.
    const struct {
        const char* Name;
        Change Tell;
        const char *Ship, *Building;
    } ROWS[] = {
        // clang-format off
        {"a buff", [](auto& entity) { entity.buffs.Add().iconId = "B", entity.buffs[0].on = true; }, "B; ", "B; "},
        {"an effect", [](auto& entity) { Icon(entity, "E"); }, "E; ", "E; "},
        {"an effect with a grade", [](auto& entity) { Icon(entity, "E", 3); }, "E_3; ", "E_3; "},
        {"an effect with a very high grade", [](auto& entity) { Icon(entity, "E", 25); }, "E_10; ", "E_MODULE; "},
        {"an effect of an enraged ship", [](auto& entity) { entity.isEnraged = true, Icon(entity, "R", 6); }, "R runs; ", "R_6; "},
        {"an effect without a name", [](auto& entity) { Icon(entity, ""); }, "", ""},
        {"an effect that jams weapons", [](auto& entity) { entity.isWeaponJamming = true, Icon(entity, "J"); }, "J; ", "J; "},
        {"repeated damage begins", [](auto& entity) { Stack(entity, 0); }, "DEBUFF_DOT_7; DEBUFF_DOT_7: 0 1 pyro; ", "DEBUFF_DOT_7; DEBUFF_DOT_7: 0 1 pyro; "},
        // clang-format on
        {"repeated damage continues", [](auto& entity) { Stack(entity, 2); },
            "DEBUFF_DOT_7; DEBUFF_DOT_7: 0 1 pyro; DEBUFF_DOT_7: 2 0.5 False 3; ", "DEBUFF_DOT_7: 2 0.5 False 3; "},
        {"repeated damage is sent again", [](auto& entity) { Stack(entity, 10); },
            "DEBUFF_DOT_7; DEBUFF_DOT_7: 0 1 pyro; DEBUFF_DOT_7: 10 0.5 False 3; ",
            "DEBUFF_DOT_7; DEBUFF_DOT_7: 0 1 pyro; DEBUFF_DOT_7: 10 0.5 False 3; "},
    };

    Context::Root().SetItem("objects.Tower.tag", "Module");
    uint32_t index = 10, time = 200;
    Tell(time, true);
    Frame(0.016f);
    for (const auto& row : ROWS) {
        comms::BattleState& state = Tell(time += 200);
        // Each row has its own ship and building, such as 11 and 1011 for the first, so no effect
        // is left over from the row before.
        NewShip(state, PLAYER, ++index);
        comms::CombatEntityState& building = Player(state, FOE).basestate.Make().modulestates.Add().entity.Make();
        building.serverInd = index + 1000, building.typeId = "Tower";
        Frame(0.2f);
        const Ref<SeenIcons> ship = New<SeenIcons>(Find(index)->Status),
                             module = New<SeenIcons>(
                                 Battle->FindByServerIndex<CombatModuleController>(index + 1000)->Status);
        comms::BattleState& next = Tell(time += 200);
        row.Tell(Ship(next, PLAYER, index).entity.Make());
        comms::CombatEntityState& told = Player(next, FOE).basestate.Make().modulestates.Add().entity.Make();
        told.serverInd = index + 1000;
        row.Tell(told);
        Frame(0.2f);
        EXPECT_EQ(module->Take(), row.Building) << row.Name;
        // Stops at the first text. A row that shows nothing, like the effect without a name, goes
        // through all four states before the empty text is accepted.
        std::string seen;
        // A ship shows the change slightly later than a building.
        for (int i = 0; i < 4 && seen.empty(); ++i) Tell(time += 200), Frame(0.2f), seen = ship->Take();
        EXPECT_EQ(seen, row.Ship) << row.Name;
    }
}

TEST_F(CombatStatusTest, AShipUnderMindControlCountsAsAnEnemy) {
    NewShip(Tell(200, true), PLAYER, 3);
    Frame(0.2f);
    const Ref<SeenIcons> icons = New<SeenIcons>(Find(3)->Status);
    EXPECT_EQ(Find(3)->Status.EntityType(), CombatEntityType::Player);
    comms::CombatEntityState& taken = Ship(Tell(400), PLAYER, 3).entity.Make();
    taken.isInMindControlEffect = true;
    Icon(taken, "MIND_CONTROL", 8);
    // The later states don't mention mind control, so the ship must keep it until a state says
    // false.
    for (uint32_t time = 600; time <= 1200; time += 200) Tell(time), Frame(0.2f);
    EXPECT_NE(icons->Take().find("MIND_CONTROL_ENEMY runs; "), std::string::npos);
    EXPECT_EQ(Find(3)->Status.EntityType(), CombatEntityType::Enemy);
    Ship(Tell(1400), PLAYER, 3).entity.Make().isInMindControlEffect = false;
    for (uint32_t time = 1600; time <= 2200; time += 200) Tell(time), Frame(0.2f);
    // The end of the icon must be the last report, so that it isn't shown again after control has
    // returned.
    EXPECT_TRUE(icons->Take().ends_with("MIND_CONTROL_ENEMY gone; "));
    EXPECT_EQ(Find(3)->Status.EntityType(), CombatEntityType::Player);
}

TEST_F(CombatStatusTest, LateShipsShowTheEffectsOfTheirFleet) {
    constexpr int ALLY = 1002;
    // Each effect has an icon with its own name, so the text tells whose modifier reached a ship.
    for (const auto& [user, icon] : {std::pair{FOE, "Foe"}, {PLAYER, "Own"}, {ALLY, "Ally"}})
        Context::Root().SetItem(std::string("objects.") + icon + ".effectIcon", std::string(icon));
    comms::BattleState& state = Tell(200, true);
    state.battleTime = 60000;  // the battle has begun
    uint32_t index = 0;
    for (const auto& [user, icon] : {std::pair{FOE, "Foe"}, {PLAYER, "Own"}, {ALLY, "Ally"}}) {
        comms::CombatModifier& modifier = Player(state, user).modifiers.Add();
        modifier.type = icon, modifier.time = 10000;
        NewShip(state, user, ++index);
    }
    Frame(0.016f);
    std::string seen;
    for (uint32_t ship = 1; ship <= index; ++ship) {
        // The listener is attached after the ship's first frame and lives for one round. It still
        // hears the effect, because a running icon is reported again in the next update.
        const auto icons = New<SeenIcons>(Find(ship)->Status);
        Frame(0.016f);
        seen += icons->Take();
    }
    EXPECT_EQ(seen, "Foe runs; Own runs; Ally runs; ");
}

}  // namespace qd
