#pragma once

#include <string>
#include <string_view>
#include <vector>

enum class Severity
{
    Info,
    Warning,
    Error
};

struct LogLine
{
    Severity severity;
    std::string text;
};

// The one log of the program. Main thread only.
namespace Log
{
void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);

// The lowest severity that is printed. Captures and the error count see every line.
void SetMinimumSeverity(Severity lowest);

// Gets every line as well, marked as it is printed: "error: The vault is empty".
void SetListener(void (*listener)(std::string_view line));

// How many errors were written since the program started.
int ErrorCount();

// Collects every line that is written while it lives, and keeps it off the terminal: for tests.
class Capture
{
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    const std::vector<LogLine>& Lines() const { return lines; }
    bool Has(Severity severity, std::string_view part) const;
    int Count(Severity severity) const;
    // As one text, a line each: a test that expects "" prints what it found instead.
    std::string Text(Severity lowest = Severity::Info) const;
    std::string Errors() const { return Text(Severity::Error); }

private:
    friend void Write(Severity severity, std::string_view text);
    std::vector<LogLine> lines;
    Capture* outer;
    int errorsBefore;
};
} // namespace Log
