/*
 * Checks the number shown to players for a stat reward, which depends on both the stat and the
 * kind of modifier.
 */
using Xunit;

public sealed class HeroDictionaryStatRewardTests
{
    /// <summary>
    /// Boss damage is a fraction even as a constant, so 0.05 shows as 5. Constant Hp stays 30, and
    /// only as a percentage does its 0.1 become 10.
    /// </summary>
    [Theory]
    [InlineData(StatType.BossDamage, ModifierType.Const, 0.05f, 5)]
    [InlineData(StatType.Hp, ModifierType.Const, 30, 30)]
    [InlineData(StatType.Hp, ModifierType.Percent, 0.1f, 10)]
    public void A_reward_shows_fractions_as_percent(StatType stat, ModifierType kind, float amount, float shown) =>
        Assert.Equal(
            shown,
            new HeroDictionaryStatReward
            {
                statType = stat,
                modifierType = kind,
                amount = amount,
            }.DisplayAmount,
            3
        );
}
