/*
 * Feeds SDL's event queue, by pushed events or a virtual game pad, and checks what a real window's
 * event reader makes of it. Nothing counts until Poll runs: it hands the queue to WindowEvents,
 * which tells the shared input and the game's application, and then lets the input act on it. So
 * each test goes from a push to a poll to a look at the keys or at the application. The test of
 * the sleeping machine differs, as it runs a whole GameLoop with a game of its own.
 */
using Engine;
using Microsoft.Extensions.Time.Testing;
using SDL;
using Xunit;
using static SDL.SDL3;

[Collection("SDL")]
public sealed unsafe class WindowEventsTests : IDisposable
{
    readonly Window _window;
    readonly Game _game = new();
    readonly Input _input = new();
    readonly WindowEvents _events;

    public WindowEventsTests()
    {
        Window.Begin();
        _window = Window.Open(540, 960, fits: false);
        _events = new(_window, _input, _game.Application);
    }

    public void Dispose()
    {
        _game.Dispose();
        _window.Dispose();
    }

    [Fact]
    public void A_game_pad_that_is_plugged_in_plays_until_it_is_gone()
    {
        List<Key> pressed = [];
        _input.KeyPressed += pressed.Add;
        // The test's window need not be the one in front.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"u8);
        Window.FindGamepads();
        // The second round shows that a pad can be plugged in again after one has gone.
        for (int times = 0; times < 2; times++)
        {
            SDL_JoystickID pad = PlugIn();
            Poll();
            // SDL finds a joystick by its ID only once it has been opened, so the poll before this
            // is needed. The button's new state arrives with the next poll.
            SDL_SetJoystickVirtualButton(SDL_GetJoystickFromID(pad), 0, true);
            Poll();
            Assert.True(_input.IsDown(Key.ControllerSouth));
            SDL_DetachVirtualJoystick(pad);
            Poll();
            Assert.False(_input.IsDown(Key.ControllerSouth));
            // SDL knows a gamepad by its ID only while it is open, so null means that it was
            // closed too.
            Assert.True(SDL_GetGamepadFromID(pad) == null);
        }
        Assert.Equal([Key.ControllerSouth, Key.ControllerSouth], pressed);
    }

    /// <summary>As if he had let go, a charged skill would go off when he looks at another window.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_the_system_lets_go_the_player_has_not_released(bool isPadGone)
    {
        List<string> told = [];
        // One action on both keys, so that the same check serves the pad and the keyboard.
        InputAction charge = _input.Add("charge", Key.W, Key.ControllerSouth);
        charge.Released += () => told.Add("released");
        charge.Lost += () => told.Add("lost");
        if (isPadGone)
        {
            SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"u8);
            Window.FindGamepads();
            SDL_JoystickID pad = PlugIn();
            Poll();
            SDL_SetJoystickVirtualButton(SDL_GetJoystickFromID(pad), 0, true);
            Poll();
            SDL_DetachVirtualJoystick(pad);
        }
        else
        {
            PushKey(SDL_EventType.SDL_EVENT_KEY_DOWN);
            Poll();
            // SDL tells them in this order.
            PushKey(SDL_EventType.SDL_EVENT_KEY_UP);
            // Both events wait for the same poll. Taken alone, the key's release would count as
            // the player's own.
            Push(SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST);
        }
        Poll();
        Assert.Equal(("lost", false), (string.Join(' ', told), charge.IsHeld));
    }

    [Fact]
    public void No_new_game_begins_for_a_player_who_closes_the_window()
    {
        // A restart is already asked for when the window closes; closing has to win and clear the
        // scene.
        _game.Application.Restart("title");
        Push(SDL_EventType.SDL_EVENT_QUIT);
        Poll();
        Assert.Equal((true, null), (_game.Application.IsLeft, _game.Application.RestartScene));
    }

