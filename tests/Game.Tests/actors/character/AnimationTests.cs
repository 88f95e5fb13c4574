using Engine;
using Xunit;

/// <summary>Characters of all builds with the animator that they share.</summary>
public sealed class AnimationTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("heroes/warrior")]
    [InlineData("enemies/bat")]
    [InlineData("bosses/king-slime")]
    public void Its_states_follow_what_it_does(string picture)
    {
        AttackData slash = Attack("Attack", "attack");
        Dummy body = Make(picture);
        Animator animator = body.Animator;
        body.AttackSystem.RegisterAttack(AttackType.Action, slash);
        GridRepository cells = GridRepository.Instance;

        string Now(float seconds)
        {
            _driver.Run(seconds);
            return $"{animator.State.name} {animator.figure.Pose.Clip.Name}";
        }

        Assert.Equal("Idle idle", Now(0.1f));
        for (int step = 1; step <= 3; step++)
        {
            Assert.True(body.PerformMoveAction(cells.GetGridAt(step, 0)));
            Assert.Equal("Move walk", Now(0.01f));
            float started = animator.figure.Pose.Time;
            _driver.StepUntil(body.IsActionEnable, 0.5f);
            // From one cell to the next the legs go on.
            Assert.Equal("Move walk", Now(0));
            if (step > 1)
                Assert.NotEqual(1 / 120f, started, 4);
        }
        Assert.Equal("Idle idle", Now(0.05f));

        int blows = 0;
        Assert.True(body.PerformAttackAction(slash, onAttackTiming: () => blows++));
        Assert.Equal((0, "Attack attack"), (blows, Now(0.12f)));
        _driver.StepUntil(() => blows == 1, 0.15f);
        Assert.Equal("Idle idle", Now(0.35f));

        body.PerformTeleportAction(cells.GetGridAt(0, 0));
        Assert.Equal("TeleportStart vanish", Now(0.1f));
        Assert.Equal("TeleportEnd appear", Now(0.2f));
        Assert.Equal(CharacterState.TeleportEnd, body.CurrentState);
        Assert.Equal("Idle idle", Now(0.3f));

        body.ConditionHandler.AddEffect(Status(StatusType.Groggy), body, this, 0);
        Assert.Equal("Groggy groggy", Now(0.1f));
        body.HealthSystem.ForceKill();
        Assert.Equal("Die die", Now(1));
        Assert.Empty(_driver.Log.Warnings);
    }

    [Fact]
    public void A_frozen_one_stays_still_until_it_thaws()
    {
        Dummy body = Make("enemies/bat");
        body.ConditionHandler.AddEffect(Status(StatusType.Freeze), body, this, 0);
        body.ConditionHandler.AddEffect(Status(StatusType.Stun), body, this, 0);
        Assert.Equal(0, body.Animator.Speed);
        body.Object.IsOn = false;
        body.Object.IsOn = true;
        Assert.Equal(0, body.Animator.Speed);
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
        AttackData stare = Attack("Slide", "idle");
        body.AttackSystem.RegisterAttack(AttackType.Action, stare);
        Assert.True(body.PerformAttackAction(stare, onAttackTiming: () => blows++));
        float seconds = body.CurrentActionDuration;
        _driver.Run(seconds * 0.45f);
        Assert.Equal(0, blows);
        _driver.Run(seconds * 0.1f);
        Assert.Equal(1, blows);
        _driver.Run(seconds * 0.5f);
        Assert.True(body.PerformAttackAction(stare, onAttackTiming: () => blows++));
        body.CancelCurrentAction();
        _driver.Run(seconds);
        Assert.Equal(1, blows);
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
