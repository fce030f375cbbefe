/*
 * Calls the back end's operations as a client would and compares their answers, or the codes of
 * their refusals. A sign-in by device or e-mail gives a ticket, and later calls show that ticket
 * to reach the account's data. The later tests go below this surface: they damage, lock or move
 * away the files in the data folder and check that accounts are found again, and that no new one
 * takes the place of one that is only out of reach.
 */
#include "tests/server/back_end_test.h"

class AccountsTest : public BackEndTest
{
protected:
    // Gives the refusal's code, or "OK". An empty user name is replaced by "Vito", so an empty one
    // can't be tried through this.
    std::string Add(const std::string& ticket, const std::string& email, const std::string& password = "rosebud",
                    const std::string& userName = "")
    {
        return CodeOf("AddEmail",
                      {{"Email", email}, {"Password", password}, {"Username", userName.empty() ? "Vito" : userName}},
                      ticket);
    }
    Json::Members Login(const std::string& email, const std::string& password)
    {
        return {{"Email", email}, {"Password", password}};
    }
};

TEST_F(AccountsTest, ADeviceAlwaysGetsTheSameAccount)
{
    // Without CreateAccount an unknown device is only refused; nothing is opened for it.
    EXPECT_EQ(CodeOf("SignInWithCustomId", {{"CustomId", "desk"}}), "AccountNotFound");
    EXPECT_EQ(CodeOf("SignInWithCustomId", {{"CreateAccount", true}}), "InvalidParams");
    const Json first = SignIn("desk"), again = SignIn("desk"), other = SignIn("couch");
    EXPECT_TRUE(first["NewlyCreated"].AsBool());
    EXPECT_FALSE(again["NewlyCreated"].AsBool());
    EXPECT_EQ(first["AccountId"], again["AccountId"]);
    EXPECT_FALSE(first["AccountId"] == other["AccountId"]);
}

TEST_F(AccountsTest, AnEmailOpensTheAccountFromEverywhere)
{
    const Json desk = SignIn("desk");
    const std::string ticket = desk["Ticket"].AsText();
    EXPECT_EQ(Add(ticket, " Vito@Harbour.example", "rosebud", "Vito"), "OK");
    // Written with other capitals and spaces than when it was added: neither counts.
    EXPECT_EQ(Call("SignInWithEmail", Login("vito@harbour.example ", "rosebud"))["AccountId"], desk["AccountId"]);
    EXPECT_EQ(Call("AccountInfo", {}, ticket)["DisplayName"].AsText(), "Vito");
    EXPECT_GT(Call("AccountInfo", {}, ticket)["Created"].AsInt(), 0);
}

TEST_F(AccountsTest, AnUnknownEmailIsRefusedLikeAWrongPassword)
{
    const std::string ticket = TicketOf("desk");
    // An account with no address at all, so that an empty e-mail has something it could wrongly
    // match.
    TicketOf("an account without e-mail");
    ASSERT_EQ(Add(ticket, "vito@harbour.example"), "OK");
    std::set<std::string> refusals;
    for (const Json::Members& login : {Login("vito@harbour.example", "Rosebud"), Login("vito@harbour.example", ""),
                                       Login("nobody@x.example", "rosebud"), Login("", "rosebud"), Login("", "")})
        try
        {
            Call("SignInWithEmail", login);
            ADD_FAILURE() << login[0].second.AsText() << " got in";
        }
        catch (const BackEndError& error)
        {
            // Status, code and text together. One entry for all five attempts means that the
            // answer doesn't tell whether an address is known.
            refusals.insert(Format("{0} {1} {2}", error.httpCode, error.code, error.what()));
        }
    EXPECT_EQ(refusals.size(), 1u);
}

