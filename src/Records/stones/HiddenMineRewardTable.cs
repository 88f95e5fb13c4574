/// <summary>
/// The hidden mine pays better the deeper the player has dug. The rows are its stages, in this order.
/// </summary>
public sealed class HiddenMineRewardTable
{
    public const int MaxStage = 25,
        DefaultGrindstoneReward = 10;

    /// <summary>The chances of a plain rock. One that is neither empty nor holds grindstones holds shards.</summary>
    public float nothingDropChance = 0.3f,
        grindstoneDropChance = 0.2f;

    public HiddenMineRewardRow[]? rows = [];

    public bool HasRows => rows is { Length: > 0 };

    /// <summary>
    /// Only for settings without rows. The game plays by those in content/stones/settings/stones.json, which pay more.
    /// </summary>
    public static HiddenMineRewardTable CreateDefault() =>
        new()
        {
            rows =
            [
                // Stage, first floor, common to mythic stones in percent, shards, grindstones.
                new(1, 0, 80, 19, 1, 0, 0, 0, 2, 10),
                new(2, 20, 76, 21, 3, 0, 0, 0, 2, 10),
                new(3, 30, 72, 23, 5, 0, 0, 0, 2, 10),
                new(4, 50, 68, 24, 7.8f, 0.2f, 0, 0, 3, 10),
                new(5, 80, 64, 25, 10.5f, 0.5f, 0, 0, 3, 10),
                new(6, 110, 60, 26, 13, 1, 0, 0, 3, 10),
                new(7, 150, 56, 27, 15, 2, 0, 0, 3, 10),
                new(8, 200, 52, 28, 16.8f, 3, 0.2f, 0, 5, 10),
                new(9, 260, 48, 30, 17, 4.6f, 0.4f, 0, 5, 10),
                new(10, 320, 43, 32, 18, 6, 1, 0, 5, 10),
                new(11, 400, 38, 34, 19, 7, 1.9f, 0.1f, 10, 10),
                new(12, 480, 35, 35, 20.1f, 7.5f, 2.2f, 0.2f, 10, 10),
                new(13, 570, 33, 36, 20.5f, 7.8f, 2.4f, 0.3f, 10, 10),
                new(14, 660, 30.5f, 37, 21, 8.3f, 2.8f, 0.4f, 10, 10),
                new(15, 770, 28, 38, 22, 8.5f, 3, 0.5f, 10, 10),
                new(16, 940, 27.81f, 38, 22.1f, 8.55f, 3.03f, 0.51f, 10, 10),
                new(17, 1140, 27.62f, 38, 22.2f, 8.6f, 3.06f, 0.52f, 10, 10),
                new(18, 1380, 27.43f, 38, 22.3f, 8.65f, 3.09f, 0.53f, 10, 10),
                new(19, 1660, 27.24f, 38, 22.4f, 8.7f, 3.12f, 0.54f, 10, 10),
                new(20, 1980, 27.05f, 38, 22.5f, 8.75f, 3.15f, 0.55f, 10, 10),
                new(21, 2340, 26.86f, 38, 22.6f, 8.8f, 3.18f, 0.56f, 10, 10),
                new(22, 2740, 26.67f, 38, 22.7f, 8.85f, 3.21f, 0.57f, 10, 10),
                new(23, 3200, 26.48f, 38, 22.8f, 8.9f, 3.24f, 0.58f, 10, 10),
                new(24, 3720, 26.29f, 38, 22.9f, 8.95f, 3.27f, 0.59f, 10, 10),
                new(25, 4300, 26.1f, 38, 23, 9, 3.3f, 0.6f, 10, 10),
            ],
        };

    public void EnsureDefaults() => _ = Rows;

    /// <summary>The row that counts on a floor.</summary>
    public HiddenMineRewardRow GetRowForFloor(int floorProgress)
    {
        HiddenMineRewardRow found = Rows[0];
        foreach (HiddenMineRewardRow row in Rows)
        {
            if (row.requiredFloor > floorProgress)
                break;
            found = row;
        }
        return found;
    }

    public HiddenMineRewardRow GetRowByStage(int stage)
    {
        stage = Math.Clamp(stage, 1, MaxStage);
        return Array.Find(Rows, row => row.stage == stage) ?? Rows[Math.Min(stage, Rows.Length) - 1];
    }

    /// <summary>-1 after the last stage.</summary>
    public int GetNextStageRequiredFloor(int currentStage)
    {
        HiddenMineRewardRow next = GetRowByStage(currentStage + 1);
        return next.stage > currentStage ? next.requiredFloor : -1;
    }

    public int GetMaxStage() => Math.Max(1, Rows.Max(static row => row.stage));

    /// <summary>How many of the item one such rock on each floor holds, from the first down to this one.</summary>
    public long SumDownTo(int floorProgress, ItemIDType item)
    {
        long sum = 0;
        for (int i = 0; i < Rows.Length && Rows[i].requiredFloor <= floorProgress; i++)
        {
            int end = i + 1 < Rows.Length ? Math.Min(Rows[i + 1].requiredFloor, floorProgress + 1) : floorProgress + 1;
            sum += (end - Rows[i].requiredFloor) * (long)Rows[i].InRock(item);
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

    // The built-in table has rows.
    HiddenMineRewardRow[] Rows => rows is { Length: > 0 } known ? known : rows = CreateDefault().rows!;
}
