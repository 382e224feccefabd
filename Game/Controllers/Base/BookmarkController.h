#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Core/SessionValue.h"
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"

namespace qd {

// A bookmark, for a place or for a kind of fleets.
class BaseBookmarkController : public BaseObjectController {
public:
    std::string GetContextMenuTag() const override { return "Bookmark"; }
    void Delete();  // removes the bookmark at once, without waiting for the server
    // A change is shown at once. Older values that the server sends before it has handled the change aren't shown.
    void SetFlag(int flag) { Set("flag", flag, Node().GetValueOrElse("flag", 0)); }
    void SetName(const std::string& name) { Set("name", name, Node().GetValueOrElse("name", "")); }
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
protected:
    virtual void Show(std::string_view name, const Value& value);
private:
    static const LineTable<BaseBookmarkController> EVENTS;
    struct Change {
        std::string Name;
        Value Chosen{}, Told{};  // The player's value, and the latest value from the server since then, if any.
        int AckNumber = 0;
    };
    void Set(std::string_view name, const Value& value, const Value& before);
    void OnAck();
    std::vector<Change> mChanges;  // changes that the server hasn't handled yet
};

// A bookmark of a place on a map.
class BookmarkController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    void OnPropertySet(Text name, const Value& value) override;
    int MapId() const { return mMapId; }
    Vector2 Pos() const { return mPos; }  // in the map's units
    // The place as a text: the number of the map and the two coordinates, with commas between them. A bookmark for a
    // planet or another object also names that object.
    const std::string& ClientPos() const { return mClientPos; }
    int Planet() const;  // the planet's number; 0: the bookmark isn't a planet's

    Event<Vector2> OnPosChanged;
private:
    static const PropertyTable<BookmarkController> PROPERTIES;
    void ResponseOnMap(int mapId);
    void ResponseOnX(int x) { MoveTo({x, mPos.y}); }
    void ResponseOnY(int y) { MoveTo({mPos.x, y}); }
    void ResponseOnClientPos(std::string place);
    void MoveTo(Vector2 pos);
    int mMapId = -1;
    Vector2 mPos{};
    std::string mClientPos;
};

// A bookmark of a kind of fleet. The player can choose one such bookmark as the target, and the map then leads to
// fleets of that kind. The client saves the choice.
class BookmarkTagController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    static constexpr Text BOOKMARK_HUD_PATH = "hud.bookmarks.lastTarget";
    enum class Where { PLANET, SECTOR };  // the server uses the same numbers
    enum class IfMissing { NOTHING, ADD };

    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    const std::string& Type() const { return mTypeName; }      // the name of the definition that these fleets have
    const std::string& TagNames() const { return mTagNames; }  // the tags that a fleet must have, "elite;ore"
    enum class Save { NO, YES };
    void SetTarget(Save save);

    // Finds the best bookmark for this type and these tags, and makes it the target. If there is none, `ADD` creates a
    // new bookmark.
    static void SetAsTarget(Text type, Text tags, Where where, IfMissing ifMissing);
    static bool BookmarkExists(Text type, Text tags);
    static Ref<BookmarkTagController> Target();  // the current target; null: there is none
private:
    static const PropertyTable<BookmarkTagController> PROPERTIES;
    void Show(Text name, const Value& value) override;
    void ShowNameOfTarget() const;
    void ResponseOnType(const std::string& type);
    void OnTypeKnown(Text known);
    void Refresh(int requestId);
    void ResponseOnTags(const std::string& tags);
    bool HasExactly(const std::vector<Text>& tags) const;  // whether the bookmark has exactly these tags
    static std::vector<Ref<BookmarkTagController>> All();
    std::string mTypeName, mTagNames, mAwaitedType;
    bool mIsNamed = false;  // the player has given the bookmark a name; if not, it has the name of its type
    // The type of a bookmark that the client has ordered. The new bookmark becomes the target when the server sends it.
    inline static SessionValue<std::string> sPendingSelectedType;
};

}  // namespace qd
