/*
 * Calls the hero cheats directly, without the panel, and reads the result from a hero put on a
 * plain ground. One test covers setting and resetting chances beside a foreign bonus, the other
 * the end of immortality when the developer's rights go.
 */
using OutGame.Auth;
using Xunit;

public sealed class HeroCheatsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", isDeveloper: true);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_chance_that_is_set_twice_counts_once_and_its_end_leaves_other_bonuses()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        // This bonus has another source than the cheats. It must outlast both resets, and it is
        // why asking for 10 at the end changes nothing.
        var other = new StatModifier(30, ModifierType.Const, this, StatModifierLayer.Run);
        hero.AttributeSystem.AddModifier(StatType.CriticalRate, other);
        (float critical, float defence) = (hero.CriticalRate, hero.DefenceRate);
        // If the second round added to the first, the values would rise above 100 and 0.7.
        for (int press = 0; press < 2; press++)
        {
            HeroCheats.CheatSetCriticalRate(100);
            HeroCheats.CheatSetDefenceChance(0.7f);
            Assert.Equal((100, 0.7f), (hero.CriticalRate, HeroCheats.NormalizeDefenceChance(hero.DefenceRate)));
        }
        HeroCheats.CheatResetCriticalRate();
        HeroCheats.CheatResetDefenceChance();
        Assert.Equal((critical, defence), (hero.CriticalRate, hero.DefenceRate));
        // A hero who has a higher chance by himself keeps it.
        HeroCheats.CheatSetCriticalRate(10);
        Assert.Equal(critical, hero.CriticalRate);
    }

    [Fact]
    public void A_hero_is_mortal_again_once_his_player_is_no_developer()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        HeroCheats.ApplyGodMode(true);
        _driver.Game.Application.IsDeveloper = false;
        // Immortality is checked after the flag has gone and the channel has been settled again.
        ReleaseChannelContext.ResolveWithDefaultAfterLoadFailure();
        Assert.False(hero.HealthSystem.IsImmortal);
    }
}
