/*
 * Holds the charge key until the first or the second stage and checks that the second hits harder
 * and also reaches a foe on column 3. The expected damage comes from the hero's own charge attack.
 */
using Engine;
using Xunit;

public sealed class SecondStageTests
{
    [Theory]
    [InlineData("kaen", 1.3f, 1, false)]
    [InlineData("kaen", 2.1f, 2, true)]
    [InlineData("tsubaki", 1.1f, 1, false)]
    [InlineData("tsubaki", 1.7f, 2, true)]
    public void Who_charges_longer_hits_harder_and_further(string template, float seconds, int stage, bool isFar)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = ground.PutHero<Player>(template);
        ground.Game.Add<IChance>(new FixedChance(0.9));
        var hits = new Dictionary<int, int>();
        // TryAdd keeps the first hit on each foe; one never hit has no entry and counts as 0
        // below.
        foreach (int x in new[] { 1, 3 })
            ground.PutTarget(x).HealthSystem.OnDamaged += hit => hits.TryAdd(x, hit.DamageAmount);
        ground.Press(Key.D, seconds);
        ground.Run(1);
        Assert.True(hero.GetChargeAttack(2).damageRate > hero.GetChargeAttack(1).damageRate);
        int damage = (int)MathF.Round(hero.GetChargeAttack(stage).damageRate * hero.AttackDamage);
        Assert.Equal((damage, isFar ? damage : 0), (hits[1], hits.GetValueOrDefault(3)));
    }
}
