/*
 * Checks what Astra levels cost, which rewards they reach and how those are described. Prices and
 * rewards come from the loaded content, while the edge cases use configs and entries made in the
 * test. The test of the dungeon goes through AstraManager and the server data of the running game.
 */
using Engine;
using Xunit;

public sealed class AstraTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly AstraProgressionConfig _upgrades;
    readonly AstraRewardTable _rewards;

    public AstraTests()
    {
        _upgrades = _driver.Content.Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath);
        _rewards = _driver.Content.Get<AstraRewardTable>(AstraRewardTable.ResourcePath);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Up to level 179 the price is 150 times the level, so 179 costs 26,850, and 180 is the first
    /// at 300 times. From 290 on it is 900 times, plus 45,000 for each level above 290: 295 costs
    /// 265,500 + 225,000 = 490,500. Level 600 costs no more than 500.
    /// </summary>
    [Theory]
    [InlineData(1, 150)]
    [InlineData(100, 15_000)]
    [InlineData(179, 26_850)]
    [InlineData(180, 54_000)]
    [InlineData(290, 261_000)]
    [InlineData(295, 490_500)]
    [InlineData(300, 720_000)]
    [InlineData(301, 700_000)] // Cheaper than the level before.
    [InlineData(350, 847_000)]
    [InlineData(451, 1_500_000)]
    [InlineData(500, 4_900_000)]
    [InlineData(600, 4_900_000)]
    public void Each_range_of_levels_has_its_price(int level, int cost) =>
        Assert.Equal(cost, _upgrades.GetUpgradeCostForLevel(level));

    /// <summary>
    /// A level below zero costs 0, not a negative sum.
    /// </summary>
    [Theory]
    [InlineData(-3, 0)]
    [InlineData(10, 1500)]
    public void Without_rules_a_level_costs_150_times_its_number(int level, int cost) =>
        Assert.Equal(cost, new AstraProgressionConfig().GetUpgradeCostForTotalLevel(level));

    /// <summary>
    /// Level 310 is treated as 300, the end of the rule: 300 * 900 + 10 * 45,000 = 720,000. Counted
    /// as it stands, it would cost 1,179,000.
    /// </summary>
    [Fact]
    public void A_rule_prices_levels_beyond_it_as_its_nearest() =>
        Assert.Equal(
            720_000,
            new AstraCostRule
            {
                minTotalLevel = 290,
                maxTotalLevel = 300,
                baseCostPerLevel = 900,
                extraCostStartTotalLevel = 290,
                extraCostPerLevel = 45_000,
            }.Evaluate(310)
        );

    /// <summary>
    /// Reached is the level divided by 20 and rounded down, with 50 as its limit: 39 gives 1, and
    /// 5000 still gives 50. The goal is the next multiple of 20, but no more than the 999 passed
    /// in.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 20)]
    [InlineData(39, 1, 40)]
    [InlineData(40, 2, 60)]
    [InlineData(1000, 50, 999)]
    [InlineData(5000, 50, 999)]
    public void Every_20_levels_reach_a_reward(int level, int reached, int goal)
    {
        Assert.Equal((reached, goal), (_rewards.GetReachedRewardCount(level), _rewards.GetNextGoalLevel(level, 999)));
        Assert.Same(_rewards.GetRewardByReachedIndex(reached), _rewards.GetCurrentReward(level));
        Assert.Equal(reached == 50, _rewards.GetNextReward(level) is null);
    }

    [Fact]
    public void Rewards_add_up_and_can_be_read_in_both_languages()
    {
        Assert.Equal(
            (900, 5),
            (
                _rewards.SumRewardValueThroughReached(1000, AstraRewardType.MaxHpFlat),
                _rewards.SumRewardValueThroughReached(1000, AstraRewardType.HealOnBlessAcquirePercent)
            )
        );
        AstraRewardEntry crit = _rewards.rewards[31];
        Assert.Equal(
            ("칼날 연마3", "치명타 피해량 +2.5% 증가"),
            (crit.GetDisplayNameOrFallback(), crit.GetItemsSummaryOrFallback())
        );
        // The same entry is asked again after the switch, so its texts must be looked up at each
        // call and not kept.
        Game.Of<Texts>().Language = "en";
        Assert.Equal(
            ("Honed Blade 3", "Critical damage +2.5%"),
            (crit.GetDisplayNameOrFallback(), crit.GetItemsSummaryOrFallback())
        );
    }

    [Theory]
    [InlineData(20, 19, 1, 0)]
    [InlineData(100, 20, 1, 3)]
    [InlineData(500, 500, 2, 13)]
    public void Attack_and_health_together_open_the_stardust_dungeon(int attack, int hp, int ownLevel, int tier)
    {
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        // Made before the levels are set, so the tier has to be worked out from the server data
        // when it is asked for.
        AstraManager astra = new SceneObject("Astra").Add<AstraManager>();
        server.astraAttackLevel = attack;
        server.astraHpLevel = hp;
        server.stardustLevel = ownLevel;
        // The dungeon opens up to the higher of the tier and the player's own level: 0 and 1 give
        // 1, 3 and 1 give 3. The last number shows that stat level 0 pays the price of level 1.
        Assert.Equal(
            (tier, Math.Max(tier, ownLevel), 150),
            (
                astra.GetUnlockedStardustLevel(),
                EventModeData.GetUnlockedModeLevel(GameModeType.Stardust),
                AstraManager.GetUpgradeCostForStatLevel(0)
            )
        );
    }

    /// <summary>
    /// A tier of 0.4 is shown as 1, None has no description, and a type without a name is shown by
    /// its number.
    /// </summary>
    [Theory]
    [InlineData(AstraRewardType.UnlockStardustTier, 0.4f, "스타더스트 던전 1단계 해금")]
    [InlineData(AstraRewardType.CritDamagePercent, 2.5f, "치명타 피해 +2.5%")]
    [InlineData(AstraRewardType.MaxHpFlat, 300, "최대 체력 +300")]
    [InlineData(AstraRewardType.None, 1, "")]
    [InlineData((AstraRewardType)99, 1, "99")]
    public void A_reward_without_texts_is_described_by_what_it_does(AstraRewardType type, float value, string text) =>
        Assert.Equal(text, new AstraRewardEntry { rewardType = type, value = value }.GetItemsSummaryOrFallback());
}
