#include "matchscreen/screens/RandomStringList.h"
#include "platform/files/Preferences.h"
#include "platform/objects/World.h"

#include <gtest/gtest.h>

namespace {

using Hint = std::optional<std::string>;

RandomStringList MakeList(std::vector<RandomStringList::StringEntry> entries)
{
    RandomStringList list;
    list.listId = "test";
    list.strings = std::move(entries);
    return list;
}

} // namespace

TEST(RandomStringList, ReturnsHintsInTheirOrderAndSomeOnlyOnce)
{
    World world;
    const RandomStringList list = MakeList({{.str = "a"},
                                            {.showOnceOnly = true, .showInTournament = true, .str = "b"},
                                            {.showInTournament = true, .str = "c"}});
    for (const char* hint : {"a", "b", "c", "a", "c"})
        EXPECT_EQ(list.GetNextString(), Hint(hint));
    // A new list with the same id, as the next run of the game makes it, continues after the latest hint, also in
    // a tournament.
    EXPECT_EQ(MakeList(list.strings).GetNextTournamentString(), Hint("c"));
    EXPECT_EQ(list.GetNextString(), Hint("a"));
    // Nothing is left to show: the list is empty, its only hint was shown before, or isn't for tournaments.
    EXPECT_EQ(MakeList({}).GetNextString(), Hint());
    EXPECT_EQ(MakeList({{.showOnceOnly = true, .str = "b"}}).GetNextString(), Hint());
    EXPECT_EQ(MakeList({{.str = "d"}}).GetNextTournamentString(), Hint());
}
