#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/BattleStatePool.h"
#include "QDProto/GameService.h"
#include "Tests/QDProto/AnyMessage.h"
#include "Tests/Support/Allocations.h"
#include <Battle.pb.h>
#include <BattleCommands.pb.h>
#include <Gateway.pb.h>
#include <gtest/gtest.h>

namespace qd {

namespace pb = google::protobuf;

static const wire::MessageType& TypeNamed(std::string_view name) {
    for (auto get : wire::MessageType::KnownTypes())
        if (get().Name == name) return get();
    throw std::runtime_error("no message is called " + std::string(name));
}

// Returns a message of the same type from the public library, or null for an enumeration.
static std::unique_ptr<pb::Message> TheirMessage(const wire::MessageType& type) {
    game::combat::comms::client::Command::descriptor();  // loads the file's description into the library
    com::zelmora::net::proto::Action::descriptor();
    std::string name(type.Name);
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    name = (name.starts_with("proto.") ? "com.zelmora.net." : "game.combat.") + name;
    const pb::Descriptor* descriptor = pb::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    return std::unique_ptr<pb::Message>(
        descriptor ? pb::MessageFactory::generated_factory()->GetPrototype(descriptor)->New() : nullptr);
}

// ---- Comparison with a public library ----

static void FillAtRandom(pb::Message& message, Random& random, int depth) {
    static const uint64_t NUMBERS[] = {0, 1, 127, 128, 300, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 1ull << 40, ~0ull};
    static const char* const TEXTS[] = {
        "", "a", "XX_1", "COMPONENT_OF_SOME_LENGTH", "\xC3\xA9t\xC3\xA9", "\xE2\x82\xAC and \xF0\x9F\x9A\x80"};
    const pb::Reflection& access = *message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const pb::FieldDescriptor* field = message.GetDescriptor()->field(i);
        const int most = field->is_repeated() ? 4 : 2;
        int count = field->is_required() ? 1 : random.Range(0, most);
        if (field->message_type() && depth == 0) count = 0;
        for (; count; --count) {
            const uint64_t number = NUMBERS[random.Next() % std::size(NUMBERS)];
            const std::string text = TEXTS[random.Next() % std::size(TEXTS)];
            const auto set = [&](auto one, auto add, auto value) {
                field->is_repeated() ? (access.*add)(&message, field, value) : (access.*one)(&message, field, value);
            };
            using R = pb::Reflection;
            switch (field->cpp_type()) {
                case pb::FieldDescriptor::CPPTYPE_INT32:
                    set(&R::SetInt32, &R::AddInt32, static_cast<int32_t>(number));
                    break;
                case pb::FieldDescriptor::CPPTYPE_UINT32:
                    set(&R::SetUInt32, &R::AddUInt32, static_cast<uint32_t>(number));
                    break;
                case pb::FieldDescriptor::CPPTYPE_INT64:
                    set(&R::SetInt64, &R::AddInt64, static_cast<int64_t>(number));
                    break;
                case pb::FieldDescriptor::CPPTYPE_UINT64: set(&R::SetUInt64, &R::AddUInt64, number); break;
                case pb::FieldDescriptor::CPPTYPE_BOOL: set(&R::SetBool, &R::AddBool, number % 2 == 1); break;
                case pb::FieldDescriptor::CPPTYPE_FLOAT:
                    set(&R::SetFloat, &R::AddFloat, random.Range(-1e6f, 1e6f));
                    break;
                case pb::FieldDescriptor::CPPTYPE_STRING: set(&R::SetString, &R::AddString, text); break;
                case pb::FieldDescriptor::CPPTYPE_ENUM:
                    set(&R::SetEnum, &R::AddEnum,
                        field->enum_type()->value(random.Range(0, field->enum_type()->value_count())));
                    break;
                default: {
                    pb::Message* inner = field->is_repeated() ? access.AddMessage(&message, field)
                                                              : access.MutableMessage(&message, field);
                    FillAtRandom(*inner, random, depth - 1);
                }
            }
        }
    }
}

