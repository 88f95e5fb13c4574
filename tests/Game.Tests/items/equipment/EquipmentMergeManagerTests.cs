/*
 * Checks the merge rules of EquipmentMergeManager against a started GameDriver: how many materials
 * a piece needs, which ones it accepts, what a merge would yield and what the player is told. Each
 * theory row builds pieces with PlainPiece from a rarity and a star count, then compares the
 * manager's answers with the row. xUnit creates a new instance of the class for every row, so each
 * row starts its own driver and Dispose ends it. Refusal messages go through AssertSays, which
 * also needs the driver's content.
 */
using Engine;
using Xunit;
using static EquipmentMergeManager.MergeMaterialRequirement;

public sealed class EquipmentMergeManagerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    EquipmentMergeManager Merges => _driver.Find<EquipmentMergeManager>();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(ItemRarity.Common, 0, 2, SameEquipment)]
    [InlineData(ItemRarity.Unique, 0, 1, SameSlot)]
    [InlineData(ItemRarity.Unique, 1, 2, SameSlot)]
    [InlineData(ItemRarity.Unique, 2, 1, SameEquipment)]
    [InlineData(ItemRarity.Legend, 2, 1, SameSlot)]
    [InlineData(ItemRarity.Legend, 3, 2, SameEquipment)]
    public void A_merge_takes_pieces_of_the_same_kind_or_plain_ones_for_the_same_slot(
        ItemRarity rarity,
        int stars,
        int count,
        EquipmentMergeManager.MergeMaterialRequirement needed
    )
    {
        // The twin shares main's Data object, while plain has only the rarity and default slot in
        // common with it, and elsewhere differs from plain by slot alone.
        EquipmentInstance main = new(PlainPiece.Of(rarity, stars, hasNext: true)),
            twin = new(main.Data),
            plain = new(PlainPiece.Of(rarity)),
            elsewhere = new(PlainPiece.Of(rarity, slot: EquipmentType.Ring));
        Assert.Equal((count, needed), (Merges.GetRequiredMaterialCount(main), Merges.GetMaterialRequirement(main)));
        // A piece without stars is both: of the same kind, and plain.
        Assert.Equal(needed == SameEquipment || stars == 0, Merges.CanUseMaterial(main, twin));
        Assert.Equal(needed == SameSlot || stars == 0, Merges.CanUseMaterial(main, plain));
        Assert.False(Merges.CanUseMaterial(main, elsewhere));

        // In the SameSlot case the list repeats one plain instance, so Unique with 1 star passes
        // the same object twice and the prediction has to accept that. The SameEquipment case
        // creates a separate instance for each place.
        List<EquipmentInstance> materials =
        [
            .. Enumerable.Range(0, count).Select(_ => needed == SameSlot ? plain : new(main.Data)),
        ];
        Assert.True(Merges.TryPredictMerge(main, materials, out EquipmentInstance? result, out string message));
        Assert.Equal(("합성 가능", main.Data.nextTierItem), (message, result.Data));
        Assert.False(Merges.TryPredictMerge(main, [], out _, out message));
        AssertSays($"재료 아이템 {count}개가 필요합니다.", message);
    }

    [Theory]
    [InlineData(ItemRarity.Unique, 3, "합성할 수 없는 에픽 티어입니다.")]
    [InlineData(ItemRarity.Legend, -1, "합성할 수 없는 전설 티어입니다.")]
    [InlineData(ItemRarity.Mythic, 0, "더 이상 합성할 수 없습니다.")]
    public void A_piece_that_cannot_be_merged_takes_nothing_and_says_why(ItemRarity rarity, int stars, string why)
    {
        // With hasNext set here too, the refusal has to come from rarity and stars.
        EquipmentInstance main = new(PlainPiece.Of(rarity, stars, hasNext: true));
        Assert.Equal((0, None), (Merges.GetRequiredMaterialCount(main), Merges.GetMaterialRequirement(main)));
        Assert.False(Merges.CanUseMaterial(main, new(main.Data)));
        Assert.False(Merges.CanUseMaterial(main, new(PlainPiece.Of(rarity))));
        Assert.False(Merges.CanUseMaterial(main, new(PlainPiece.Of(rarity, slot: EquipmentType.Ring))));
        Assert.False(Merges.TryPredictMerge(main, [], out EquipmentInstance? result, out string message));
        Assert.Null(result);
        AssertSays(why, message);
    }

    [Theory]
    [InlineData(ItemRarity.Common, 0, "the piece")]
    [InlineData(ItemRarity.Unique, 1, "the sign of its slot")]
    [InlineData(ItemRarity.Unique, 2, "the piece")]
    [InlineData(ItemRarity.Legend, 2, "the sign of its slot")]
    [InlineData(ItemRarity.Mythic, 0, "nothing")]
    public void An_empty_place_shows_what_belongs_there(ItemRarity rarity, int stars, string expected)
    {
        EquipmentInstance main = new(PlainPiece.Of(rarity, stars, hasNext: true));
        bool isShown = Merges.TryGetMaterialGuideDisplay(main, out _, out _, out EquipmentItem? shown, out bool isSign);
        // The sign comes without an item: Unique with 1 star expects (true, true, null), with 2
        // stars (true, false, main.Data), and Mythic (false, false, null).
        Assert.Equal(
            (expected != "nothing", expected == "the sign of its slot", expected == "the piece" ? main.Data : null),
            (isShown, isSign, shown)
        );
    }

    /// <summary>
    /// Being blocked differs from being unmergeable: Unique with 3 stars has no merge yet may be
    /// chosen, while Legend with 3 stars has a material requirement yet is blocked.
    /// </summary>
    [Theory]
    [InlineData(ItemRarity.Unique, 3, false)]
    [InlineData(ItemRarity.Legend, 2, false)]
    [InlineData(ItemRarity.Legend, 3, true)]
    [InlineData(ItemRarity.Mythic, 0, true)]
    public void The_best_pieces_cannot_even_be_chosen(ItemRarity rarity, int stars, bool isBlocked) =>
        Assert.Equal(
            isBlocked,
            EquipmentMergeManager.IsManualMergeSelectionBlocked(new(PlainPiece.Of(rarity, stars, hasNext: true)))
        );

    /// <summary>The message is the key of its text in all languages.</summary>
    void AssertSays(string expected, string message)
    {
        Assert.Equal(expected, message);
        // The lookup uses the finished text, number included, so the counts 1 and 2 each need a
        // TextRecord of their own.
        Assert.NotNull(_driver.Content.Find<TextRecord>(message));
    }
}