TEST_F(AccountsTest, WhatIsWrongWithANewEmailIsSaid)
{
    const std::string ticket = TicketOf("desk"), other = TicketOf("couch");
    ASSERT_EQ(Add(other, "taken@x.example", "rosebud", "Sonny"), "OK");
    // The order matters: the cases share one account, so each refusal must leave it without an
    // e-mail. The one "OK" near the end links it, and only then can the last case find it linked
    // already.
    struct
    {
        std::string email, password, userName, refusal;
    } cases[] = {
        {"", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vito", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vito@harbour", "rosebud", "Vito", "InvalidEmailAddress"},
        {"@harbour.example", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vi to@harbour.example", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vitö@harbour.example", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vito@harbour.example.", "rosebud", "Vito", "InvalidEmailAddress"},
        {"Vito<vito@harbour.example>", "rosebud", "Vito", "InvalidEmailAddress"},
        {"vito@harbour.example", "12345", "Vito", "InvalidPassword"},
        {"vito@harbour.example", "密码", "Vito", "InvalidPassword"},
        {"vito@harbour.example", std::string(101, 'x'), "Vito", "InvalidPassword"},
        {"vito@harbour.example", "rosebud", "V", "InvalidUsername"},
        {"vito@harbour.example", "rosebud", "<b>Vito</b>", "InvalidUsername"},
        {"vito@harbour.example", "rosebud", std::string(21, 'x'), "InvalidUsername"},
        {"TAKEN@x.example", "rosebud", "Vito", "EmailAddressNotAvailable"},
        {"vito@harbour.example", "rosebud", "Sonny", "UsernameNotAvailable"},
        {"vito@harbour.example", "rosebud", "ドン・ヴィトーじいさん", "OK"},
        {"vito@harbour.example", "rosebud", "Vito", "AccountAlreadyLinked"},
    };
    for (const auto& [email, password, userName, refusal] : cases)
        EXPECT_EQ(Add(ticket, email, password, userName), refusal) << email << " " << password << " " << userName;
    // The name has 11 characters but 33 bytes in UTF-8, while 21 plain letters were refused:
    // length counts in characters. It also shows that the refused last case changed nothing.
    EXPECT_EQ(Call("AccountInfo", {}, ticket)["DisplayName"].AsText(), "ドン・ヴィトーじいさん");
}

TEST_F(AccountsTest, OnlyASignInOpensDoors)
{
    const std::string ticket = TicketOf("desk"), secondTicket = TicketOf("desk"), other = TicketOf("couch");
    for (const char* operation :
         {"AccountInfo", "AddEmail",     "KeepDeviceToken", "TitleData",   "Time",      "ListFiles",
          "StartUpload", "FinishUpload", "AbortUpload",     "DeleteFile",  "SetValues", "GetValues",
          "Statistics",  "Inventory",    "BuyItem",         "ConsumeItem", "RunScript", "RunFunction",
          "Catalogue",   "OpenStore",    "ConfirmItem",     "CountCoins"})
        for (const std::string& forged : {std::string(), std::string("desk"), ticket + "=", ticket.substr(1)})
            EXPECT_EQ(CodeOf(operation, {}, forged), "NotAuthenticated") << operation;
    EXPECT_EQ(CodeOf("OpenTheVault", {}, ticket), "NotImplemented");

    // Two sign-ins of one device hold at the same time and reach the same values; the other
    // account sees none of them.
    Call("SetValues", {{"crates", 12}}, ticket);
    EXPECT_EQ(Call("GetValues", {}, secondTicket)["crates"], 12);
    EXPECT_TRUE(Call("GetValues", {}, other)["crates"].IsNull());
}

TEST_F(AccountsTest, PasswordsAndTicketsStandNowhere)
{
    const std::string ticket = TicketOf("desk");
    Add(ticket, "vito@harbour.example", "rosebud!", "Vito");
    Call("SignInWithEmail", Login("vito@harbour.example", "rosebud!"));
    CodeOf("SignInWithEmail", Login("vito@harbour.example", "rosebud?"));
    // What was logged, the recorded calls and the stored files go into one text, which is then
    // searched.
    std::string written = log.Text();
    for (const std::string& call : BackEnd::Calls())
        written += call + "\n";
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(data.path))
        if (entry.is_regular_file())
        {
            written += Files::Read(entry.path()).value();
            ++files;
            // Nobody but the owner may have any right to a file.
            const auto others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
            EXPECT_EQ(entry.status().permissions() & others, std::filesystem::perms::none) << entry.path();
        }
    // With no files, or with nothing recorded, the searches for password and ticket would pass
    // without meaning. This and the search for the address rule that out.
    EXPECT_GT(files, 0);
    EXPECT_NE(written.find("vito@harbour.example"), written.npos);
    // Without the last character this finds the right password as well as the mistyped one.
    EXPECT_EQ(written.find("rosebud"), written.npos);
    EXPECT_EQ(written.find(ticket), written.npos);
}

