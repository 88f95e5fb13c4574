/*
 * Checks how RewardGrantDictionaryMapper turns granted amounts, keyed by names or numbers, into
 * one entry for each thing. Both sides are written as text, "key amount" pairs split at ", ", so a
 * case also fixes the order of the entries.
 */
using Xunit;

public sealed class RewardGrantDictionaryMapperTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Several keys can mean one item: star_gem 10 and hard 20 give StarGem 30. Satiety is left
    /// out, while the unknown 9999 stays and comes last.
    /// </summary>
    [Theory]
    [InlineData("gold 100, GoldCoin 50", "GoldCoin 150")]
    [InlineData("2043 1, sweep_ticket 2", "AccelerationTicket 3")]
    [InlineData("key 5, star_gem 10, hard 20", "StarGem 30, Key 5")]
    [InlineData("MoonEnergy 1, moonenergy 2, crystalfragment 3, satiety 4", "CrystalFragment 3, MoonEnergy 3")]
    [InlineData("crystal_fragment 1, crystalfragments 2, CrystalFragment 4", "CrystalFragment 7")]
    [InlineData("9999 1, fragment_sylvia 2, timed_chocolate 3", "FragmentSilvia 2, TimedChocolate 3, 9999 1")]
    public void What_was_given_is_shown_once_for_each_thing(string given, string shown) =>
        Assert.Equal(
            shown,
            string.Join(
                ", ",
                RewardGrantDictionaryMapper
                    .ToMergedRewardPopupList(
                        given
                            .Split(", ")
                            .Select(static one => one.Split(' '))
                            .ToDictionary(static one => one[0], static one => int.Parse(one[1]))
                    )
                    .Select(static one => $"{one.itemType} {one.amount}")
            )
        );
}
