namespace Engine;

/// <summary>Everything that can be pressed, by its place on the device and not by the letter on it.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Up, Down, Left, Right,
    Enter, Escape, Backspace, Tab, Space, Delete, Insert, Home, End, PageUp, PageDown,
    Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Apostrophe, Backquote, Comma, Period, Slash,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftSystem, RightSystem,
    Pad0, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, PadEnter,
    MouseLeft, MouseRight, MouseMiddle,
    /// <summary>Any finger on the world, not on a screen.</summary>
    Touch,
    ControllerSouth, ControllerEast, ControllerWest, ControllerNorth, ControllerStart, ControllerBack,
    ControllerLeftShoulder, ControllerRightShoulder, ControllerUp, ControllerDown, ControllerLeft, ControllerRight,
    /// <summary>The left stick, pushed further that way than any other.</summary>
    StickUp, StickDown, StickLeft, StickRight,
}
