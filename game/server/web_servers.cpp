/*
 * Answers three web addresses inside the program. TellTime writes the device's UTC time as JSON,
 * and SendList returns a content file; both are registered while statics are initialised.
 */
#include "game/server/web_servers.h"

#include "engine/core/content.h"
#include "engine/core/date_time.h"
#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "engine/device/http.h"
#include "engine/loop/time.h"

static Task<HttpResponse> TellTime(Http::Message)
{
    DateTime now{Time::DeviceUtc()};
    HttpResponse response;
    response.status = 200;
    // The ticks beyond the full second are padded with zeros to seven digits: 5 becomes "0000005".
    response.text = Format(R"({"utc":"{0}.{1}Z"})", ToText(now, "yyyy-MM-ddTHH:mm:ss"),
                           ToText(now.ticks % TimeSpan::ticksPerSecond, "0000000"));
    co_return response;
}

// The file of the same name
static Task<HttpResponse> SendList(Http::Message message)
{
    HttpResponse response;
    response.status = 200;
    // The slash stays in, so ".../Config/debugIDs.json" reads "outside/debugIDs.json". If there is
    // nothing to read, the answer is empty, still with status 200.
    response.text = Content::ReadText("outside" + message.url.substr(message.url.rfind('/'))).value_or("");
    co_return response;
}

[[maybe_unused]] static const bool started = []
{
    Http::AnswerHere(TimeServer::address, &TellTime);
    Http::AnswerHere(DebugDeviceList::address, &SendList);
    Http::AnswerHere(ReleaseVersionsList::address, &SendList);
    return true;
}();
