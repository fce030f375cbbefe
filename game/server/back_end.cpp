/*
 * Plays the back end inside the program. Call is the way in: Travel notes the call, waits, and
 * applies the fault set for it; then the operation registered under that name runs, and TravelBack
 * may lose its answer. Plain handlers work on an account that Handle loads and saves, slow ones
 * get the account's id and do the rest themselves. Faults, tickets and the list of calls live in
 * memory and are shared by all calls. Errors of the work leave Call as BackEndError.
 */
#include "game/server/back_end.h"

#include "engine/core/value_types.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "engine/loop/background.h"
#include "engine/outside/patience.h"
#include "game/server/back_end_operations.h"

#include <filesystem>

// The constructors set one of the two handlers, and Call uses the slow one when the plain one is
// null. Plain handlers keep the default and need a ticket.
struct OperationEntry
{
    BackEndOperation::Handler handler = nullptr;
    BackEndOperation::SlowHandler slowHandler = nullptr;
    bool needsTicket = true;
};

// Built at first use, so an operation that registers during static initialisation finds the map
// ready whatever the order of the files. Registering a name again replaces its entry.
static std::map<std::string, OperationEntry>& Operations()
{
    static std::map<std::string, OperationEntry> operations;
    return operations;
}

static std::map<std::string, std::string> tickets; // to the account's id
static std::map<std::string, BackEnd::Fault> faults;
static std::vector<std::string> calls;

BackEndOperation::BackEndOperation(const char* name, Handler handler)
{
    Operations()[name] = {.handler = handler};
}

BackEndOperation::BackEndOperation(const char* name, SlowHandler handler, bool needsTicket)
{
    Operations()[name] = {.slowHandler = handler, .needsTicket = needsTicket};
}

void Refuse(const char* code, const std::string& message)
{
    throw BackEndError(400, code, message);
}

// 24 random bytes make 32 characters of Base64 without padding. Earlier tickets of the same
// account stay valid.
std::string GiveTicket(const std::string& accountId)
{
    std::string ticket = Bytes::ToBase64(Bytes::Random(24));
    tickets[ticket] = accountId;
    return ticket;
}

// A fault for the operation itself goes before one for "*". With times at 2 it strikes two calls;
// after that it stays in the map, spent, and the search moves on to "*".
static std::optional<BackEnd::Fault> TakeFault(const std::string& operation)
{
    for (const std::string& name : {operation, std::string("*")})
        if (auto fault = faults.find(name); fault != faults.end() && fault->second.times > 0)
        {
            --fault->second.times;
            return fault->second;
        }
    return {};
}

Task<Journey> Travel(std::string operation)
{
    calls.push_back(operation);
    BackEnd::Fault fault = TakeFault(operation).value_or(BackEnd::Fault());
    // Negative seconds, or as many as secondsToWait, mean no answer: the whole wait passes before
    // the call fails.
    const bool isAnswered = fault.seconds >= 0 && fault.seconds < secondsToWait;
    const double seconds = isAnswered ? fault.seconds : secondsToWait;
    const Task<bool> look = BackEnd::Answers();
    co_await RealDelay(seconds);
    // The order of these checks decides which error is told: a missing network hides a hanging
    // drive, and both hide the fault. The fault has been counted down by then all the same.
    if (!Http::IsNetworkReachable())
        throw BackEndError(0, "NoConnection", "The back end can't be reached");
    const bool answers = co_await look;
    if (!answers)
        throw BackEndError(0, "DriveHangs", "The drive of the accounts doesn't answer");
    if (!isAnswered)
        throw BackEndError(0, "ServiceUnavailable", "The back end doesn't answer");
    if (!fault.code.empty())
        Refuse(fault.code.c_str(), "The back end refuses: " + fault.code);
    Journey journey{.losesAnswer = fault.losesAnswer};
    if (!fault.text.empty())
        journey.answer = std::move(fault.text);
    co_return journey;
}

// Runs after the work is done, so with a lost answer the caller sees a failure although the
// account may already have changed.
Task<> TravelBack(Journey journey)
{
    if (!journey.losesAnswer)
        co_return;
    co_await RealDelay(secondsToWait);
    throw BackEndError(0, "ServiceUnavailable", "The back end's answer is lost");
}

static Task<Json> Handle(BackEndOperation::Handler handler, std::string accountId, Json request)
{
    // Taken before the account is read and handed on to Save, so that reading, changing and saving
    // happen under one lock.
    SharedLock lock = co_await Accounts::Lock();
    Account account = Accounts::Get(accountId);
    const Account before = account;
    Json answer = handler(account, request);
    // The handler works on a local account. If it throws, nothing is saved, and if it changes
    // nothing, the write is skipped.
    if (account != before)
        co_await Accounts::Save(account, std::move(lock));
    co_return answer;
}

namespace BackEnd
{
Task<bool> Answers()
{
    // Nothing in memory knows how much room there is: the drive itself has to say it.
    auto look = [folder = Folder()]
    {
        // With an error code, a failed look doesn't throw in the background. The capacity itself
        // goes no further; Travel learns only yes or no.
        std::error_code unknown;
        return std::filesystem::space(folder, unknown).capacity;
    };
    return AnswersInTime("The drive of the accounts", RunInBackground(look, Background::Drive::Others));
}

Task<Json> Call(std::string operation, Json request, std::string ticket)
{
    const Journey journey = co_await Travel(operation);
    try
    {
        // A text set by a fault stands in for the whole operation: no handler runs, and neither
        // name nor ticket is checked.
        if (journey.answer)
            co_return Json::Parse(*journey.answer, operation);
        auto found = Operations().find(operation);
        if (found == Operations().end())
            Refuse("NotImplemented", Format("The back end knows no operation '{0}'", operation));
        auto signedIn = tickets.find(ticket);
        // An operation that needs no ticket still gets the account's id if the ticket is known,
        // and an empty id otherwise.
        if (signedIn == tickets.end() && found->second.needsTicket)
            throw BackEndError(401, "NotAuthenticated", "Nobody has signed in with this ticket");
        const std::string accountId = signedIn == tickets.end() ? "" : signedIn->second;
        Task<Json> work = found->second.handler ? Handle(found->second.handler, accountId, std::move(request))
                                                : found->second.slowHandler(accountId, std::move(request));
        Json answer = co_await work;
        co_await TravelBack(journey);
        co_return answer;
    }
    catch (const BackEndError&)
    {
        // Passed on as it is, so that a refusal keeps its status and code instead of becoming a
        // 500 below.
        throw;
    }
    catch (const FileError& error)
    {
        throw BackEndError(500, error.IsFullDisk() ? "NoRoom" : "InternalServerError", error.what());
    }
    catch (const std::exception& error) // also what a drive throws that fails while it is listed
    {
        throw BackEndError(500, "InternalServerError", error.what());
    }
}

void Break(const std::string& operation, Fault fault)
{
    // Replaces an earlier fault of that name, along with the times it had left.
    faults[operation] = std::move(fault);
}

void Mend()
{
    faults.clear();
}

const std::vector<std::string>& Calls()
{
    // This is the live list: later calls add to it, and ForgetCalls empties it for whoever holds
    // the reference.
    return calls;
}

void ForgetCalls()
{
    calls.clear();
}
} // namespace BackEnd
