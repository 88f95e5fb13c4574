using System.Numerics;
using Engine;
using Xunit;

public sealed class ScreenTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly SceneObject _canvas = new("canvas");
    readonly List<string> _calls = [];

    public ScreenTests()
    {
        _canvas.Add(new Box { fill = Edges.Parse("0", null) });
        _canvas.Add<Canvas>();
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("24 160 24 300", "center", 0, 0, 24, 300, 1032, 1460)]
    [InlineData("0 0 0 -", "center", 0, 200, 0, 1720, 1080, 200)]
    [InlineData("- - 24 40", "center", 100, 50, 956, 40, 100, 50)]
    [InlineData("- - - -", "bottom 0 48", 520, 120, 280, 48, 520, 120)]
    [InlineData("- - - -", "top-right -24 -24", 100, 100, 956, 1796, 100, 100)]
    public void Boxes_are_held_by_sides_or_by_a_spot(
        string fill,
        string at,
        float width,
        float height,
        float x,
        float y,
        float wide,
        float high
    )
    {
        Box box = Make(
            "box",
            new Box
            {
                fill = Edges.Parse(fill, null),
                at = Spot.Parse(at, null),
                size = new(width, height),
            }
        );
        _game.Screens.Layout();
        Assert.Equal(new Area(new(x, y), new(wide, high)), box.AreaOnCanvas);
    }

    [Fact]
    public void A_column_grows_with_its_rows_and_can_be_switched_off()
    {
        Box list = Make("list", new Box { fill = Edges.Parse("0 0 0 -", null), fitHeight = true });
        LineLayout column = list.Object.Add(
            new LineLayout
            {
                vertical = true,
                spacing = new(0, 10),
                stretchBreadth = true,
                padding = Edges.Parse("5", null),
            }
        );
        Box[] rows =
        [
            .. Enumerable.Range(0, 3).Select(i => Make("row" + i, new Box { size = new(50, 100) }, list.Object)),
        ];
        rows[1].LayoutNow();
        Assert.Equal(new Vector2(1080, 330), list.Size);
        Assert.Equal(new Area(new(5, 1920 - 5 - 210), new(1070, 100)), rows[1].AreaOnCanvas);
        rows[0].Object.IsOn = false;
        rows[2].Object.Place = 0;
        _game.Screens.Layout();
        Assert.Equal(220, list.Size.Y);
        Assert.True(rows[2].AreaOnCanvas.Least.Y > rows[1].AreaOnCanvas.Least.Y);
        column.IsOn = false;
        _game.Screens.Layout();
        Assert.Equal(50, rows[1].Size.X);
    }

    [Theory]
    [InlineData(1, "430")]
    [InlineData(2, "210 210")]
    [InlineData(3, "210 210 430")]
    public void The_last_row_of_a_grid_can_be_shared_by_those_in_it(int cells, string widths)
    {
        Box grid = Make("grid", new Box { size = new(430, 0), fitHeight = true });
        grid.Object.Add(
            new GridLayout
            {
                cell = new(210, 50),
                spacing = new(10, 10),
                columns = 2,
                fillsLastRow = true,
            }
        );
        Box[] all = [.. Enumerable.Range(0, cells).Select(i => Make("cell" + i, new Box(), grid.Object))];
        _game.Screens.Layout();
        Assert.Equal(widths, string.Join(' ', all.Select(static cell => cell.Size.X)));
    }

    [Fact]
    public void What_burns_takes_all_that_lies_on_it()
    {
        Box card = Make("card", new Box { size = new(100, 100) });
        Group group = card.Object.Add<Group>();
        Make("picture", new Box { size = new(50, 50) }, card.Object).Object.Add<Image>();
        Make("beside", new Box { size = new(50, 50) }).Object.Add<Image>();
        var drawn = new SpriteList();
        group.burnt = 0.5f;
        _game.Screens.Layout();
        _game.Screens.Draw(drawn);
        Assert.Equal([128u, 255u], drawn.Sprites.ToArray().Select(sprite => sprite.Tint >> 24));
    }

    [Fact]
    public void A_press_goes_to_the_topmost_element_and_climbs()
    {
        Button under = MakeButton("under", "center"),
            over = MakeButton("over", "center");
        Make("icon", new Box { size = new(50, 50) }, over.Object).Object.Add<Cover>();
        Tap(540, 960);
        Assert.Equal(["over"], _calls);
        Assert.Same(over, _game.Screens.Selected);
        over.isPressable = false;
        Tap(540, 960);
        over.Object.Add(new Group { letsThrough = true });
        Tap(540, 960);
        Assert.Equal(["over", "under"], _calls);
        over.Object.IsOn = false;
        under.Object.Add(new Group { isLocked = true });
        Tap(540, 960);
        Assert.Equal(2, _calls.Count);
    }

    [Fact]
    public void Canvases_lie_by_their_order_and_then_as_in_the_tree()
    {
        SceneObject group = Make("group", new Box { fill = Edges.Parse("0", null) }).Object;
        Button first = MakeButton("first", "center", group),
            second = MakeButton("second", "center", group);
        Canvas own = first.Object.Add(new Canvas { order = 5 });
        second.Object.Add(new Canvas { order = 5 });
        Tap(540, 960);
        first.Object.IsOn = false;
        first.Object.IsOn = true;
        Tap(540, 960);
        own.order = short.MaxValue;
        Tap(540, 960);
        (own.order, first.Object.Place) = (5, 9);
        Tap(540, 960);
        Assert.Equal(["second", "second", "first", "first"], _calls);
        group.Add(new Group { letsThrough = true });
        Tap(540, 960);
        Assert.Equal(4, _calls.Count);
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
        row.Held += () => _calls.Add("held");

        _game.Screens.Layout();
        _game.Screens.Down(0, new(540, 1100));
        for (int i = 0; i < 61; i++)
            _game.Step();
        _game.Screens.Up(0, new(540, 1100));
        Assert.Equal(["held"], _calls);

        _game.Screens.Down(0, new(540, 1100));
        _game.Screens.Move(0, new(540, 1150));
        Assert.False(row.IsHeldDown);
        _game.Screens.Up(0, new(540, 1250));
        Assert.Single(_calls);
        Assert.Equal(126, content.Shift.Y);
        for (int i = 0; i < 600; i++)
            _game.Step();
        Assert.InRange(scroll.Part.Y, 0.25f, 1);
    }

    [Fact]
    public void A_screen_lives_on_while_the_world_stands_still()
    {
        var rock = new SceneObject("rock");
        SceneObject coin = Make("coin", new Box()).Object,
            bubble = new("bubble") { UsesRealTime = false };
        bubble.Add<Canvas>();
        _game.Clock.Pause(this);
        foreach (SceneObject thing in (SceneObject[])[rock, coin, bubble])
        {
            thing.ScaleTo(2, 0.5f);
            thing.Add<Box>().After(0.5f, () => _calls.Add(thing.Name));
        }
        for (int i = 0; i < 60; i++)
            _game.Step();
        Assert.Equal(["coin"], _calls);
        Assert.Equal((1f, 2f, 1f), (rock.LocalScale.X, coin.LocalScale.X, bubble.LocalScale.X));
    }

    [Fact]
    public void What_is_dragged_falls_on_what_lies_under_the_pointer()
    {
        Button slot = MakeButton("slot", "top");
        Stone stone = Make("stone", new Box { size = new(100, 100) }).Object.Add(new Stone(_calls));
        _game.Screens.Layout();
        _game.Screens.Down(0, new(540, 960));
        _game.Screens.Move(0, new(540, 983));
        Assert.Empty(_calls);
        _game.Screens.Move(0, new(540, 1100));
        _game.Screens.Up(0, new(540, 1900));
        Assert.Equal(["taken", "dropped on slot"], _calls);
        stone.Object.Add(new Group { isLocked = true });
        _game.Screens.Down(0, new(540, 960));
        _game.Screens.Up(0, new(540, 1900));
        Assert.Equal((2, slot.Object), (_calls.Count, _game.Screens.Under(new(540, 1900))));
    }

    [Fact]
    public void Groups_fade_and_masks_cut_what_lies_below_them()
    {
        Box view = Make("view", new Box { size = new(400, 400) });
        view.Object.Add<Mask>();
        view.Object.Add(new Group { alpha = 0.5f });
        Box Picture(string name, SceneObject below) =>
            Make(name, new Box { size = new(900, 900) }, below).Object.Add(new Image()).Object.Get<Box>();
        SceneObject faded = Picture("faded", view.Object).Object,
            own = Picture("own", view.Object).Object;
        own.Add(new Group { alpha = 0.8f, ignoresParents = true });
        // With an order of its own it leaves the mask, but not the group.
        Picture("front", faded).Object.Add(new Canvas { order = 9 });
        _game.Screens.Layout();
        var sprites = new SpriteList();
        _game.Screens.Draw(sprites);
        Vector4[] clips = Batch(sprites, 0).Clips;
        Assert.Equal(
            [(128, 400f), (204, 400f), (128, 2e6f)],
            sprites
                .Sprites.ToArray()
                .Select(sprite => ((int)(sprite.Tint >> 24), clips[sprite.Clip].Z - clips[sprite.Clip].X))
        );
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
        _game.Screens.Layout();
        _game.Screens.Scroll(new(540, 960), new(0, -2));
        Assert.Equal(240, content.Shift.Y);
        _game.Screens.Scroll(new(540, 100), new(0, -2));
        Assert.Equal(240, content.Shift.Y);
        (scroll.vertical, scroll.horizontal, content.fill, content.size) = (
            false,
            true,
            Edges.Parse("0 0 - 0", null),
            new(500, 0)
        );
        _game.Screens.Layout();
        _game.Screens.Scroll(new(540, 960), new(0, -2));
        Assert.Equal(-100, content.Shift.X);
    }

    [Fact]
    public void Any_number_of_masks_cut_what_they_should()
    {
        for (int i = 0; i < 150; i++)
        {
            SceneObject view = Make("view", new Box { size = new(200 + i, 200) }).Object;
            view.Add<Mask>();
            Make("picture", new Box { size = new(900, 900) }, view).Object.Add<Image>();
        }
        Make("free", new Box { size = new(900, 900) }).Object.Add<Image>();
        _game.Screens.Layout();
        var sprites = new SpriteList();
        _game.Screens.Draw(sprites);
        var widths = new List<float>();
        for (int i = 0; i < sprites.BatchCount; i++)
        {
            (SpriteRecord[] some, Vector4[] clips) = Batch(sprites, i);
            Assert.InRange(clips.Length, 1, 64); // What a graphics card takes.
            widths.AddRange(some.Select(sprite => clips[sprite.Clip].Z - clips[sprite.Clip].X));
        }
        Assert.Equal([.. Enumerable.Range(200, 150), 2e6f], widths);
    }

    [Fact]
    public void What_no_mask_shows_is_neither_laid_out_nor_drawn()
    {
        Box view = Make("view", new Box { size = new(400, 400) }),
            content = Make("content", new Box { fill = Edges.Parse("0 0 0 -", null), fitHeight = true }, view.Object);
        view.Object.Add<Mask>();
        content.Object.Add(new LineLayout { vertical = true });
        SceneObject[] rows =
        [
            .. Enumerable
                .Range(0, 200)
                .Select(i => MakeSeen("row" + i, new Box { size = new(400, 100) }, content.Object)),
        ];
        foreach (SceneObject row in rows)
            Make("in", new Box { fitWidth = true }, row).Object.Add(new Measured(_calls));
        // Far below its row.
        MakeSeen("badge", new Box { at = Spot.Parse("bottom 0 -700", null), size = new(50, 50) }, rows[50]);
        var sprites = new SpriteList();
        int Seen(float shift)
        {
            content.Shift = new(0, shift);
            _game.Screens.Layout();
            _calls.Clear();
            _game.Screens.Layout();
            sprites.Clear();
            _game.Screens.Draw(sprites);
            Assert.InRange(_calls.Count, 4, 8);
            return sprites.Sprites.Length;
        }
        Assert.Equal((5, 6, 8), (Seen(0), Seen(3000), Seen(5600)));
        Box far = rows[150].Children[0].Get<Box>();
        far.LayoutNow();
        Assert.Equal(rows[150].Position, far.Object.Position);
    }

    [Fact]
    public void Who_can_not_say_how_large_it_is_keeps_its_own_size()
    {
        Box broken = Make("broken", new Box { size = new(70, 70), fitWidth = true });
        broken.Object.Add<Broken>();
        _game.Screens.Layout();
        _game.Screens.Layout();
        Assert.Equal(70, broken.Size.X);
        Assert.Single(((TestLog)_game.LogTarget).Errors);
    }

    [Fact]
    public void A_press_that_left_its_button_or_lost_its_release_does_nothing()
    {
        Button button = MakeButton("button", "center");
        button.holdSeconds = 0.5f;
        button.Held += () => _calls.Add("held");
        _game.Screens.Layout();
        _game.Screens.Down(0, new(540, 960));
        _game.Screens.Move(0, new(540, 1300));
        Assert.False(button.IsHeldDown);
        for (int i = 0; i < 70; i++)
            _game.Step();
        _game.Screens.Move(0, new(540, 960));
        _game.Screens.Down(0, new(540, 960));
        Assert.Empty(_calls);
        _game.Screens.Up(0, new(540, 960));
        Assert.Equal(["button"], _calls);
    }

    [Fact]
    public void A_press_that_another_window_takes_away_is_no_click()
    {
        var input = new Input();
        input.PointerDown += _game.Screens.Down;
        input.PointerUp += _game.Screens.Up;
        input.PointerLost += _game.Screens.Lose;
        input.PointerUp += (pointer, _) => _calls.Add($"{pointer} up");
        InputAction attack = input.Add("attack", Key.MouseLeft);
        Button button = MakeButton("button", "center");
        _game.Screens.Layout();
        input.Feed(new(0, InputKind.PointerDown, Place: new(540, 960)));
        input.Begin(1);
        Assert.True(button.IsHeldDown && attack.IsHeld);
        input.Feed(new(1, InputKind.AllUp));
        input.Feed(new(1, InputKind.PointerLost, Pointer: 3));
        input.Begin(2);
        input.Begin(3);
        Assert.False(button.IsHeldDown || attack.IsHeld);
        Assert.Equal(["0 up"], _calls);
    }

    [Fact]
    public void A_press_keeps_the_moment_at_which_it_happened()
    {
        var input = new Input();
        _game.Add(input);
        input.PointerDown += _game.Screens.Down;
        Ear ear = Make("ear", new Box { size = new(100, 100) }).Object.Add<Ear>();
        _game.Screens.Layout();
        input.Feed(new(0.3, InputKind.PointerDown, Place: new(540, 960)));
        input.Feed(new(0.4, InputKind.KeyDown, Key.A));
        input.Begin(1);
        Assert.Equal(0.3, ear.PressedTime);
    }

    [Fact]
    public void A_group_of_its_own_catches_presses_below_one_that_lets_them_through()
    {
        SceneObject ghost = Make("ghost", new Box { fill = Edges.Parse("0", null) }).Object;
        ghost.Add(new Group { letsThrough = true, isLocked = true });
        Button solid = MakeButton("solid", "center", ghost);
        Tap(540, 960);
        Assert.Empty(_calls);
        solid.Object.Add(new Group { ignoresParents = true });
        Tap(540, 960);
        solid.Object.Add<Canvas>();
        Tap(540, 960);
        Assert.Equal(["solid", "solid"], _calls);
    }

    [Fact]
    public void A_syllable_in_the_making_is_kept_when_the_player_goes_elsewhere()
    {
        var input = new Input();
        _game.Add(input);
        SceneObject line = Make("line", new Box { size = new(400, 100) }).Object;
        TextField field = line.Add(new TextField { line = line.Add<Text>(), mostLetters = 3 });
        field.Finished += _calls.Add;
        Button send = MakeButton("send", "top");
        send.Clicked += () => _calls.Add("sent " + field.Written);
        Tap(540, 960);
        Assert.True(field.IsBeingWritten);
        input.Feed(new(0, InputKind.Text, Text: "민"));
        input.Feed(new(0, InputKind.Composition, Text: "수"));
        input.Begin(1);
        Tap(540, 1900);
        input.Feed(new(1, InputKind.Text, Text: "수"));
        input.Begin(2);
        Assert.Equal(["민수", "send", "sent 민수"], _calls);
        Assert.Equal("민수", field.Written);

        // Only one is written in, also when code goes from one to the next.
        field.Begin();
        Assert.True(field.IsBeingWritten);
        SceneObject below = Make("below", new Box()).Object;
        below.Add(new TextField { line = below.Add<Text>() }).Begin();
        Assert.Equal(("민수", "민수"), (field.line.Value, _calls[^1]));
    }

    static (SpriteRecord[] Sprites, Vector4[] Clips) Batch(SpriteList list, int number) =>
        (list.Batch(number, out ReadOnlySpan<Vector4> clips).ToArray(), clips.ToArray());

    Box Make(string name, Box box, SceneObject? below = null) => new SceneObject(name, below ?? _canvas).Add(box);

    SceneObject MakeSeen(string name, Box box, SceneObject below)
    {
        SceneObject made = Make(name, box, below).Object;
        made.Add<Image>();
        return made;
    }

    Button MakeButton(string name, string at, SceneObject? below = null)
    {
        Button button = Make(name, new Box { at = Spot.Parse(at, null), size = new(200, 100) }, below)
            .Object.Add<Button>();
        button.Clicked += () => _calls.Add(name);
        return button;
    }

    void Tap(float x, float y)
    {
        _game.Screens.Layout();
        _game.Screens.Down(0, new(x, y));
        _game.Screens.Up(0, new(x, y));
    }

    sealed class Stone(List<string> calls) : Touchable
    {
        public override bool TakesDrag(Vector2 way) => true;

        protected override void DragBegan(Pointer pointer) => calls.Add("taken");

        protected override void DragEnded(Pointer pointer) =>
            calls.Add("dropped on " + Game.Screens.Under(pointer.Position)?.Name);
    }

    sealed class Broken : Component, IContent
    {
        public Vector2 Preferred(float mostWidth) => throw new InvalidOperationException("How should I know?");
    }

    sealed class Measured(List<string> calls) : Component, IContent
    {
        public Vector2 Preferred(float mostWidth)
        {
            calls.Add("measured");
            return Vector2.One;
        }
    }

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
