#pragma once

#include "engine/core/errors.h"
#include "engine/core/json.h"
#include "engine/loop/task.h"

// What the back end refused, or that it gave no sensible answer.
class BackEndError : public Error
{
public:
    BackEndError(int httpCode, std::string code, const std::string& message)
        : Error(message), httpCode(httpCode), code(std::move(code))
    {
    }
    bool IsRefusal() const { return httpCode >= 400 && httpCode < 500; } // and nothing has been done

    int httpCode;     // 0 when nobody answered
    std::string code; // "EmailAddressNotAvailable"
};

// The game's back end: accounts, their files, values and things. No server stands behind it here; this machine does
// what one would do, and keeps it in plain files.
namespace BackEnd
{
// Where it keeps everything: "Outside" in the data folder, unless another place is named. Games that share one see the
// same accounts.
void SetFolder(std::string folder);
std::string Folder();

// Makes the place for accounts in a folder that was named for the first time. A folder that lacks it later lies on a
// drive that isn't there: until it is back, nobody answers.
void MakeFolder();
std::string MissingFolder(); // the empty text while there is one
// False when its drive hangs: the game would hang with it, so whoever wants to touch the folder asks first.
Task<bool> Answers();

// Answers on a later frame, or throws a BackEndError; without an answer after five seconds. All but the sign-ins need
// the ticket that a sign-in gives. The operations and their members stand in back_end_accounts.cpp and its neighbours.
Task<Json> Call(std::string operation, Json request, std::string ticket = "");

// A file travels in several calls, and other games can't send it meanwhile. Whoever gets no further hangs up.
bool IsUploadOpen();
void HangUp(const std::string& uploadAddress); // nothing if it has arrived

// For tests: how the next calls of an operation end. "*" is any operation; files travel by "PutFile" and "GetFile".
struct Fault
{
    int times = 1;
    double seconds = 0;       // until it answers; below 0 it never does
    std::string code;         // refuses with it
    std::string text;         // answers this in place of what it would say
    bool losesAnswer = false; // does its work, but nobody hears of it
};
void Break(const std::string& operation, Fault fault);
void Mend(); // all works again

// The operations that were called, the oldest first.
const std::vector<std::string>& Calls();
void ForgetCalls();
} // namespace BackEnd
