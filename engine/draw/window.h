#pragma once

#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What the player or the desktop did. Positions are in pixels from the lower left corner.
struct WindowEvent
{
    enum class Kind
    {
        TouchDown,
        TouchMove,
        TouchUp,
        MouseDown,
        MouseMove, // with its left button down
        MouseUp,
        Wheel,
        KeyDown,
        KeyUp,
        Text,
        Composition, // an input method may still change it
        Resized,
        Uncovered, // what was drawn may be lost
        FocusGained,
        FocusLost,
        Quit
    };

    Kind kind;
    glm::vec2 position{0};
    int finger = 0;      // which finger touched
    int button = 0;      // 0 left, 1 right, 2 middle
    float wheel = 0;     // steps away from the player
    std::string text;    // the name of a key ("S", "Left Shift", "Return"), or what is written
    bool repeat = false; // the key was held down
};

struct Area;
struct Pixels;

struct WindowOptions
{
    std::string title = "Game";
    glm::ivec2 size{1280, 720};         // in points
    glm::ivec2 smallestSize{640, 360};  // that it can be given by hand
    std::optional<glm::ivec2> position; // of its upper left corner; none: the middle of the screen
    bool fullScreen = false;            // the size and the position are for the time after it,
    bool maximised = false;             // and after this
    bool headless = false;              // draws in memory, without a display
};

// The one window of the program, and the drawing context that belongs to it. F11 and Alt+Enter switch it to the full
// screen and back.
class Window
{
public:
    // Throws an InvalidOperationError that tells the player what to do when there is no display.
    explicit Window(const WindowOptions& options);
    ~Window();

    // Called when the X server goes, wherever the program is right now: it may save, but touch no window. Then the
    // program ends.
    static void OnDisplayLost(void (*save)());

    std::vector<WindowEvent> PollEvents();
    void Activate(); // what is drawn from now on goes here, as it does since the window opened
    void Swap();     // shows what was drawn

    glm::ivec2 PixelSize() const;
    glm::ivec2 PointSize() const;
    float PixelsPerPoint() const; // on the screen that it is on
    glm::ivec2 Position() const;  // on the desktop, in points from its upper left corner
    void Resize(glm::ivec2 points);
    void SetFullScreen(bool on);
    void SetIcon(Pixels picture);  // in task bars and where somebody chooses a window
    void Raise();                  // before the windows of other programs, as far as the desktop lets it
    void AllowDarkScreen(bool);    // that the desktop saves the screen, locks and sleeps: not until told so
    WindowOptions Options() const; // which open it again as it is now

    void SetTextInput(bool wanted);        // typed texts arrive while wanted
    void PlaceTextInput(const Area& area); // where they go: an input method shows its suggestions beside it

private:
    void RememberOwnSize();

    struct Handles;
    WindowOptions options; // as it was when it last had a size of its own
    glm::ivec2 lastSize{0};
    std::unique_ptr<Handles> handles;
};
