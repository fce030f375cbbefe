/*
 * Gives the server tests a fixture that sets the back end back to a known state and then talks to
 * it as a game would. A call starts a task, and Await steps the frame loop until that task is
 * done. Call is built on Await and lets a refusal through as a BackEndError, while CodeOf and
 * Upload turn it into its code, so that tests can compare plain text. Files travel by addresses
 * which the back end hands out, not inside the calls.
 */
#pragma once

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/http.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "game/server/back_end.h"
#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

// A back end of the test's own, and a game without anything but frames that talks to it.
class BackEndTest : public testing::Test
{
protected:
    explicit BackEndTest(std::string folder = "")
    {
        BackEnd::SetFolder(std::move(folder));
        BackEnd::Mend();
        BackEnd::ForgetCalls();
        Http::SetNetworkReachable(true);
    }

    template <class T>
    T Await(const Task<T>& task, double seconds = 20)
    {
        // In simulated time 20 seconds are some 1200 frames of 1/60 s without any sleep. With the
        // system clock each pass sleeps a millisecond and counts as one.
        const bool isRealTime = Time::FollowsSystemClock();
        const double frame = isRealTime ? 0.001 : 1.0 / 60;
        for (double passed = 0; passed < seconds && !task.IsDone(); passed += frame)
        {
            if (isRealTime)
                usleep(1000);
            loop.Step(frame);
        }
        return task.Result();
    }

    // The answer; a refusal is a BackEndError.
    Json Call(const std::string& operation, Json::Members request = {}, const std::string& ticket = "")
    {
        return Await(BackEnd::Call(operation, Json(std::move(request)), ticket));
    }

    // The code of the refusal, or "OK".
    std::string CodeOf(const std::string& operation, Json::Members request = {}, const std::string& ticket = "")
    {
        try
        {
            Call(operation, std::move(request), ticket);
            return "OK";
        }
        catch (const BackEndError& error)
        {
            return error.code;
        }
    }

    Json SignIn(const std::string& customId, bool createAccount = true)
    {
        return Call("SignInWithCustomId", {{"CustomId", customId}, {"CreateAccount", createAccount}});
    }
    std::string TicketOf(const std::string& customId) { return SignIn(customId)["Ticket"].AsText(); }

    HttpResponse Put(const std::string& address, const std::string& text)
    {
        return Await(Http::Put(address, text).Response());
    }

    // The file's new text arrives, or the code says why it didn't.
    std::string Upload(const std::string& ticket, const std::string& name, const std::string& text)
    {
        try
        {
            // The status of the Put is dropped: a text that never arrived shows up as the refusal
            // of FinishUpload, "NoUpload".
            Put(Call("StartUpload", {{"FileName", name}}, ticket)["UploadUrl"].AsText(), text);
            Call("FinishUpload", {{"FileName", name}}, ticket);
            return "OK";
        }
        catch (const BackEndError& error)
        {
            return error.code;
        }
    }

    std::map<std::string, std::string> FilesOf(const std::string& ticket)
    {
        std::map<std::string, std::string> texts;
        const Json files = Call("ListFiles", {}, ticket);
        for (const Json& file : files.Elements())
            texts[file["FileName"].AsText()] = Await(Http::Get(file["DownloadUrl"].AsText()).Response()).text;
        return texts;
    }

    // Members are made before the constructor's body runs, so the data folder is there when the
    // back end gets its own. As the first of them it is also the last to go.
    TestDataFolder data;
    FrameLoop loop;
    Log::Capture log;
};
