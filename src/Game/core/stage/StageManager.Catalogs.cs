using Engine;

/// <summary>What there is to play. What the scene doesn't give is taken from the content.</summary>
public partial class StageManager
{
    public const string FirstChapterId = "main_001";

    /// <summary>The stages of the normal mode, counted through in this order.</summary>
    public List<ChapterData> gameChapters = [];
    public CampaignCatalogData? campaignCatalog;
    public List<EventModeLevelTableAsset> eventModeLevelTables = [];
    public List<ChallengeChapterDefinition> challengeChapterDefinitions = [];

    public CampaignCatalogData? CampaignCatalog => campaignCatalog ??= CampaignCatalogData.LoadDefault();

    protected override void Created()
    {
        base.Created();
        if (!IsAlive || Game.Find<Content>() is not { } content)
            return;
        specialMapRegistry ??= content.All<SpecialMapRegistry>().FirstOrDefault();
        if (gameChapters.Count == 0)
            gameChapters = [.. CampaignCatalog?.GetChapter(FirstChapterId)?.normalStageBlocks ?? []];
        if (eventModeLevelTables.Count == 0)
            eventModeLevelTables = [.. content.All<EventModeLevelTableAsset>()];
        if (challengeChapterDefinitions.Count == 0)
            challengeChapterDefinitions = [.. content.All<ChallengeChapterDefinition>()];
    }
}
