using Engine;

/// <summary>How far the two stats are raised, what the next level costs, and why it may not be for sale yet.</summary>
public sealed partial class AstraManager
{
    public const int MaxStatLevel = AstraLevels.MostOfOne,
        MaxTotalLevel = AstraLevels.MostOfBoth,
        StatLevelSyncStep = AstraLevels.Together;

    public int AttackLevel => Math.Clamp(Save.Server.astraAttackLevel, 0, MaxStatLevel);
    public int HpLevel => Math.Clamp(Save.Server.astraHpLevel, 0, MaxStatLevel);
    public int TotalLevel => AttackLevel + HpLevel;

    public int GetLevel(AstraStatType stat) => stat == AstraStatType.Attack ? AttackLevel : HpLevel;

    public static int GetCurrentStarSeed() => Purse.StarSeed;

    /// <summary>
    /// Whether the player could pay for the first level of all. The lesson about the star plant waits for that.
    /// </summary>
    public static bool CanPayFirstStar => PriceOf(GetUpgradeCostForStatLevel(1)).IsPayable;

    /// <summary>What a stat costs to rise to this level.</summary>
    public static int GetUpgradeCostForStatLevel(int reachedStatLevel) =>
        SharedConfig.GetUpgradeCostForLevel(Math.Clamp(reachedStatLevel, 1, MaxStatLevel));

    /// <summary>What the stat's next level costs; 0 while it isn't for sale.</summary>
    public int GetUpgradeCost(AstraStatType stat) =>
        CanLevelUp(stat) ? GetUpgradeCostForStatLevel(GetLevel(stat) + 1) : 0;

    public bool CanLevelUp(AstraStatType stat) => Find(stat) == Block.None;

    public bool CanAffordUpgrade(AstraStatType stat) =>
        GetUpgradeCost(stat) is >= 1 and var seeds && PriceOf(seeds).IsPayable;

    public bool CanExecuteUpgrade(AstraStatType stat) => CanAffordUpgrade(stat);

    public bool CanExecuteAttackUpgrade() => CanExecuteUpgrade(AstraStatType.Attack);

    public bool CanExecuteHpUpgrade() => CanExecuteUpgrade(AstraStatType.Hp);

    /// <summary>Tells the player why a stat's next level isn't for sale; empty if it is.</summary>
    public string GetBlockedReason(AstraStatType stat) =>
        Find(stat) switch
        {
            Block.AllDone => Game.Of<Texts>().Get("astra_total_level_max"),
            Block.Done => Game.Of<Texts>().Get("astra_stat_level_max"),
            Block.Gift => Game.Of<Texts>().Get("astra_milestone_pending"),
            Block.Other => Game.Of<Texts>()
                .Format("astra_other_stat_required", AstraLevels.NeededOfOther(GetLevel(stat))),
            _ => "",
        };

    /// <summary>Like <see cref="GetBlockedReason"/>, but also tells if the player has too few seeds.</summary>
    public string GetUpgradeUnavailableReason(AstraStatType stat) =>
        GetBlockedReason(stat) is { Length: > 0 } reason ? reason
        : CanAffordUpgrade(stat) ? ""
        : Game.Of<Texts>().Get(Price.ShortageOf(ItemIDType.StarSeed));

    /// <summary>
    /// Whether the player has to look at a gift before he can buy more levels. This is only so on exactly the level of
    /// the gift: if the server says that he is further, he isn't held up any more.
    /// </summary>
    public bool IsUpgradeBlockedByMilestoneGate() => IsAtGift && Acknowledged < TotalLevel;

    /// <summary>The player has looked at the gift.</summary>
    public void AcknowledgeCurrentMilestoneGate()
    {
        if (!IsAtGift)
            return;
        Save.Server.astraAcknowledgedMilestoneTotalLevel = TotalLevel;
        Save.SaveAccountSoon();
        ToldProgress.Tell();
    }

    /// <summary>
    /// Called before the screen opens. Gifts that the player's levels have passed since count as seen.
    /// </summary>
    public void SyncMilestoneGateForOpenState()
    {
        ServerAuthorityData server = Save.Server;
        int total = TotalLevel,
            last = total - total % AstraLevels.ForGift;
        if (total < 1)
            server.astraAcknowledgedMilestoneTotalLevel = 0;
        else if (total != last)
            server.astraAcknowledgedMilestoneTotalLevel = Math.Max(Acknowledged, last);
    }

    public int GetNextGoalTotalLevel() => RewardTable.GetNextGoalLevel(TotalLevel, MaxTotalLevel);

    /// <summary>The level of the next gift. One that the player still has to look at counts as the next.</summary>
    public int GetNextGoalDisplayLevel() => RewardTable.GetNextGoalLevel(DisplayedLevel, MaxTotalLevel);

    /// <summary>The gift of <see cref="GetNextGoalDisplayLevel"/>; null after the last one.</summary>
    public AstraRewardEntry? GetNextRewardEntryForDisplay() => RewardTable.GetNextReward(DisplayedLevel);

    internal static Price PriceOf(int seeds) => new(ItemIDType.StarSeed, seeds);

    int DisplayedLevel => IsUpgradeBlockedByMilestoneGate() ? TotalLevel - 1 : TotalLevel;
    bool IsAtGift => TotalLevel > 0 && TotalLevel % AstraLevels.ForGift == 0;
    static int Acknowledged => Save.Server.astraAcknowledgedMilestoneTotalLevel;

    /// <summary>
    /// Finds what keeps a stat from rising. If there are several reasons, the player reads the first.
    /// </summary>
    Block Find(AstraStatType stat)
    {
        if (TotalLevel >= MaxTotalLevel)
            return Block.AllDone;
        if (GetLevel(stat) >= MaxStatLevel)
            return Block.Done;
        if (IsUpgradeBlockedByMilestoneGate())
            return Block.Gift;
        int other = GetLevel(stat == AstraStatType.Attack ? AstraStatType.Hp : AstraStatType.Attack);
        return other < AstraLevels.NeededOfOther(GetLevel(stat)) ? Block.Other : Block.None;
    }

    enum Block
    {
        None,

        /// <summary>Both stats have their highest level.</summary>
        AllDone,

        /// <summary>This stat has its highest level.</summary>
        Done,

        /// <summary>The player has to look at a gift first.</summary>
        Gift,

        /// <summary>The other stat has to catch up first.</summary>
        Other,
    }
}
