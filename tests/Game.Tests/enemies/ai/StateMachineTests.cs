/*
 * Drives an enemy's state machine on a small floor and checks when it sleeps, which transition it
 * takes, what holds it back and how decisions are joined, and also which cells an attack range
 * reaches. xUnit builds the class anew for each test case, so ground, enemy and list are never
 * shared between them. State and Way build the states and transitions, whose actions write into
 * _told. The tests set initialState before the OnEnableAI that enters it.
 */
using Xunit;

public sealed class StateMachineTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Enemy _enemy;
    readonly StateMachine _mind;
    readonly List<string> _told = [];

    public StateMachineTests()
    {
        _enemy = _ground.PutEnemy(2, 2);
        _mind = _enemy.aiMachine;
        _mind.Initialize(_enemy);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void It_sleeps_until_it_was_woken_as_often_as_put_to_sleep()
    {
        _mind.initialState = State("a");
        // Sleep is counted: after two calls to sleep, one waking leaves it inactive and without a
        // current state. The second enters the initial state at once, before any step of the game.
        _mind.OnDisableAI();
        _mind.OnDisableAI();
        _mind.OnEnableAI();
        Assert.Equal((false, null), (_mind.IsActiveAI, _mind.currentState));
        _mind.OnEnableAI();
        Assert.Equal((true, _mind.initialState), (_mind.IsActiveAI, _mind.currentState));
        // Timed sleeps overlap instead of adding up. After 0.9 s the longer one still holds, and
        // after 1.1 s it is awake, though the sum would be 1.5 s.
        _mind.OnDisableAiTime(0.5f);
        _mind.OnDisableAiTime(1);
        _ground.Run(0.9f);
        Assert.False(_mind.IsActiveAI);
        _ground.Run(0.2f);
        Assert.True(_mind.IsActiveAI);
    }

    [Fact]
    public void The_first_open_way_to_another_state_is_taken_and_that_state_acts_at_once()
    {
        StateSO first = State("first"),
            second = State("second"),
            third = State("third");
        (_mind.initialState, _mind.remainState) = (first, State("stay"));
        // The open way to remainState counts as no way out and the closed one is passed over, so
        // the third wins. The fourth is open too, but comes too late.
        first.transitions = [Way(true, _mind.remainState), Way(false, third), Way(true, second), Way(true, third)];
        _mind.OnEnableAI();
        _ground.Step();
        Assert.Equal(["enter first", "leave first", "enter second", "act second"], _told);
        // A way to itself begins it anew.
        second.transitions = [Way(true, second)];
        _told.Clear();
        _ground.Step();
        Assert.Equal(["leave second", "enter second", "act second"], _told);
    }

    [Fact]
    public void While_it_waits_acts_or_is_locked_it_decides_nothing()
    {
        _mind.initialState = State("a");
        _mind.OnEnableAI();
        _mind.SetWaitTimer(0.25f);
        // Drops what was told on entering, so that only what happens during the wait counts:
        // nothing by 0.24 s, something by 0.26 s.
        _told.Clear();
        _ground.Run(0.24f);
        Assert.Empty(_told);
        _ground.Run(0.02f);
        Assert.NotEmpty(_told);
        _mind.SetActionInProgress(true);
        _told.Clear();
        _ground.Run(0.1f);
        Assert.Empty(_told);
        _mind.SetActionInProgress(false);
        // The lock holds even against a direct call, not only against transitions found by
        // decisions.
        _mind.LockTransition();
        _mind.TransitionToState(State("b"));
        Assert.Equal(_mind.initialState, _mind.currentState);
    }

    [Theory]
    [InlineData(Operator.AND, "", true)]
    [InlineData(Operator.AND, "yes yes", true)]
    [InlineData(Operator.AND, "yes no", false)]
    [InlineData(Operator.OR, "no yes", true)]
    [InlineData(Operator.OR, "no no", false)]
    public void Decisions_are_joined_by_and_or_or(Operator joined, string answers, bool expected)
    {
        DecisionEntry[] asked =
        [
            .. answers
                .Split(' ', StringSplitOptions.RemoveEmptyEntries)
                // Each is asked the opposite, so that this counts as well.
                .Select(answer => new DecisionEntry { decision = new Says(answer == "no"), negate = true }),
        ];
        Assert.Equal(expected, DecisionEntry.Evaluate(asked, joined, _mind));
    }

    /// <summary>
    /// The numbers are added to the cell 2 2. Offset 1 2 gives +1 +2, +1 -2, -2 +1 and +2 -1, one
    /// cell for each direction.
    /// </summary>
    [Theory]
    [InlineData(RangeType.DirectionalSquare, "1 2", 0, "3 4, 3 0, 0 3, 4 1")]
    [InlineData(RangeType.WorldCross, "0 0", 2, "2 4, 2 3, 2 2, 0 2")]
    [InlineData(RangeType.WorldSquare, "1 0", 1, "2 1, 4 3, 3 2")]
    [InlineData(RangeType.FullRow, "0 1", 0, "0 3, 4 3")]
    public void An_attack_reaches_its_cells(RangeType type, string offset, int length, string cells)
    {
        var range = new RangeModule
        {
            type = type,
            offset = Vector2Int.Parse(offset, null),
            length = length,
        };
        foreach (string cell in cells.Split(", "))
            Assert.True(AttackRange.Reaches(range, _ground[2, 2], At(cell), overGaps: false), cell);
        // This corner lies outside all four ranges, so a check that accepted every cell would fail
        // here.
        Assert.False(AttackRange.Reaches(range, _ground[2, 2], _ground[0, 0], overGaps: false));
    }

    Grid At(string cell)
    {
        Vector2Int at = Vector2Int.Parse(cell, null);
        return _ground[at.x, at.y];
    }

    StateSO State(string name) => new() { actions = [new Tells(name, _told)] };

    static StateTransition Way(bool isOpen, StateSO to) =>
        new() { decisions = [new() { decision = new Says(isOpen) }], trueState = to };

    sealed class Says(bool answer) : DecisionSO
    {
        public override bool Decide(StateMachine machine) => answer;
    }

    /// <summary>
    /// All states of a test write into the same list, which shows the order of calls across states.
    /// </summary>
    sealed class Tells(string name, List<string> told) : ActionSO
    {
        public override void EnterAction(StateMachine machine) => told.Add($"enter {name}");

        public override void Act(StateMachine machine) => told.Add($"act {name}");

        public override void ExitAction(StateMachine machine) => told.Add($"leave {name}");
    }
}
