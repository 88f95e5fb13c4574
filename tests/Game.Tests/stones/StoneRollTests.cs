using Engine;
using Xunit;

public sealed class StoneRollTests
{
    static readonly Content _content = SteadyContent.Read();
    static readonly StoneSettings _settings = _content.Get<StoneSettings>(StoneSettings.ResourceName);
    static readonly StoneSubOptionPool _pool = _settings.SubOptionPool;

    [Fact]
    public void A_hundred_thousand_rolls_match_weights_and_bands_and_a_seed_repeats_them()
    {
        const int Rolls = 100_000;
        float weights = _pool.Entries.Sum(static entry => entry.weight);
        for (ItemRarity stone = ItemRarity.Common; stone <= ItemRarity.Mythic; stone++)
        {
            List<StoneSubOption> rolled = _pool.RollSubOptions(
                Rolls,
                stone,
                _settings,
                new SeededChance(7 + (int)stone)
            );
            Assert.Equal(
                rolled.Take(1000),
                _pool.RollSubOptions(1000, stone, _settings, new SeededChance(7 + (int)stone))
            );
            Assert.Equal(Rolls, rolled.Count);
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
                    optionKey = "a #1",
                    statType = stat,
                    weight = 1,
                    valueBands = [new() { minValue = one, maxValue = other }],
                },
            ],
        };
        List<StoneSubOption> rolled = pool.RollSubOptions(1000, ItemRarity.Common, _settings, new SeededChance(1));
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
        Assert.False(
            pool.TryRollSingleSubOption(ItemRarity.Common, _settings, out StoneSubOption none, new SeededChance(1))
        );
        Assert.Null(none.optionKey);
        Assert.InRange(pool.RollSubOptions(1000, ItemRarity.Mythic, _settings, new SeededChance(1)).Count, 0, 2);
    }

    [Theory]
    [
        InlineData(ItemRarity.Rare, 2, -1),
        InlineData(ItemRarity.Mythic, 4, 8000),
        InlineData(ItemRarity.Common, 0, 50),
        InlineData(ItemRarity.Mythic, 5, -1),
        InlineData((ItemRarity)6, 0, -1)
    ]
    public void Locks_make_a_roll_dearer(ItemRarity rarity, int locked, int price) =>
        Assert.Equal(price, _settings.GetRerollCost(rarity, locked));

    [Fact]
    public void A_price_of_0_is_no_offer_and_odd_rarities_read_the_nearest_column()
    {
        Assert.Equal(0, new StoneSettings().GetRerollCost(ItemRarity.Rare, 0));
        Assert.Equal(
            (5, 0),
            (
                _settings.GetOptionGradeWeight(ItemRarity.Mythic, (ItemRarity)9),
                _settings.GetOptionGradeWeight(ItemRarity.Mythic, (ItemRarity)(-1))
            )
        );
    }

    [
        Theory,
        InlineData(-5, 1),
        InlineData(19, 1),
        InlineData(20, 2),
        InlineData(49, 3),
        InlineData(4299, 24),
        InlineData(4300, 25),
        InlineData(100_000, 25)
    ]
    public void The_mine_pays_better_the_deeper_it_is(int floor, int stage)
    {
        HiddenMineRewardTable table = _settings.HiddenMineRewards;
        HiddenMineRewardRow row = table.GetRowForFloor(floor);
        Assert.Equal(
            (stage, stage < 25 ? table.GetRowByStage(stage + 1).requiredFloor : -1, 25),
            (row.stage, table.GetNextStageRequiredFloor(stage), table.GetMaxStage())
        );
        Assert.Equal(100, Enum.GetValues<ItemRarity>().Sum(row.GetPercent), 3);
        Assert.Equal(
            (1, 1, 25),
            (table.GetRowByStage(0).stage, table.GetRowByStage(-3).stage, table.GetRowByStage(30).stage)
        );
        Assert.Equal(
            (ItemRarity.Common, ItemRarity.Mythic),
            (
                HiddenMineRewardTable.RollRarity(new(), new SeededChance(1)),
                HiddenMineRewardTable.RollRarity(new() { mythicPercent = 100 }, new SeededChance(1))
            )
        );
    }

    [Fact]
    public void Content_must_say_what_the_mine_pays()
    {
        using var folder = new PlantedContent();
        Content content = folder.With("stones/settings/poor.json", """{ "hiddenMineRewards": {} }""").Read();
        Assert.Equal("without rows nobody knows what the mine pays", Assert.Single(content.Mistakes).Text);
    }

    static void AssertInItsBand(StoneSubOption option)
    {
        const float Rounding = 1e-5f;
        Assert.True(_pool.TryGetEntry(option.optionKey, out StoneSubOptionPool.Entry? entry), option.optionKey);
        Assert.True(
            StoneSubOptionPool.TryGetBand(entry, option.optionRarity, out StoneSubOptionPool.RarityValueBand band),
            $"{option.optionKey} {option.optionRarity}"
        );
        float unit = StoneSubOptionPool.ToRuntimeModifierValue(entry.statType, entry.modifierType, 1);
        Assert.InRange(
            option.value,
            Math.Min(band.minValue, band.maxValue) * unit - Rounding,
            Math.Max(band.minValue, band.maxValue) * unit + Rounding
        );
    }
}
