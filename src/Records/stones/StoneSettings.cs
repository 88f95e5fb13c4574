/// <summary>
/// What stones roll, what that costs, and what the hidden mine pays. What the file leaves out has the values that stand
/// here.
/// </summary>
[Folder("stones/settings")]
public sealed class StoneSettings : ContentRecord
{
    public const string ResourceName = "stones";

    /// <summary>How many stones are worn, and how many options of one have a lock.</summary>
    public const int WornStones = 3,
        LockedOptions = 5;
    public const int RarityCount = 6;

    /// <summary>One option at least is rolled anew.</summary>
    public const int RerollMaxLockCount = LockedOptions - 1;

    public StoneSubOptionPool? subOptionPool;
    public OptionGradeWeightTable? optionGradeWeights = OptionGradeWeightTable.CreateDefault();
    public RerollCostTable? rerollCosts = RerollCostTable.CreateDefault();
    public HiddenMineRewardTable? hiddenMineRewards = HiddenMineRewardTable.CreateDefault();

    public StoneSubOptionPool? SubOptionPool => subOptionPool;
    public OptionGradeWeightTable? OptionGradeWeights => optionGradeWeights;
    public RerollCostTable? RerollCosts => rerollCosts;

    /// <summary>Never without rows.</summary>
    public HiddenMineRewardTable HiddenMineRewards =>
        hiddenMineRewards is { HasRows: true } known
            ? known
            : hiddenMineRewards = HiddenMineRewardTable.CreateDefault();

    public float GetOptionGradeWeight(ItemRarity stoneRarity, ItemRarity optionRarity) =>
        optionGradeWeights?.GetWeight(stoneRarity, optionRarity) ?? 0;

    public int GetRerollCost(ItemRarity stoneRarity, int lockedSlotCount) =>
        rerollCosts?.GetCost(stoneRarity, lockedSlotCount) ?? -1;

    /// <summary>How likely each grade of an option is, for each rarity of a stone. Only their ratios count.</summary>
    public sealed class OptionGradeWeightTable
    {
        public float[] commonStoneOption = new float[RarityCount],
            uncommonStoneOption = new float[RarityCount],
            rareStoneOption = new float[RarityCount],
            uniqueStoneOption = new float[RarityCount],
            legendStoneOption = new float[RarityCount],
            mythicStoneOption = new float[RarityCount];

        public static OptionGradeWeightTable CreateDefault() =>
            new()
            {
                commonStoneOption = [100, 0, 0, 0, 0, 0],
                uncommonStoneOption = [50, 50, 0, 0, 0, 0],
                rareStoneOption = [40, 30, 30, 0, 0, 0],
                uniqueStoneOption = [0, 40, 40, 20, 0, 0],
                legendStoneOption = [0, 0, 60, 30, 10, 0],
                mythicStoneOption = [0, 0, 0, 80, 15, 5],
            };

        public float GetWeight(ItemRarity stoneRarity, ItemRarity optionRarity)
        {
            int grade = Math.Clamp((int)optionRarity, 0, RarityCount - 1);
            return RowOf(stoneRarity) is { } row && grade < row.Length ? Math.Max(0, row[grade]) : 0;
        }

        float[]? RowOf(ItemRarity stone) =>
            stone switch
            {
                ItemRarity.Common => commonStoneOption,
                ItemRarity.Uncommon => uncommonStoneOption,
                ItemRarity.Rare => rareStoneOption,
                ItemRarity.Unique => uniqueStoneOption,
                ItemRarity.Legend => legendStoneOption,
                ItemRarity.Mythic => mythicStoneOption,
                _ => null,
            };
    }

    /// <summary>
    /// What another roll costs in shards, for each number of options that stay. -1 where it can't be had.
    /// </summary>
    public sealed class RerollCostTable
    {
        public int[] lock0 = new int[RarityCount],
            lock1 = new int[RarityCount],
            lock2 = new int[RarityCount],
            lock3 = new int[RarityCount],
            lock4 = new int[RarityCount];

        public static RerollCostTable CreateDefault() =>
            new()
            {
                lock0 = [50, 100, 200, 400, 800, 1600],
                lock1 = [75, 150, 300, 600, 1200, 2400],
                lock2 = [-1, -1, -1, 800, 1600, 3200],
                lock3 = [-1, -1, -1, -1, 2400, 4800],
                lock4 = [-1, -1, -1, -1, -1, 8000],
            };

        public int GetCost(ItemRarity stoneRarity, int lockedSlotCount)
        {
            int[]? row = lockedSlotCount switch
            {
                0 => lock0,
                1 => lock1,
                2 => lock2,
                3 => lock3,
                4 => lock4,
                _ => null,
            };
            return row is not null && (int)stoneRarity is >= 0 and < RarityCount and var rarity && rarity < row.Length
                ? row[rarity]
                : -1;
        }
    }
}
