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

TEST(RandomStringList, HandsHintsOutInTurnAndSomeOnlyOnce)
{
    World world;
    const RandomStringList list = MakeList({{false, false, "a"}, {true, true, "b"}, {false, true, "c"}});
    for (const char* hint : {"a", "b", "c", "a", "c"})
        EXPECT_EQ(list.GetNextString(), Hint(hint));
    // The next run of the game goes on from there, and both kinds of match share the turn.
    EXPECT_EQ(MakeList(list.strings).GetNextTournamentString(), Hint("c"));
    EXPECT_EQ(list.GetNextString(), Hint("a"));
    EXPECT_EQ(MakeList({}).GetNextString(), Hint());
    EXPECT_EQ(MakeList({{true, false, "b"}}).GetNextString(), Hint());
    EXPECT_EQ(MakeList({{false, false, "d"}}).GetNextTournamentString(), Hint());
}
