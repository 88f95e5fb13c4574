using Engine;
using SDL;
using Xunit;
using static SDL.SDL3;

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
        for (int times = 0; times < 2; times++)
        {
            SDL_JoystickID pad = PlugIn();
            Poll();
            SDL_SetJoystickVirtualButton(SDL_GetJoystickFromID(pad), 0, true);
            Poll();
            Assert.True(_input.IsDown(Key.ControllerSouth));
            SDL_DetachVirtualJoystick(pad);
            Poll();
            Assert.False(_input.IsDown(Key.ControllerSouth));
            Assert.True(SDL_GetGamepadFromID(pad) == null);
        }
        Assert.Equal([Key.ControllerSouth, Key.ControllerSouth], pressed);
    }

    [Fact]
    public void No_new_game_begins_for_a_player_who_closes_the_window()
    {
        _game.Application.Restart("title");
        SDL_Event quit = default;
        quit.type = (uint)SDL_EventType.SDL_EVENT_QUIT;
        SDL_PushEvent(&quit);
        Poll();
        Assert.Equal((true, null), (_game.Application.IsLeft, _game.Application.RestartScene));
    }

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

    void Poll()
    {
        _events.Poll(new CanvasFit(540, 960));
        _input.Begin(double.MaxValue);
    }
}
