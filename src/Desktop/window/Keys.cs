/*
 * Translates SDL's key, game pad and mouse codes into the engine's Key, so that one set of values
 * stands for all three kinds of input. The type of the argument picks the overload of Of. Each is
 * a plain lookup without state, and a code that it doesn't list becomes Key.None rather than an
 * error.
 */
using Engine;
using SDL;
using static SDL.SDL_GamepadButton;
using static SDL.SDL_Scancode;

/// <summary>The window library's names for keys and buttons, turned into ours.</summary>
static class Keys
{
    /// <summary>
    /// Scancodes tell where a key sits, not what is printed on it: the key marked A on a French
    /// keyboard arrives as Q. The ranges are turned by distance, so SDL_SCANCODE_C, two after A,
    /// becomes Key.A + 2. This holds only while Key keeps its letters, Digit1 to Digit9, F1 to F12
    /// and Pad1 to Pad9 in unbroken order. Both zeros have their own case because SDL puts them
    /// after the nine.
    /// </summary>
    public static Key Of(SDL_Scancode code) =>
        code switch
        {
            >= SDL_SCANCODE_A and <= SDL_SCANCODE_Z => Key.A + (code - SDL_SCANCODE_A),
            SDL_SCANCODE_0 => Key.Digit0,
            >= SDL_SCANCODE_1 and <= SDL_SCANCODE_9 => Key.Digit1 + (code - SDL_SCANCODE_1),
            >= SDL_SCANCODE_F1 and <= SDL_SCANCODE_F12 => Key.F1 + (code - SDL_SCANCODE_F1),
            SDL_SCANCODE_KP_0 => Key.Pad0,
            >= SDL_SCANCODE_KP_1 and <= SDL_SCANCODE_KP_9 => Key.Pad1 + (code - SDL_SCANCODE_KP_1),
            SDL_SCANCODE_KP_ENTER => Key.PadEnter,
            SDL_SCANCODE_UP => Key.Up,
            SDL_SCANCODE_DOWN => Key.Down,
            SDL_SCANCODE_LEFT => Key.Left,
            SDL_SCANCODE_RIGHT => Key.Right,
            SDL_SCANCODE_RETURN => Key.Enter,
            // The back button of a phone or a keyboard does the same.
            SDL_SCANCODE_ESCAPE or SDL_SCANCODE_AC_BACK => Key.Escape,
            SDL_SCANCODE_BACKSPACE => Key.Backspace,
            SDL_SCANCODE_TAB => Key.Tab,
            SDL_SCANCODE_SPACE => Key.Space,
            SDL_SCANCODE_DELETE => Key.Delete,
            SDL_SCANCODE_INSERT => Key.Insert,
            SDL_SCANCODE_HOME => Key.Home,
            SDL_SCANCODE_END => Key.End,
            SDL_SCANCODE_PAGEUP => Key.PageUp,
            SDL_SCANCODE_PAGEDOWN => Key.PageDown,
            SDL_SCANCODE_MINUS => Key.Minus,
            SDL_SCANCODE_EQUALS => Key.Equals,
            SDL_SCANCODE_LEFTBRACKET => Key.LeftBracket,
            SDL_SCANCODE_RIGHTBRACKET => Key.RightBracket,
            SDL_SCANCODE_BACKSLASH => Key.Backslash,
            SDL_SCANCODE_SEMICOLON => Key.Semicolon,
            SDL_SCANCODE_APOSTROPHE => Key.Apostrophe,
            SDL_SCANCODE_GRAVE => Key.Backquote,
            SDL_SCANCODE_COMMA => Key.Comma,
            SDL_SCANCODE_PERIOD => Key.Period,
            SDL_SCANCODE_SLASH => Key.Slash,
            SDL_SCANCODE_LSHIFT => Key.LeftShift,
            SDL_SCANCODE_RSHIFT => Key.RightShift,
            SDL_SCANCODE_LCTRL => Key.LeftControl,
            SDL_SCANCODE_RCTRL => Key.RightControl,
            SDL_SCANCODE_LALT => Key.LeftAlt,
            SDL_SCANCODE_RALT => Key.RightAlt,
            SDL_SCANCODE_LGUI => Key.LeftSystem,
            SDL_SCANCODE_RGUI => Key.RightSystem,
            _ => Key.None,
        };

    /// <summary>
    /// The four face buttons also go by place, so South is the lowest one whatever letter a pad
    /// prints there. Presses of the sticks are not listed and give Key.None.
    /// </summary>
    public static Key Of(SDL_GamepadButton button) =>
        button switch
        {
            SDL_GAMEPAD_BUTTON_SOUTH => Key.ControllerSouth,
            SDL_GAMEPAD_BUTTON_EAST => Key.ControllerEast,
            SDL_GAMEPAD_BUTTON_WEST => Key.ControllerWest,
            SDL_GAMEPAD_BUTTON_NORTH => Key.ControllerNorth,
            SDL_GAMEPAD_BUTTON_START => Key.ControllerStart,
            SDL_GAMEPAD_BUTTON_BACK => Key.ControllerBack,
            SDL_GAMEPAD_BUTTON_LEFT_SHOULDER => Key.ControllerLeftShoulder,
            SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER => Key.ControllerRightShoulder,
            SDL_GAMEPAD_BUTTON_DPAD_UP => Key.ControllerUp,
            SDL_GAMEPAD_BUTTON_DPAD_DOWN => Key.ControllerDown,
            SDL_GAMEPAD_BUTTON_DPAD_LEFT => Key.ControllerLeft,
            SDL_GAMEPAD_BUTTON_DPAD_RIGHT => Key.ControllerRight,
            _ => Key.None,
        };

    /// <summary>
    /// Only the middle and right buttons have a Key here. The left one gives Key.None, as do the
    /// extra buttons at the side.
    /// </summary>
    public static Key Of(SDLButton mouseButton) =>
        mouseButton switch
        {
            SDLButton.SDL_BUTTON_MIDDLE => Key.MouseMiddle,
            SDLButton.SDL_BUTTON_RIGHT => Key.MouseRight,
            _ => Key.None,
        };
}
