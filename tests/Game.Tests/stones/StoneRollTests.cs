/*
 * Checks the chances and tables behind stones: rolled options, prices of a new roll and rewards of
 * the mine. Most tests run against the settings read from the content, some against defaults or
 * small pools made by hand. SeededChance takes the place of real chance, so a test that passes
 * once passes again. None of them needs a running game.
 */
using Engine;
using Xunit;

public sealed class StoneRollTests
{
    /// <summary>The mine pays the same below it.</summary>
    const int LastMineStage = 25;

    /// <summary>
    /// Read once and shared by all tests here, so no test may change it. The three fields must stay
    /// in this order, as static fields are set from top to bottom and each one needs the one above.
    /// </summary>
    static readonly Content _content = SteadyContent.Read();
    static readonly StoneSettings _settings = _content.Get<StoneSettings>(StoneSettings.ResourceName);
    static readonly StoneSubOptionPool _pool = _settings.SubOptionPool;

    [Fact]
    public void A_hundred_thousand_rolls_match_weights_and_bands()
    {
        const int Rolls = 100_000;
        float weights = _pool.Entries.Sum(static entry => entry.weight);
        for (ItemRarity stone = ItemRarity.Common; stone <= ItemRarity.Mythic; stone++)
        {
            // One seed for each stone, from 7 for common to 12 for mythic, so the counts are the
            // same in each run.
            List<StoneSubOption> rolled = _pool.RollSubOptions(
                Rolls,
                stone,
                _settings,
                new SeededChance(7 + (int)stone)
            );
            Assert.Equal(Rolls, rolled.Count);
            // The grade weights of a stone are percentages, hence the division by 100, while entry
            // weights may have any sum and are divided by it.
            for (ItemRarity grade = ItemRarity.Common; grade <= ItemRarity.Mythic; grade++)
                Near(
                    _settings.GetOptionGradeWeight(stone, grade) / 100,
                    rolled.Count(option => option.optionRarity == grade),
                    $"{grade} on {stone}"
                );
            foreach (StoneSubOptionPool.Entry entry in _pool.Entries)
                Near(
                    entry.weight / weights,
                    rolled.Count(option => option.optionKey == entry.optionKey),
                    entry.optionKey
                );
            foreach (StoneSubOption option in rolled)
            {
                AssertInItsBand(option);
                Assert.True(_pool.CanHaveRolled(stone, _settings, option), $"{option.optionKey} {option.value}");
            }
        }

        // Five times what chance moves such a count.
        static void Near(float part, int count, string what) =>
            Assert.True(
                Math.Abs(count - part * Rolls) <= 5 * Math.Sqrt(Rolls * part * (1 - part)),
                $"{what}: {count} instead of {part * Rolls}"
            );
    }

    [Theory]
    [InlineData(ItemRarity.Common)]
    [InlineData(ItemRarity.Uncommon)]
    [InlineData(ItemRarity.Rare)]
    [InlineData(ItemRarity.Unique)]
    [InlineData(ItemRarity.Legend)]
    [InlineData(ItemRarity.Mythic)]
    public void The_same_seed_rolls_the_same_options(ItemRarity stone)
    {
        // The number of rolls asked for must not influence the draws: the first 1000 of 2000 are
        // the same as 1000 alone.
        Assert.Equal(Roll(1000), Roll(2000).Take(1000));

        List<StoneSubOption> Roll(int count) =>
            _pool.RollSubOptions(count, stone, _settings, new SeededChance(7 + (int)stone));
    }

