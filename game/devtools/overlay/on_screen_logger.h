#pragma once

#include "engine/scene/component.h"

#include <glm/vec4.hpp>
#include <string>
#include <string_view>

class Label;

// For developers: L brings the last messages of the log over the game, with the frame rate above them, and takes them
// away again.
class OnScreenLogger : public Component
{
public:
    static void Describe(Class<OnScreenLogger>& c);

    static inline float FPS = 0;                 // in real time, averaged; 0 until there is an average
    static inline glm::vec4 m_color{0, 1, 0, 1}; // how good that is

protected:
    void OnUpdate() override;

private:
    void MeasureRate();
    std::string Text() const;
    std::string Shown(std::string_view line) const; // empty: it isn't wanted

    float fpsUpdateInterval = 0.5f; // seconds
    int maxLogs = 20;               // lines
    int stackTraceLines = 3;        // of whatever a message tells below its first line
    bool logErrors = true;
    bool logWarnings = true;
    bool logLogs = true;
    std::string errorColor = "#FF0000";
    std::string warningColor = "#FFEB04";
    std::string logColor = "#FFFFFF";

    float m_accum = 0; // of the rates of single frames
    int m_frames = 0;
    float m_timeLeft = 0;
    bool showLogs = false;
    Ref<Label> logText; // none until somebody wants to see it
};

// Writes that frame rate into the label beside it.
class FPSCounter : public Component
{
public:
    static void Describe(Class<FPSCounter>& c);

protected:
    void OnUpdate() override;
};