TEST(Codec, AgreesWithTheReferenceLibrary) {
    Random random(23);
    int types = 0;
    for (auto get : wire::MessageType::KnownTypes()) {
        const auto theirs = TheirMessage(get());
        if (!theirs) continue;
        ++types;
        SCOPED_TRACE(get().Name);
        ASSERT_EQ(static_cast<int>(get().Fields.size()), theirs->GetDescriptor()->field_count());
        for (size_t i = 0; i < get().Fields.size(); ++i) {
            const pb::FieldDescriptor* field = theirs->GetDescriptor()->FindFieldByNumber(
                static_cast<int>(get().Fields[i].Number));
            ASSERT_TRUE(field && field->name() == get().Fields[i].Name) << get().Fields[i].Name;
        }
        AnyMessage ours(get());  // the same object for all rounds, as in the client
        for (int round = 0; round < 40; ++round) {
            theirs->Clear();
            FillAtRandom(*theirs, random, round % 5);
            const std::string bytes = theirs->SerializeAsString();
            std::string again, problem;
            ASSERT_TRUE(ours.Read(bytes, &problem)) << problem << "\n" << theirs->DebugString();
            ASSERT_TRUE(ours.Write(again));
            ASSERT_EQ(bytes, again) << theirs->DebugString() << ours.Text();
        }
    }
    EXPECT_EQ(types, 110);
}

// ---- Bytes written by hand ----

static std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

static std::string ToHex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes)
        hex.append(hex.empty() ? "" : " ").append({"0123456789ABCDEF"[byte / 16], "0123456789ABCDEF"[byte % 16]});
    return hex;
}

enum Library { SAME, DIFFERS };  // whether the public library reads the same from these bytes

TEST(Codec, ReadsUnusualEncodings) {
    const struct {
        const char* Name;
        const char* Type;
        const char* Bytes;
        const char* Text;
        const char* Written = nullptr;  // null if the same bytes are written again
        Library Theirs = SAME;
    } CASES[] = {
        // clang-format off
        {"a negative number", "comms::client::PrimaryTarget", "08 FF FF FF FF FF FF FF FF FF 01", "{target=-1}"},
        {"short negative numbers", "comms::Coord", "08 05 10 04", "{x=-3, y=2}"},
        {"the same, optional", "comms::ModuleDesc", "10 01 18 04", "{x=-1, y=2}"},
        {"an empty message inside", "comms::client::Command", "3A 00", "{leaveBattle={}}"},
        {"a field number of two bytes", "comms::client::Command", "B2 04 04 12 02 08 03", "{tutorial={resumeScript={id=3}}}"},
        // clang-format on
        {"a move", "comms::client::Command", "12 10 10 07 1A 0C 18 00 25 00 00 C0 3F 2D 00 00 00 C0 80 01 00 88 01 00",
            "{unitCommands={unit=7, move={strafe=False, x=1.5, y=-2}}, syncSpeed=False, syncRotSpeed=False}"},
        {"a cleared target", "comms::client::Command",
            "12 0F 10 0C 42 0B 08 FF FF FF FF FF FF FF FF FF 01 80 01 00 88 01 00",
            "{unitCommands={unit=12, primaryTarget={target=-1}}, syncSpeed=False, syncRotSpeed=False}"},
        {"an answer to a test packet", "comms::client::Command", "92 01 03 08 B0 09",
            "{udpResponse={testpacket=1200}}"},
        {"a datagram", "comms::client::UDPClientMessage", "0A 06 08 05 12 02 62 31",
            "{connect={userId=5, battleId=\"b1\"}}"},
        {"a battle state", "comms::BattleState", "08 64 C0 01 88 27", "{time=100, serverTime=5000}"},
        {"an entity that was hit", "comms::CombatEntityState", "08 07 15 00 00 00 3F 40 01",
            "{serverInd=7, health=0.5, hit=HIT_BY_PROJECTILE}"},
        // clang-format off
        {"a number of 64 bits", "comms::FleetDesc", "90 02 80 80 80 80 10", "{commanderXPStart=4294967296}"},
        {"the gateway's ping", "proto::Action", "08 01 10 05", "{handler=GATEWAY, actionId=5}"},
        {"empty text", "proto::OBBaseMessage", "0A 00", "{msg=\"\"}"},
        {"an enumeration by itself", "proto::OBActions", "08 0F", "{value=OB_LOG_GENERIC_EVENT}"},
        {"numbers that have to be there", "comms::CombatState", "", "{deltaTime=0, playerId=0}", "0D 00 00 00 00 10 00", DIFFERS},
        {"one of two that have to be there", "comms::Vec2", "15 00 00 80 3F", "{x=0, y=1}", "0D 00 00 00 00 15 00 00 80 3F", DIFFERS},
        // clang-format on

        {"a number twice", "comms::client::Attack", "08 01 08 02", "{target=2}", "08 02"},
        {"a message twice", "proto::OBCombatMessage", "0A 02 08 01 0A 00", "{ping={tm=1}}", "0A 02 08 01"},
        {"two halves of a message", "comms::CombatEntityState", "8A 03 02 08 01 08 07 8A 03 05 15 00 00 80 3F",
            "{serverInd=7, phaseScreen={active=True, health=1}}", "08 07 8A 03 07 08 01 15 00 00 80 3F"},
        {"bytes twice", "comms::UDPhandshake", "22 01 61 22 02 62 63", "{dummystring=3 bytes}", "22 03 61 62 63",
            DIFFERS},
        {"list items apart", "comms::ShipState", "4A 00 4A 00 28 01 4A 00",
            "{movement=MOVING, bounds={}, bounds={}, bounds={}}", "28 01 4A 00 4A 00 4A 00"},
        {"numbers in one piece and by themselves", "comms::BeamState", "8A 01 03 01 02 03 88 01 04 88 01 05",
            "{targetIds=1, targetIds=2, targetIds=3, targetIds=4, targetIds=5}",
            "88 01 01 88 01 02 88 01 03 88 01 04 88 01 05"},
        {"unknown fields go last", "comms::client::Attack", "48 05 1D 01 02 03 04 08 01 12 01 61", "{target=1}",
            "08 01 48 05 1D 01 02 03 04 12 01 61"},
        {"an unknown group", "comms::client::Attack", "13 08 01 1B 1C 14 08 01", "{target=1}",
            "08 01 13 08 01 1B 1C 14"},
        {"needlessly long numbers", "comms::client::Attack", "88 00 81 00 50 82 80 00", "{target=1}", "08 01 50 02"},
        {"numbers of fixed size", "comms::BarrierConnection",
            "0D FF FF FF FF 11 02 00 00 00 00 00 00 00 1D 01 00 00 00",
            "{emitterIndex1=-1, emitterIndex2=2, isDisabled=True}", "08 FF FF FF FF FF FF FF FF FF 01 10 02 18 01",
            DIFFERS},
        {"a real number of twice the size", "comms::MapMarker", "11 00 00 00 00 00 00 F8 3F", "{x=1.5}",
            "15 00 00 C0 3F", DIFFERS},
        {"a message as a group", "comms::client::Command", "0B 08 05 0C", "{connect={userId=5}}", "0A 02 08 05",
            DIFFERS},
    };

    for (const auto& row : CASES) {
        SCOPED_TRACE(row.Name);
        const wire::MessageType& type = TypeNamed(row.Type);
        const std::string bytes = FromHex(row.Bytes);
        AnyMessage message(type);
        std::string written, problem;
        EXPECT_TRUE(message.Read(bytes, &problem)) << problem;
        EXPECT_EQ(message.Text(), row.Text);
        ASSERT_TRUE(message.Write(written));
        EXPECT_EQ(ToHex(written), row.Written ? row.Written : row.Bytes);
        const auto theirs = TheirMessage(type);
        const bool isSame = !theirs
            || (theirs->ParsePartialFromString(bytes) && theirs->SerializePartialAsString() == written);
        EXPECT_EQ(isSame, row.Theirs == SAME) << ToHex(theirs->SerializePartialAsString());
    }
}

