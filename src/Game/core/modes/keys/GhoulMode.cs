using OutGame.Auth;

/// <summary>The golden ghoul has to fall before his time is over.</summary>
sealed class GhoulMode : KeyMode
{
    public override string Title => "UI_GoldenGhoulHideout_Name";
    public override BossLimit BossLimit => BossLimit.Loses;
    public override float? BossSeconds => BossClock.LimitOfGoldenGhoul;

    public override ref int HighestWon => ref Save.Server.highestGoldenGhoulCleared;

    protected override int StoredLevel
    {
        get => Save.Server.goldenGhoulRewardLevel;
        set => Save.Server.goldenGhoulRewardLevel = value;
    }

    public override ToldLevels Read(SaveSnapshotServerFields told) =>
        new(
            told.hasHighestGoldenGhoulCleared ? told.highestGoldenGhoulCleared : null,
            told.hasGoldenGhoulRewardLevel ? told.goldenGhoulRewardLevel : null
        );

    public override ToldLevels Read(RunClaimEventRewardResponse told) =>
        ToldLevels.Of(told.progressHighestGoldenGhoulAfter, told.progressGoldenGhoulRewardLevelAfter);

    /// <summary>Without a run he hasn't fallen, and yet that counts for the quest.</summary>
    public override void Swept() =>
        DailyQuestManager.Instance.ReportConfirmedProgress(DailyQuestType.KillGoldenGhoul, 1, AuthRuntimeContext.Uid);
}
