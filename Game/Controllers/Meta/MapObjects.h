// Small classes for objects on maps. To add a new kind of object, copy the class for the star.
#pragma once
#include "Game/Controllers/Meta/LinearValue.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Utils/MapGeometry.h"

namespace qd {

// The star of a sector.
class SectorStarController : public MetaObjectController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    Text GetCurrentContextMenuState() const override;
    bool StarPositioned() const { return mStarPositioned; }
    const Vector3& Color() const { return mColour; }
private:
    static const LineTable<SectorStarController> LINES;
    void ResponseOnInstanceStarMoved(LineSubject, int x, int y, Text colour);
    Vector3 mColour{};
    bool mStarPositioned = false;
};

// A comet. It flies on an ellipse, with its sun in one of the two focuses.
class PlanetCometController : public MetaObjectController {
public:
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    Vector2 Pos() const override;
    bool IsMoving() const override { return mAngle.Speed() != 0; }
    double Angle() const;  // radians, as seen from the sun
    Vector2 EvaluatePosition(double angle) const;
private:
    static const LineTable<PlanetCometController> LINES;
    void InitOrbit(
        LineSubject, float x, float y, float rotation, float semiMajorAxis, float eccentricity, float degreesPerHour);
    void InitCurrentAngle(LineSubject, float degrees);
    Vector2 mFocus{};
    double mRotation = 0, mSemiMajorAxis = 0, mEccentricity = 0;
    LinearValue mAngle;
};

// A place where bases of new players appear.
class SectorBaseSpawnerController : public MetaObjectController {
public:
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
private:
    static const LineTable<SectorBaseSpawnerController> LINES;
    void ResponseOnConstAttr(LineSubject, std::optional<int> x, std::optional<int> y);
};

// An artifact, which leaves the map after some time.
class PlanetArtifactController : public MetaObjectController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
private:
    static const LineTable<PlanetArtifactController> LINES;
    void ResponseOnVarAttr(LineSubject, std::optional<float> time) {
        if (!time) return;
        SetTimer(*time / 1000);
        TriggerContextMenuStateChange();
    }
};

// A market that circles its planet.
class PlanetBlackMarketController : public MetaMarketController {
public:
    Vector2 Pos() const override;
    void SetPos(Vector2 pos) override;
    bool IsMoving() const override { return mX.Speed() != 0; }
protected:
    void OnBlackMarketInit(LineSubject, int x, int y, int speed, float remaining, float start) override;
private:
    MapGeometry mGeometry;
    LinearValue mX;
};

}  // namespace qd