TEST(Codec, RefusesBadBytes) {
    std::string groups, ships;
    for (int i = 0; i < 40; ++i) groups += " 13";
    for (int i = 0; i < 50000; ++i) ships += " 0A 00";

    const struct {
        const char* Name;
        const char* Type;
        std::string Bytes;
        const char* Problem;
        Library Theirs = SAME;
    } CASES[] = {
        {"a bool of 2", "comms::client::Command", "80 01 02", ".syncSpeed: 2 is no value of this field", DIFFERS},
        {"an unlisted value, deep inside", "comms::PlayerState", "12 04 0A 02 28 06",
            ".fleetstate.shipstates.movement: 6 is no value of this field", DIFFERS},
        {"a gap between listed values", "proto::UserInfo", "40 09", ".authPlatform: 9 is no value of this field",
            DIFFERS},
        {"a negative value", "comms::ComponentState", "18 FF FF FF FF FF FF FF FF FF 01",
            ".fire: -1 is no value of this field", DIFFERS},
        {"an error code", "proto::ErrorResponse", "08 9B 11", ".errorCode: 2203 is no value of this field", DIFFERS},
        {"a fixed number too large", "comms::client::GroupIndex", "09 00 00 00 00 01 00 00 00",
            ".index: 4294967296 is no value of this field", DIFFERS},
        {"more than 64 bits", "comms::FleetDesc", "90 02 FF FF FF FF FF FF FF FF FF 02",
            ".commanderXPStart: a number has more than 64 bits", DIFFERS},
        // clang-format off
        {"a real number too large", "comms::MapMarker", "11 00 00 00 00 00 00 F0 7E", ".x: the number is too large", DIFFERS},
        {"text for a number", "comms::client::Attack", "0A 01 61", ".target: a value of this field can't come in this form", DIFFERS},
        {"field 0", "comms::client::Attack", "00 01", ": no field has this number"},
        {"a number that doesn't end", "comms::client::Attack", "08 80", ".target: the bytes end inside a number"},
        {"half a real number", "comms::MapMarker", "15 00 00", ".x: the bytes end inside a number"},
        {"a length past the end", "comms::PlayerState", "12 04 0A 05 10 01", ".fleetstate.shipstates: a length reaches past the end"},
        {"an end without a group", "comms::client::Attack", "14", ": a group ends that didn't begin"},
        {"a group without an end", "comms::client::Command", "0B 08 05", ".connect: a group doesn't end"},
        {"groups without end", "comms::client::Attack", groups.substr(1), ": messages are nested too deep"},
        {"two bytes a ship", "comms::FleetState", ships.substr(1), ".shipstates: it has too many parts", DIFFERS},
        // clang-format on
    };

    for (const auto& row : CASES) {
        SCOPED_TRACE(row.Name);
        const wire::MessageType& type = TypeNamed(row.Type);
        const std::string bytes = FromHex(row.Bytes);
        AnyMessage message(type);
        std::string problem;
        EXPECT_FALSE(message.Read(bytes, &problem));
        EXPECT_EQ(problem, std::string(row.Type) + row.Problem);
        EXPECT_EQ(TheirMessage(type)->ParsePartialFromString(bytes), row.Theirs == DIFFERS);
    }
}

