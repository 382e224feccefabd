// The names on maps. A name is drawn below its object, or above it if something is in the way. If two names would cover
// each other, the less important one is hidden until there is room.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include <functional>

namespace qd {

class MapLabels;

// A name with a smaller line below it. Its size on the screen doesn't depend on the zoom.
class MapLabel : public Disposable {
public:
    // Which names are shown first where there is little room, from the least to the most important. `CHOSEN` is for the
    // object that the player has selected or points at.
    enum Importance { FLEET, FOE, PLACE, WORLD, OWN, CHOSEN };
    explicit MapLabel(MapLabels& labels);
    void Dispose() override;
    // Placeholders in the texts show values of `context`. The second text may be empty.
    void SetTexts(std::string_view name, std::string_view second, Context* context);
    void SetColors(Color32 name, Color32 second);
    // Cuts names that are longer than `width`; 0 means no limit. The object that the player has selected or points at
    // keeps its whole name, if there is room.
    void SetMaxWidth(float width) { mMaxWidth = width; }
    void SetSign(std::string_view effect);  // a visible effect in front of the name, or "" for none
    void SetImportance(Importance value) { mImportance = value; }
    void SetVisible(bool value) { mIsVisible = value; }
    void SetHasRoom() { mHasRoom = true; }  // call it if the label was placed where nothing covers it
    // `top` is the middle of the label's upper edge. `unit` is the length of an interface unit in the same coordinates.
    // `picture` is the area of the object's picture, if it has one.
    void SetPlace(const Vector2& top, float unit, const Rect& picture = {});
    bool IsSeen() const { return mName.Shown > 0; }
    Rect NameArea() { return mName.Area(); }

private:
    friend class MapLabels;
    struct Line {
        Ref<GfxText> Text;
        float Height, Shown = 0;  // `Shown` is the opacity, from 0 to 1
        bool HasRoom = false, IsBold = false;
        std::string Measured = {};
        float Width = 0;  // the width of `Measured`, in interface units
        Rect Area();
        void Show(float part);
    };
    void Fade(Line& line, float step) const;
    Vector2 SignPlace();
    void ShowSign();
    void PutLines();
    WeakRef<MapLabels> mLabels;
    Line mName, mSecond;
    std::string mSignName;
    FxHandle mSign;
    Importance mImportance = PLACE;
    Vector2 mTop{};
    Rect mPicture;
    float mUnit = 1, mMaxWidth = 0;
    bool mIsVisible = true, mIsAbove = false, mHasRoom = false, mIsTooLong = false;
    // `mRoundsAbove` counts the calls of `MapLabels::FindRoom` since the name moved above its picture. `mRoundsHidden`
    // is the number of calls until a hidden name can appear again.
    int mRoundsAbove = 0, mRoundsHidden = 0;
};

// All names in a view. The view owns and updates it.
class MapLabels : public Disposable {
public:
    void Dispose() override;
    void Update(float dt);
    // false while the camera is far away, so that fleets have no names
    void SetDetails(bool areShown) { mHasDetails = areShown; }
    // the visible part of the map; names outside of it need no room
    void SetSeen(const Rect& area) { mSeen = area; }
    const Rect& Seen() const { return mSeen; }
    // makes all names faint, except for that of the selected object
    void SetQuiet(bool areFaint) { mIsQuiet = areFaint; }
    std::function<void(std::vector<Rect>& areas)> AddCovered;  // adds the areas that the HUD covers; needn't be set
    // Adds the areas of routes, which no name may cover. Needn't be set.
    std::function<void(std::vector<Rect>& areas)> AddRoutes;
    void AddNameAreas(std::vector<Rect>& areas) const;  // adds the areas of the visible names of bases and planets
    // Calls `use` for each line that can be read now, with the area of its letters.
    void ForEachReadable(const std::function<void(std::string_view text, const Rect& letters)>& use);
private:
    friend class MapLabel;
    void FindRoom();
    bool IsFree(const Rect& area) const;
    bool HasRoom(const MapLabel& label, MapLabel::Line& line) const;
    void ChooseSide(MapLabel& label) const;
    bool FindRoomForName(MapLabel& label) const;
    std::vector<MapLabel*> mAll;  // labels leave this list when they are disposed
    std::vector<Rect> mTaken;
    std::vector<const MapLabel*> mPictures;
    Rect mSeen{-1e9f, -1e9f, 2e9f, 2e9f};
    float mWait = 0;
    bool mHasDetails = true, mIsQuiet = false;
};

}  // namespace qd
