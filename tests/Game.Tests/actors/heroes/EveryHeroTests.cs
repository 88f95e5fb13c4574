using Engine;
using Xunit;

public sealed class EveryHeroTests
{
    [Theory]
    [InlineData("warrior", PlayerType.Warrior)]
    [InlineData("mage", PlayerType.Mage)]
    [InlineData("kaen", PlayerType.Kaen)]
    [InlineData("karon", PlayerType.Karon)]
    [InlineData("tsubaki", PlayerType.Tsubaki)]
    public void It_steps_strikes_and_lets_a_charge_go(string template, PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(template);
        Enemy foe = ground.PutTarget(2);
        Assert.Equal(type, hero.playerType);
        Assert.True(hero.PerformMoveAction(ground[1, 1]));
        ground.Run(0.5f);
        Assert.Same(ground[1, 1], hero.ThisGrid);

        // Two in a row: the second one must play its clip again, or it never strikes.
        for (int blow = 0; blow < 2; blow++)
        {
            int before = foe.CurrentHp;
            Assert.True(hero.PerformAttackAction(hero.normalAttack));
            ground.StepUntil(() => hero.CurrentState == CharacterState.Idle, maxSeconds: 1);
            Assert.True(foe.CurrentHp < before, $"blow {blow + 1} hit nobody");
        }
        int left = foe.CurrentHp;
        ground.Release(hero);
        Assert.True(foe.CurrentHp < left, "the charged attack hit nobody");
        Assert.Equal(CharacterState.Idle, hero.CurrentState);
    }

    [Theory]
    [InlineData("warrior")]
    [InlineData("mage")]
    [InlineData("karon")]
    public void Whatever_is_pressed_it_ends_idle_on_one_cell(string template)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(template, level: 5);
        var chance = new SeededChance(7);
        foreach (int x in new[] { 2, 3, 6 }) ground.PutTarget(x, chance.Next(0, 3));
        for (int press = 0; press < 150; press++)
        {
            ground.Press(chance.Pick([Key.W, Key.A, Key.S, Key.D]), chance.Pick([0.02f, 0.1f, 0.3f, 0.9f, 1.6f]));
            ground.Run(chance.Between(0, 0.3f));
            if (chance.Next(0, 5) == 0) hero.ConditionHandler!.AddEffect(StatusType.Stun, 0, null, this);
        }
        ground.Run(5);
        Grid stands = hero.ThisGrid!;
        Assert.Equal((CharacterState.Idle, new(stands.x, stands.y)), (hero.CurrentState, hero.Object.Position));
        var held = new List<Grid>();
        for (int x = 0; x < 8; x++)
            for (int y = 0; y < 3; y++)
                if (ground[x, y].GridEntity == hero || ground[x, y].ReservedBy == hero) held.Add(ground[x, y]);
        Assert.Equal([stands], held);
    }
}
