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

    /// <summary>How many shards or grindstones there are in a rock that holds some.</summary>
    public int stoneShardReward;
    public int grindstoneReward = HiddenMineRewardTable.DefaultGrindstoneReward;

    public HiddenMineRewardRow() { }

    public HiddenMineRewardRow(
        int stage,
        int requiredFloor,
        float commonPercent,
        float uncommonPercent,
        float rarePercent,
        float epicPercent,
        float legendPercent,
        float mythicPercent,
        int stoneShardReward,
        int grindstoneReward
    )
    {
        this.stage = stage;
        this.requiredFloor = requiredFloor;
        this.stoneShardReward = stoneShardReward;
        this.grindstoneReward = grindstoneReward;
        this.commonPercent = commonPercent;
        this.uncommonPercent = uncommonPercent;
        this.rarePercent = rarePercent;
        this.epicPercent = epicPercent;
        this.legendPercent = legendPercent;
        this.mythicPercent = mythicPercent;
    }

    /// <summary>How many of the item there are in a rock that holds some.</summary>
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
