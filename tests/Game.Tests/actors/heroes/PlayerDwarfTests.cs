/*
 * Checks the hero "dwarf": the pickaxes it brings into a run, the damage of its slam, and the
 * guard and sure critical hit that a slam leaves behind. Each test starts its own ground and lets
 * it go at the end. Where damage or criticals are compared, StrikeWithoutCriticals comes first, so
 * that chance cannot change the result.
 */
using Xunit;

public sealed class PlayerDwarfTests
{
    [Fact]
    public void A_run_begins_with_five_more_pickaxes_and_goes_on_with_what_is_left()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerDwarf hero = ground.PutHero<PlayerDwarf>("dwarf");
        ItemManager bag = ground.Manager<ItemManager>();
        ground.Find<SaveLoadDataManager>().Runtime.inventory.pickaxes = 10;
        // The start of a run adds five to the ten in store. Neither beginning anew nor destroying
        // the hero may add them again or take them back.
        GameManager.ResetAllPlayersRunStartPassiveState();
        Assert.Equal(15, bag.Pickaxes);
        ground.BeginAnew(hero, 0);
        hero.Object.Destroy();
        Assert.Equal(15, bag.Pickaxes);
    }

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(1, 1, 2)]
    [InlineData(1, 2, 1)]
    [InlineData(5, 1, 2)]
    public void Its_slam_crushes_a_lone_foe_and_answers_at_the_end(int level, int foes, int times)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerDwarf hero = ground.PutHero<PlayerDwarf>("dwarf", level);
        hero.StrikeWithoutCriticals();
        Enemy foe = ground.PutTarget(1);
        if (foes > 1)
            ground.PutTarget(1, 2);
        // This one stands too far off to count as company: with it on the floor, the foe beside
        // the hero is still a lone one and takes double.
        ground.PutTarget(4);
        // At level 5 a lone foe takes twice the slam's rate plus once the echo's; at level 1 with
        // two foes near, just the plain slam.
        float slam = hero.chargeAttack.damageRate * times,
            echo = level >= 5 ? hero.fiveBreakThroughAttackData.damageRate : 0;
        Assert.Equal(hero.AttackDamage * (slam + echo), foe.LossDuring(() => ground.Release(hero)), 2f);
    }

    [Fact]
    public void Each_slam_guards_it_for_a_second_and_sharpens_one_blow()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerDwarf hero = ground.PutHero<PlayerDwarf>("dwarf", level: 3);
        hero.StrikeWithoutCriticals();
        ground.PutTarget(1);
        float usual = hero.DefenceRate;
        ground.Release(hero, seconds: 0.7f);
        // The second slam comes while the guard of the first still holds. The bonus must stay at
        // 0.2 instead of growing to 0.4, and it must not end with the first guard.
        ground.Release(hero, seconds: 0.7f);
        Assert.Equal(usual + 0.2f, hero.DefenceRate, 0.001f);
        ground.Run(0.4f);
        Assert.Equal(usual, hero.DefenceRate, 0.001f);
        var criticals = new List<bool>();
        hero.AttackSystem.onAttackHit += (_, hit) => criticals.Add(hit.IsCritical);
        for (int blow = 0; blow < 2; blow++)
            ground.Strike(hero);
        // Two slams have gone before, yet only one blow is critical, so the bonus does not pile
        // up.
        Assert.Equal([true, false], criticals);
    }

    [Fact]
    public void A_slam_that_a_stun_forestalls_guards_nobody()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerDwarf hero = ground.PutHero<PlayerDwarf>("dwarf", level: 3);
        float usual = hero.DefenceRate;
        hero.StartCasting();
        hero.CancelCasting();
        // The cast has already been cancelled when its action is called, so this late call must
        // not raise the guard.
        hero.PerformSkillActionFromCasting(hero.chargeAttack);
        Assert.Equal(usual, hero.DefenceRate);
    }
}
