/*
 * Feeds made-up key, stick, text and pointer events into one Input and checks what its actions,
 * directions and listeners report. Events carry a time and wait in the Input until the private
 * Begin moves _now one step on and hands it over, so a test feeds, begins and then asserts.
 * Handlers write into _told, and comparing that list as a whole checks both what was told and in
 * which order. xUnit makes a new instance of the class for each test, so the Input, the list and
 * the time start fresh.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class InputTests
{
    /// <summary>
    /// The length of one step in seconds, the unit in which the times of events and of Begin are
    /// given here.
    /// </summary>
    const double Step = 1.0 / Clock.StepsPerSecond;

    readonly Input _input = new();
    readonly List<string> _told = [];
    /// <summary>
    /// The time of the step begun last. Events fed through the helpers carry it, so they are
    /// handled by the next Begin, not by the one already done.
    /// </summary>
    double _now;

    [Fact]
    public void A_tap_shorter_than_a_step_is_held_for_one()
    {
        InputAction dash = _input.Add("dash", Key.Space, Key.ControllerSouth);
        dash.Released += () => _told.Add("let go");
        // Both events have the time 0 and fall into the same step. The press must still be visible
        // for that whole step, so its end is put off to the second Begin; otherwise code that
        // looks at IsHeld once in a step would miss a quick tap.
        Feed(InputKind.KeyDown, Key.Space);
        Feed(InputKind.KeyUp, Key.Space);
        Begin();
        Assert.Equal((true, true), (dash.WasPressed, dash.IsHeld));
        Begin();
        Assert.Equal((false, false), (dash.WasPressed, dash.IsHeld));
        // The release is told once, although the key went up before the first step began.
        Assert.Equal(["let go"], _told);
    }

    [Fact]
    public void An_event_waits_for_the_step_into_which_it_falls()
    {
        InputAction dash = _input.Add("dash", Key.Space);
        double pressedAt = 0;
        dash.Pressed += () => pressedAt = _input.Time;
        // The steps end at 1, 2 and 3 times Step. An event at 2.5 is still ahead for the first two
        // Begins and is taken by the third.
        _input.Feed(new(2.5 * Step, InputKind.KeyDown, Key.Space));
        Begin();
        Begin();
        Assert.False(dash.WasPressed);
        Begin();
        Assert.True(dash.WasPressed);
        // While a handler runs, Time is the moment of the event (2.5 steps) and not the end of the
        // step (3 steps).
        Assert.Equal(2.5 * Step, pressedAt);
    }

    [Fact]
    public void A_listener_that_fails_leaves_the_others_their_press()
    {
        var log = new TestLog();
        // The Input is never handed this game, yet failures of its listeners are expected in the
        // game's log, so the game has to exist before the first Begin.
        using var game = new Game(log: log);
        InputAction dash = _input.Add("dash", Key.Space),
            jump = _input.Add("jump", Key.Space);
        dash.Pressed += Fail;
        dash.Released += Fail;
        Feed(InputKind.KeyDown, Key.Space);
        Feed(InputKind.KeyUp, Key.Space);
        Begin();
        Begin();
        // One error comes from Pressed and one from Released. That jump is no longer held shows
        // that the key's end got past the failing handler of dash, which was added first.
        Assert.Equal((2, false), (log.Errors.Count, jump.IsHeld));

        static void Fail() => throw new InvalidOperationException("no hero");
    }

    [Fact]
    public void One_who_listens_to_all_keys_hears_them_alone_and_leaves_no_press_behind()
    {
        // The order matters: open is added before late and so hears F9 first. Its handler sets the
        // KeyListener, and from then on even the same press is kept from late.
        InputAction open = _input.Add("open", Key.F9),
            late = _input.Add("late", Key.F9),
            walk = _input.Add("walk", Key.W);
        open.Pressed += () =>
            _input.KeyListener = key =>
            {
                _told.Add($"{key}");
                // The listener removes itself while it is being called, which the Input has to
                // bear.
                if (key == Key.Escape)
                    _input.KeyListener = null;
            };
        InputAction back = _input.Add("back", Key.Escape);
        // W goes down and never comes up in this test, so that something is held when the listener
        // takes over.
        Feed(InputKind.KeyDown, Key.W);
        Begin();
        Assert.True(walk.IsHeld);
        Feed(InputKind.KeyDown, Key.F9);
        Begin();
        // Taking over the keys lets go of walk without any KeyUp; otherwise the hero would walk on
        // while the listener has the keyboard.
        Assert.Equal((false, false), (late.WasPressed, walk.IsHeld));
        Feed(InputKind.KeyDown, Key.Space);
        Feed(InputKind.KeyDown, Key.Escape);
        Begin();
        // Escape ended the listening, but that press was already used up and doesn't reach back as
        // well.
        Assert.Equal(("Space Escape", false), (string.Join(' ', _told), back.WasPressed));
        // Escape has to come up first, so that the next KeyDown is a new press and goes to the
        // actions again.
        Feed(InputKind.KeyUp, Key.Escape);
        Feed(InputKind.KeyDown, Key.Escape);
        Begin();
        Assert.True(back.WasPressed);
    }

    [Fact]
    public void An_action_is_heard_only_while_its_component_is_there()
    {
        using var game = new Game(log: new TestLog());
        Listener shop = Listen("shop"),
            bag = Listen("bag");
        Tap();
        // Both components share the key H, and both are told, in the order in which they were
        // added.
        Assert.Equal(["shop", "bag", "shop let go", "bag let go"], _told);
        _told.Clear();
        shop.Object.IsOn = false;
        Tap();
        Assert.Equal(["bag", "bag let go"], _told);
        _told.Clear();
        shop.Object.IsOn = true;
        // From here shop is on again and bag is gone for good, so only shop may answer the last
        // tap.
        bag.Object.Destroy();
        Tap();
        Assert.Equal(["shop", "shop let go"], _told);

        // Down and up get a step each, so neither depends on the rule that holds short taps for
        // one step.
        void Tap()
        {
            Feed(InputKind.KeyDown, Key.H);
            Begin();
            Feed(InputKind.KeyUp, Key.H);
            Begin();
        }
    }

    [Fact]
    public void Whoever_is_switched_off_while_a_key_is_down_hears_nothing_of_its_end()
    {
        using var game = new Game(log: new TestLog());
        Listener shop = Listen("shop");
        Feed(InputKind.KeyDown, Key.H);
        Begin();
        // The key is still down here. The step that follows passes while the component is off, and
        // by the time the key comes up the component is on again, yet its action no longer counts
        // as held and tells no release.
        shop.Object.IsOn = false;
        Begin();
        shop.Object.IsOn = true;
        Feed(InputKind.KeyUp, Key.H);
        Begin();
        Assert.Equal(["shop"], _told);
    }

    [Fact]
    public void Each_of_several_directions_tells_its_own_end()
    {
        MakeMove();
        Feed(InputKind.KeyDown, Key.W);
        Feed(InputKind.KeyDown, Key.D);
        Begin();
        Feed(InputKind.KeyUp, Key.D);
        Begin();
        // AllLost names no key. The direction still held, up, is told through Lost instead of
        // Ended, so a listener can tell a broken-off move from a finished one; right had ended
        // before and isn't told again.
        Feed(InputKind.AllLost, Key.None);
        Begin();
        Assert.Equal(["began 0 1", "began 1 0", "ended 1 0", "lost 0 1"], _told);
    }

    [Fact]
    public void A_stick_that_is_still_pushed_when_the_window_is_back_in_front_begins_anew()
    {
        MakeMove();
        // A push to 0.9 begins the direction, and at 0.4 it is still held, so the two events
        // together make a single "began".
        PushStick(new(0.9f, 0.2f));
        // Half way back it still counts.
        PushStick(new(0.4f, 0.1f));
        Begin();
        Assert.Equal(["began 1 0"], _told);
        // After the loss the stick counts as let go. The same push of 0.9 therefore begins the
        // direction a second time, though the stick never came back to the middle.
        Feed(InputKind.AllLost, Key.None);
        PushStick(new(0.9f, 0.2f));
        Begin();
        Assert.Equal(["began 1 0", "lost 1 0", "began 1 0"], _told);
    }

    [Fact]
    public void A_thumb_that_trembles_between_two_ways_holds_the_one_with_which_it_began()
    {
        MakeMove();
        // X is the larger part, 0.66 against 0.6, so right begins. In the loop Y leads by the same
        // 0.06, which is too little to change the direction; without that margin each tremble
        // would add a "began" and an "ended".
        PushStick(new(0.66f, 0.6f));
        for (int trembles = 0; trembles < 5; trembles++)
        {
            PushStick(new(0.6f, 0.66f));
            PushStick(new(0.66f, 0.6f));
        }
        Begin();
        Assert.Equal(["began 1 0"], _told);
        // At 0.4 to 0.8 the lead of Y is clear and the direction changes. The new one begins
        // before the old one ends, so there is no moment without a direction.
        PushStick(new(0.4f, 0.8f));
        Begin();
        Assert.Equal(["began 1 0", "began 0 1", "ended 1 0"], _told);
        // Past the middle it doesn't hold the opposite way.
        PushStick(new(0.75f, -0.65f));
        Begin();
        Assert.Equal(["began 1 0", "began 0 1", "ended 1 0", "began 1 0", "ended 0 1"], _told);
    }

    [Fact]
    public void Keys_typed_into_a_field_never_reach_the_hero()
    {
        InputAction left = _input.Add("left", Key.A);
        Feed(InputKind.KeyDown, Key.A);
        Begin();
        // Giving the Input a field lets go of held actions at once, which is why IsHeld is checked
        // before the next Begin.
        _input.Field = new Field(_told);
        Assert.False(left.IsHeld);
        Begin();
        Feed(InputKind.KeyDown, Key.A);
        // From this event until the Text event a letter is being composed. Backspace, fed in
        // between, doesn't reach the field, or it would delete a letter in front of the unfinished
        // one; Enter comes after the text and is passed on.
        _input.Feed(new(_now, InputKind.Composition, Text: "가"));
        Feed(InputKind.KeyDown, Key.Backspace);
        _input.Feed(new(_now, InputKind.Text, Text: "각"));
        Feed(InputKind.KeyDown, Key.Enter);
        // A push of the stick reaches the field as the key StickRight, and its way back to the
        // middle tells nothing.
        PushStick(new(1, 0));
        PushStick(default);
        Begin();
        _input.Field = null;
        // Added only now, so a "let go" in the list could come only from the KeyUp below. The
        // field had the matching KeyDown, so the action must not answer.
        left.Released += () => _told.Add("let go");
        Feed(InputKind.KeyUp, Key.A);
        Begin();
        Assert.False(left.WasPressed || left.IsHeld);
        Assert.Equal(["key A", "making 가", "text 각", "key Enter", "key StickRight"], _told);
    }

    [Fact]
    public void Text_of_another_program_can_be_put_into_a_field()
    {
        using var game = new Game(log: new TestLog());
        // The field's clipboard text comes from the desktop that is added to the game, not from an
        // event.
        game.Add<IDesktop>(new TestDesktop { Clipboard = "각" });
        _input.Field = new Field(_told);
        Feed(InputKind.KeyDown, Key.V);
        // V alone is a plain key. With LeftControl down the next V gives the clipboard's text
        // instead, and no second "key V" appears.
        Feed(InputKind.KeyDown, Key.LeftControl);
        Feed(InputKind.KeyDown, Key.V);
        Begin();
        Assert.Equal(["key V", "key LeftControl", "text 각"], _told);
    }

    [Fact]
    public void A_drag_that_the_system_takes_away_ends_where_it_had_come_to()
    {
        Vector2 end = new(300, 200);
        _input.PointerUp += (_, place) => _told.Add($"{place}");
        _input.Feed(new(_now, InputKind.PointerDown, Place: new(10, 10)));
        _input.Feed(new(_now, InputKind.PointerMove, Place: end));
        Begin();
        // The event has no place of its own. The pointer is told to be up at its last known place,
        // 300 and 200, so what was dragged doesn't jump to 0, 0.
        Feed(InputKind.AllLost, Key.None);
        Begin();
        Assert.Equal(end, _input.MousePlace);
        Assert.Equal([$"{end}"], _told);
    }

    [Fact]
    public void A_finger_on_a_screen_does_not_touch_the_world()
    {
        InputAction attack = _input.Add("attack", Key.Touch, Key.MouseLeft);
        // Places with a Y below 500 count as covered by a screen: pointer 1 at 100 is on it,
        // pointer 2 at 900 is not.
        _input.IsCovered = place => place.Y < 500;
        _input.PointerDown += (pointer, place) => _told.Add($"{pointer} {place.X} {place.Y}");
        _input.Feed(new(0, InputKind.PointerDown, Pointer: 1, Place: new(10, 100)));
        Begin();
        Assert.False(attack.IsHeld);
        _input.Feed(new(0, InputKind.PointerDown, Pointer: 2, Place: new(10, 900)));
        // Pointer 1 goes up while pointer 2 is down. As it never held attack, its end must not
        // release it; only the end of pointer 2 does.
        _input.Feed(new(0, InputKind.PointerUp, Pointer: 1, Place: new(10, 100)));
        Begin();
        Assert.True(attack.IsHeld);
        _input.Feed(new(0, InputKind.PointerUp, Pointer: 2, Place: new(10, 900)));
        Begin();
        Assert.False(attack.IsHeld);
        // PointerDown is told for covered places too, since the screen itself has to hear of them.
        // Only the action is held back.
        Assert.Equal(["1 10 100", "2 10 900"], _told);
    }

    /// <summary>A component that notes when its key H goes down and up.</summary>
    Listener Listen(string name)
    {
        Listener listener = new SceneObject(name).Add<Listener>();
        // The action is tied to the component, so switching off or destroying the component's
        // object silences it. Two listeners may both call theirs "heal".
        InputAction heal = _input.Add(listener, "heal", Key.H);
        heal.Pressed += () => _told.Add(name);
        heal.Released += () => _told.Add(name + " let go");
        return listener;
    }

    void PushStick(Vector2 to) => _input.Feed(new(_now, InputKind.Stick, Place: to));

    /// <summary>The four directions of a hero, which notes each change.</summary>
    void MakeMove()
    {
        // The order is up, down, left, right. Only up and right have a stick key, so pushes to the
        // other two sides tell nothing in these tests.
        var move = new InputDirection(
            _input.Add("up", Key.W, Key.Up, Key.StickUp),
            _input.Add("down", Key.S),
            _input.Add("left", Key.A),
            _input.Add("right", Key.D, Key.StickRight)
        );
        // A direction is written as X and Y, so up is "0 1" and right is "1 0".
        move.Began += way => _told.Add($"began {way.X} {way.Y}");
        move.Ended += way => _told.Add($"ended {way.X} {way.Y}");
        move.Lost += way => _told.Add($"lost {way.X} {way.Y}");
    }

    void Feed(InputKind kind, Key key) => _input.Feed(new(_now, kind, key));

    /// <summary>
    /// The time is moved on first, and the new value is passed as the end of the step.
    /// </summary>
    void Begin() => _input.Begin(_now += Step);

    sealed class Listener : Component;

    /// <summary>
    /// Writes into the test's own list, so that calls to the field and to the actions can be
    /// compared in one order.
    /// </summary>
    sealed class Field(List<string> told) : ITextField
    {
        public Area Caret => default;

        public void Type(string text) => told.Add("text " + text);

        public void Compose(string text) => told.Add("making " + text);

        public void Press(Key key) => told.Add("key " + key);
    }
}
