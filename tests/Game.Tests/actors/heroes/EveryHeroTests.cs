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
        using var ground = new HeroGround<Player>(template);
        Enemy foe = ground.Foe(2);
        Assert.Equal(type, ground.Hero.playerType);
        Assert.True(ground.Hero.PerformMoveAction(ground[1]));
        ground.Driver.Run(0.5f);
        Assert.Same(ground[1], ground.Hero.ThisGrid);

        // Two in a row: the second one must play its clip again, or it never strikes.
        for (int blow = 0; blow < 2; blow++)
        {
            int before = foe.CurrentHp;
            Assert.True(ground.Hero.PerformAttackAction(ground.Hero.normalAttack));
            ground.Driver.StepUntil(() => ground.Hero.CurrentState == CharacterState.Idle, maxSeconds: 1);
            Assert.True(foe.CurrentHp < before, $"blow {blow + 1} hit nobody");
        }
        int left = foe.CurrentHp;
        ground.Release();
        Assert.True(foe.CurrentHp < left, "the charged attack hit nobody");
        Assert.Equal(CharacterState.Idle, ground.Hero.CurrentState);
    }

    [Theory]
    [InlineData("warrior")]
    [InlineData("mage")]
    [InlineData("karon")]
    public void Whatever_is_pressed_it_ends_idle_on_one_cell(string template)
    {
        using var ground = new HeroGround<Player>(template, level: 5);
        var chance = new SeededChance(7);
        foreach (int x in new[] { 2, 3, 6 }) ground.Foe(x, chance.Next(0, 3));
        for (int press = 0; press < 150; press++)
        {
            ground.Driver.Press(chance.Pick([Key.W, Key.A, Key.S, Key.D]), chance.Pick([0.02f, 0.1f, 0.3f, 0.9f, 1.6f]));
            ground.Driver.Run(chance.Between(0, 0.3f));
            if (chance.Next(0, 5) == 0) ground.Hero.ConditionHandler!.AddEffect(StatusType.Stun, 0, null, this);
        }
        ground.Driver.Run(5);
        Grid stands = ground.Hero.ThisGrid!;
        Assert.Equal((CharacterState.Idle, new(stands.x, stands.y)), (ground.Hero.CurrentState, ground.Hero.Object.Position));
        var held = new List<Grid>();
        for (int x = 0; x < 8; x++)
            for (int y = 0; y < 3; y++)
                if (ground[x, y].GridEntity == ground.Hero || ground[x, y].ReservedBy == ground.Hero) held.Add(ground[x, y]);
        Assert.Equal([stands], held);
    }
}
