using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Translates the window's events into input and state changes of the stage.</summary>
internal sealed unsafe class WindowEvents(Stage stage, SDL_Window* window)
{
    private static readonly Dictionary<SDL_Keycode, Key> Keys = new()
    {
        [SDL_Keycode.SDLK_ESCAPE] = Key.Escape,
        [SDL_Keycode.SDLK_RETURN] = Key.Enter,
        [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
        [SDL_Keycode.SDLK_SPACE] = Key.Space,
        [SDL_Keycode.SDLK_TAB] = Key.Tab,
        [SDL_Keycode.SDLK_BACKSPACE] = Key.Backspace,
        [SDL_Keycode.SDLK_DELETE] = Key.Delete,
        [SDL_Keycode.SDLK_LEFT] = Key.Left,
        [SDL_Keycode.SDLK_RIGHT] = Key.Right,
        [SDL_Keycode.SDLK_UP] = Key.Up,
        [SDL_Keycode.SDLK_DOWN] = Key.Down,
        [SDL_Keycode.SDLK_HOME] = Key.Home,
        [SDL_Keycode.SDLK_END] = Key.End,
        [SDL_Keycode.SDLK_PAGEUP] = Key.PageUp,
        [SDL_Keycode.SDLK_PAGEDOWN] = Key.PageDown,
        [SDL_Keycode.SDLK_GRAVE] = Key.Backquote,
    };

    /// <summary>A position far outside the window.</summary>
    private static readonly Vector2 Nowhere = new(-1e6f);

    /// <summary>The shortest possible time between releasing the button and pressing it again, in nanoseconds.</summary>
    private const ulong MinClickInterval = 30_000_000;

    // The numbers of the mouse buttons.
    private const int LeftButton = 1, RightButton = 3, BackButton = 4;

    /// <summary>Where the first finger touched the screen, or null if none does.</summary>
    private Vector2? _finger;

    /// <summary>When the mouse button was released last, in nanoseconds.</summary>
    private ulong _releasedAt;

    public bool IsOnWayland { private get; init; } = SDL_GetCurrentVideoDriver() == "wayland";

    public void Handle(in SDL_Event sdlEvent)
    {
        switch (sdlEvent.Type)
        {
            // Raised by Cmd+Q on macOS. Players may press it by accident during a match, so treat it like closing the window, which asks them first.
            case SDL_EventType.SDL_EVENT_QUIT when OperatingSystem.IsMacOS():
                stage.Close();
                break;
            case SDL_EventType.SDL_EVENT_QUIT:
                stage.Quit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                stage.Close();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                stage.View.Follow(sdlEvent.window.data1, sdlEvent.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                stage.HasFocus = sdlEvent.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
            case SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                stage.IsPaused = sdlEvent.Type == SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED;
                break;
            // Wayland doesn't report that the player has minimised the window, only that no part of it can be seen.
            case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED or SDL_EventType.SDL_EVENT_WINDOW_EXPOSED when IsOnWayland:
                stage.IsPaused = sdlEvent.Type == SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED;
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                stage.Input.Move(ToWorld(sdlEvent.motion.x, sdlEvent.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !stage.Input.Pointer.IsDown:
                stage.Input.Move(Nowhere);
                break;
            // Ignore duplicates: X11 reports a short tap twice if the window manager only passes it on afterwards.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                when sdlEvent.button is { button: LeftButton, clicks: > 1 } && sdlEvent.button.timestamp - _releasedAt < MinClickInterval:
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when sdlEvent.button.button == LeftButton:
                stage.Input.Press(ToWorld(sdlEvent.button.x, sdlEvent.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when sdlEvent.button.button == LeftButton:
                _releasedAt = sdlEvent.button.timestamp;
                stage.Input.Release(ToWorld(sdlEvent.button.x, sdlEvent.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when sdlEvent.button.button == BackButton:
                stage.Input.GoBack();
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when sdlEvent.button.button == RightButton:
                var rightClick = new InputReport(InputKind.SideButton, ToWorld(sdlEvent.button.x, sdlEvent.button.y));
                stage.Input.Report(rightClick with { Modifiers = Translate(SDL_GetModState()) });
                break;
            // Only report the second finger, because the first one also arrives as mouse events.
            case SDL_EventType.SDL_EVENT_FINGER_DOWN when _finger is { } first:
                stage.Input.Report(new InputReport(InputKind.SecondFinger, first));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                _finger = ToWorld(sdlEvent.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                _finger = null;
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                stage.Input.Wheel(ToWorld(sdlEvent.wheel.mouse_x, sdlEvent.wheel.mouse_y), new(sdlEvent.wheel.x, sdlEvent.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                stage.Input.Type(sdlEvent.text.GetText() ?? "");
                break;
            // Unfinished input. It never arrives on X11, where the system shows it in a window of its own.
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                stage.Input.Compose(sdlEvent.edit.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when AsksForFullscreen(sdlEvent.key):
                if (!sdlEvent.key.repeat) WindowPlacement.ToggleFullscreen(window);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when Translate(sdlEvent.key.key) is var key and not Key.None:
                stage.Input.PressKey(key, Translate(sdlEvent.key.mod), sdlEvent.key.repeat);
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP when Translate(sdlEvent.key.key) is var key and not Key.None:
                stage.Input.ReleaseKey(key);
                break;
        }
    }

    private Vector2 ToWorld(float x, float y) => stage.View.ToWorld(new Vector2(x, y) * SDL_GetWindowPixelDensity(window) * stage.View.ResolutionScale);

    private Vector2 ToWorld(in SDL_TouchFingerEvent finger) =>
        stage.View.ToWorld(new Vector2(finger.x * stage.View.PixelWidth, finger.y * stage.View.PixelHeight));

    private static bool AsksForFullscreen(in SDL_KeyboardEvent key) =>
        key.key == SDL_Keycode.SDLK_F11 || (key.key == SDL_Keycode.SDLK_RETURN && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);

    private static Key Translate(SDL_Keycode code) => code switch
    {
        >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z => Key.A + (int)(code - SDL_Keycode.SDLK_A),
        >= SDL_Keycode.SDLK_0 and <= SDL_Keycode.SDLK_9 => Key.D0 + (int)(code - SDL_Keycode.SDLK_0),
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => Key.F1 + (int)(code - SDL_Keycode.SDLK_F1),
        _ => Keys.GetValueOrDefault(code),
    };

    private static KeyModifiers Translate(SDL_Keymod modifiers)
    {
        var translated = KeyModifiers.None;
        if ((modifiers & SDL_Keymod.SDL_KMOD_SHIFT) != 0) translated |= KeyModifiers.Shift;
        // The key GUI is Cmd on macOS, where it is used like Ctrl.
        if ((modifiers & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0) translated |= KeyModifiers.Control;
        if ((modifiers & SDL_Keymod.SDL_KMOD_ALT) != 0) translated |= KeyModifiers.Alt;
        return translated;
    }
}
