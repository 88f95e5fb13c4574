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
            Assert.Equal(
                item.itemID,
                new EquipmentKind(item.baseRarity, item.equipmentType, item.tier, item.itemID % 10).ItemId
            );
            Assert.Equal(
                [ItemRarity.Uncommon, ItemRarity.Rare, ItemRarity.Unique, ItemRarity.Legend],
                item.subOptions.Select(static option => option.unlockRarity)
            );
            if (item.nextTierItem is { } next)
                Assert.All(item.baseStats.Zip(next.baseStats), static stats =>
                    Assert.True(stats.First.value < stats.Second.value)
                );
        });
        EquipmentItem common = Find(10001),
            unique = Find(13204);
        Assert.Equal([27.04f, 13], Find(14031).baseStats.Select(static stat => MathF.Round(stat.value, 3)));
        Assert.Same(Find(11001), items.GetEquipmentByEvolution(common, ItemRarity.Uncommon));
        Assert.Same(Find(14204), items.GetEquipmentByEvolution(unique, ItemRarity.Legend));
        Assert.Null(items.GetEquipmentByEvolution(common, ItemRarity.Mythic));
        Assert.Equal(13211, items.GetRandomEquipment(EquipmentType.Ring, ItemRarity.Unique, 1).itemID / 10 * 10 + 1);
        Assert.Null(items.GetRandomEquipment(EquipmentType.Ring, ItemRarity.Common, 1));

        EquipmentItem Find(int id) => (EquipmentItem)items.GetItemByID(id);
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
            Assert.Contains($"{{{option.localizationArgs.Length - 1}}}", text.en);
            float[] counts = [option.value, option.triggerChance, option.auxiliaryValue, option.duration];
            Assert.All(option.localizationArgs, said =>
                Assert.Contains(counts, count =>
                    Math.Abs(count - float.Parse(said, CultureInfo.InvariantCulture)) < 0.001f
                    || Math.Abs(count * 100 - float.Parse(said, CultureInfo.InvariantCulture)) < 0.001f
                )
            );
            Assert.True(
                option.applyStatModifier
                    ? option.combatPowerAllDamageEquivalent == 0
                    : option.combatPowerAllDamageEquivalent is >= 0.04f and <= 0.08f
            );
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

    [Theory]
    [InlineData(ItemRarity.Rare, 0, 100)]
    [InlineData(ItemRarity.Legend, 3, 182)]
    [InlineData(ItemRarity.Common, 0, 100)]
    [InlineData(ItemRarity.Common, 2, 120)]
    public void Base_lines_grow_with_rarity_and_enhancement(ItemRarity rarity, int enhancement, float value)
    {
        var piece = new EquipmentInstance(Thing(ItemRarity.Rare), rarity, enhancement);
        Assert.Equal(value, piece.GetFinalStats().Single().Value, 3);
        Assert.Equal(rarity >= ItemRarity.Rare, piece.GetUnlockedSubOptions().Count > 0);
        piece.UpgradeRarity();
        Assert.Equal((rarity + 1, 0), (piece.CurrentRarity, piece.EnhancementLevel));
        Assert.NotEqual(piece.InstanceID, new EquipmentInstance(piece.Data).InstanceID);
    }

    [Theory]
    [InlineData(0, 0, 2, "SameEquipment", "")]
    [InlineData(3, 0, 1, "SameSlot", "")]
    [InlineData(3, 1, 2, "SameSlot", "")]
    [InlineData(3, 2, 1, "SameEquipment", "")]
    [InlineData(3, 3, 0, "None", "합성할 수 없는 에픽 티어입니다.")]
    [InlineData(4, 2, 1, "SameSlot", "")]
    [InlineData(4, 3, 2, "SameEquipment", "")]
    [InlineData(4, -1, 0, "None", "합성할 수 없는 전설 티어입니다.")]
    [InlineData(5, 0, 0, "None", "더 이상 합성할 수 없습니다.")]
    public void What_a_merge_needs(int rarity, int tier, int count, string requirement, string refusal)
    {
        using GameDriver driver = GameDriver.Start("dim");
        EquipmentMergeManager merges = driver.Find<EquipmentMergeManager>();
        EquipmentInstance main = new(Thing((ItemRarity)rarity, tier, hasNext: true)),
            other = new(Thing((ItemRarity)rarity)),
            far = new(Thing((ItemRarity)rarity, slot: EquipmentType.Ring));
        Assert.Equal(
            (count, requirement),
            (merges.GetRequiredMaterialCount(main), $"{merges.GetMaterialRequirement(main)}")
        );
        // A plain one is its own kind too.
        Assert.Equal(
            (
                count > 0 && (requirement != "SameSlot" || tier == 0),
                count > 0 && (requirement == "SameSlot" || tier == 0),
                false
            ),
            (
                merges.CanUseMaterial(main, new(main.Data)),
                merges.CanUseMaterial(main, other),
                merges.CanUseMaterial(main, far)
            )
        );
        List<EquipmentInstance> parts =
        [
            .. Enumerable.Range(0, count).Select(_ => requirement == "SameSlot" ? other : new(main.Data)),
        ];
        Assert.Equal(count > 0, merges.TryPredictMerge(main, parts, out EquipmentInstance? result, out string message));
        Assert.Equal(
            (count > 0 ? "합성 가능" : refusal, count > 0 ? main.Data.nextTierItem : null),
            (message, result?.Data)
        );
        Assert.Equal(
            count > 0,
            merges.TryGetMaterialGuideDisplay(main, out _, out _, out EquipmentItem? shown, out bool isSign)
                && (shown is null) == isSign
        );
        Assert.False(merges.TryPredictMerge(main, [], out _, out message));
        Assert.Equal(count > 0 ? $"재료 아이템 {count}개가 필요합니다." : refusal, message);
        Assert.NotNull(driver.Content.Find<TextRecord>(message));
        Assert.Equal(rarity == 5 || rarity == 4 && tier > 2, EquipmentMergeManager.IsManualMergeSelectionBlocked(main));
    }

    static EquipmentItem Thing(
        ItemRarity rarity,
        int tier = 0,
        bool hasNext = false,
        EquipmentType slot = EquipmentType.Earring
    ) =>
        new()
        {
            itemID = 5 + tier + (int)slot * 10,
            localizedName = new() { ko = "", en = "" },
            itemCategory = ItemCategory.Equipment,
            itemIcon = null,
            equipmentType = slot,
            baseRarity = rarity,
            tier = tier,
            baseStats = [new() { value = 100 }],
            subOptions = [new() { unlockRarity = ItemRarity.Rare }],
            effect = null,
            nextTierItem = hasNext ? Thing(rarity) : null,
        };
}
