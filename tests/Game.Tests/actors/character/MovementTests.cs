/*
 * A walker on a floor of 7 by 5 cells is sent off by steps, jumps, slips, pushes and teleports,
 * and the tests compare which cells name it as their entity. The constructor puts it on (1, 1),
 * listens to the start and end of its moves and lays mats along row 1, which write into the same
 * list who enters and leaves. That list shows the order of events, while Held shows the cells at
 * one moment. xUnit creates the class anew for each test case, so none sees the cells or the list
 * of another.
 */
using Xunit;

/// <summary>Who holds which cell, in every moment of a step and after every way out of it.</summary>
public sealed class MovementTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(7, 5);
    readonly List<string> _told = [];
    readonly Dummy _walker;
    readonly CharacterMove _move;

    /// <summary>
    /// The mats come after the walker, and no test expects an "enter (1, 1)" for them. They lie
    /// only in row 1, so a walk to (1, 2) or (5, 3) tells of leaving but not of entering.
    /// </summary>
    public MovementTests()
    {
        _walker = _ground.Put(new Dummy(), 1, 1);
        _move = _walker.MoveSystem;
        _move.OnMoveStart += (_, cell) => _told.Add($"start {cell}");
        _move.OnMoveEnd += (_, cell) => _told.Add($"end {cell}");
        for (int x = 0; x < 7; x++)
            _ground.Put(new Mat(_told), x, 1);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_step_takes_the_new_cell_at_once_leaves_at_half_time_and_arrives_at_its_end()
    {
        int ends = 0;
        Assert.True(Step(2, 1, () => ends++));
        // A second step is refused while the first is running, and the cells that are held stay
        // the same.
        Assert.False(Step(3, 1));
        Assert.Equal("(1, 1) (2, 1)", Held());
        // A dummy's step takes 0.4 seconds, so half of it is over at 0.2. The runs look at 0.19,
        // just before that, at 0.21, just after it, and at 0.41, when the step has ended.
        _ground.Run(0.19f);
        Assert.Equal("(1, 1) (2, 1)", Held());
        _ground.Run(0.02f);
        Assert.Equal(("(2, 1)", CharacterState.Moving, true), (Held(), _walker.CurrentState, _move.IsMoving));
        _ground.Run(0.2f);
        Assert.Equal(["start (2, 1)", "leave (1, 1)", "enter (2, 1)", "end (2, 1)"], _told);
        Assert.Equal((1, CharacterState.Idle), (ends, _walker.CurrentState));
        Assert.False(_move.IsMoving);
        Assert.Equal(2, _walker.Object.Position.X);
        // PrevGrid still names the old cell after the step, so it alone doesn't tell whether that
        // cell is held.
        Assert.Equal(_ground[1, 1], _walker.PrevGrid);
    }

    [Fact]
    public void A_new_step_settles_the_one_that_was_cut_short()
    {
        Step(2, 1);
        _ground.Run(0.1f);
        _walker.CancelCurrentAction();
        // Cancelling makes the walker idle at once but frees no cell. Only the next step lets go
        // of (1, 1), before it announces its own start, and (2, 1) is never entered or told as an
        // end.
        Assert.Equal((CharacterState.Idle, "(1, 1) (2, 1)"), (_walker.CurrentState, Held()));
        Assert.True(Step(3, 1));
        Assert.Equal("(2, 1) (3, 1)", Held());
        _ground.Run(0.5f);
        Assert.Equal("(3, 1)", Held());
        Assert.Equal(
            ["start (2, 1)", "leave (1, 1)", "start (3, 1)", "leave (2, 1)", "enter (3, 1)", "end (3, 1)"],
            _told
        );
    }

    [Theory]
    [InlineData("its own cell")]
    [InlineData("sticky ground")]
    [InlineData("a taken cell")]
    [InlineData("a hard pot")]
    public void A_step_that_leads_nowhere_keeps_its_cell(string why)
    {
        if (why == "sticky ground")
            _move.IsSticky = true;
        if (why == "a taken cell")
            _ground.Put(new Dummy(), 2, 1);
        // With a durability of 2 this pot withstands the touch and blocks the way, unlike the one
        // in the next test.
        if (why == "a hard pot")
            _ground.Put(new GridFeature { breakType = BreakType.SoftBreakable, maxDurability = 2 }, 2, 1);
        // The move still counts as accepted: it is turned into a step onto the walker's own cell,
        // which starts and ends on (1, 1) without leaving or entering it.
        Assert.True(why == "its own cell" ? Step(1, 1) : Step(2, 1));
        Assert.Equal("(1, 1)", Held());
        _ground.Run(0.5f);
        // Sticky ground holds for one attempt only, after which the flag is gone.
        Assert.Equal(("(1, 1)", 1f, false), (Held(), _walker.Object.Position.X, _move.IsSticky));
        Assert.Equal(["start (1, 1)", "end (1, 1)"], _told);
    }

    [Fact]
    public void A_step_breaks_what_only_has_to_be_touched()
    {
        GridFeature pot = _ground.Put(new GridFeature { breakType = BreakType.SoftBreakable }, 2, 1);
        Step(2, 1);
        // The pot is gone as soon as the step begins, without any time running, and its cell is
        // taken in the same moment.
        Assert.Equal((false, "(1, 1) (2, 1)"), (pot.IsAlive, Held()));
    }

    [Fact]
    public void A_jump_leaves_and_arrives_like_a_step_but_tells_nobody_that_it_moves()
    {
        // Half of 0.6 seconds is 0.3, so both cells are still held at 0.29 and only the target at
        // 0.69.
        Assert.True(_walker.PerformJumpAction(_ground[4, 1], 0.6f, 1));
        _ground.Run(0.29f);
        Assert.Equal("(1, 1) (4, 1)", Held());
        _ground.Run(0.4f);
        Assert.Equal("(4, 1)", Held());
        Assert.Equal(["leave (1, 1)", "enter (4, 1)"], _told);
    }

    [Theory]
    [InlineData("push", "(1, 2)")]
    [InlineData("push onto somebody", "(2, 1)")]
    [InlineData("teleport", "(5, 3)")]
    [InlineData("death", "")]
    [InlineData("room end", "(2, 1)")]
    [InlineData("pool", "(5, 3)")]
    [InlineData("somebody takes the picture", "(2, 1)")]
    public void Every_way_out_of_a_step_leaves_one_cell_and_no_reservation(string way, string held)
    {
        // At 0.1 seconds the step is short of its half, so the walker still holds both cells when
        // the way out is taken.
        Step(2, 1);
        _ground.Run(0.1f);
        switch (way)
        {
            case "push":
                _move.PushMoveTo(_ground[1, 2]);
                break;
            case "push onto somebody":
                // The pushed walker finds the cell taken and ends up where its step was leading,
                // on (2, 1).
                _ground.Put(new Dummy(), 1, 2);
                _move.PushMoveTo(_ground[1, 2]);
                break;
            case "teleport":
                _walker.TeleportToGrid(_ground[5, 3]);
                break;
            case "death":
                _walker.Die();
                break;
            case "room end":
                _walker.Object.IsOn = false;
                _walker.Object.IsOn = true;
                break;
            case "pool":
                _walker.Object.IsOn = false;
                // A new life has to begin on a cell of its own, with nothing left of the step from
                // the life before.
                _walker.Object.BeginNextLife();
                _walker.Object.IsOn = true;
                Assert.True(_walker.Initialize(_ground[5, 3]));
                break;
            default:
                // The tweens that move the picture are ended from outside, yet the walker must
                // still settle on its target and be seen there.
                _ground.Game.Tweens.Kill(_walker.Object);
                break;
        }
        _ground.Run(0.5f);
        Assert.Equal(held, Held());
        // After death there is no cell, so there is no position to compare.
        if (_walker.ThisGrid is { } cell)
            Assert.Equal(new(cell.x, cell.y), _walker.Object.Position);
        for (int x = 0; x < 7; x++)
        for (int y = 0; y < 5; y++)
            Assert.Null(_ground[x, y].ReservedBy);
    }

    [Fact]
    public void One_that_cannot_be_pushed_away_ends_its_step()
    {
        // The refused push doesn't swallow the arrival: the list shows the step with its enter and
        // its end, as if undisturbed.
        _ground.Put(new Dummy(), 1, 2);
        Step(2, 1);
        _ground.Run(0.1f);
        _move.PushMoveTo(_ground[1, 2]);
        _ground.Run(0.5f);
        Assert.Equal(["start (2, 1)", "leave (1, 1)", "enter (2, 1)", "end (2, 1)"], _told);
    }

    [Fact]
    public void One_that_is_sent_elsewhere_as_it_sets_out_is_seen_there()
    {
        // The teleport happens inside the event that announces the step, so the step that goes on
        // afterwards must not pull the picture back to (2, 1).
        _move.OnMoveStart += (who, _) => who.TeleportToGrid(_ground[5, 3]);
        Step(2, 1);
        _ground.Run(0.5f);
        Assert.Equal(("(5, 3)", 5f, 3f), (Held(), _walker.Object.Position.X, _walker.Object.Position.Y));
    }

    [Fact]
    public void A_push_ends_an_ice_slip_and_spares_those_who_stand_firm()
    {
        _move.SlipTo(_ground[2, 1], 1);
        // A slip of one second still holds both cells at 0.8, whereas a step would have left the
        // first one at half time.
        _ground.Run(0.8f);
        Assert.Equal("(1, 1) (2, 1)", Held());
        _move.PushMoveTo(_ground[2, 2]);
        _ground.Run(0.5f);
        Assert.Equal(("(2, 2)", 2f, 2f), (Held(), _walker.Object.Position.X, _walker.Object.Position.Y));

        _walker.data.pushImmune = true;
        _move.PushMoveTo(_ground[3, 2]);
        Assert.Equal("(2, 2)", Held());
    }

    [Fact]
    public void A_fence_on_its_own_cell_keeps_it_there()
    {
        Assert.True(_move.CanMoveTo(_ground[2, 1]));
        _ground.Put(new Fence(), 1, 1);
        Assert.False(_move.CanMoveTo(_ground[2, 1]));
        // The fence refuses any move it is asked about, but staying on the own cell is allowed all
        // the same. Without a target the answer is no.
        Assert.True(_move.CanMoveTo(_ground[1, 1]));
        Assert.False(_move.CanMoveTo(null));
    }

    /// <summary>
    /// The result of reserving is ignored on purpose of the cases with a taken or blocked cell: the
    /// move is asked for anyway, and its answer is returned.
    /// </summary>
    bool Step(int x, int y, Action? onComplete = null)
    {
        _ground[x, y].Reserve(_walker);
        return _walker.PerformMoveAction(_ground[x, y], onComplete: onComplete);
    }

    /// <summary>
    /// Cells are listed row by row, from left to right within a row, and a walker without a cell
    /// gives an empty string. Reservations don't show here.
    /// </summary>
    string Held() =>
        string.Join(
            ' ',
            from y in Enumerable.Range(0, 5)
            from x in Enumerable.Range(0, 7)
            where _ground[x, y].GridEntity == _walker
            select _ground[x, y]
        );

    sealed class Mat(List<string> told) : GridCover
    {
        public override void OnCharacterEnter(Character character) => told.Add($"enter {ThisGrid}");

        public override void OnCharacterLeave(Character character) => told.Add($"leave {ThisGrid}");
    }

    sealed class Fence : GridCover
    {
        public override bool AllowsMove(Grid from, Grid to) => false;

        public override void OnCharacterEnter(Character character) { }

        public override void OnCharacterLeave(Character character) { }
    }
}
