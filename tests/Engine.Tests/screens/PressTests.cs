/*
 * Checks which element a press, drag or wheel turn reaches, when a press counts as a click, and
 * how text fields finish. The tests stack elements under Root, mostly in the middle at (540, 960),
 * and press there with Tap or with single calls to Game.Screens. Buttons from MakeButton add their
 * name to Calls when clicked, so that list shows who was reached and in what order. Some tests put
 * an Input in front: Feed queues raw events, and Begin hands them on. Layout must have run before
 * a press that is made by hand.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PressTests : ScreenGame
{
    [Fact]
    public void A_press_goes_to_the_topmost_element_and_climbs_to_its_button()
    {
        MakeButton("under", "center");
        Button over = MakeButton("over", "center");
        // The icon catches the press as the topmost element but has no use for it, so the press
        // climbs to the button that it lies on.
        Make("icon", new Box { size = new(50, 50) }, over.Object).Object.Add<Cover>();
        Tap(540, 960);
        Assert.Equal(["over"], Calls);
        Assert.Same(over, Game.Screens.Selected);
    }

    [Fact]
    public void A_button_that_cannot_be_pressed_covers_the_one_below_unless_its_group_lets_presses_through()
    {
        MakeButton("under", "center");
        Button over = MakeButton("over", "center");
        // The press is swallowed and does not fall through to the button below. Only the Group
        // with letsThrough opens the way.
        over.isPressable = false;
        Tap(540, 960);
        Assert.Empty(Calls);
        over.Object.Add(new Group { letsThrough = true });
        Tap(540, 960);
        Assert.Equal(["under"], Calls);
    }

    [Fact]
    public void A_locked_group_takes_no_press()
    {
        Button button = MakeButton("button", "center");
        // A lock stops the button from outside and leaves isPressable as it is.
        Group group = button.Object.Add(new Group { isLocked = true });
        Tap(540, 960);
        Assert.Empty(Calls);
        group.isLocked = false;
        Tap(540, 960);
        Assert.Equal(["button"], Calls);
    }

    [Fact]
    public void Canvases_lie_by_their_order_and_then_as_in_the_tree()
    {
        SceneObject group = Make("group", new Box { fill = Edges.Parse("0", null) }).Object;
        Button first = MakeButton("first", "center", group),
            second = MakeButton("second", "center", group);
        // Both buttons get canvases of the same order, so their place in the tree decides, and the
        // second lies on top.
        Canvas own = first.Object.Add(new Canvas { order = 5 });
        second.Object.Add(new Canvas { order = 5 });
        Tap(540, 960);
        // Off and on again must not bring this canvas to the front, as it would if the order came
        // from when each was switched on.
        first.Object.IsOn = false;
        first.Object.IsOn = true;
        Tap(540, 960);
        own.order = short.MaxValue;
        Tap(540, 960);
        (own.order, first.Object.Place) = (5, 9);
        Tap(540, 960);
        Assert.Equal(["second", "second", "first", "first"], Calls);
        // The group reaches through the canvases of its children, so neither button gets this
        // press.
        group.Add(new Group { letsThrough = true });
        Tap(540, 960);
        Assert.Equal(4, Calls.Count);
    }

    [Fact]
    public void A_long_press_and_a_drag_swallow_the_click()
    {
        Box view = Make("view", new Box { size = new(400, 400) });
        view.Object.Add<Mask>();
        Box content = Make(
            "content",
            new Box { fill = Edges.Parse("0 0 0 -", null), size = new(0, 1000) },
            view.Object
        );
        ScrollView scroll = view.Object.Add(new ScrollView { content = content });
        Button row = MakeButton("row", "top", content.Object);
        row.holdSeconds = 0.5f;
        row.Held += () => Calls.Add("held");

        Game.Screens.Layout();
        Game.Screens.Down(0, new(540, 1100));
        // The hold of half a second is 60 steps, and one more makes sure that it is over.
        Game.Step(61);
        Game.Screens.Up(0, new(540, 1100));
        // The release after a long press adds no "row": Held takes the place of the click.
        Assert.Equal(["held"], Calls);

        Game.Screens.Down(0, new(540, 1100));
        Game.Screens.Move(0, new(540, 1150));
        // 50 is more than the 24 that a click allows, so the list has taken the press from the
        // row.
        Assert.False(row.IsHeldDown);
        // The release carries the last place with it: no Move to 1250 was sent, yet the list goes
        // the whole way.
        Game.Screens.Up(0, new(540, 1250));
        Assert.Single(Calls);
        Assert.Equal(150 - 24, content.Shift.Y); // The first 24 only tell a drag from a click.
        // The list glides on.
        Game.Step(600);
        // At the release the list was at 126 of 600, or 0.21. Only a glide brings it to 0.25.
        Assert.InRange(scroll.Part, 0.25f, 1);
    }

    [Fact]
    public void What_is_dragged_falls_on_what_lies_under_the_pointer()
    {
        Button slot = MakeButton("slot", "top");
        Stone stone = Make("stone", new Box { size = new(100, 100) }).Object.Add(new Stone(Calls));
        Game.Screens.Layout();
        Game.Screens.Down(0, new(540, 960));
        // A way of 23 is one short of a drag, so nothing is taken yet.
        Game.Screens.Move(0, new(540, 983));
        Assert.Empty(Calls);
        Game.Screens.Move(0, new(540, 1100));
        // The drop is judged by the place of the release, not by that of the last move.
        Game.Screens.Up(0, new(540, 1900));
        Assert.Equal(["taken", "dropped on slot"], Calls);
        stone.Object.Add(new Group { isLocked = true });
        Game.Screens.Down(0, new(540, 960));
        Game.Screens.Up(0, new(540, 1900));
        // The locked stone adds nothing to the two calls, while Under still finds the slot.
        Assert.Equal((2, slot.Object), (Calls.Count, Game.Screens.Under(new(540, 1900))));
    }

    [Fact]
    public void The_wheel_moves_the_list_under_the_mouse()
    {
        Box view = Make("view", new Box { size = new(400, 400) }),
            content = Make(
                "content",
                new Box { fill = Edges.Parse("0 0 0 -", null), size = new(0, 1000) },
                view.Object
            );
        ScrollView scroll = view.Object.Add(new ScrollView { content = content });
        Game.Screens.Layout();
        Game.Screens.Scroll(new(540, 960), new(0, -2));
        Assert.Equal(240, content.Shift.Y);
        // This point lies below the view, so the list does not move.
        Game.Screens.Scroll(new(540, 100), new(0, -2));
        Assert.Equal(240, content.Shift.Y);
        scroll.horizontal = true;
        content.fill = Edges.Parse("0 0 - 0", null);
        content.size = new(500, 0);
        Game.Screens.Layout();
        Game.Screens.Scroll(new(540, 960), new(0, -2));
        // A sideways list follows the upright wheel too. Two notches would be 240, but a content
        // of 500 in a view of 400 can go only 100, to the left and so negative.
        Assert.Equal(-100, content.Shift.X);
    }

    [Fact]
    public void A_press_that_left_its_button_or_lost_its_release_does_nothing()
    {
        Button button = MakeButton("button", "center");
        button.holdSeconds = 0.5f;
        button.Held += () => Calls.Add("held");
        Game.Screens.Layout();
        Game.Screens.Down(0, new(540, 960));
        Game.Screens.Move(0, new(540, 1300));
        Assert.False(button.IsHeldDown);
        // 70 steps are more than the hold of half a second, but the pointer is away from the
        // button, so Held must not come.
        Game.Step(70);
        Game.Screens.Move(0, new(540, 960));
        // A second Down without an Up between them means that the release was lost. The old press
        // ends without a click, and the Up after it clicks once.
        Game.Screens.Down(0, new(540, 960));
        Assert.Empty(Calls);
        Game.Screens.Up(0, new(540, 960));
        Assert.Equal(["button"], Calls);
    }

    [Fact]
    public void A_press_that_another_window_takes_away_is_no_click()
    {
        var input = new Input();
        input.PointerDown += Game.Screens.Down;
        input.PointerUp += Game.Screens.Up;
        input.PointerLost += Game.Screens.Lose;
        // Notes each release that Input reports, to show that a loss still reaches those who
        // listen for PointerUp.
        input.PointerUp += (pointer, _) => Calls.Add($"{pointer} up");
        InputAction attack = input.Add("attack", Key.MouseLeft);
        Button button = MakeButton("button", "center");
        Game.Screens.Layout();
        input.Feed(new(0, InputKind.PointerDown, Place: new(540, 960)));
        input.Begin(1);
        Assert.True(button.IsHeldDown && attack.IsHeld);
        input.Feed(new(1, InputKind.AllLost));
        // Pointer 3 was never down, so losing it must not raise a release.
        input.Feed(new(1, InputKind.PointerLost, Pointer: 3));
        input.Begin(2);
        input.Begin(3);
        Assert.False(button.IsHeldDown || attack.IsHeld);
        // One release for pointer 0 and no "button": Screens was told of the loss and makes no
        // click of it. The third Begin repeats nothing.
        Assert.Equal(["0 up"], Calls);
    }

    [Fact]
    public void A_press_keeps_the_moment_at_which_it_happened()
    {
        var input = new Input();
        Game.Add(input);
        input.PointerDown += Game.Screens.Down;
        Ear ear = Make("ear", new Box { size = new(100, 100) }).Object.Add<Ear>();
        Game.Screens.Layout();
        input.Feed(new(0.3, InputKind.PointerDown, Place: new(540, 960)));
        input.Feed(new(0.4, InputKind.KeyDown, Key.A));
        input.Begin(1);
        // The press keeps the 0.3 at which it was fed, and not the 1 of the Begin that delivered
        // it or the 0.4 of the key after it.
        Assert.Equal(0.3, ear.PressedTime);
    }

    [Fact]
    public void A_group_of_its_own_catches_presses_below_one_that_lets_them_through()
    {
        SceneObject ghost = Make("ghost", new Box { fill = Edges.Parse("0", null) }).Object;
        ghost.Add(new Group { letsThrough = true, isLocked = true });
        Button solid = MakeButton("solid", "center", ghost);
        Tap(540, 960);
        Assert.Empty(Calls);
        // With ignoresParents the button is free of both the lock and the letting through of the
        // ghost. Its own Canvas, added next, changes nothing about that.
        solid.Object.Add(new Group { ignoresParents = true });
        Tap(540, 960);
        solid.Object.Add<Canvas>();
        Tap(540, 960);
        Assert.Equal(["solid", "solid"], Calls);
    }

    [Fact]
    public void A_button_that_closes_its_screen_is_at_rest_when_that_comes_back()
    {
        Button close = MakeButton("close", "center");
        close.Object.Add<Image>();
        Box words = Make("words", new Box(), close.Object);
        close.Object.Add(new ButtonFace { content = words });
        close.Clicked += () => Root.IsOn = false;
        Game.Screens.Layout();
        Game.Screens.Down(0, new(540, 960));
        Game.Step(2);
        // The face has moved its content down by 8 while the button is held.
        Assert.Equal(-8, words.Shift.Y);
        Game.Screens.Up(0, new(540, 960));
        Root.IsOn = true;
        // Click and release switch the screen off before the face can move back in a step, so it
        // has to be at rest as soon as it is on again.
        Assert.Equal(0, words.Shift.Y);
    }

    [Fact]
    public void A_syllable_in_the_making_is_kept_when_the_player_goes_elsewhere()
    {
        var input = new Input();
        Game.Add(input);
        Game.Add(new Letters(new Fonts(Path.Combine(ContentFolder.Find(), "fonts")), new TestSurface()));
        SceneObject line = Make("line", new Box { size = new(400, 100) }).Object;
        TextField field = WriteOn(line);
        field.Finished += Calls.Add;
        Button send = MakeButton("send", "top");
        send.Clicked += () => Calls.Add("sent " + field.Written);
        Tap(540, 960);
        Assert.True(field.IsBeingWritten);
        input.Feed(new(0, InputKind.Text, Text: "민"));
        // This syllable is only being composed and not yet entered, so leaving the field could
        // lose it.
        input.Feed(new(0, InputKind.Composition, Text: "수"));
        input.Begin(1);
        // In front of the first letter.
        Tap(345, 960);
        Tap(540, 1900);
        // The same syllable arrives once more after the field was left. With two letters of three
        // there would be room for it, so it is not the limit that keeps it out.
        input.Feed(new(1, InputKind.Text, Text: "수"));
        input.Begin(2);
        // Finished comes before the click, so whoever is clicked already reads the whole text.
        Assert.Equal(["민수", "send", "sent 민수"], Calls);
        Assert.Equal("민수", field.Written);
    }

    [Fact]
    public void Only_one_field_is_written_in_even_when_code_goes_from_one_to_the_next()
    {
        Game.Add(new Input());
        Game.Add(new Letters(new Fonts(Path.Combine(ContentFolder.Find(), "fonts")), new TestSurface()));
        TextField first = WriteOn(Make("first", new Box()).Object),
            second = WriteOn(Make("second", new Box()).Object);
        first.Finished += Calls.Add;
        first.Written = "민수";
        first.Begin();
        Assert.True(first.IsBeingWritten);
        // Nobody ends the first field: the second does so by beginning, and Finished reports the
        // text once.
        second.Begin();
        Assert.True(second.IsBeingWritten);
        Assert.False(first.IsBeingWritten);
        Assert.Equal("민수", first.line.Value);
        Assert.Equal(["민수"], Calls);
    }

    /// <summary>
    /// The text lies on the thing itself, the caret and the hint on children. All three exist
    /// before the field is added, so it finds them from its first hook on.
    /// </summary>
    static TextField WriteOn(SceneObject thing) =>
        thing.Add(
            new TextField
            {
                line = thing.Add<Text>(),
                caret = new SceneObject("caret", thing).Add<Box>(),
                hint = new SceneObject("hint", thing).Add<Text>(),
                mostLetters = 3,
            }
        );

    sealed class Stone(List<string> calls) : Touchable
    {
        public override bool TakesDrag(Vector2 way) => true;

        protected override void DragBegan(Pointer pointer) => calls.Add("taken");

        /// <summary>
        /// Asks for what lies under the pointer at the end of the drag. Over nothing, the name is
        /// simply left out.
        /// </summary>
        protected override void DragEnded(Pointer pointer) =>
            calls.Add("dropped on " + Game.Screens.Under(pointer.Position)?.Name);
    }

    /// <summary>
    /// Catches presses without handling them, which makes the climb to a parent visible.
    /// </summary>
    sealed class Cover : Component, ICatching
    {
        public bool CatchesPresses => true;
    }

    sealed class Ear : Touchable
    {
        public double PressedTime { get; private set; }

        protected override void PointerDown(Pointer pointer) => PressedTime = pointer.Time;
    }
}
