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
}
