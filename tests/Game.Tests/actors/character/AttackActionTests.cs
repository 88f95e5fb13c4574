/*
 * Checks which attack each blow of an action uses, from which cell it strikes, and what happens
 * when the blow itself kills or moves its body. Each attack has a Witness for its targeting, which
 * writes the attack's name and cell into the shared list of blows and can then run an action of
 * the test's choice. The tests mostly call OnAttackTiming themselves instead of waiting for a
 * clip, so they decide when a blow falls. The body starts at (3, 1).
 */
using Xunit;

public sealed class AttackActionTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 5);
    readonly List<string> _blows = [];
    readonly Dummy _body;
    readonly AttackData _slash,
        _echo,
        _combo;

    public AttackActionTests()
    {
        (_slash, _echo) = (Attack("slash"), Attack("echo"));
        _combo = Attack("combo");
        // Both steps have the same timingIndex, yet they are struck one after the other in the
        // order of this list.
        _combo.comboSteps =
        [
            new() { timingIndex = 2, eventAttackData = _echo },
            new() { timingIndex = 2, eventAttackData = _slash },
        ];
        _body = _ground.Put(new Dummy(), 3, 1);
        _body.data.attackSeconds = 0.5f;
        // The echo is left out: it is struck only as a step of the combo and never started by
        // itself.
        foreach (AttackData attack in new[] { _slash, _combo })
            _body.AttackSystem.RegisterAttack(AttackType.Action, attack);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Without_a_combo_every_blow_is_the_attack_itself()
    {
        int timings = 0;
        Assert.True(_body.PerformAttackAction(_slash, onAttackTiming: () => timings++));
        _body.OnAttackTiming();
        _body.OnAttackTiming();
        Assert.Equal(["slash (3, 1)", "slash (3, 1)"], _blows);
        // The callback is told of the first blow only, though two are struck.
        Assert.Equal(1, timings);
        _ground.Run(0.55f);
        Assert.Equal(CharacterState.Idle, _body.CurrentState);
    }

    [Fact]
    public void A_combo_begins_with_the_attack_and_goes_on_with_its_own_until_it_is_cancelled()
    {
        Assert.True(_body.PerformAttackAction(_combo));
        for (int blow = 0; blow < 3; blow++)
            _body.OnAttackTiming();
        Assert.Equal(["combo (3, 1)", "echo (3, 1)", "slash (3, 1)"], _blows);
        _body.CancelCurrentAction();
        // Comes after the cancelled action, so it must add no fourth blow.
        _body.OnAttackTiming();
        Assert.Equal(3, _blows.Count);
    }

    [Fact]
    public void Somebody_busy_spends_no_cooldown()
    {
        _slash.cooldown = 1;
        // Plays past the cooldown of one second, so that only being busy can be the reason for the
        // refusal below.
        _ground.Run(1.05f);
        _body.PerformMoveAction(_ground[4, 1]);
        Assert.False(_body.PerformAttackAction(_slash) || _body.PerformJumpAction(_ground[5, 1], 1, 1));
        _ground.Run(0.5f);
        // Succeeds half a second after the refused call, which shows that the refusal didn't start
        // the cooldown.
        Assert.True(_body.PerformAttackAction(_slash));
        _ground.Run(0.6f);
        // Only 0.6 of the 1 second has passed, so now the cooldown refuses it. Of the three calls,
        // two are counted as attempts.
        Assert.False(_body.PerformAttackAction(_slash));
        Assert.Equal((2, CharacterState.Idle), (_body.AttackAttemptCount, _body.CurrentState));
    }

    [Theory]
    [InlineData(true, "slash (3, 1)")]
    [InlineData(false, "slash (1, 1)")]
    public void A_step_back_strikes_from_where_it_stood_or_from_where_it_lands(bool fromStart, string blow)
    {
        // Blocks x = 0, so a step back of up to 5 cells from x = 3 ends at 1.
        _ground.Put(new GridFeature(), 0, 1);
        int ends = 0;
        Assert.True(
            _body.PerformAttackWithBackstepAction(
                _slash,
                Direction.Left,
                maxStep: 5,
                duration: 0.4f,
                startDelay: 0.05f,
                fromStart,
                onComplete: () => ends++
            )
        );
        // Falls before the delay of 0.05 seconds is over. The body is still on x = 3, so a blow
        // from where it lands has to know that cell in advance.
        _body.OnAttackTiming();
        Assert.Equal([blow], _blows);
        Assert.Equal(3, _body.ThisGrid.x);
        _ground.Run(0.6f);
        Assert.Equal((1, 1, null), (ends, _body.ThisGrid.x, _body.AttackOriginGridOverride));
    }

    [Fact]
    public void One_that_dies_of_its_own_blow_leaves_its_cell()
    {
        StepBack(afterSeconds: 0.1f);
        ((Witness)_slash.targetingModule).Then = _body.Die;
        _body.OnAttackTiming();
        // The body dies inside its own blow, and what runs after the blow must not give it a cell
        // again.
        Assert.Equal((null, false), (_body.ThisGrid, _ground[3, 1].HasMainObject()));
    }

    [Fact]
    public void The_dead_strike_no_more()
    {
        Assert.True(_body.PerformAttackAction(_combo));
        _body.OnAttackTiming();
        ((Witness)_echo.targetingModule).Then = _body.Die;
        for (int blow = 0; blow < 2; blow++)
            _body.OnAttackTiming();
        // The echo is still listed, because the witness writes before it lets the body die. The
        // third timing adds nothing.
        Assert.Equal(["combo (3, 1)", "echo (3, 1)"], _blows);
    }

    [Fact]
    public void One_whose_blow_carries_it_away_holds_only_its_new_cell()
    {
        _body.PerformMoveAction(_ground[4, 1]);
        _ground.Run(0.5f);
        // The long delay keeps the step back from starting, so only the teleport inside the blow
        // moves the body.
        StepBack(afterSeconds: 9);
        ((Witness)_slash.targetingModule).Then = () => _body.TeleportToGrid(_ground[5, 3]);
        _body.OnAttackTiming();
        Assert.Equal(
            (_ground[5, 3], null, _body),
            (_body.ThisGrid, _ground[4, 1].GridEntity, _ground[5, 3].GridEntity)
        );
    }

    [Fact]
    public void A_dash_attack_slides_ahead_and_stops_with_its_time()
    {
        _body.Direction = Direction.Right;
        Assert.True(
            _body.PerformAnimDrivenDashAttackAction(_slash, moveStartDelay: 0.1f, dashDuration: 0.3f, maxTiles: 3)
        );
        // After the delay of 0.1 seconds, half of the 0.3 seconds of sliding have passed.
        _ground.Run(0.25f);
        Assert.Equal((5, CharacterState.Attacking), (_body.ThisGrid.x, _body.CurrentState));
        _body.CancelCurrentAction();
        _ground.Run(0.5f);
        // Three tiles would have led to x = 6, but the slide ends with the cancelled action and
        // leaves the body exactly on its cell.
        Assert.Equal((5, 5f), (_body.ThisGrid.x, _body.Object.Position.X));
    }

    /// <summary>The slash that takes its body two cells to the left, and strikes where that lands.</summary>
    void StepBack(float afterSeconds) =>
        _body.PerformAttackWithBackstepAction(
            _slash,
            Direction.Left,
            maxStep: 2,
            duration: 0.4f,
            startDelay: afterSeconds,
            generateAttackFromPreBackstepGrid: false
        );

    AttackData Attack(string name) =>
        new()
        {
            damageRate = 1,
            targetingModule = new Witness { Blows = _blows, Attack = name },
        };

    sealed class Witness : BaseTargetingModule
    {
        public required List<string> Blows { get; init; }
        public required string Attack { get; init; }
        public Action? Then { get; set; }

        public override TargetingResult? FindTargets(TargetingContext context)
        {
            // Written before Then runs, so a blow that kills or moves its body is recorded with
            // the cell it was struck from.
            Blows.Add($"{Attack} ({context.targetingDirection.X}, {context.targetingDirection.Y})");
            Then?.Invoke();
            return null;
        }
    }
}
