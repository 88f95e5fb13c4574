/*
 * Checks that an attack remembers whom it hit in each wave, but only for a limited number of
 * recent waves.
 */
using Xunit;

public sealed class AttackInstanceTests
{
    [Fact]
    public void A_target_is_hit_once_in_each_wave_that_is_remembered()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        GridFeature target = ground.Put(new GridFeature(), 0, 0);
        var attack = new AttackInstance(new AttackData { damageRate = 1 }, now: 0);
        for (int wave = 1; wave <= 40; wave++)
        {
            Assert.Equal(wave, attack.BeginHitWave());
            Assert.True(attack.TryRegisterHit(target, wave));
        }
        // After 40 waves the seventh is forgotten while the eighth is still known, so the last 33
        // are remembered.
        Assert.False(attack.TryUnregisterHit(target, 7));
        Assert.False(attack.TryRegisterHit(target, 8));
        // The hit must be taken back first; only then can the same target be registered again in
        // that wave.
        Assert.True(attack.TryUnregisterHit(target, 8) && attack.TryRegisterHit(target, 8));
        Assert.True(attack.TryRegisterHit(target, 0));
    }
}
