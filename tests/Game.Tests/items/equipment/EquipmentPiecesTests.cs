/*
 * Checks the equipment records and the lookups that ItemDatabase offers on them. Some tests start
 * a whole game and compare its items with the growth steps, piece records and options from which
 * they come. Others plant one bad JSON file in a temporary content folder and expect exactly one
 * mistake with an exact text. Each test starts and disposes its own driver or folder, and Find
 * turns an EquipmentKind into the item with that number.
 */
using System.Globalization;
using Engine;
using Xunit;

public sealed class EquipmentPiecesTests
{
    [Fact]
    public void Each_piece_of_the_table_grows_step_by_step()
    {
        using GameDriver driver = GameDriver.Start("dim");
        ItemDatabase items = driver.Find<DataManager>().ItemDB;
        List<EquipmentItem> all = [.. items.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>()];
        List<EquipmentStep> steps = driver.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName).steps;
        List<EquipmentPieces> pieces = [.. driver.Content.All<EquipmentPieces>()];
        // A piece has one item for each growth step from its first rarity upwards. With steps
        // Common, Uncommon, Rare and a first rarity of Uncommon, that makes two. The sum must
        // match the number of items and of distinct names, and each piece must have exactly one
        // last step, which has no next item.
        int count = pieces.Sum(piece => steps.Count(step => step.rarity >= piece.firstRarity));
        Assert.Equal(
            (count, count, pieces.Count),
            (
                all.Count,
                all.Select(static item => item.Name).Distinct().Count(),
                all.Count(static item => item.nextTierItem is null)
            )
        );
        Assert.All(all, item =>
        {
            // The last digit is taken from the number itself, so this proves only that rarity,
            // slot and stars yield the rest of it.
            Assert.Equal(
                item.itemID,
                new EquipmentKind(item.baseRarity, item.equipmentType, item.tier, item.itemID % 10).ItemId
            );
            Assert.Equal(
                [ItemRarity.Uncommon, ItemRarity.Rare, ItemRarity.Unique, ItemRarity.Legend],
                item.subOptions.Select(static option => option.unlockRarity)
            );
            // Stats are compared by position, so both steps must list them in the same order, and
            // each must grow strictly.
            if (item.nextTierItem is { } next)
                Assert.All(item.baseStats.Zip(next.baseStats), static stats =>
                    Assert.True(stats.First.value < stats.Second.value)
                );
        });
        // The last step of the pearl earring gives 13 times as much as its first one.
        EquipmentItem first = Find(items, new(ItemRarity.Common, EquipmentType.Earring, 0, 1)),
            last = Find(items, new(ItemRarity.Legend, EquipmentType.Earring, 3, 1));
        Assert.All(first.baseStats.Zip(last.baseStats), static stats =>
            Assert.Equal(13 * stats.First.value, stats.Second.value, 3)
        );
    }

    [Fact]
    public void A_piece_is_found_in_another_rarity_if_it_has_that()
    {
        using GameDriver driver = GameDriver.Start("dim");
        ItemDatabase items = driver.Find<DataManager>().ItemDB;
        var pearl = new EquipmentKind(ItemRarity.Common, EquipmentType.Earring, 0, 1);
        var horns = new EquipmentKind(ItemRarity.Unique, EquipmentType.Ring, 0, 4);
        // These horns begin at Unique, so this pair shows that a piece needn't start at Common to
        // be found in a higher rarity.
        Assert.Same(
            Find(items, pearl with { Rarity = ItemRarity.Uncommon }),
            items.GetEquipmentByEvolution(Find(items, pearl), ItemRarity.Uncommon)
        );
        Assert.Same(
            Find(items, horns with { Rarity = ItemRarity.Legend }),
            items.GetEquipmentByEvolution(Find(items, horns), ItemRarity.Legend)
        );
        // A rarity that the piece doesn't reach gives null, not the nearest step.
        Assert.Null(items.GetEquipmentByEvolution(Find(items, pearl), ItemRarity.Mythic));
    }

    [Fact]
    public void A_random_piece_has_the_slot_the_rarity_and_the_stars_that_were_asked_for()
    {
        using GameDriver driver = GameDriver.Start("dim");
        ItemDatabase items = driver.Find<DataManager>().ItemDB;
        EquipmentItem drawn = items.GetRandomEquipment(EquipmentType.Ring, ItemRarity.Unique, 1);
        Assert.Equal((EquipmentType.Ring, ItemRarity.Unique, 1), (drawn.equipmentType, drawn.baseRarity, drawn.tier));
        // No common piece has a star.
        Assert.Null(items.GetRandomEquipment(EquipmentType.Ring, ItemRarity.Common, 1));
    }

    [Fact]
    public void A_step_that_no_merge_leads_beyond_is_refused()
    {
        // The planted step is valid but for its zero materials. Assert.Single also fails if
        // reading reports a second mistake, so keep the rest of the JSON correct.
        using var folder = new PlantedContent(typeof(EquipmentMergeManager).Assembly);
        Content content = folder
            .With("equipment/growth/growth.json", """{ "steps": [{ "rarity": "Common", "materials": 0 }] }""")
            .Read();
        Assert.Equal("steps: expected step.materials > 0, found 0", Assert.Single(content.Mistakes).Text);
    }

    /// <summary>
    /// The first argument is pasted into the JSON right behind unlockRarity, which is why it is
    /// empty or begins with a comma. The cases are an option with neither stat nor effect, a chance
    /// effect whose chance stays 0, and a condition effect that names no condition.
    /// </summary>
    [Theory]
    [InlineData("", "specialEffectType: expected applyStatModifier || specialEffectType != None, found None")]
    [InlineData(
        """, "specialEffectType": "OnNormalAttackHealChance", "value": 0.02""",
        "triggerChance: expected triggerChance > 0, found 0"
    )]
    [InlineData(
        """, "specialEffectType": "OnAttackApplyConditionChance", "triggerChance": 0.1""",
        "OnAttackApplyConditionChance needs a condition"
    )]
    public void An_option_that_could_never_do_anything_is_refused(string says, string mistake)
    {
        using var folder = new PlantedContent(typeof(EquipmentMergeManager).Assembly);
        Content content = folder
            .With("equipment/options/options.json", $$"""{ "subOptions": [{ "unlockRarity": "Rare"{{says}} }] }""")
            .Read();
        Assert.Equal(mistake, Assert.Single(content.Mistakes).Text);
    }

    /// <summary>A player reads the very numbers that count.</summary>
    [Fact]
    public void Each_option_says_what_it_does()
    {
        using GameDriver driver = GameDriver.Start("dim");
        foreach (
            EquipmentSubOption option in driver
                .Content.All<EquipmentPieces>()
                .Select(static piece => piece.effect)
                .Concat(driver.Content.Get<EquipmentOptions>(EquipmentOptions.ResourceName).subOptions)
        )
        {
            TextRecord text = driver.Content.Get<TextRecord>(option.localizationKey);
            // The braces make the highest placeholder: two arguments look for {1} in the English
            // text. An option without arguments would look for {-1} and fail, so each one needs at
            // least one.
            Assert.Contains($"{{{option.localizationArgs.Length - 1}}}", text.en);
            float[] counts = [option.value, option.triggerChance, option.auxiliaryValue, option.duration];
            // A number may be said as it is or as a percentage: 0.06 matches both "0.06" and "6".
            // The tolerance takes up float error, and the invariant culture keeps the decimal
            // point readable on any machine.
            Assert.All(option.localizationArgs, said =>
                Assert.Contains(counts, count =>
                    Math.Abs(count - float.Parse(said, CultureInfo.InvariantCulture)) < 0.001f
                    || Math.Abs(count * 100 - float.Parse(said, CultureInfo.InvariantCulture)) < 0.001f
                )
            );
            // An option that changes a stat must have no damage equivalent of its own; any other
            // must have one from 0.04 to 0.08.
            Assert.True(
                option.applyStatModifier
                    ? option.combatPowerAllDamageEquivalent == 0
                    : option.combatPowerAllDamageEquivalent is >= 0.04f and <= 0.08f
            );
            // A bonus to Hp that hangs on health would shift the ratio that switches it. The range
            // pattern relies on the order of the enum: an effect inserted between these two
            // members is covered too.
            Assert.False(
                option
                    is {
                        specialEffectType: >= EquipmentSpecialEffectType.HealthRatioAboveStatBuff
                            and <= EquipmentSpecialEffectType.HasShieldStatBuff,
                        statType: StatType.Hp
                    }
            );
        }
    }

    static EquipmentItem Find(ItemDatabase items, EquipmentKind kind) => (EquipmentItem)items.GetItemByID(kind.ItemId);
}
