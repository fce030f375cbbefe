/*
 * Follows a player's files through upload, listing, download and deletion. An upload has three
 * steps: StartUpload gives an address, a Put brings the text there, and FinishUpload makes it the
 * file's new text; until then readers get the old one. The tests stop between these steps, send
 * odd names and fill the disk, and then look at what FilesOf still finds.
 */
#include "engine/device/bytes.h"
#include "tests/server/back_end_test.h"

using PlayerFilesTest = BackEndTest;

TEST_F(PlayerFilesTest, TravelToAddressesAndBack)
{
    const std::string ticket = TicketOf("desk"), other = TicketOf("couch");
    EXPECT_TRUE(FilesOf(ticket).empty());
    EXPECT_EQ(Upload(ticket, "CoreData_1.5.0", "old"), "OK");
    EXPECT_EQ(Upload(ticket, "CoreData_1.4.5", ""), "OK");
    EXPECT_EQ(Upload(ticket, "CoreData_1.5.0", "new"), "OK");
    // An empty text is still a file, and a second upload under a name replaces the first instead
    // of adding to it.
    EXPECT_EQ(FilesOf(ticket), (std::map<std::string, std::string>{{"CoreData_1.4.5", ""}, {"CoreData_1.5.0", "new"}}));
    EXPECT_TRUE(FilesOf(other).empty());

    const std::string address = Call("ListFiles", {}, ticket).Elements()[0]["DownloadUrl"].AsText();
    EXPECT_EQ(CodeOf("DeleteFile", {{"FileName", "CoreData_1.4.5"}}, ticket), "OK");
    EXPECT_EQ(CodeOf("DeleteFile", {{"FileName", "CoreData_1.4.5"}}, ticket), "FileNotFound");
    // The address was handed out before the file was deleted, and has to stop working with it.
    EXPECT_EQ(Await(Http::Get(address).Response()).status, 404);
    EXPECT_EQ(FilesOf(ticket).size(), 1u);
    Call("RunScript", {{"FunctionName", "DebugClearSaveData"}}, ticket);
    EXPECT_TRUE(FilesOf(ticket).empty());
}

TEST_F(PlayerFilesTest, AnOpenUploadBlocksTheNextOneUntilItEnds)
{
    const std::string ticket = TicketOf("desk");
    const Json::Members save{{"FileName", "save"}};
    Upload(ticket, "save", "old");
    EXPECT_EQ(CodeOf("FinishUpload", save, ticket), "NoUpload");
    const std::string address = Call("StartUpload", save, ticket)["UploadUrl"].AsText();
    EXPECT_EQ(CodeOf("StartUpload", save, ticket), "FileOperationPending");
    // Only the name is blocked, not the account: another file can be uploaded meanwhile.
    EXPECT_EQ(Upload(ticket, "another", "free"), "OK");
    EXPECT_EQ(CodeOf("FinishUpload", save, ticket), "NoUpload") << "nothing has arrived yet";
    EXPECT_EQ(Put(address + "x", "forged").status, 404);
    EXPECT_EQ(Put(address, "new").status, 201);
    // The new text has arrived but isn't finished, so readers still get the old one.
    EXPECT_EQ(FilesOf(ticket)["save"], "old");
    Call("AbortUpload", save, ticket);
    // Aborting drops the text that had arrived and closes the address, so a late Put can't bring
    // the upload back.
    EXPECT_EQ(Put(address, "late").status, 404);
    EXPECT_EQ(FilesOf(ticket)["save"], "old");
    EXPECT_EQ(Upload(ticket, "save", "newest"), "OK");
    EXPECT_EQ(FilesOf(ticket)["save"], "newest");
}

TEST_F(PlayerFilesTest, AnUploadThatNamesWhatItReplacesWritesOverNothingElse)
{
    const std::string ticket = TicketOf("desk");
    auto begin = [&](const std::string& replaced)
    {
        // The digest is the Base64 of the SHA-256 of the text that the caller believes is there.
        // With no text it is empty, which says that no file is expected.
        const Json digest = replaced.empty() ? "" : Bytes::ToBase64(Bytes::Sha256(replaced));
        return CodeOf("StartUpload", {{"FileName", "save"}, {"Replaces", digest}}, ticket);
    };
    EXPECT_EQ(begin("old"), "FileChanged");
    EXPECT_EQ(Upload(ticket, "save", "old"), "OK") << "the refused one isn't open";
    // A file exists by now, so expecting none is as wrong as expecting another text.
    EXPECT_EQ(begin(""), "FileChanged");
    EXPECT_EQ(begin("new"), "FileChanged");
    EXPECT_EQ(begin("old"), "OK");
}

TEST_F(PlayerFilesTest, NamesStayInTheirFolder)
{
    const std::string ticket = TicketOf("desk"), other = TicketOf("couch");
    // The length 3 is given because the text would otherwise end at its zero byte and be the valid
    // name "a". 101 letters are one too many; the 100 below are taken.
    for (const std::string& name : {std::string(), std::string("../account"), std::string("/etc/passwd"),
                                    std::string("a/b"), std::string("a\0b", 3), std::string(101, 'x')})
        for (const char* operation : {"StartUpload", "FinishUpload", "AbortUpload", "DeleteFile"})
            EXPECT_EQ(CodeOf(operation, {{"FileName", name}}, ticket), "InvalidParams") << operation << " " << name;
    EXPECT_EQ(CodeOf("StartUpload", {{"FileName", 12}}, ticket), "InvalidParams");

    std::map<std::string, std::string> odd;
    // These are valid, though some mean something to a file system or look like file endings. Each
    // text contains its name, so two names that shared one place would show up in the comparison.
    for (const std::string& name : {std::string("."), std::string(".."), std::string("a.file"), std::string("a.upload"),
                                    std::string(" ñ\n\\"), std::string(100, 'x')})
    {
        EXPECT_EQ(Upload(ticket, name, "text of " + name), "OK") << name;
        odd[name] = "text of " + name;
    }
    EXPECT_EQ(FilesOf(ticket), odd);
    EXPECT_TRUE(FilesOf(other).empty());
}

TEST_F(PlayerFilesTest, AFullDiskLosesNothing)
{
    const std::string ticket = TicketOf("desk");
    Upload(ticket, "save", "old");
    Call("SetValues", {{"crates", 12}}, ticket);
    // A number other than 0 from the hook makes that step fail with it, here each write as if the
    // disk were full. Other steps go ahead.
    Files::SetStepHook([](Files::Step step, const std::string&) { return step == Files::Step::Write ? ENOSPC : 0; });
    EXPECT_EQ(Upload(ticket, "save", "new"), "NoRoom");
    EXPECT_EQ(CodeOf("SetValues", {{"crates", 13}}, ticket), "NoRoom");
    EXPECT_EQ(CodeOf("SignInWithCustomId", {{"CustomId", "couch"}, {"CreateAccount", true}}), "NoRoom");
    Files::SetStepHook(nullptr);
    EXPECT_EQ(FilesOf(ticket)["save"], "old");
    // The refused change must not linger in memory either: the answer is 12, not 13.
    EXPECT_EQ(Call("GetValues", {}, ticket)["crates"], 12);
    EXPECT_EQ(Upload(ticket, "save", "new"), "OK");
    EXPECT_EQ(FilesOf(ticket)["save"], "new");
}
