#include "Game/Accounts/FrameworkDescr.h"
#include "Platform/Base/TypeInfo.h"
#include <algorithm>

namespace qd {

DESCRIBE_RECORD(FrameworkFriendsDescr)
DESCRIBE_RECORD(FrameworkFriendsFullDescr)
DESCRIBE_RECORD(FrameworkReleaseNotesPaging)
DESCRIBE_RECORD(FrameworkLocalisationObject)
DESCRIBE_RECORD(FrameworkReleaseNotes)
DESCRIBE_RECORD(FrameworkReleaseNotesDescr)

const FrameworkLocalisationObject* FrameworkReleaseNotesDescr::GetLocalisedReleaseNotes(
    std::string_view language) const {
    const auto found = std::ranges::find(releaseNotes.localisation, language, &FrameworkLocalisationObject::lang);
    return language.empty() || found == releaseNotes.localisation.end() ? nullptr : &*found;
}

}  // namespace qd
