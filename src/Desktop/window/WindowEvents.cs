/*
 * Empties SDL's event queue on each Poll and turns what it finds into input events for the game or
 * into pauses, focus changes and leaving for the application. An event passes down a chain: Take
 * handles the window, keys and text, hands the rest to TakePointer, and that hands the rest to
 * TakeGamepad, where an unknown one is dropped. Once the queue is empty, text input is switched to
 * match the field being written in. Finger places, stick and window flags outlast a single Poll,
 * because one gesture or one absence spans many events.
 */
using System.Numerics;
using Engine;
using SDL;
using static SDL.SDL3;

/// <summary>Passes the events of the window, keys, pointers and gamepads on to the game.</summary>
sealed unsafe class WindowEvents(Window window, Input input, Application application)
{
    // The system gives fingers any numbers. The game counts them from 1, by their places in this list.
    readonly List<SDL_FingerID?> _fingers = [];
    /// <summary>
    /// SDL reports one axis at a time, so the last value of the other is kept here and both are fed
    /// together.
    /// </summary>
    Vector2 _stick;
    /// <summary>
    /// The first stays set until TakeExposure fetches it. The second notes that a minimised or
    /// covered window caused the pause, and Return clears it.
    /// </summary>
    bool _isExposed,
        _isHidden;

    /// <summary>Where the system was last told that the caret is, in its own units.</summary>
    (int Left, int Top, int Wide, int High) _caret;

