/*
 * Keeps a running frame rate and, when asked, lays the latest log messages over the game, both for
 * debug users only. OnScreenLogger publishes the rate and its colour as statics, and FPSCounter
 * copies them into its own label on each update, so the two components need no reference to each
 * other. The log label is created on first use and afterwards only switched on and off.
 */
#include "game/devtools/overlay/on_screen_logger.h"

#include "engine/core/number_text.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/log_file.h"
#include "engine/loop/time.h"
#include "engine/scene/templates.h"
#include "engine/ui/label.h"
#include "game/framework/start/tracking_consent.h"

#include <algorithm>
#include <ranges>

DESCRIBE(OnScreenLogger)
{
    c.Extends<Component>();
    FIELDS(fpsUpdateInterval, maxLogs, stackTraceLines, logErrors, logWarnings, logLogs, errorColor, warningColor,
           logColor);
}

DESCRIBE(FPSCounter)
{
    c.Extends<Component>();
}

void OnScreenLogger::OnUpdate()
{
    if (!DebugAdID::IsDebugUser())
        return;
    MeasureRate();
    if (DebugAdID::WasKeyPressed("L"))
        showLogs = !showLogs;
    if (showLogs && !logText)
        logText = Instantiate("debug/log", &GetObject()).FindChild("Log/Lines")->Find<Label>();
    if (!logText)
        return;
    logText->GetObject().Parent()->SetActive(showLogs);
    if (showLogs)
        logText->SetText(Text());
}

void OnScreenLogger::MeasureRate()
{
    const float frame = Time::PictureDelta();
    if (frame <= 0)
        return;
    // This sums the rates of single frames, so the result is their mean: frames of 0.01 s and 0.03
    // s give (100 + 33.3) / 2 = 66.7.
    m_accum += 1 / frame;
    ++m_frames;
    // The time left starts at 0, so the very first frame already yields a value. After that one
    // comes each fpsUpdateInterval.
    m_timeLeft -= frame;
    if (m_timeLeft > 0)
        return;
    static constexpr glm::vec4 red{1, 0, 0, 1}, yellow{1, 235 / 255.0f, 4 / 255.0f, 1}, green{0, 1, 0, 1};
    FPS = m_accum / float(m_frames);
    // The limits belong to the better colour: exactly 30 is yellow and exactly 55 is green.
    m_color = FPS < 30 ? red : FPS < 55 ? yellow : green;
    m_accum = 0;
    m_frames = 0;
    m_timeLeft = fpsUpdateInterval;
}

std::string OnScreenLogger::Shown(std::string_view line) const
{
    const bool isError = line.starts_with("error: "), isWarning = line.starts_with("warning: ");
    if (isError ? !logErrors : isWarning ? !logWarnings : !logLogs)
        return "";
    size_t end = 0;
    // Finds the line break at which to cut. The first search starts at 0, later ones just behind
    // the last hit. With stackTraceLines at 3 there are up to four searches, so four lines stay. A
    // shorter message ends in npos, and substr then takes all of it.
    for (int i = 0; i <= stackTraceLines && end != line.npos; ++i)
        end = line.find('\n', end + (i > 0));
    return Format("<color={0}>{1}</color>",
                  isError     ? errorColor
                  : isWarning ? warningColor
                              : logColor,
                  line.substr(0, end));
}

// The newest stands last.
std::string OnScreenLogger::Text() const
{
    std::string text;
    int count = 0; // of lines
    for (const std::string& line : LogFile::LastLines() | std::views::reverse)
    {
        const std::string shown = Shown(line);
        count += shown.empty() ? 0 : 1 + int(std::ranges::count(shown, '\n'));
        // Messages are taken whole or not at all: with 18 lines collected, one of 4 makes 22, over
        // a limit of 20, and the walk ends there, even if an older message would still fit.
        if (count > maxLogs)
            break;
        if (!shown.empty())
            text = text.empty() ? shown : shown + "\n" + text;
    }
    return text;
}

void FPSCounter::OnUpdate()
{
    Label& label = GetObject().Need<Label>();
    label.SetText(ToText(OnScreenLogger::FPS, "F2") + " FPS");
    label.color = OnScreenLogger::m_color;
}
