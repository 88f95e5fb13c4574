/*
 * Checks the numbers of a single piece without a game: two enhancements lift a common one from 100
 * to 120, and sub options open from Rare on.
 */
using Xunit;

public sealed class EquipmentInstanceTests
{
    [Theory]
    [InlineData(ItemRarity.Rare, 0, 100)]
    [InlineData(ItemRarity.Legend, 3, 182)]
    [InlineData(ItemRarity.Common, 0, 100)]
    [InlineData(ItemRarity.Common, 2, 120)]
    public void Base_lines_grow_with_rarity_and_enhancement(ItemRarity rarity, int enhancement, float value)
    {
        var piece = new EquipmentInstance(PlainPiece.Of(ItemRarity.Rare), rarity, enhancement);
        Assert.Equal(value, piece.GetFinalStats().Single().Value, 3);
        Assert.Equal(rarity >= ItemRarity.Rare, piece.GetUnlockedSubOptions().Count > 0);
        // Raises the rarity by one step and sets the enhancement back to 0.
        piece.UpgradeRarity();
        Assert.Equal((rarity + 1, 0), (piece.CurrentRarity, piece.EnhancementLevel));
        Assert.NotEqual(piece.InstanceID, new EquipmentInstance(piece.Data).InstanceID);
    }
}
