/*
 * Answers requests to the time address inside the program, with the device's UTC time as JSON.
 */
#include "engine/outside/time_server.h"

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
    // The fraction keeps its leading zeros: 42 ticks become .0000042.
    response.text = Format(R"({"utc":"{0}.{1}Z"})", ToText(now, "yyyy-MM-ddTHH:mm:ss"),
                           ToText(now.ticks % TimeSpan::ticksPerSecond, "0000000"));
    co_return response;
}

// Initializing this constant registers the answer; the comma makes it true.
[[maybe_unused]] static const bool started = (Http::AnswerHere(TimeServer::address, &TellTime), true);