    /// <summary>
    /// Hp goes in steps of 0.1 and Attack in whole numbers: 1 to 3 gives 21 values, while 2.5 and
    /// 7.5 become 2 and 8, which gives 7. In the first and last row the higher end comes first,
    /// which must work as well.
    /// </summary>
    [Theory]
    [InlineData(StatType.Hp, 3, 1, 1, 3, 21)]
    [InlineData(StatType.Hp, 0.05f, 0.05f, 0, 0, 1)]
    [InlineData(StatType.Attack, 2.5f, 7.5f, 2, 8, 7)]
    [InlineData(StatType.ChargeTime, -1, -1.5f, -1.5f, -1, 6)]
    public void Both_ends_of_a_band_round_half_to_even(
        StatType stat,
        float one,
        float other,
        float least,
        float most,
        int values
    )
    {
        var pool = new StoneSubOptionPool
        {
            entries =
            [
                new()
                {
                    // The part from the space on is dropped: the rolled option is called "a".
                    optionKey = "a #1",
                    statType = stat,
                    weight = 1,
                    valueBands = [new() { minValue = one, maxValue = other }],
                },
            ],
        };
        // A thousand rolls are enough to meet each of the at most 21 values, both ends included.
        // That is what makes the exact count below possible.
        List<StoneSubOption> rolled = pool.RollSubOptions(1000, ItemRarity.Common, new(), new SeededChance(1));
        Assert.Equal(
            ("a", 1000, values),
            (rolled[0].optionKey, rolled.Count, rolled.Select(static option => option.value).Distinct().Count())
        );
        Assert.Equal(
            (least, most),
            (
                MathF.Round(rolled.Min(static option => option.value), 3),
                MathF.Round(rolled.Max(static option => option.value), 3)
            )
        );
    }

    [Fact]
    public void Without_a_band_for_the_grade_a_roll_fails()
    {
        var pool = new StoneSubOptionPool
        {
            entries =
            [
                new()
                {
                    optionKey = "a",
                    weight = 1,
                    valueBands = [new() { rarity = ItemRarity.Mythic, maxValue = 1 }],
                },
            ],
        };
        // The only band is for mythic options, and a common stone rolls a common one, so nothing
        // fits. The out value is then the default, with no key.
        Assert.False(
            pool.TryRollSingleSubOption(ItemRarity.Common, new(), out StoneSubOption none, new SeededChance(1))
        );
        Assert.Null(none.optionKey);
        // Here the grade is given and not rolled, so the result hangs only on whether the entry
        // has a band for it.
        Assert.False(pool.TryBuildRolledSubOption("a", ItemRarity.Common, out _, new SeededChance(1)));
        Assert.True(
            pool.TryBuildRolledSubOption("a", ItemRarity.Mythic, out StoneSubOption built, new SeededChance(1))
        );
        Assert.Equal(("a", ItemRarity.Mythic), (built.optionKey, built.optionRarity));
        // The first grade without a band ends the rolls. Few options of a mythic stone are mythic themselves.
        Assert.InRange(pool.RollSubOptions(1000, ItemRarity.Mythic, new(), new SeededChance(1)).Count, 0, 2);
    }

    /// <summary>
    /// The defaults in the code and the numbers in the file are the same, until somebody changes the file on purpose.
    /// </summary>
    [Theory]
    [InlineData(ItemRarity.Rare, 2, -1)]
    [InlineData(ItemRarity.Mythic, 4, 8000)]
    [InlineData(ItemRarity.Common, 0, 50)]
    [InlineData(ItemRarity.Mythic, 5, -1)]
    [InlineData((ItemRarity)6, 0, -1)]
    public void Locks_make_a_roll_dearer(ItemRarity rarity, int locked, int price) =>
        Assert.Equal(
            (price, price),
            (new StoneSettings().GetRerollCost(rarity, locked), _settings.GetRerollCost(rarity, locked))
        );

    [Fact]
    public void An_empty_list_of_prices_asks_for_nothing_and_without_a_list_there_is_no_offer()
    {
        // An empty list and a missing one differ: the first gives a price of 0, the second -1.
        Assert.Equal(0, new StoneSettings { rerollCosts = new() }.GetRerollCost(ItemRarity.Rare, 0));
        Assert.Equal(-1, new StoneSettings { rerollCosts = null }.GetRerollCost(ItemRarity.Rare, 0));
    }

    [Theory]
    [InlineData((ItemRarity)9, ItemRarity.Mythic, 5)]
    [InlineData((ItemRarity)(-1), ItemRarity.Common, 0)]
    public void An_unknown_grade_is_as_likely_as_the_nearest_known_one(
        ItemRarity unknown,
        ItemRarity nearest,
        float weight
    )
    {
        // Grades outside the enum are moved to its nearer end: 9 is weighed as Mythic with 5, -1
        // as Common with 0.
        foreach (ItemRarity grade in (ItemRarity[])[unknown, nearest])
            Assert.Equal(weight, new StoneSettings().GetOptionGradeWeight(ItemRarity.Mythic, grade));
    }