TEST(Codec, AcceptsShortenedNumbersAndTexts) {
    std::string problem;
    comms::client::Attack attack;
    EXPECT_TRUE(Decode(FromHex("08 FF FF FF FF 0F"), attack, &problem)) << problem;
    EXPECT_EQ(attack.target, -1);
    proto::OBBaseMessage message;
    EXPECT_TRUE(Decode(FromHex("0A 03 61 C3 28"), message, &problem)) << problem;
    EXPECT_EQ(message.msg, "a\uFFFD(");
}

// ---- Fields of a message ----

TEST(Message, KnowsWhichFieldsAreSpecified) {
    proto::OBServerBroadcastMessage broadcast;
    EXPECT_EQ(broadcast.type, proto::OBServerBroadcastMessageType::BLOCK_NEW_PLAYER_CONNECTIONS);
    EXPECT_FALSE(broadcast.type.Specified());
    broadcast.type.SetSpecified(true);
    broadcast.scheduledDateTime.SetSpecified(true);
    EXPECT_EQ(ToText(broadcast), "{type=BLOCK_NEW_PLAYER_CONNECTIONS, scheduledDateTime=\"\"}");
    broadcast.type.SetSpecified(false);
    EXPECT_EQ(ToText(broadcast), "{scheduledDateTime=\"\"}");

    comms::UDPhandshake handshake;
    handshake.dummystring.SetSpecified(true);  // this field needs no bytes
    EXPECT_EQ(ToText(handshake), "{}");

    // After a message was cleared, its old values mustn't return.
    comms::PlayerState player;
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(!player.fleetstate && player.fleetstate->shipstates.empty() && player.playerName == ""
            && player.userid == 0);
        comms::ShipState& ship = player.fleetstate.Make().shipstates.Add();
        EXPECT_EQ(ToText(ship), "{}");
        ship.entity.Make().typeId = "HULL";
        ship.entity.Make().aggroGroups.Add(3);
        ship.tag = "";
        player.playerName = "Tester";
        player.userid = 5;
        comms::PlayerState copy;
        copy.side = 1;
        copy = comms::PlayerState(player);
        copy.vipRank = player.playerName;
        copy.userid = player.side;                          // copies a number
        copy.playerName = comms::PlayerState().playerName;  // copies a field that isn't set
        player.Clear();
        EXPECT_EQ(ToText(copy),
            "{userid=0, fleetstate={shipstates={entity={typeId=\"HULL\", aggroGroups=3}, tag=\"\"}}, vipRank=\"Tester\"}");
    }
}

TEST(Message, CopyToReturnsWhetherTheValueHasChanged) {
    comms::CombatEntityState state;
    float health = 1;
    std::string type = "OLD";
    EXPECT_FALSE(state.health.CopyTo(health) || state.typeId.CopyTo(type));
    state.health = 1;
    state.typeId = "NEW";
    EXPECT_FALSE(state.health.CopyTo(health));
    EXPECT_TRUE(state.typeId.CopyTo(type));
    state.health = 0.5f;
    EXPECT_TRUE(state.health.CopyTo(health));
    EXPECT_EQ(health, 0.5f);
    EXPECT_EQ(type, "NEW");
}

