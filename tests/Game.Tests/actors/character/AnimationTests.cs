/*
 * Checks that the animator shows what a character is doing, and that blows fall at the right
 * moment of a clip. Make builds a body with a figure and the shared machine and puts it on cell
 * (0, 0). The tests start an action or apply a status, and AssertPlays lets time pass before it
 * compares the animator's state and the figure's clip. Its times add up over successive calls, as
 * each one plays on from where the last stopped.
 */
using Engine;
using Xunit;

/// <summary>Characters of all builds with the animator that they share.</summary>
public sealed class AnimationTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    /// <summary>A hero, an enemy and a boss.</summary>
    public static TheoryData<string> Builds => ["heroes/warrior", "enemies/bat", "bosses/king-slime"];

    [Theory, MemberData(nameof(Builds))]
    public void From_one_cell_to_the_next_its_legs_go_on(string picture)
    {
        Dummy body = Make(picture);
        AssertPlays("Idle idle", body, after: 0.1f);
        for (int step = 1; step <= 3; step++)
        {
            Assert.True(body.PerformMoveAction(GridRepository.Instance.GetGridAt(step, 0)));
            AssertPlays("Move walk", body, after: 0.01f);
            // Read right after the step began, to tell a clip that has just started from one that
            // went on.
            float started = body.Animator.figure.Pose.Time;
            _driver.StepUntil(body.IsActionEnable, 0.5f);
            AssertPlays("Move walk", body, after: 0);
            // Only the first step begins the clip.
            Assert.Equal(step == 1, MathF.Abs(started - Clock.StepSeconds) < 0.0001f);
        }
        AssertPlays("Idle idle", body, after: 0.05f);
    }

    [Theory, MemberData(nameof(Builds))]
    public void It_strikes_in_the_middle_of_its_attack(string picture)
    {
        Dummy body = Make(picture);
        AttackData slash = Attack("Attack", "attack");
        body.AttackSystem.RegisterAttack(AttackType.Action, slash);
        int blows = 0;
        Assert.True(body.PerformAttackAction(slash, onAttackTiming: () => blows++));
        Assert.Equal(0, blows);
        AssertPlays("Attack attack", body, after: 0.12f);
        // The blow is awaited from 0.12 to 0.27 seconds after the start, and not earlier, since
        // the clip still runs without one before that.
        _driver.StepUntil(() => blows == 1, 0.15f);
        AssertPlays("Idle idle", body, after: 0.35f);
    }

    [Theory, MemberData(nameof(Builds))]
    public void A_teleport_shows_how_it_vanishes_and_appears(string picture)
    {
        Dummy body = Make(picture);
        body.PerformTeleportAction(GridRepository.Instance.GetGridAt(3, 0));
        AssertPlays("TeleportStart vanish", body, after: 0.1f);
        // This is 0.3 seconds after the start, and the next check comes at 0.6, when the body has
        // to be idle again.
        AssertPlays("TeleportEnd appear", body, after: 0.2f);
        Assert.Equal(CharacterState.TeleportEnd, body.CurrentState);
        AssertPlays("Idle idle", body, after: 0.3f);
    }

    [Theory, MemberData(nameof(Builds))]
    public void It_faints_and_dies(string picture)
    {
        Dummy body = Make(picture);
        body.ConditionHandler.AddEffect(Status(StatusType.Groggy), body, this, 0);
        AssertPlays("Groggy groggy", body, after: 0.1f);
        // The body is killed while it is still groggy, so death has to take over from a state that
        // hasn't ended.
        body.HealthSystem.ForceKill();
        AssertPlays("Die die", body, after: 1);
    }

    [Fact]
    public void A_frozen_one_stays_still_until_it_thaws()
    {
        Dummy body = Make("enemies/bat");
        body.ConditionHandler.AddEffect(Status(StatusType.Freeze), body, this, 0);
        body.ConditionHandler.AddEffect(Status(StatusType.Stun), body, this, 0);
        Assert.Equal(0, body.Animator.Speed);
        // Switching the object off and on must not set the animator going again while the freeze
        // lasts.
        body.Object.IsOn = false;
        body.Object.IsOn = true;
        Assert.Equal(0, body.Animator.Speed);
        // Both effects last one second and began together, so the normal speed has to be back by
        // now.
        _driver.Run(1.1f);
        Assert.Equal(1, body.Animator.Speed);
    }

    [Fact]
    public void An_attack_without_any_speed_lasts_as_long_as_usual_and_hits()
    {
        Dummy body = Make("enemies/bat");
        int blows = 0;
        AttackData bite = Attack("Attack", "attack");
        body.AttackSystem.RegisterAttack(AttackType.Action, bite);
        // Takes away the whole speed. The attack must still come to an end within a second and
        // strike once.
        body.AttributeSystem.AddModifier(
            StatType.AttackSpeed,
            new(-1, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        Assert.True(body.PerformAttackAction(bite, onAttackTiming: () => blows++));
        _driver.StepUntil(body.IsActionEnable, 1);
        Assert.Equal(1, blows);
    }

    [Fact]
    public void A_clip_that_does_not_say_when_it_hits_does_so_half_way()
    {
        Dummy body = Make("enemies/bat");
        int blows = 0;
        // The idle clip names no moment for a blow, so the time of the action decides.
        AttackData stare = Attack("Slide", "idle");
        body.AttackSystem.RegisterAttack(AttackType.Action, stare);
        Assert.True(body.PerformAttackAction(stare, onAttackTiming: () => blows++));
        float seconds = body.CurrentActionDuration;
        // Stops at 45 percent of the action, and the next run at 55, so the blow has to fall
        // between them. The third goes past the end and frees the body for another attack.
        _driver.Run(seconds * 0.45f);
        Assert.Equal(0, blows);
        _driver.Run(seconds * 0.1f);
        Assert.Equal(1, blows);
        _driver.Run(seconds * 0.5f);
        Assert.True(body.PerformAttackAction(stare, onAttackTiming: () => blows++));
        // Cancelled before half of its time, the second attack must drop the blow that it still
        // had to come, so the count stays at 1.
        body.CancelCurrentAction();
        _driver.Run(seconds);
        Assert.Equal(1, blows);
    }

    /// <param name="played">The state of the animator and the clip that the figure plays.</param>
    void AssertPlays(string played, Dummy body, float after)
    {
        _driver.Run(after);
        Assert.Equal(played, $"{body.Animator.State.name} {body.Animator.figure.Pose.Clip.Name}");
        // Checked each time, so a warning logged on the way fails the test even if the right clip
        // plays.
        Assert.Empty(_driver.Log.Warnings);
    }

    /// <summary>A blow that lasts as long as its clip, and is ready at once.</summary>
    static AttackData Attack(string state, string clip) =>
        new()
        {
            damageRate = 1,
            useAnimation = true,
            animName = state,
            animClip = clip,
            skipInitialCooldown = true,
        };

    static ConditionData Status(StatusType status) =>
        new()
        {
            behaviorType = EffectBehaviorType.ActiveAbility,
            statusTypeToApply = status,
            duration = 1,
        };

    Dummy Make(string picture)
    {
        // Off while it is put together, so that the body, its sprite and what Bodies.Complete adds
        // are in place before it is switched on and initialized.
        var at = new SceneObject("Body") { IsOn = false };
        Dummy body = at.Add(new Dummy());
        var sprite = new SceneObject("Sprite", at) { LocalPosition = new(0, -0.32f) };
        sprite.Add(new Figure { picture = Game.Of<PictureBook>()[picture] });
        sprite.Add(new Animator { machine = _driver.Content.Get<AnimatorMachine>("character") });
        Bodies.Complete(at);
        at.IsOn = true;
        Assert.True(body.Initialize(GridRepository.Instance.GetGridAt(0, 0)));
        return body;
    }
}