    /// <summary>
    /// When the window loses the focus or a gamepad goes, SDL first lets go of all that is held, and only then says
    /// why. The player has released nothing, and a charged skill would go off.
    /// </summary>
    static bool IsLosingKeys =>
        SDL_HasEvent((uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST)
        || SDL_HasEvent((uint)SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED);

    /// <summary>
    /// A stick counts from 16384 of 32767 onwards, in either direction. The cast to int matters,
    /// since Math.Abs of the short -32768 would throw.
    /// </summary>
    static bool ShowsPlayer(in SDL_Event happened) =>
        happened.Type
            is SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED
                or SDL_EventType.SDL_EVENT_KEY_DOWN
                or SDL_EventType.SDL_EVENT_MOUSE_MOTION
                or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                or SDL_EventType.SDL_EVENT_FINGER_DOWN
                or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN
        // A stick that nobody touches may tremble.
        || happened.Type == SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION
            && Math.Abs((int)happened.gaxis.value) > short.MaxValue / 2;

    public void Poll(in CanvasFit fit)
    {
        SDL_Event happened;
        // Events must be handled one by one as they leave the queue: IsLosingKeys looks at those
        // still waiting, and would find nothing if all were fetched first.
        while (SDL_PollEvent(&happened))
            Take(happened, fit);
        ShowKeyboard(fit);
    }

    /// <summary>Whether the window has lost its picture, or its size, since this was last asked.</summary>
    public bool TakeExposure()
    {
        // Reading clears the flag, so a second call gives false until another event sets it.
        bool isExposed = _isExposed;
        _isExposed = false;
        return isExposed;
    }

    void Take(in SDL_Event happened, in CanvasFit fit)
    {
        // SDL stamps events in nanoseconds, on the clock that WindowTime reads too. 2,500,000,000
        // becomes 2.5 s.
        double time = happened.common.timestamp / 1e9;
        // After a sleep of the machine the game waits for its player.
        if (application.IsPaused && ShowsPlayer(happened) && !window.IsHidden)
            Return();
        // The event that ended a pause is still handled here, so the key that wakes the game also
        // reaches the input.
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                application.Leave();
                break;
            // Some desktops don't say that a window is minimised, but only that nothing of it can be seen. A Mac says
            // both, and a fight goes on when another window lies in front.
            case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED when OperatingSystem.IsMacOS():
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED:
                _isHidden = true;
                application.SetPaused(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                Return();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED or SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                _isExposed = true;
                // Only a pause that came from hiding ends here. One that began otherwise, with
                // _isHidden false, waits for a sign of the player.
                if (_isHidden && !window.IsHidden)
                    Return();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                application.SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                // From now on, key releases go to another window.
                input.Feed(new(time, InputKind.AllLost));
                // Listeners to the focus are called at once, so the loss of the keys is fed before
                // them.
                application.SetFocus(false);
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                Press(
                    time,
                    happened.key.repeat ? InputKind.KeyRepeat : InputKind.KeyDown,
                    Keys.Of(happened.key.scancode)
                );
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                Press(time, InputKind.KeyUp, Keys.Of(happened.key.scancode));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                input.Feed(new(time, InputKind.Text, Text: happened.text.GetText() ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                input.Feed(new(time, InputKind.Composition, Text: happened.edit.GetText() ?? ""));
                break;
            default:
                TakePointer(happened, time, fit);
                break;
        }
    }

    /// <summary>
    /// Several events may announce the same return. SetPaused ignores a state it already has, so
    /// its listeners hear of it once.
    /// </summary>
    void Return()
    {
        _isHidden = false;
        application.SetPaused(false);
    }

    void TakePointer(in SDL_Event happened, double time, in CanvasFit fit)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                Point(time, InputKind.PointerMove, InputEvent.Mouse, happened.motion.x, happened.motion.y, fit);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                bool isDown = happened.button.down;
                // Only the left button acts as a pointer. The others go the way of keys, and so
                // follow the rules in Press.
                if (happened.button.Button == SDLButton.SDL_BUTTON_LEFT)
                    Point(
                        time,
                        isDown ? InputKind.PointerDown : InputKind.PointerUp,
                        InputEvent.Mouse,
                        happened.button.x,
                        happened.button.y,
                        fit
                    );
                else
                    Press(time, isDown ? InputKind.KeyDown : InputKind.KeyUp, Keys.Of(happened.button.Button));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                // Place holds the distance scrolled here, not a spot on the canvas, so it isn't
                // converted by the fit.
                input.Feed(new(time, InputKind.Scroll, Place: new(happened.wheel.x, happened.wheel.y)));
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                Touch(time, InputKind.PointerDown, happened.tfinger, fit);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Touch(time, InputKind.PointerMove, happened.tfinger, fit);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Touch(time, InputKind.PointerUp, happened.tfinger, fit);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Touch(time, InputKind.PointerLost, happened.tfinger, fit);
                break;
            default:
                TakeGamepad(happened, time);
                break;
        }
    }

    void TakeGamepad(in SDL_Event happened, double time)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                // SDL sends buttons and axes only of gamepads that have been opened. Those plugged
                // in before the start are announced by this event too.
                SDL_OpenGamepad(happened.gdevice.which);
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                input.Feed(new(time, InputKind.AllLost));
                SDL_CloseGamepad(SDL_GetGamepadFromID(happened.gdevice.which));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN:
                Press(time, InputKind.KeyDown, Keys.Of(happened.gbutton.Button));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                Press(time, InputKind.KeyUp, Keys.Of(happened.gbutton.Button));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                // Both axes are brought to about -1 to 1. SDL counts downwards, so Y changes its
                // sign: 32767, fully down, becomes -1. Triggers and the right stick feed nothing.
                if (happened.gaxis.Axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTX)
                    _stick.X = happened.gaxis.value / 32767f;
                else if (happened.gaxis.Axis == SDL_GamepadAxis.SDL_GAMEPAD_AXIS_LEFTY)
                    _stick.Y = -happened.gaxis.value / 32767f;
                else
                    break;
                // The new value is stored even when it isn't fed. Otherwise a later event of one
                // axis would bring back the old value of the other.
                if (!IsLosingKeys)
                    input.Feed(new(time, InputKind.Stick, Place: _stick));
                break;
        }
    }

    /// <summary>
    /// Drops keys the game has no name for, and releases that SDL makes up before a loss. The
    /// AllLost that follows stands in for those releases.
    /// </summary>
    void Press(double time, InputKind kind, Key key)
    {
        if (key != Key.None && !(kind == InputKind.KeyUp && IsLosingKeys))
            input.Feed(new(time, kind, key));
    }

    void Point(double time, InputKind kind, int pointer, float x, float y, in CanvasFit fit)
    {
        // The mouse is given in window units, while the fit takes pixels. At a density of 2, x =
        // 100 is pixel 200.
        float density = window.Density;
        input.Feed(new(time, kind, Pointer: pointer, Place: fit.ToCanvas(x * density, y * density)));
    }

    /// <summary>
    /// A finger keeps its place from down to up. With two fingers down as pointers 1 and 2, lifting
    /// the first empties its place: the next to land is pointer 1, and the other stays 2.
    /// </summary>
    void Touch(double time, InputKind kind, in SDL_TouchFingerEvent finger, in CanvasFit fit)
    {
        int at = _fingers.IndexOf(finger.fingerID);
        if (at < 0)
        {
            // A finger whose landing wasn't seen, or that has already gone, has no place, so its
            // moves and releases are ignored.
            if (kind != InputKind.PointerDown)
                return;
            // A new finger gets the first free place.
            at = _fingers.IndexOf(null);
            if (at < 0)
            {
                at = _fingers.Count;
                _fingers.Add(null);
            }
            _fingers[at] = finger.fingerID;
        }
        // The place is free for the next finger, but this last event still goes out under the old
        // number, which is kept in at.
        if (kind is InputKind.PointerUp or InputKind.PointerLost)
            _fingers[at] = null;
        (int width, int height) = window.Size;
        // Fingers come as fractions of the window, so the size alone converts them, without the
        // density: 0.5 of a width of 1920 is 960.
        input.Feed(new(time, kind, Pointer: at + 1, Place: fit.ToCanvas(finger.x * width, finger.y * height)));
    }

    /// <summary>
    /// The system's input method works only while a field is written in, or it would take the hero's keys.
    /// </summary>
    void ShowKeyboard(in CanvasFit fit)
    {
        if (input.Field is { } field)
            TellCaret(field.Caret, fit);
        // SDL itself is asked for the state, so input is started or stopped only when it differs
        // from what the field needs, not on every Poll.
        bool isOn = SDL_TextInputActive(window.Handle);
        if (input.Field is null && isOn)
            SDL_StopTextInput(window.Handle);
        else if (input.Field is not null && !isOn)
            SDL_StartTextInput(window.Handle);
    }

    void TellCaret(Area caret, in CanvasFit fit)
    {
        // Goes the opposite way to Point, from canvas to window units. With 3 pixels per unit and
        // a density of 2 the scale is 1.5, so a caret 20 high becomes 30. The canvas counts
        // upwards and the window downwards, hence Height minus the upper edge. A thin caret would
        // be cut to 0, so each side is at least 1.
        float scale = fit.PixelsPerUnit / window.Density;
        (int Left, int Top, int Wide, int High) now = (
            (int)(fit.Left / window.Density + caret.Least.X * scale),
            (int)(fit.Top / window.Density + (CanvasFit.Height - caret.Most.Y) * scale),
            Math.Max(1, (int)(caret.Size.X * scale)),
            Math.Max(1, (int)(caret.Size.Y * scale))
        );
        // Compared after rounding, so a caret that rests or moves by less than a unit causes no
        // call.
        if (now == _caret)
            return;
        _caret = now;
        var place = new SDL_Rect
        {
            x = now.Left,
            y = now.Top,
            w = now.Wide,
            h = now.High,
        };
        // The 0 puts the cursor at the left edge of the area.
        SDL_SetTextInputArea(window.Handle, &place, 0);
    }
}
