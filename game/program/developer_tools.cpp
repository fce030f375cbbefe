/*
 * Answers requests for the device list inside the program while the object lives, and puts the
 * earlier answer back when it goes. The flag is reset at both ends, so that no check made under
 * the other answer still counts.
 */
#include "game/program/developer_tools.h"

#include "engine/core/text.h"
#include "engine/device/device_info.h"
#include "game/devtools/balance_bot/bot_folder.h"
#include "game/framework/start/tracking_consent.h"
#include "game/server/web_servers.h"

static Task<HttpResponse> ListThisDevice(Http::Message)
{
    HttpResponse response;
    response.status = 200;
    response.text = Format(R"({"identifiers": ["{0}"]})", DeviceId());
    co_return response;
}

DeveloperTools::DeveloperTools(const std::string& dataFolder)
{
    // Has to stand first: when a constructor throws, its destructor doesn't run, and nothing would
    // put the usual answer back.
    if (BotFolder::IsPlayers(dataFolder))
        throw BotFolder::NotHisError("The developers' tools need a folder of their own: --data FOLDER");
    usual = Http::AnswerHere(DebugDeviceList::address, &ListThisDevice);
    DebugAdID::HasCheckedForDebugUsers = false;
}

DeveloperTools::~DeveloperTools()
{
    Http::AnswerHere(DebugDeviceList::address, usual);
    DebugAdID::HasCheckedForDebugUsers = false;
}
