/// <summary>What stones roll, what that costs, and what the hidden mine pays.</summary>
[Folder("stones/settings")]
public sealed class StoneSettings : ContentRecord, IChecked
{
    public const string ResourceName = "stones";

    /// <summary>How many stones are worn, and how many options of one can be kept from a roll.</summary>
    public const int WornStones = 3,
        LockedOptions = 5;
    public const int RarityCount = 6,
        RerollMaxLockCount = 4;

    public StoneSubOptionPool? subOptionPool;
    public OptionGradeWeightTable optionGradeWeights = new();
    public RerollCostTable rerollCosts = new();
    public HiddenMineRewardTable hiddenMineRewards = new();

    public StoneSubOptionPool? SubOptionPool => subOptionPool;
    public HiddenMineRewardTable HiddenMineRewards => hiddenMineRewards;

    public float GetOptionGradeWeight(ItemRarity stoneRarity, ItemRarity optionRarity) =>
        optionGradeWeights.GetWeight(stoneRarity, optionRarity);

    public int GetRerollCost(ItemRarity stoneRarity, int lockedSlotCount) =>
        rerollCosts.GetCost(stoneRarity, lockedSlotCount);

    public void Check(ContentCheck check)
    {
        if (hiddenMineRewards.rows.Length == 0)
            check.Mistake("without rows nobody knows what the mine pays", nameof(hiddenMineRewards));
    }

    /// <summary>How likely each grade of an option is, for each rarity of a stone. Only their ratios count.</summary>
    public sealed class OptionGradeWeightTable
    {
        public float[] commonStoneOption = new float[RarityCount],
            uncommonStoneOption = new float[RarityCount],
            rareStoneOption = new float[RarityCount],
            uniqueStoneOption = new float[RarityCount],
            legendStoneOption = new float[RarityCount],
            mythicStoneOption = new float[RarityCount];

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