TEST_F(AccountsTest, ADamagedFileCostsNobodyHisAccount)
{
    const Json desk = SignIn("desk");
    ASSERT_EQ(Add(desk["Ticket"].AsText(), "vito@harbour.example", "rosebud", "Vito"), "OK");
    const std::string folder = data.path + "/Outside/Accounts/" + desk["AccountId"].AsText();
    const std::string whole = *Files::Read(folder + "/account.json");
    auto signIn = [&](bool byEmail)
    { return byEmail ? Call("SignInWithEmail", Login("vito@harbour.example", "rosebud")) : SignIn("desk", false); };
    // One of the two files is damaged at a time, so the other is still whole: cut short, emptied,
    // removed, or blocked by a folder of the same name. Each is tried with both ways to sign in.
    for (const std::string& file : {folder + "/account.json", folder + "/account-copy.json"})
        for (const char* damage : {"{\"Id\": \"", "", "gone", "closed"})
            for (bool byEmail : {false, true})
            {
                SCOPED_TRACE(file + " " + damage);
                std::filesystem::remove(file);
                // damage is a plain character pointer; without the std::string this would compare
                // addresses.
                if (damage == std::string("closed"))
                    std::filesystem::create_directory(file); // nor can it be mended now
                else if (damage != std::string("gone"))
                    Files::Write(file, damage);
                EXPECT_EQ(signIn(byEmail)["AccountId"], desk["AccountId"]);
                if (std::filesystem::is_directory(file))
                    std::filesystem::remove(file);
                // While the folder stood there the file couldn't be written. Once it is gone, the
                // next sign-in must mend it.
                signIn(byEmail);
                // Both files hold the same bytes, so one original serves to check either. It also
                // leaves things whole for the next round.
                EXPECT_EQ(Files::Read(file), whole);
            }
}

class LostAccountTest : public AccountsTest
{
protected:
    // The account is kept twice. Only when both files are spoiled is it lost, which is what the
    // tests below bring about.
    std::vector<std::string> FilesOfAccount(const Json& signedIn)
    {
        const std::string folder = data.path + "/Outside/Accounts/" + signedIn["AccountId"].AsText();
        return {folder + "/account.json", folder + "/account-copy.json"};
    }
};

TEST_F(LostAccountTest, HarmsNobodyElse)
{
    const Json desk = SignIn("desk"), couch = SignIn("couch");
    for (const std::string& file : FilesOfAccount(couch))
        Files::Write(file, "{\"Id\": \"");
    EXPECT_EQ(SignIn("desk")["AccountId"], desk["AccountId"]);
    // The ticket is still good, but its account can't be read. The file name is there for the
    // operations that ask for one.
    for (const char* operation : {"AccountInfo", "AddEmail", "ListFiles", "StartUpload"})
        EXPECT_EQ(CodeOf(operation, {{"FileName", "x"}}, couch["Ticket"].AsText()), "AccountNotFound") << operation;
    // Contents that make no sense count as lost, so the device may begin anew. The spoiled files
    // stay as they are beside the new account.
    EXPECT_TRUE(SignIn("couch")["NewlyCreated"].AsBool());
    for (const std::string& file : FilesOfAccount(couch))
        EXPECT_EQ(Files::Read(file), "{\"Id\": \"") << "what can't be read is left alone";
}

// While one account can't be read for now, nobody knows whose it is: no second one is opened in its place.
TEST_F(LostAccountTest, IsNotReplacedWhileItCantBeReached)
{
    const Json desk = SignIn("desk"), couch = SignIn("couch");
    for (const std::string& file : FilesOfAccount(couch))
    {
        // A folder in the file's place can't be read as a file. Unlike spoiled contents this may
        // pass, so the sign-in fails instead of opening a new account.
        std::filesystem::rename(file, file + ".moved");
        std::filesystem::create_directory(file);
    }
    EXPECT_EQ(CodeOf("SignInWithCustomId", {{"CustomId", "couch"}, {"CreateAccount", true}}), "InternalServerError");
    EXPECT_EQ(SignIn("desk")["AccountId"], desk["AccountId"]);
    for (const std::string& file : FilesOfAccount(couch))
    {
        std::filesystem::remove(file);
        std::filesystem::rename(file + ".moved", file);
    }
    // With the files back in place the device gets its old account, so nothing was opened for it
    // in between.
    EXPECT_EQ(SignIn("couch")["AccountId"], couch["AccountId"]);
}

