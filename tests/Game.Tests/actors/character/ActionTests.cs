/*
 * Checks the actions of a character: how long they last, which cells they hold meanwhile, and what
 * is left when they end, are cancelled or are cut short by death. A Dummy at (1, 1) performs them
 * on a floor of 8 by 5 cells, and the tests play time between the calls. Counters in the callbacks
 * show whether an end was told, told once or not at all. Most expectations are compared as tuples,
 * so that a failure shows the related values together.
 */
using Engine;
using Xunit;

public sealed class ActionTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 5);
    readonly Dummy _body;

    public ActionTests() => _body = _ground.Put(new Dummy(), 1, 1);

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// A percentage of 1 doubles the speed, so the usual 0.4 seconds become 0.2. With -1 the speed
    /// is zero and with -4 below it, and both fall back to the usual time.
    /// </summary>
    [Theory]
    [InlineData(1, 0.2f)]
    [InlineData(-1, 0.4f)]
    [InlineData(-4, 0.4f)]
    public void At_twice_the_speed_a_step_takes_half_the_time_and_without_any_the_usual_time(float more, float seconds)
    {
        ChangeSpeed(more);
        _body.PerformMoveAction(_ground[2, 1]);
        Assert.Equal(seconds, _body.CurrentActionDuration, 3);
    }

    /// <summary>
    /// Here speed works the other way round than for a step: doubled, it makes 0.5 seconds in the
    /// air into 1.
    /// </summary>
    [Theory]
    [InlineData(0, 0.5f)]
    [InlineData(1, 1f)]
    public void A_quick_jumper_stays_longer_in_the_air(float more, float seconds)
    {
        ChangeSpeed(more);
        _body.PerformJumpAction(_ground[3, 1], 0.5f, 1);
        Assert.Equal(seconds, _body.CurrentActionDuration, 3);
    }

    [Fact]
    public void One_action_runs_at_a_time_and_its_end_is_told_once()
    {
        int ends = 0;
        _body.BeginAction(CharacterState.Casting, 0.3f, onComplete: () => ends++);
        // Refused, as the body is still casting. Had it begun, its onStart would have added 100 to
        // the count.
        _body.BeginAction(CharacterState.Skill, 9, onStart: () => ends += 100);
        Assert.Equal((false, CharacterState.Casting), (_body.IsActionEnable(), _body.CurrentState));
        _ground.Run(0.15f);
        Assert.Equal(0.15f, _body.TimeInCurrentAction, 2);
        _ground.Run(0.2f);
        Assert.Equal((1, CharacterState.Idle), (ends, _body.CurrentState));
    }

    [Fact]
    public void An_action_begun_by_the_end_of_another_can_be_cancelled_and_cuts_nothing_short()
    {
        int skills = 0,
            attacks = 0;
        // The skill begins inside the callback that ends the move, so clearing up after the move
        // must not wipe out the action that has just begun.
        _body.BeginAction(CharacterState.Moving, 0.1f, onComplete: () =>
            _body.BeginAction(CharacterState.Skill, 0.3f, onComplete: () => skills++)
        );
        _ground.Run(0.2f);
        Assert.Equal(CharacterState.Skill, _body.CurrentState);
        _body.CancelCurrentAction();
        _body.BeginAction(CharacterState.Attacking, 0.4f, onComplete: () => attacks++);
        // Now 0.5 seconds have passed. The cancelled skill would have ended at about 0.4, and its
        // end must neither be counted nor stop the attack, which runs until about 0.6.
        _ground.Run(0.3f);
        Assert.Equal((0, 0, CharacterState.Attacking), (skills, attacks, _body.CurrentState));
        _ground.Run(0.2f);
        Assert.Equal((0, 1), (skills, attacks));
    }

    [Fact]
    public void Death_ends_a_step_and_frees_both_its_cells()
    {
        int ends = 0;
        _body.PerformMoveAction(_ground[2, 1], onComplete: () => ends++);
        _body.Die();
        // Plays past the usual end of the step, so a late callback or a cell taken again would
        // show.
        _ground.Run(0.5f);
        Assert.True(_body.IsDie);
        Assert.Equal(0, ends);
        Assert.Null(_body.ThisGrid);
        Assert.False(_ground[1, 1].HasMainObject());
        Assert.False(_ground[2, 1].HasMainObject());
    }

    [Fact]
    public void A_new_life_begins_idle_and_knows_nothing_of_the_last_one()
    {
        // The body doesn't have this attack, so nothing but the attempt counts.
        Assert.False(_body.PerformAttackAction(new() { damageRate = 1 }));
        Assert.Equal(1, _body.AttackAttemptCount);
        _body.PerformMoveAction(_ground[2, 1]);
        _body.Die();
        _ground.Run(0.5f);

        int begun = 0;
        // Set only now, so that it counts the second life and not the first.
        _body.OnInitialized = () => begun++;
        Assert.True(_body.Initialize(_ground[3, 3]));
        Assert.Equal(1, begun);
        Assert.False(_body.IsDie);
        Assert.Equal((CharacterState.Idle, Direction.Down), (_body.CurrentState, _body.Direction));
        Assert.Equal(0, _body.AttackAttemptCount);
    }

    [Fact]
    public void Put_on_another_cell_it_leaves_its_old_one()
    {
        Assert.True(_body.Initialize(_ground[4, 3]));
        Assert.False(_ground[1, 1].HasMainObject());
        // Its cell is taken, though only by itself.
        Assert.False(_body.Initialize(_ground[4, 3]));
    }

    /// <summary>
    /// From x = 1 a dash of 3 cells leads to 4. A feature with durability 1 at x = 3 breaks and
    /// lets it through, while one with 2 stands and stops it at 2. The end is told either way.
    /// </summary>
    [Theory]
    [InlineData(1, 4)]
    [InlineData(2, 2)]
    public void A_dash_breaks_what_one_touch_can_break(int durability, int reached)
    {
        _ground.Put(new GridFeature { breakType = BreakType.AttackBreakable, maxDurability = durability }, 3, 1);
        int ends = 0;
        Assert.True(_body.PerformDashAction(Direction.Right, 3, 4, onComplete: () => ends++));
        _ground.Run(0.5f);
        Assert.Equal((reached, 1, CharacterState.Idle), (_body.ThisGrid.x, ends, _body.CurrentState));
    }

    /// <summary>
    /// The call reports success and tells the end before it returns, without a step being played.
    /// </summary>
    [Fact]
    public void A_diagonal_dash_is_over_at_once()
    {
        int ends = 0;
        Assert.True(_body.PerformDashAction(Direction.UpLeft, 3, 4, onComplete: () => ends++));
        Assert.Equal((1, CharacterState.Idle), (ends, _body.CurrentState));
    }

    [Fact]
    public void A_teleport_takes_its_target_at_once_and_arrives_two_steps_later()
    {
        int ends = 0;
        _ground.Put(new Dummy(), 4, 4);
        // A taken cell and null are both refused, and the body stays free for the next attempt.
        Assert.False(_body.PerformTeleportAction(_ground[4, 4]) || _body.PerformTeleportAction(null));
        Assert.True(_body.PerformTeleportAction(_ground[5, 3], onComplete: () => ends++));
        // Between start and arrival the body holds both cells, so nobody can take the target or
        // the place it may still seem to stand on.
        Assert.Equal((_body, _body), (_ground[5, 3].GridEntity, _ground[1, 1].GridEntity));
        Assert.False(_body.Collider.IsOn);

        _ground.Run(0.03f);
        Assert.Equal((1, CharacterState.Idle), (ends, _body.CurrentState));
        Assert.Equal(5, _body.Object.Position.X);
        Assert.True(_body.Collider.IsOn);
        Assert.False(_ground[1, 1].HasMainObject());
    }

    /// <summary>
    /// Cut short either way, the body ends at x = 5 with its collider on and its old cell free. A
    /// cancelled one keeps the new cell and can act at once, while a dead one holds no cell.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_teleport_that_is_cut_short_leaves_nothing_half_done(bool dies)
    {
        int ends = 0;
        _body.PerformTeleportAction(_ground[5, 3], onComplete: () => ends++);
        if (dies)
            _body.Die();
        else
            _body.CancelCurrentAction();
        _body.BeginAction(CharacterState.Skill, 0.3f);
        _ground.Run(0.1f);
        Assert.Equal(0, ends);
        Assert.True(_body.Collider.IsOn);
        Assert.False(_ground[1, 1].HasMainObject());
        Assert.Equal(!dies, _ground[5, 3].HasMainObject());
        Assert.Equal(5, _body.Object.Position.X);
        // The dead body refuses the skill and keeps the state in which it died.
        Assert.Equal(dies ? CharacterState.TeleportStart : CharacterState.Skill, _body.CurrentState);
    }

    [Fact]
    public void A_teleport_onto_what_stuns_is_not_completed()
    {
        int ends = 0;
        _ground.Put(new Snare(), 5, 3);
        _body.PerformTeleportAction(_ground[5, 3], onComplete: () => ends++);
        _ground.Run(0.1f);
        // The snare cancels the action as the body enters, so it stands on the new cell but its
        // onComplete isn't called.
        Assert.Equal((0, CharacterState.Idle, 5), (ends, _body.CurrentState, _body.ThisGrid.x));
    }

    [Fact]
    public void Only_some_clips_carry_a_dash()
    {
        var hit = new Dictionary<string, string> { ["Bat_DashAttackHit"] = "dive" };
        // Adds further clips to the one that hits. ToDictionary throws on a key that occurs twice,
        // so their names must differ from that one.
        bool Carries(params (string Clip, string Name)[] more) =>
            Character.ShouldUseAnimDrivenDashAttack(
                new Animator
                {
                    machine = new() { states = [] },
                    Replaced = hit.Concat(more.Select(one => KeyValuePair.Create(one.Clip, one.Name))).ToDictionary(),
                }
            );
        // Another replaced clip with dash in its name, such as dash_2 or BatDashReady, turns the
        // answer to false.
        Assert.Equal(
            (true, false, false, true),
            (Carries(), Carries(("dash_2", "run")), Carries(("BatDashReady", "aim")), Carries(("Dash", "")))
        );
        Assert.False(Character.ShouldUseAnimDrivenDashAttack(null));
    }

    /// <summary>
    /// The number is a share added to the speed: 1 doubles it and -1 takes it all away.
    /// </summary>
    void ChangeSpeed(float more) =>
        _body.AttributeSystem.AddModifier(
            StatType.MoveSpeed,
            new(more, ModifierType.Percent, this, StatModifierLayer.Run)
        );

    sealed class Snare : GridCover
    {
        public override void OnCharacterEnter(Character character) => character.CancelCurrentAction();

        public override void OnCharacterLeave(Character character) { }
    }
}
