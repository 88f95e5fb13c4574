/// <summary>The hidden mine pays better the deeper somebody has dug: one row for each stage, in this order.</summary>
public sealed class HiddenMineRewardTable
{
    public const int DefaultGrindstoneReward = 10;

    /// <summary>Of a plain rock. What is neither nothing nor a grindstone is shards.</summary>
    public float nothingDropChance,
        grindstoneDropChance;

    public HiddenMineRewardRow[] rows = [];

    /// <summary>What somebody has reached.</summary>
    public HiddenMineRewardRow GetRowForFloor(int floorProgress)
    {
        HiddenMineRewardRow found = rows[0];
        foreach (HiddenMineRewardRow row in rows)
        {
            if (row.requiredFloor > Math.Max(0, floorProgress))
                break;
            found = row;
        }
        return found;
    }

    public HiddenMineRewardRow GetRowByStage(int stage)
    {
        stage = Math.Clamp(stage, 1, GetMaxStage());
        return Array.Find(rows, row => row.stage == stage) ?? rows[Math.Min(stage, rows.Length) - 1];
    }

    /// <summary>-1 behind the last one.</summary>
    public int GetNextStageRequiredFloor(int currentStage) =>
        GetRowByStage(currentStage + 1) is var next && next.stage > currentStage ? next.requiredFloor : -1;

    public int GetMaxStage() => Math.Max(1, rows.Max(static row => row.stage));

    /// <summary>One rock of each floor together, from the first one down to where somebody digs.</summary>
    public long SumDownTo(int floorProgress, ItemIDType item)
    {
        long sum = 0;
        for (int i = 0; i < rows.Length && rows[i].requiredFloor <= floorProgress; i++)
        {
            int end = i + 1 < rows.Length ? Math.Min(rows[i + 1].requiredFloor, floorProgress + 1) : floorProgress + 1;
            sum += (end - rows[i].requiredFloor) * (long)rows[i].InRock(item);
        }
        return sum;
    }

    public ItemRarity RollRarityForFloor(int floorProgress, IChance source) =>
        RollRarity(GetRowForFloor(floorProgress), source);

    public static ItemRarity RollRarity(HiddenMineRewardRow? row, IChance source)
    {
        if (row is null)
            return ItemRarity.Common;
        float sum = 0,
            passed = 0;
        for (ItemRarity rarity = ItemRarity.Common; rarity <= ItemRarity.Mythic; rarity++)
            sum += Math.Max(0, row.GetPercent(rarity));
        if (sum <= 0)
            return ItemRarity.Common;
        float target = source.Part() * sum;
        for (ItemRarity rarity = ItemRarity.Common; rarity <= ItemRarity.Mythic; rarity++)
        {
            passed += Math.Max(0, row.GetPercent(rarity));
            if (target <= passed)
                return rarity;
        }
        return ItemRarity.Mythic;
    }
}
