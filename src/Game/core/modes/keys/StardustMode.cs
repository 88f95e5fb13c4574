/*
 * Supplies the star's levels to the key mode, which handles entry, prize and victory. The level
 * that is open comes from the saved one and from Astra's unlocks, while the lock asks Astra alone.
 */
using Engine;

/// <summary>
/// A star that takes its time to break. Astra's gifts open its levels, and only the highest is played.
/// </summary>
sealed class StardustMode : KeyMode
{
    public override string Title => "UI_Dungeon_Stardust";
    public override BossLimit BossLimit => BossLimit.None;
    public override bool OffersLevels => false;
    public override int LastLevel => int.MaxValue;
    /// <summary>
    /// A saved level of 3 and an unlocked 5 give 5. With both at 0 it is still 1, so this number
    /// doesn't show whether the mode is unlocked; Lock does.
    /// </summary>
    public override int OpenLevel =>
        Math.Max(1, Math.Max(StoredLevel, AstraManager.Instance.GetUnlockedStardustLevel()));

    /// <summary>One of Astra's gifts opens it.</summary>
    public override string? Lock
    {
        get
        {
            AstraManager astra = AstraManager.Instance;
            if (astra.GetUnlockedStardustLevel() > 0)
                return null;
            // FindIndex counts from 0 and gifts come at even steps, so the first unlocking gift at
            // index 2 asks for three steps of total level.
            int before = astra.RewardTable.rewards.FindIndex(static gift =>
                gift.rewardType == AstraRewardType.UnlockStardustTier
            );
            return Game.Of<Texts>()
                .Format("UI_AstraUnlockReq_Info", (before + 1) * AstraRewardTable.RewardStepTotalLevel);
        }
    }

    public override ref int HighestWon => ref Save.Server.highestStardustCleared;

    protected override int StoredLevel
    {
        get => Save.Server.stardustLevel;
        set => Save.Server.stardustLevel = value;
    }

    /// <summary>
    /// Null marks a level the snapshot didn't carry, which keeps it apart from a told 0.
    /// </summary>
    public override ToldLevels Read(SaveSnapshotServerFields told) =>
        new(
            told.hasHighestStardustCleared ? told.highestStardustCleared : null,
            told.hasStardustLevel ? told.stardustLevel : null
        );

    public override ToldLevels Read(RunClaimEventRewardResponse told) =>
        ToldLevels.Of(told.progressHighestStardustAfter, told.progressStardustLevelAfter);
}
