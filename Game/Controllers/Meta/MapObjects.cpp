/*
 * Implements the map objects that need little code of their own: stars, comets, base spawners,
 * artifacts and black markets. A `LINES` table ties the code of a line to a handler, which stores
 * what the server sent. Comets and black markets keep a value and a speed in a `LinearValue`, and
 * their `Pos` works out the current place from the clock at each call.
 */
#include "Game/Controllers/Meta/MapObjects.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include <glm/trigonometric.hpp>

namespace qd {

const LineTable<SectorStarController> SectorStarController::LINES{
    // where the star is, and its colour
    {decltype(LINES)::On<&SectorStarController::ResponseOnInstanceStarMoved>("p")},
};
const LineTable<PlanetCometController> PlanetCometController::LINES{
    {decltype(LINES)::On<&PlanetCometController::InitOrbit>("o")},
    {decltype(LINES)::On<&PlanetCometController::InitCurrentAngle>("a")}};
const LineTable<SectorBaseSpawnerController> SectorBaseSpawnerController::LINES{
    {decltype(LINES)::On<&SectorBaseSpawnerController::ResponseOnConstAttr>("ac")}};  // where it is
const LineTable<PlanetArtifactController> PlanetArtifactController::LINES{
    {decltype(LINES)::On<&PlanetArtifactController::ResponseOnVarAttr>("av")}};  // how long the artifact stays

// ---- Stars ----

static bool IsCollapsing(const Context& star) {
    // Matches by prefix, so a type with a longer name that begins like this also counts as
    // collapsing.
    return star.GetValueOrElse("type.type", "").starts_with("SolarMiningStar");
}

void SectorStarController::Init() {
    MetaObjectController::Init();
    if (IsCollapsing(Node())) return Node().SetItem("starTitle", "[/s.collapsing_star_title]");
    const bool hasName = !Node().GetValueOrElse("type.name", "").empty();  // some servers send no name
    Node().SetItem("starTitle", hasName ? "[type.name]" : "[/s.generic_star_title]");
}

void SectorStarController::ResponseOnInstanceStarMoved(LineSubject, int x, int y, Text colour) {
    mColour = ColorUtils::HexToVec3(colour);
    SetPos({x, y});
    mStarPositioned = true;
}

std::string_view SectorStarController::GetCurrentContextMenuState() const {
    if (IsCollapsing(Node())) return "collapsing";
    const std::string type = Node().GetValueOrElse("type.type", "");
    if (type == "Star01") return "yellow";
    return type == "Star02" ? "blue" : "normal";
}

// ---- Comets ----

void PlanetCometController::InitOrbit(
    LineSubject, float x, float y, float rotation, float semiMajorAxis, float eccentricity, float degreesPerHour) {
    // At 1 or more, the formula in `EvaluatePosition` no longer describes a closed curve, and its
    // divisor could become 0. The check comes first, so a bad line leaves the old orbit as it was.
    if (eccentricity < 0 || eccentricity >= 1) throw BadLine("no ellipse is like that");
    mFocus = {x, y};
    mRotation = rotation;
    mSemiMajorAxis = semiMajorAxis;
    mEccentricity = eccentricity;
    // Converts degrees per hour to radians per second: 360 degrees per hour is 6.283 / 3600, or
    // about 0.00175.
    mAngle.SetSpeed(glm::radians(static_cast<double>(degreesPerHour)) / 3600, TimeManager::GetTimeSeconds());
    RegisterForUpdate();
}

void PlanetCometController::InitCurrentAngle(LineSubject, float degrees) {
    mAngle.Set(glm::radians(static_cast<double>(degrees)), TimeManager::GetTimeSeconds());
}

double PlanetCometController::Angle() const { return mAngle.At(TimeManager::GetTimeSeconds()); }

Vector2 PlanetCometController::Pos() const { return EvaluatePosition(Angle()); }

// Uses the polar form of an ellipse around its focus. With a semi-major axis of 100 and an
// eccentricity of 0.5, the distance is 75 / 1.5 = 50 at angle 0, the nearest point, and 75 / 0.5 =
// 150 at half a turn.
Vector2 PlanetCometController::EvaluatePosition(double angle) const {
    const double distance = mSemiMajorAxis * (1 - mEccentricity * mEccentricity)
        / (1 + mEccentricity * std::cos(angle));
    // The rotation changes only the direction and not the distance, which turns the whole ellipse
    // around the focus.
    return mFocus + Vector2(std::cos(angle + mRotation) * distance, std::sin(angle + mRotation) * distance);
}

// ---- Spawners, artifacts and black markets ----

void SectorBaseSpawnerController::ResponseOnConstAttr(LineSubject, std::optional<int> x, std::optional<int> y) {
    // A line with just one of the two coordinates doesn't move the object.
    if (x && y) SetPos({*x, *y});
}

void PlanetArtifactController::Init() {
    MetaObjectController::Init();
    Node().SetItem("timer.rem", -1.f);
}

Vector2 PlanetBlackMarketController::Pos() const {
    // Only x changes with time; y is the one last given to the base class. The geometry wraps the
    // result, because x keeps growing or shrinking as long as the speed isn't 0.
    return mGeometry.Wrapped({mX.At(TimeManager::GetTimeSeconds()), MetaMarketController::Pos().y});
}

void PlanetBlackMarketController::SetPos(Vector2 pos) {
    // x is stored together with the current time, so the movement goes on from the new place.
    mX.Set(pos.x, TimeManager::GetTimeSeconds());
    MetaMarketController::SetPos(pos);
}

void PlanetBlackMarketController::OnBlackMarketInit(
    LineSubject subject, int x, int y, int speed, float remaining, float start) {
    // The geometry and the speed are set before the base class runs, so that a call to `Pos` from
    // there already finds them.
    mGeometry = Controller()->Geometry();
    mX.SetSpeed(speed, TimeManager::GetTimeSeconds());
    MetaMarketController::OnBlackMarketInit(subject, x, y, speed, remaining, start);
    RegisterForUpdate();
}

}  // namespace qd
