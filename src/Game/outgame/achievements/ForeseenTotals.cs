/// <summary>
/// The account's progress as the game knows it: the server may hear of it only later. Numbers in a save could be
/// anything, so they are limited here.
/// </summary>
public sealed class ForeseenTotals : AchievedTotals
{
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>Any later progress also shows that the tutorial is over.</summary>
    protected override bool HasLearned =>
        Server.tutorialDone
        || Server.deathTutorialStarted
        || Server.deathTutorialDone
        || Server.clearCount > 0
        || Server.highestNormalStageCleared >= 0;

    protected override int GoldenGhoulLevel =>
        LevelIn(
            GameModeType.GoldenGhoul,
            Server.highestGoldenGhoulCleared > 0 ? Server.highestGoldenGhoulCleared : Server.goldenGhoulRewardLevel - 1
        );

    protected override int ChallengeLevel => LevelIn(GameModeType.Classic, Server.highestClassicChallengeCleared);
    protected override int Blessings => Server.discoveredBlessingItemIds.Distinct().Count(static id => id > 0);
    protected override int AstraLevel => AstraManager.Instance.TotalLevel;
    protected override int SatietySpent => Math.Max(0, Server.achievementLifetimeSatietySpent);

    protected override int StagesOf(string chapter) =>
        Math.Min(ClearedStages.Now.CountIn(chapter), CountStages(chapter));

    protected override bool IsCleared(string chapter) => StagesOf(chapter) == CountStages(chapter);

    protected override bool IsWon(PlayerType hero) =>
        Server.characterProgress.Exists(known => known.type == hero && known.isUnlocked);

    protected override int BreakthroughsOf(PlayerType hero) => HeroRecords.BreakthroughOf(Server, hero);

    static int LevelIn(GameModeType mode, int cleared) =>
        Math.Clamp(cleared, 0, EventModeData.GetMaxLevelForMode(mode));

    static int CountStages(string chapter) =>
        // The game always has both chapters.
        StageManager.Instance.CampaignCatalog.GetChapter(chapter)!.GetStageCount(CampaignDifficulty.Normal);
}
