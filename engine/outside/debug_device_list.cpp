/*
 * Answers requests for DebugDeviceList::address with the text of a content file; without that file
 * the status is still 200, with empty text.
 */
#include "engine/outside/debug_device_list.h"

#include "engine/core/content.h"
#include "engine/device/http.h"

static Task<HttpResponse> SendList(Http::Message)
{
    HttpResponse response;
    response.status = 200;
    response.text = Content::ReadText("outside/debugIDs.json").value_or("");
    co_return response;
}

[[maybe_unused]] static const bool started = (Http::AnswerHere(DebugDeviceList::address, &SendList), true);