TEST_F(AccountsTest, WhereNothingCanBeWrittenEverybodyGetsInAllTheSame)
{
    const Json desk = SignIn("desk");
    Upload(desk["Ticket"].AsText(), "CoreData", "far");
    // The top folder comes first, because the walk below has to get into it. A folder found on the
    // way gets its rights before the walk enters it.
    auto allow = [&](int folders, int files)
    {
        std::filesystem::permissions(data.path, std::filesystem::perms(folders));
        for (const auto& entry : std::filesystem::recursive_directory_iterator(data.path))
            std::filesystem::permissions(entry, std::filesystem::perms(entry.is_directory() ? folders : files));
    };
    allow(0555, 0444);
    {
        // Lives only in this block, so it is gone before the rights are given back. File
        // permissions don't hold back root.
        const OrdinaryUser user;
        const Json signedIn = SignIn("desk");
        EXPECT_EQ(signedIn["AccountId"], desk["AccountId"]);
        EXPECT_EQ(FilesOf(signedIn["Ticket"].AsText())["CoreData"], "far");
        // Opening an account has to write, so this fails where the known device still got in.
        EXPECT_EQ(CodeOf("SignInWithCustomId", {{"CustomId", "couch"}, {"CreateAccount", true}}),
                  "InternalServerError");
    }
    // Without the right to write in the folders, what lies in them couldn't be removed afterwards.
    allow(0700, 0600);
}

// The drive that it lies on isn't mounted. Below the empty place nobody begins anew.
TEST_F(AccountsTest, AFolderThatIsAwayAnswersNobodyAndComesBackAsItWas)
{
    // One level below the test's own folder, so that it can be renamed away as a whole.
    const std::string share = data.path + "/share", away = data.path + "/away";
    BackEnd::SetFolder(share);
    BackEnd::MakeFolder();
    const Json desk = SignIn("desk");
    const std::string ticket = desk["Ticket"].AsText();
    ASSERT_EQ(Add(ticket, "vito@harbour.example"), "OK");
    const Json::Members file{{"FileName", "save"}};
    // Sent but not finished: the upload is left open across the time the folder is away.
    Put(Call("StartUpload", file, ticket)["UploadUrl"].AsText(), "far");

    std::filesystem::rename(share, away);
    // Holds what the different operations ask for, so that a missing parameter can't be the reason
    // for a refusal. CreateAccount is set, and still no account may be opened.
    const Json::Members request{{"CustomId", "desk"},    {"CreateAccount", true}, {"Email", "vito@harbour.example"},
                                {"Password", "rosebud"}, {"Username", "Vito"},    {"FileName", "save"}};
    for (const char* operation : {"SignInWithCustomId", "SignInWithEmail", "AddEmail", "AccountInfo", "ListFiles",
                                  "StartUpload", "FinishUpload", "DeleteFile", "SetValues", "OpenStore"})
        EXPECT_EQ(CodeOf(operation, request, ticket), "ServiceUnavailable") << operation;
    // No operation may have made the folder again; the real one couldn't be put back cleanly.
    EXPECT_FALSE(std::filesystem::exists(share));

    std::filesystem::rename(away, share);
    // The upload begun before is still known and can be finished now.
    EXPECT_EQ(CodeOf("FinishUpload", file, ticket), "OK");
    EXPECT_EQ(FilesOf(ticket)["save"], "far");
    EXPECT_EQ(SignIn("desk")["AccountId"], desk["AccountId"]);
}

TEST_F(AccountsTest, TitleDataAreTexts)
{
    const std::string ticket = TicketOf("desk");
    Json answer = Call("TitleData", {{"Keys", Json::Array{"Versions", "Nonsense"}}}, ticket);
    // The unknown key is left out of the answer and isn't an error.
    ASSERT_EQ(answer.All().size(), 1u);
    // The value is a text that holds JSON itself, so it has to be parsed a second time.
    Json versions = Json::Parse(answer["Versions"].AsText());
    // An empty list would let the loop below pass without checking anything.
    ASSERT_FALSE(versions.Elements().empty());
    for (const Json& version : versions.Elements())
        EXPECT_FALSE(version["AppVersionRange"].AsText().empty());
}