    /// <summary>
    /// Before he has told the machine his password, nobody leads his hero. He sees the game all the same.
    /// </summary>
    [Fact]
    public void After_a_sleep_of_the_machine_the_game_waits_for_its_player()
    {
        using var pictures = new PicturePixels(PictureBook.FindFolder());
        var renderer = new SpriteRenderer(pictures);
        renderer.Begin();
        var clock = new FakeTimeProvider();
        using var game = new Game(clock);
        List<string> told = [];
        game.StepBegins += () =>
        {
            // Only the wall clock jumps by an hour, which is how a sleep looks to the game.
            if (game.Clock.Step == 10)
                clock.Advance(TimeSpan.FromHours(1));
            // Ends the loop. A waiting game takes no steps, so it gets here only after it has
            // resumed.
            if (game.Clock.Step == 100)
                game.Application.Leave();
        };
        long before = 0;
        int rests = 0;
        game.Application.Paused += () =>
        {
            told.Add("paused");
            before = game.Clock.PicturesShown;
            // Being exposed must let a picture be shown, but must not wake the game.
            Push(SDL_EventType.SDL_EVENT_WINDOW_EXPOSED);
        };
        game.Rests += () =>
        {
            // Acts once, at the fifth rest: by then a new picture must have been counted. The
            // mouse then stands for the player's return.
            if (++rests != 5)
                return;
            told.Add(game.Clock.PicturesShown > before ? "seen" : "unseen");
            Push(SDL_EventType.SDL_EVENT_MOUSE_MOTION);
        };
        game.Application.Resumed += () => told.Add("resumed");
        new GameLoop(_window, renderer, game, _input).Run();
        Assert.Equal(["paused", "seen", "resumed"], told);
    }

    /// <summary>Where desktops tell nothing else of a minimised window, its hero would fight on alone.</summary>
    [Fact]
    public void A_game_of_which_nothing_can_be_seen_waits_until_it_can()
    {
        // Takes what opening the window has queued, so that it can't mix with the events below.
        Poll();
        Push(SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED);
        Poll();
        Assert.True(_game.Application.IsPaused);
        Push(SDL_EventType.SDL_EVENT_WINDOW_EXPOSED);
        Poll();
        Assert.False(_game.Application.IsPaused);
        // After a sleep of the machine it waits for its player, though it can be seen.
        _game.Application.SetPaused(true);
        Push(SDL_EventType.SDL_EVENT_WINDOW_EXPOSED);
        Poll();
        Assert.True(_game.Application.IsPaused);
    }

    /// <summary>
    /// An axis reaches from -32768 to 32767. So 4000 is about 12 % of the way and wakes nothing,
    /// while -30000 is about 92 % and does, though it is negative.
    /// </summary>
    [Theory]
    [InlineData(4000, true)]
    [InlineData(-30000, false)]
    public void A_waiting_game_goes_on_for_a_stick_that_is_moved(short bent, bool stillWaits)
    {
        // The new window has the focus.
        Poll();
        _game.Application.SetPaused(true);
        SDL_Event stick = default;
        stick.type = (uint)SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION;
        stick.gaxis.value = bent;
        SDL_PushEvent(&stick);
        Poll();
        Assert.Equal(stillWaits, _game.Application.IsPaused);
    }

    /// <summary>
    /// SDL checks the version, which has to be the size of the struct. As the type is a gamepad,
    /// button 0 counts as the south one.
    /// </summary>
    static SDL_JoystickID PlugIn()
    {
        SDL_VirtualJoystickDesc pad = new()
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc),
            type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            nbuttons = 1,
        };
        return SDL_AttachVirtualJoystick(&pad);
    }

    static void PushKey(SDL_EventType type)
    {
        SDL_Event key = default;
        key.type = (uint)type;
        key.key.scancode = SDL_Scancode.SDL_SCANCODE_W;
        SDL_PushEvent(&key);
    }

    static void Push(SDL_EventType type)
    {
        SDL_Event happened = default;
        happened.type = (uint)type;
        SDL_PushEvent(&happened);
    }

    void Poll()
    {
        _events.Poll(new CanvasFit(540, 960));
        // Begin takes the time up to which events count. With the greatest there is, none is left
        // for later.
        _input.Begin(double.MaxValue);
    }
}
