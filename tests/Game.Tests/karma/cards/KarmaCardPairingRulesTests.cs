/*
 * Decides from two ids whether a gain and a price may share a card. Pairs that work on the same
 * thing are refused, also when spelled like "Karma_GetKey_G1" and "Karma_KeyDecrease G1"; blank
 * ids and the unlisted "KarmaPositiveGrantGoldEffects" are let through.
 */
using Xunit;

public sealed class KarmaCardPairingRulesTests
{
    [Theory]
    [InlineData("KarmaPositiveGrantGoldEffect_G1", "KarmaNegativeLoseGoldPercentEffect", false)]
    [InlineData("KarmaPositiveGrantGoldEffect_G1", "KarmaNegativeLoseKeyEffect_G1", true)]
    [InlineData("KarmaPositiveGrantGoldEffects", "KarmaNegativeLoseGoldEffect_G1", true)]
    [InlineData("Karma_GetKey_G1", "Karma_KeyDecrease G1", false)]
    [InlineData("KarmaPositiveEnemyAttackReductionEffect_G1", "KarmaNegativeEnemyAttackBoostEffect_G1", false)]
    [InlineData("KarmaPositiveEnemyAttackReductionEffect_G1", "KarmaNegativeEnemyHealthEffect_G1", true)]
    [InlineData(" ", "", true)]
    public void No_card_gives_what_it_takes_away_again(string gain, string price, bool isAllowed) =>
        Assert.Equal(isAllowed, KarmaCardPairingRules.IsPairAllowed(gain, price));
}
