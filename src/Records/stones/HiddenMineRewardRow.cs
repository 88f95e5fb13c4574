/// <summary>What the hidden mine pays from a floor on: how likely each stone is, and what its rocks hold.</summary>
public sealed class HiddenMineRewardRow
{
    public int stage = 1;
    public int requiredFloor;

    // 80 is 80 %.
    public float commonPercent,
        uncommonPercent,
        rarePercent,
        epicPercent,
        legendPercent,
        mythicPercent;

    /// <summary>Of a rock that has some, as the one below.</summary>
    public int stoneShardReward;
    public int grindstoneReward = HiddenMineRewardTable.DefaultGrindstoneReward;

    /// <summary>How much of it a rock holds that has some.</summary>
    public int InRock(ItemIDType item) =>
        item == ItemIDType.StoneShard ? Math.Max(0, stoneShardReward)
        : grindstoneReward > 0 ? grindstoneReward
        : HiddenMineRewardTable.DefaultGrindstoneReward;

    public float GetPercent(ItemRarity rarity) =>
        rarity switch
        {
            ItemRarity.Common => commonPercent,
            ItemRarity.Uncommon => uncommonPercent,
            ItemRarity.Rare => rarePercent,
            ItemRarity.Unique => epicPercent,
            ItemRarity.Legend => legendPercent,
            ItemRarity.Mythic => mythicPercent,
            _ => 0,
        };
}
