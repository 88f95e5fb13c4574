/*
 * Starts the attack by hand with the AI off, then moves the hero out of the first cut and back
 * before the second, which must be announced by red cells and then hurt him.
 */
using Xunit;

public sealed class BarkanTests : BossGround
{
    [Fact]
    public void Whoever_is_back_after_the_first_cut_sees_the_second_one_come()
    {
        Player hero = Driver.Put<Player>("warrior", 4, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        var barkan = Put<EnemyBoss>("barkan", 4, 6);
        barkan.aiMachine.OnDisableAI();
        AttackData cuts = barkan.attacks.First(static attack => attack.Name == "barkan-cuts");
        // A last use so long ago lets the attack start now.
        barkan.AttackSystem.GetAttackInstance(cuts).LastAttackTime = -100;
        Assert.True(barkan.PerformAttackAction(cuts));
        Driver.StepUntil(() => Red.LiesOn(Driver[4, 4]), maxSeconds: 2);
        hero.TeleportToGrid(Driver[2, 4]);
        Driver.Run(cuts.warningSeconds + 0.25f);
        Assert.True(Red.LiesOn(Driver[4, 4]));
        int before = hero.CurrentHp;
        hero.TeleportToGrid(Driver[4, 4]);
        Driver.Run(0.1f);
        // Standing on red costs nothing until the cut itself falls.
        Assert.Equal(before, hero.CurrentHp);
        Driver.Run(0.2f);
        Assert.True(hero.CurrentHp < before);
    }
}
