/*
 * Answers HTTP requests below LiveFiles::address from the folder "Live" in the back end's folder.
 * Answer is registered while the program's statics are initialised. It first waits to hear whether
 * the back end answers at all, then gives a POST to TakeFile and any other method to SendFile.
 * SendFile returns a JSON list of the folder or the text of one file. Names from a request go
 * through SafePath before a file is touched, and what is thrown on the way becomes a response with
 * status 500.
 */
#include "game/server/live_files.h"

#include "engine/core/errors.h"
#include "engine/core/json.h"
#include "engine/core/safe_path.h"
#include "engine/core/text.h"
#include "engine/device/files.h"
#include "engine/device/http.h"
#include "game/server/back_end.h"

#include <filesystem>
#include <map>

namespace fs = std::filesystem;

static Json Describe(const std::string& app, const fs::directory_entry& file, const fs::path& folder)
{
    // For the app "Dunmarrow" and the file "a b.json" the location is "Dunmarrow/a b.json"; only
    // the url has the blank as %20, which Answer turns back.
    const std::string location = app + "/" + file.path().lexically_relative(folder).string();
    Json entry = Json::NewObject();
    entry.Set("location", location);
    entry.Set("size", file.file_size());
    // Counted from the file clock's own epoch, so it tells whether a file has changed, not its
    // calendar date.
    entry.Set("lastModified", ToText(std::int64_t(file.last_write_time().time_since_epoch().count())));
    entry.Set("url", LiveFiles::address + ReplaceAll(location, " ", "%20"));
    return entry;
}

static std::string List(const std::string& app, const fs::path& folder)
{
    // Keyed by path because a directory iterator promises no order.
    std::map<std::string, Json> files; // in the same order everywhere
    // With an error code a missing folder gives an iterator already at its end, so the list has an
    // empty "data" instead of failing.
    std::error_code isMissing;
    constexpr auto options = fs::directory_options::skip_permission_denied;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, options, isMissing))
        if (entry.is_regular_file())
            files[entry.path()] = Describe(app, entry, folder);
    Json data = Json::NewArray();
    for (auto& [path, file] : files)
        data.Add(std::move(file));
    Json list = Json::NewObject();
    list.Set("data", std::move(data));
    return list.Dump();
}

static HttpResponse SendFile(const std::string& path)
{
    const std::string folder = BackEnd::Folder() + "/Live";
    // Without a slash, find gives npos and the minimum is the length: "Dunmarrow" has end 9 and
    // asks for the list. "Dunmarrow/values.json" has end 9 too, but goes on, and the name starts
    // at 10. The app's name doesn't choose a folder: it only goes into the locations of the list.
    const size_t end = std::min(path.find('/'), path.size());
    HttpResponse response;
    response.status = 200;
    if (end == path.size())
        response.text = List(path, folder);
    else if (const std::string file = SafePath(folder, path.substr(end + 1)); fs::is_regular_file(file))
        response.text = Files::Read(file).value_or("");
    else
    {
        // A directory ends here as well, since only regular files are sent.
        response.status = 404;
        response.error = "There is no such file";
    }
    return response;
}

// A field of a form with several parts (multipart/form-data)
static std::string ReadField(const std::string& form, std::string_view name)
{
    static constexpr std::string_view blankLine = "\r\n\r\n";
    // The form's first line is its boundary. The line break put before it belongs to the boundary
    // and not to the value: a form that starts with "--x" is searched for "\r\n--x", so a value
    // comes out without a break at its end.
    const std::string boundary = "\r\n" + form.substr(0, form.find("\r\n"));
    const size_t head = form.find(Format("name=\"{0}\"", name));
    // A failed search hands npos on, so a missing name, blank line or closing boundary ends in the
    // same error.
    const size_t begin = head == form.npos ? form.npos : form.find(blankLine, head);
    const size_t end = begin == form.npos ? form.npos : form.find(boundary, begin + blankLine.size());
    if (end == form.npos)
        throw ArgumentError(Format("The form has no field '{0}'", name));
    return form.substr(begin + blankLine.size(), end - begin - blankLine.size());
}

static HttpResponse TakeFile(const std::string& form)
{
    // Both fields are read before Write is entered, so a form that lacks one of them throws and
    // writes nothing.
    Files::Write(SafePath(BackEnd::Folder() + "/Live", ReadField(form, "key")), ReadField(form, "upload"));
    HttpResponse response;
    response.status = 200;
    response.text = "{}";
    return response;
}

static Task<HttpResponse> Answer(Http::Message message)
{
    HttpResponse response;
    const bool answers = co_await BackEnd::Answers();
    if (!answers)
    {
        response.error = "The drive doesn't answer";
        co_return response;
    }
    try
    {
        response =
            message.method == "POST"
                ? TakeFile(message.text)
                : SendFile(ReplaceAll(message.url.substr(std::string_view(LiveFiles::address).size()), "%20", " "));
    }
    catch (const std::exception& error) // a name that leads out of the folder, a file that can't be read
    {
        response.status = 500;
        response.error = error.what();
    }
    co_return response;
}

// The comma gives the constant a value, since the registration is wanted only for its effect.
[[maybe_unused]] static const bool isOpen = (Http::AnswerHere(LiveFiles::address, &Answer), true);
