/*
 * Checks two questions about ownership: whether root would lock another user out of a folder, and
 * which file a user cannot open because it is somebody else's.
 */
#include "engine/device/file_owners.h"

#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

TEST(FileOwners, RootKeepsOutOfWhatBelongsToAnother)
{
    TestDataFolder folder;
    // Run by root, the folder has to be given away first; run by anybody else, it already belongs
    // to another than root.
    if (geteuid() == 0)
    {
        ASSERT_EQ(chown(folder.path.c_str(), OrdinaryUser::id, 0), 0);
    }
    // A path that does not exist yet is judged by the nearest folder that does.
    for (const std::string& path : {folder.path, folder.path + "/not/yet/there"})
    {
        const auto found = FileOwners::FindOwnerWhomRootWouldLockOut(path, 0);
        ASSERT_TRUE(found) << path;
        EXPECT_EQ(found->path, folder.path);
        EXPECT_FALSE(found->owner.empty());
        EXPECT_FALSE(FileOwners::FindOwnerWhomRootWouldLockOut(path, 1000)) << "only root is that strong";
    }
    EXPECT_FALSE(FileOwners::FindOwnerWhomRootWouldLockOut("/not/yet/there", 0)) << "he is at home there";
}

TEST(FileOwners, WhatAnotherHasClosedIsFoundWithItsOwner)
{
    const OrdinaryUser user;
    // Neither the readable file nor the missing one is reported, only the third.
    const auto closed = FileOwners::FindClosed("/etc", {"hosts", "missing", "shadow"});
    ASSERT_TRUE(closed);
    EXPECT_EQ(closed->path, "/etc/shadow");
    EXPECT_EQ(closed->owner, "root");
    EXPECT_TRUE(FileOwners::FindClosed("/", {"etc"})) << "whatever lies in a folder counts";
    EXPECT_TRUE(FileOwners::FindClosed("/root/dunmarrow", {})) << "so does a folder above it";
    EXPECT_FALSE(FileOwners::FindClosed("/etc", {"hosts", "missing"}));

    TestDataFolder folder;
    Files::Write(folder.path + "/SaveData/default.data", "mine");
    // Nobody may read it now, but its owner is the one asking, so it does not count.
    std::filesystem::permissions(folder.path + "/SaveData/default.data", std::filesystem::perms::none);
    EXPECT_FALSE(FileOwners::FindClosed(folder.path, {"SaveData"})) << "it is his own";
}