    /// <summary>
    /// The rows sit on both sides of a limit: floor 19 is still stage 1 and 20 is stage 2, 4299 is
    /// stage 24 and 4300 the last. Floors below the first limit get stage 1.
    /// </summary>
    [Theory]
    [InlineData(-5, 1)]
    [InlineData(19, 1)]
    [InlineData(20, 2)]
    [InlineData(49, 3)]
    [InlineData(4299, 24)]
    [InlineData(4300, LastMineStage)]
    [InlineData(100_000, LastMineStage)]
    public void The_mine_pays_better_the_deeper_it_is(int floor, int stage)
    {
        foreach (HiddenMineRewardTable table in (HiddenMineRewardTable[])[new(), _settings.HiddenMineRewards])
        {
            HiddenMineRewardRow row = table.GetRowForFloor(floor);
            Assert.Equal((stage, LastMineStage, true), (row.stage, table.GetMaxStage(), table.HasRows));
            // The next limit must be the floor at which the next row begins. The last stage has
            // none and gives -1.
            Assert.Equal(
                stage < LastMineStage ? table.GetRowByStage(stage + 1).requiredFloor : -1,
                table.GetNextStageRequiredFloor(stage)
            );
            // The percentages of a row must fill 100, compared to three places because they are
            // floats.
            Assert.Equal(100, Enum.GetValues<ItemRarity>().Sum(row.GetPercent), 3);
        }
    }

    /// <summary>
    /// Stages count from 1. Too low a number gives the first row and too high a one the last, so a
    /// caller always gets a row.
    /// </summary>
    [Theory]
    [InlineData(-3, 1)]
    [InlineData(0, 1)]
    [InlineData(30, LastMineStage)]
    public void A_stage_that_the_mine_lacks_pays_like_the_nearest_one(int asked, int nearest) =>
        Assert.Equal(nearest, _settings.HiddenMineRewards.GetRowByStage(asked).stage);

    [Fact]
    public void The_mine_gives_a_common_stone_unless_its_row_promises_a_better_one()
    {
        // A new row has no percentages, so no better rarity can be drawn and common is what
        // remains.
        Assert.Equal(ItemRarity.Common, HiddenMineRewardTable.RollRarity(new(), new SeededChance(1)));
        Assert.Equal(
            ItemRarity.Mythic,
            HiddenMineRewardTable.RollRarity(new() { mythicPercent = 100 }, new SeededChance(1))
        );
    }

    /// <summary>It would raise the hero's energy, which only fills the place of a stat.</summary>
    [Fact]
    public void An_option_whose_effect_nobody_knows_is_refused()
    {
        using var folder = new PlantedContent(typeof(StoneManager).Assembly);
        // Replaces the pool with a single option on a stat that has no effect for stones. Reading
        // doesn't throw but collects the mistake.
        Content content = folder
            .With("stones/options/pool.json", """{ "entries": [{ "optionKey": "luck", "statType": "Energy" }] }""")
            .Read();
        Assert.Contains(content.Mistakes, static mistake => mistake.Text.StartsWith("luck is neither a stat"));
    }

    static void AssertInItsBand(StoneSubOption option)
    {
        const float Rounding = 1e-5f;
        Assert.True(_pool.TryGetEntry(option.optionKey, out StoneSubOptionPool.Entry? entry), option.optionKey);
        Assert.True(
            StoneSubOptionPool.TryGetBand(entry, option.optionRarity, out StoneSubOptionPool.RarityValueBand band),
            $"{option.optionKey} {option.optionRarity}"
        );
        // Bands are written in the units of the file, options hold runtime values. Converting 1
        // gives the factor between them, which is then applied to both ends.
        float unit = StoneSubOptionPool.ToRuntimeModifierValue(entry.statType, entry.modifierType, 1);
        // Min and Max are needed because a band may name its higher end first. The small margin
        // takes up float error from the conversion.
        Assert.InRange(
            option.value,
            Math.Min(band.minValue, band.maxValue) * unit - Rounding,
            Math.Max(band.minValue, band.maxValue) * unit + Rounding
        );
    }
}
