/// <summary>The campaign as the server confirmed it.</summary>
public sealed class CampaignProgressData
{
    public const int CurrentSchemaVersion = 1;

    public int schemaVersion = CurrentSchemaVersion;
    public bool legacyMigrationCompleted;

    /// <summary>Stages of the first chapter up to this one count as cleared with one star; -1 for none.</summary>
    public int legacyImportedNormalOneStarThroughStageIndex = -1;
    public List<CampaignTrackProgress> tracks = [];
    public List<CampaignStageState> stageStates = [];
    public List<string> claimedStarRewardIds = [];
}
