/*
 * Checks how scrolling lists and boxes that can be carried share one pointer: who gets a drag, how
 * far a list moves and glides, and what hears the end of a drag. MakeList and MakeListWithCell
 * build the scene under Root. Drag, Drop, Run and Step feed pointer events to Game.Screens and let
 * time pass. Places on the canvas come from Layout, so it has to run after a change and before a
 * press or a look at AreaOnCanvas. Results are read from the Shift of the content or from the
 * names gathered in Calls.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ListTests : ScreenGame
{
    /// <summary>
    /// The last case goes 60 sideways and 50 up: the larger part decides, so the inner list moves.
    /// </summary>
    [Theory]
    [InlineData(0, 60, "outer")]
    [InlineData(60, 0, "inner")]
    [InlineData(60, 50, "inner")]
    public void The_direction_decides_which_list_is_drawn(float x, float y, string moved)
    {
        ScrollView outer = MakeList("outer", Root, new(0, 3000)),
            inner = MakeList("inner", outer.content.Object, new(3000, 0), isSideways: true);
        inner.Object.Get<Box>().at = Spot.Parse("top", null);
        // Both lists are set away from their ends, so that either could move and a standstill is
        // not just the end of the list.
        outer.Part = 0.1f;
        inner.Part = 0.5f;
        Vector2 outerWas = outer.content.Shift,
            innerWas = inner.content.Shift;
        Drag(new(540, 960), new(540 + x, 960 + y));
        Assert.Equal(
            (moved == "outer", moved == "inner"),
            (outer.content.Shift != outerWas, inner.content.Shift != innerWas)
        );
    }

    [Fact]
    public void Pulled_along_the_list_a_cell_scrolls_it()
    {
        (ScrollView list, Draggable cell, _) = MakeListWithCell();
        Vector2 home = cell.carried.AreaOnCanvas.Middle;
        Drag(home, home + new Vector2(0, 60));
        // The cell stays where it is in the list, since a pull of 60 along the list belongs to the
        // list.
        Assert.Empty(Calls);
        Assert.NotEqual(0, list.content.Shift.Y);
    }

    [Fact]
    public void A_list_that_goes_on_beyond_the_window_shows_an_element_within_it()
    {
        ScrollView list = MakeList("list", Root, new(0, 9000));
        Box cell = Make(
            "cell",
            new Box
            {
                at = Spot.Parse("top", null),
                size = new(100),
                Shift = new(0, -4000),
            },
            list.content.Object
        );
        // Moved up by 300 from the upper edge, so that part of the list lies outside the window.
        // Bringing the cell into the list's own area is then not enough.
        list.Object.Get<Box>().at = Spot.Parse("top 0 300", null);
        // Starts from both ends, so the cell, 4000 down in a content of 9000, has to be reached
        // from above and from below.
        foreach (float from in (float[])[0, 1])
        {
            Game.Screens.Layout();
            list.Part = from;
            list.Show(cell);
            Game.Screens.Layout();
            // An area that is cut by the window and stays the same lies wholly within it.
            Assert.Equal(cell.AreaOnCanvas, cell.AreaOnCanvas.Cut(Game.Screens.Window));
        }
    }

    [Fact]
    public void Pulled_sideways_a_cell_is_carried()
    {
        (_, Draggable cell, Vector2 target) = MakeListWithCell();
        Vector2 home = cell.carried.AreaOnCanvas.Middle;
        Drag(home, home + new Vector2(80, 0), release: false);
        // The pointer is still down after the Drag, so the cell is carried on to the target and
        // released there.
        Drop(target);
        Assert.Equal(["target"], Calls);
    }

    [Fact]
    public void After_a_rest_a_cell_is_carried_anywhere_and_flies_home_when_it_was_dropped()
    {
        (_, Draggable cell, Vector2 target) = MakeListWithCell();
        Vector2 home = cell.carried.AreaOnCanvas.Middle;
        Game.Screens.Down(0, home);
        // The finger rests just longer than PickUpSeconds. After that even a pull along the list,
        // which would otherwise scroll, carries the cell.
        Run(cell.PickUpSeconds + 0.05f);
        Game.Screens.Move(0, home + new Vector2(0, 90));
        Step();
        // The cell follows by the full 90: none of the way is lost to telling a drag from a click,
        // as it is with a list.
        Assert.Equal(home + new Vector2(0, 90), cell.carried.AreaOnCanvas.Middle);
        Drop(target);
        Assert.Equal(["target"], Calls);
        // A second is enough for the flight home, which goes on after the drop.
        Run(seconds: 1);
        Assert.Equal(home, cell.carried.AreaOnCanvas.Middle);
    }

    [Fact]
    public void What_two_fingers_pull_at_follows_the_first_one_and_falls_with_it()
    {
        Box held = Make("hand", new Box { size = new(200, 200) });
        Draggable hand = held.Object.Add(new Draggable { carried = held, lifted = 1 });
        MakeButton("target", "top");
        hand.Dropped += under => Calls.Add(under.Name);
        Game.Screens.Layout();
        Game.Screens.Down(0, new(540, 960));
        Game.Screens.Down(1, new(560, 960));
        Game.Screens.Move(0, new(540, 1870));
        // The second finger pulls the other way. It must neither move the hand nor, at its
        // release, drop it.
        Game.Screens.Move(1, new(560, 400));
        Step();
        Assert.Equal(new(540, 1870), hand.Object.Position);
        Game.Screens.Up(1, new(560, 400));
        Assert.Empty(Calls);
        Game.Screens.Up(0, new(540, 1870));
        Assert.Equal(["target"], Calls);
    }

    [Fact]
    public void Whoever_is_switched_off_in_the_middle_of_a_drag_hears_its_end()
    {
        Box held = Make("hand", new Box { size = new(200, 200) });
        Draggable hand = held.Object.Add(new Draggable { carried = held });
        hand.Dropped += under => Calls.Add(under.Name);
        Ear ear = Make("ear", new Box { at = Spot.Parse("top", null), size = new(200, 200) })
            .Object.Add(new Ear(Calls));
        Game.Screens.Layout();
        Drag(new(540, 1820), new(540, 1700), release: false);
        ear.Object.IsOn = false;
        // The drag takes the press away, hence "left". Switching off then ends the drag as lost,
        // and only then comes "up".
        Assert.Equal(["down", "left", "ended lost", "up"], Calls);
        Game.Screens.Up(0, new(540, 1700));
        Drag(new(540, 960), new(640, 960), release: false);
        // This time the parent is switched off. The count of 4 shows that a lost drag is no drop,
        // and that the late release of the first drag told the ear nothing more.
        hand.Object.Parent.IsOn = false;
        Assert.Equal(4, Calls.Count);
    }

    [Fact]
    public void The_same_swing_goes_as_far_with_any_device_and_a_rest_ends_it()
    {
        float usual = Glide();
        Assert.InRange(usual, 400, 800);
        // An event in every second step stands for a slow device, eight in one step for a fast
        // one. The speed must come from way and time, not from the number of events.
        Assert.InRange(Glide(stepsPerEvent: 2), usual * 0.9f, usual * 1.1f);
        Assert.InRange(Glide(eventsPerStep: 8), usual * 0.9f, usual * 1.1f);
        Assert.InRange(Glide(fingers: 2), usual * 0.9f, usual * 1.1f);
        Assert.Equal(0, Glide(restSeconds: 0.3f));
    }

    [Fact]
    public void A_list_that_is_shown_larger_stays_under_the_finger()
    {
        ScrollView list = MakeList("list", Root, new(0, 3000));
        list.Object.LocalScale = new(1.5f);
        Drag(new(540, 900), new(540, 1000), release: false);
        Step();
        // Measured once the list is moving, so the first 24 of the way, which move nothing, do not
        // disturb the comparison.
        float top = list.content.AreaOnCanvas.Most.Y;
        Game.Screens.Move(0, new(540, 1090));
        Step();
        // The finger goes 90 on the canvas. At a scale of 1.5 the content has to shift by just 60
        // to stay under it.
        Assert.Equal(top + 90, list.content.AreaOnCanvas.Most.Y, 0.01f);
    }

    [Fact]
    public void The_wheel_climbs_to_whoever_can_use_it()
    {
        ScrollView outer = MakeList("outer", Root, new(0, 3000)),
            inner = MakeList("inner", outer.content.Object, new(0, 100));
        Game.Screens.Layout();
        Game.Screens.Scroll(new(540, 960), new(0, -1));
        Assert.Equal((120, 0), (outer.content.Shift.Y, inner.content.Shift.Y));
    }

    [Fact]
    public void A_list_just_filled_can_be_shown_from_its_end()
    {
        ScrollView list = MakeList("list", Root, new(0, 100));
        Game.Screens.Layout();
        list.Object.IsOn = false;
        list.content.size.Y = 5000;
        // No Layout has run since the size was changed and the list is off, so Part must work with
        // the new size and not with places from before.
        list.Part = 1;
        Assert.Equal(5000 - 800, list.content.Shift.Y);
    }

    /// <summary>
    /// Swings a long list down for a fifth of a second, and lets go. Returns how far the list goes on by itself.
    /// </summary>
    float Glide(int eventsPerStep = 1, int stepsPerEvent = 1, float restSeconds = 0, int fingers = 1)
    {
        // stepsPerEvent has to divide the 24 steps, or the last part of the way is never sent and
        // the check of the distance fails.
        const int Steps = 24,
            WayOfStep = 20,
            // So far a finger goes before its press becomes a drag, and the list moves.
            WayToDrag = 24;
        ScrollView list = MakeList("list", Root, new(0, 20000));
        Game.Screens.Layout();
        for (int finger = 0; finger < fingers; finger++)
            Game.Screens.Down(finger, new(540, 800));
        float y = 800;
        for (int step = 1; step <= Steps; step++)
        {
            // Several events split the way of a step evenly: eight of them are 2.5 apart. All
            // fingers go the same way.
            for (int i = 1; i <= eventsPerStep && step % stepsPerEvent == 0; i++)
            for (int finger = 0; finger < fingers; finger++)
                Game.Screens.Move(finger, new(540, y + (float)WayOfStep * stepsPerEvent * i / eventsPerStep));
            if (step % stepsPerEvent == 0)
                y += WayOfStep * stepsPerEvent;
            Game.Step();
        }
        // The fingers are still down and do not move during this rest.
        Game.Step((int)(restSeconds * Clock.StepsPerSecond));
        float before = list.content.Shift.Y;
        for (int finger = 0; finger < fingers; finger++)
            Game.Screens.Up(finger, new(540, y));
        // 24 steps of 20 make 480, less the first 24: the list has gone 456 in every variant, so
        // the glides can be compared.
        Assert.Equal(Steps * WayOfStep - WayToDrag, before, 1f);
        // Five seconds let the glide come to its end.
        Game.Step(5 * Clock.StepsPerSecond);
        float far = list.content.Shift.Y - before;
        // The next call in the same test presses at the same place and must not meet this list.
        list.Object.Destroy();
        return far;
    }

    /// <summary>A list with one cell that can be carried, and a place outside where it may be dropped.</summary>
    (ScrollView List, Draggable Cell, Vector2 Target) MakeListWithCell()
    {
        ScrollView list = MakeList("list", Root, new(0, 3000));
        Box cell = Make("cell", new Box { at = Spot.Parse("top", null), size = new(200, 200) }, list.content.Object),
            target = Make("target", new Box { at = Spot.Parse("top", null), size = new(100, 100) });
        Draggable hand = cell.Object.Add(new Draggable { carried = cell, lifted = 1 });
        target.Object.Add<Button>();
        hand.Dropped += under => Calls.Add(under.Name);
        Game.Screens.Layout();
        // The middle of the target is read after Layout, which has only now given it a place.
        return (list, hand, target.AreaOnCanvas.Middle);
    }

    /// <summary>
    /// The size counts along the list only, as (0, 3000) or, sideways, (3000, 0). The side marked
    /// "-" in the fill is left open for it, and the others stick to the window.
    /// </summary>
    ScrollView MakeList(string name, SceneObject below, Vector2 size, bool isSideways = false)
    {
        Box view = Make(name, new Box { at = Spot.Parse("top 0 -560", null), size = new(800, 800) }, below);
        Box content = Make(
            "content",
            new Box { fill = Edges.Parse(isSideways ? "0 0 - 0" : "0 0 0 -", null), size = size },
            view.Object
        );
        return view.Object.Add(new ScrollView { content = content, horizontal = isSideways });
    }

    /// <summary>
    /// Goes in two moves without a game step between them. Even the shortest way used here, 60, is
    /// past the limit of 24 at its middle. With release false, pointer 0 stays down and the caller
    /// has to end the drag.
    /// </summary>
    void Drag(Vector2 from, Vector2 to, bool release = true)
    {
        Game.Screens.Layout();
        Game.Screens.Down(0, from);
        Game.Screens.Move(0, Vector2.Lerp(from, to, 0.5f));
        Game.Screens.Move(0, to);
        if (release)
            Game.Screens.Up(0, to);
    }

    /// <summary>
    /// Needs pointer 0 to be down already. The step before the release lets what is carried arrive
    /// first.
    /// </summary>
    void Drop(Vector2 at)
    {
        Game.Screens.Move(0, at);
        Step();
        Game.Screens.Up(0, at);
    }

    /// <summary>
    /// Part of a step is cut off. Layout runs after each step, which a single Game.Step with a
    /// count does not do here.
    /// </summary>
    void Run(float seconds)
    {
        for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            Step();
    }

    void Step()
    {
        Game.Step();
        Game.Screens.Layout();
    }

    /// <summary>
    /// Takes drags in any direction and notes whether the end of one came by release or by loss.
    /// </summary>
    sealed class Ear(List<string> calls) : Touchable
    {
        public override bool TakesDrag(Vector2 way) => true;

        protected override void PointerDown(Pointer pointer) => calls.Add("down");

        protected override void PointerLeft(Pointer pointer) => calls.Add("left");

        protected override void PointerUp(Pointer pointer) => calls.Add("up");

        protected override void DragEnded(Pointer pointer) => calls.Add(pointer.WasLost ? "ended lost" : "ended");
    }
}
