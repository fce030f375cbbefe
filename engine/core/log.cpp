/*
 * Sends each line to the listener, if one is set, and then either to the innermost capture or,
 * when there is none, to stderr if it is severe enough. Info, Warning and Error all go through
 * Write, which uses file-level state without a lock. Captures form a stack through their outer
 * pointers, so they must end in the reverse order of their start.
 */
#include "engine/core/log.h"

#include <algorithm>
#include <cstdio>

namespace Log
{
static Severity printed = Severity::Info;
static int errorCount = 0;
static Capture* capture = nullptr;
static void (*listener)(std::string_view line) = nullptr;

void Write(Severity severity, std::string_view text)
{
    if (severity == Severity::Error)
        ++errorCount;
    // Indexed by the value of the severity, so the order here must follow the enum.
    static constexpr const char* marks[] = {"", "warning: ", "error: "};
    const std::string line = marks[int(severity)] + std::string(text);
    if (listener)
        listener(line);
    if (capture)
    {
        capture->lines.push_back({severity, std::string(text)});
        return;
    }
    if (severity >= printed)
        std::fprintf(stderr, "%s\n", line.c_str());
}

void Info(std::string_view text)
{
    Write(Severity::Info, text);
}
void Warning(std::string_view text)
{
    Write(Severity::Warning, text);
}
void Error(std::string_view text)
{
    Write(Severity::Error, text);
}
void SetMinimumSeverity(Severity lowest)
{
    printed = lowest;
}
void SetListener(void (*newListener)(std::string_view line))
{
    listener = newListener;
}
int ErrorCount()
{
    return errorCount;
}

Capture::Capture() : outer(capture), errorsBefore(errorCount)
{
    capture = this;
}

Capture::~Capture()
{
    capture = outer;
    // Errors written during the capture stop counting when it ends: with 2 before and 3 inside,
    // the count is 2 again.
    errorCount = errorsBefore;
}

bool Capture::Has(Severity severity, std::string_view part) const
{
    return std::any_of(lines.begin(), lines.end(),
                       [&](const LogLine& line)
                       { return line.severity == severity && line.text.find(part) != std::string::npos; });
}

int Capture::Count(Severity severity) const
{
    return int(std::count_if(lines.begin(), lines.end(), [&](const LogLine& l) { return l.severity == severity; }));
}

std::string Capture::Text(Severity lowest) const
{
    std::string all;
    for (const LogLine& line : lines)
        if (line.severity >= lowest)
            all += line.text + '\n';
    return all;
}
} // namespace Log
