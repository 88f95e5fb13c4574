using Engine;
using Xunit;

public sealed class ThrownTests : RedGround
{
    /// <summary>
    /// Spines rise under him, or a slime lands on him, and his blow still holds him up. A single step leads out of that
    /// row, and two from below the slime.
    /// </summary>
    /// <param name="taps">How often the player taps on the way down.</param>
    [Theory]
    [InlineData("magra", 0, 7, true)]
    [InlineData("magra", 1, 7, false)]
    [InlineData("king-slime", 1, 9, true)]
    [InlineData("king-slime", 2, 6, false)]
    public void Whoever_has_pressed_in_time_is_not_stunned_when_a_boss_takes_his_cell(
        string who,
        int taps,
        int row,
        bool isStunned
    )
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(9, 14);
        Player hero = PutWhereItReddens(ground, who);
        ground.Run(0.6f);
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        for (int tap = 0; tap < taps; tap++)
        {
            ground.Press(Key.S, 0.05f);
            ground.Run(0.03f);
        }
        ground.StepUntil(() => hero.ThisGrid != ground[4, 8], maxSeconds: 1);
        Assert.Equal(isStunned, hero.ConditionHandler.HasStatus(StatusType.Stun));
        ground.Run(1.2f);
        Assert.Equal(ground[4, row], hero.ThisGrid);
    }

    /// <summary>He is still stepping out when spines rise, or the key is still down when a slime lands.</summary>
    /// <param name="seconds">For so long it has been red before he presses.</param>
    [Theory]
    [InlineData("magra", 4, 0.75f, Key.S, 4, 7)]
    [InlineData("king-slime", 3, 1.15f, Key.A, 2, 8)]
    public void One_press_at_the_last_moment_is_one_step_and_spares_him(
        string who,
        int column,
        float seconds,
        Key key,
        int x,
        int y
    )
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(9, 14);
        Player hero = PutWhereItReddens(ground, who);
        hero.TeleportToGrid(ground[column, 8]);
        ground.Run(seconds);
        ground.Press(key, 0.08f);
        ground.Run(0.2f);
        Assert.False(hero.ConditionHandler.HasStatus(StatusType.Stun));
        ground.Run(1);
        Assert.Equal(ground[x, y], hero.ThisGrid);
    }

    /// <summary>He was to step on from where he stood.</summary>
    [Fact]
    public void Whoever_is_thrown_elsewhere_does_not_step_on_from_there()
    {
        using GameDriver ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        ground.Press(Key.S, 0.05f);
        hero.MoveSystem.PushMoveTo(ground[6, 4]);
        ground.Run(2);
        Assert.Equal(ground[6, 4], hero.ThisGrid);
    }

    /// <summary>It has just become red under the hero, since the boss is about to take his cell.</summary>
    static Player PutWhereItReddens(GameDriver ground, string who)
    {
        ground.EnterRoom();
        Enemy boss = ground.Put<Enemy>(who, 4, 10);
        Player hero = PutBare(ground, y: 8);
        if (boss is EnemyMagra magra)
        {
            magra.aiMachine.OnDisableAI();
            magra.AttackSystem.GetAttackInstance(magra.skill3Attack).LastAttackTime = -100;
            magra.PerformAttackAction(magra.skill3Attack);
        }
        ground.StepUntil(() => Red.LiesOn(ground[4, 8]), maxSeconds: 10);
        return hero;
    }
}