TEST(Message, InvalidValuesCannotBeEncoded) {
    std::string bytes = "before", problem;
    comms::ShipState ship;
    ship.movement = static_cast<comms::ShipState::MovementStatus>(6);
    EXPECT_FALSE(Encode(ship, bytes, &problem));
    EXPECT_EQ(problem, "comms::ShipState: movement has a value that can't be written");
    ship.movement = comms::ShipState::MovementStatus::WARPING;
    ship.tag = "\xC3(";
    EXPECT_FALSE(EncodeDelimited(ship, bytes, &problem));
    EXPECT_EQ(bytes, "before");
}

TEST(Message, IsDecodedFromStreamsAndDatagrams) {
    comms::PingPong ping;
    ping.id = 300;
    std::string bytes, packed, problem;
    ASSERT_TRUE(EncodeDelimited(ping, bytes));
    FrameReader stream(BATTLE_LIMITS);
    stream.Add("\1\x80" + bytes + "\x80");  // a broken message comes first, and the beginning of another one last
    EXPECT_EQ(DecodeDelimited(stream, Packing::PLAIN, ping, &problem), FrameResult::DROPPED);
    EXPECT_EQ(problem, "comms::PingPong: the bytes end inside a number");
    EXPECT_EQ(DecodeDelimited(stream, Packing::PLAIN, ping), FrameResult::MESSAGE);
    EXPECT_EQ(ping.id, 300u);
    EXPECT_EQ(DecodeDelimited(stream, Packing::PLAIN, ping), FrameResult::INCOMPLETE);

    Pack(bytes.substr(1), packed);
    EXPECT_TRUE(DecodeMessage(bytes.substr(1), Packing::PLAIN, BATTLE_LIMITS, ping) && ping.id == 300u);
    EXPECT_TRUE(DecodeMessage(packed, Packing::FLAGGED, BATTLE_LIMITS, ping) && ping.id == 300u);
    EXPECT_FALSE(DecodeMessage("\1 no zlib", Packing::FLAGGED, BATTLE_LIMITS, ping, &problem) || ping.id.Specified());
    EXPECT_EQ(problem, "it can't be unpacked");
}

TEST(Message, KeepsSecretsOutOfLogs) {
    proto::UserInfo user;
    user.authType = "guest";
    user.authData = "SECRET";
    user.trackingIds = "SECRET";
    proto::AuthenticationResponse answer;
    answer.code = "LOGIN_SUCCESS_GUEST|SECRET";
    answer.sessionId = "SECRET";
    proto::OBFrameworkApiMessage call;
    call.endpointId = "put_accountlink";
    call.params.Add("SECRET");
    call.data = "SECRET";
    proto::OBFrameworkApiResponse reply;
    reply.data = "SECRET";
    proto::OBLogGenericEventMessage event;
    event.data = "SECRET";
    proto::OBBaseMessage line;
    line.msg = "delacc SECRET";
    proto::Action action;
    ASSERT_TRUE(Encode(line, action.payload.Make()));
    EXPECT_EQ(
        ToText(user) + ToText(answer) + ToText(call) + ToText(reply) + ToText(event) + ToText(line) + ToText(action),
        "{authType=\"guest\", authData=\"...\", trackingIds=\"...\"}{code=\"LOGIN_SUCCESS_GUEST...\", sessionId=\"...\"}"
        "{endpointId=\"put_accountlink\", params=\"...\", data=\"...\"}{data=\"...\"}{data=\"...\"}{msg=\"delacc...\"}{payload=15 bytes}");
}

TEST(BattleStatePool, ReusesReleasedStates) {
    BattleStatePool pool;
    std::vector<Ref<const comms::BattleState>> held;
    const auto receive = [&](uint32_t time) {
        Ref<comms::BattleState> state = pool.Take();
        ASSERT_FALSE(state->time.Specified());
        state->time = time;
        state->playerstates.Add().userid = 7;
        held.push_back(state);
    };
    for (uint32_t time = 0; time < 5; ++time) receive(time);
    held.erase(held.begin() + 1, held.end());  // keeps one message, while all others are released
    const size_t before = CountAllocations();
    for (uint32_t time = 5; time < 100; ++time) {
        receive(time);
        if (held.size() == 4) held.erase(held.begin() + 1);
    }
    EXPECT_EQ(CountAllocations(), before);
    EXPECT_EQ(ToText(*held[0]), "{time=0, playerstates={userid=7}}");
}

}  // namespace qd
