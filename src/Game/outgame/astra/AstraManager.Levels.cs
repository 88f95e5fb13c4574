using Engine;

/// <summary>How far the two stats are raised, what the next level costs, and what holds it back.</summary>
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

    /// <summary>Whether the player could pay for a first star. The lesson on Astra waits for that.</summary>
    public static bool CanPayFirstStar => GetCurrentStarSeed() >= GetUpgradeCostForStatLevel(1);

    // The price follows the stat's own next level; 0 while it can't rise.

    public static int GetUpgradeCostForStatLevel(int reachedStatLevel) =>
        SharedConfig.GetUpgradeCostForLevel(Math.Clamp(reachedStatLevel, 1, MaxStatLevel));

    public int GetUpgradeCost(AstraStatType stat) =>
        CanLevelUp(stat) ? GetUpgradeCostForStatLevel(GetLevel(stat) + 1) : 0;

    public bool CanLevelUp(AstraStatType stat) => Find(stat) == Block.None;

    public bool CanAffordUpgrade(AstraStatType stat) =>
        GetUpgradeCost(stat) is >= 1 and var price && GetCurrentStarSeed() >= price;

    public bool CanExecuteUpgrade(AstraStatType stat) => CanAffordUpgrade(stat);

    public bool CanExecuteAttackUpgrade() => CanExecuteUpgrade(AstraStatType.Attack);

    public bool CanExecuteHpUpgrade() => CanExecuteUpgrade(AstraStatType.Hp);

    /// <summary>Tells the player why a stat can't rise; empty when it can.</summary>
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

    /// <summary>Like <see cref="GetBlockedReason"/>, but also tells when there are too few seeds.</summary>
    public string GetUpgradeUnavailableReason(AstraStatType stat) =>
        GetBlockedReason(stat) is { Length: > 0 } reason ? reason
        : CanAffordUpgrade(stat) ? ""
        : Game.Of<Texts>().Get("astra_starseed_insufficient");

    // Each gift has to be looked at before anything rises further.

    /// <summary>A gift holds the player up only exactly on its level, and no more once he has passed it.</summary>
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

    /// <summary>Called before the screen opens. A gift that was passed while it was closed counts as seen.</summary>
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

    // What a screen shows stays at the gift that waits to be seen.

    public int GetNextGoalDisplayLevel() => RewardTable.GetNextGoalLevel(DisplayedLevel, MaxTotalLevel);

    public AstraRewardEntry? GetNextRewardEntryForDisplay() => RewardTable.GetNextReward(DisplayedLevel);

    int DisplayedLevel => IsUpgradeBlockedByMilestoneGate() ? TotalLevel - 1 : TotalLevel;
    bool IsAtGift => TotalLevel > 0 && TotalLevel % AstraLevels.ForGift == 0;
    static int Acknowledged => Math.Max(0, Save.Server.astraAcknowledgedMilestoneTotalLevel);

    /// <summary>When several reasons apply, the first one is told.</summary>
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
        AllDone,
        Done,
        Gift,
        Other,
    }
}
