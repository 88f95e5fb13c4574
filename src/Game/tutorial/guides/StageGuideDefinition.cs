/// <summary>A message for one place of the campaign. Usually each account sees it only once.</summary>
public sealed class StageGuideDefinition
{
    public string id = "",
        messageKey = "";
    public StageGuideDisplayKind displayKind;
    public GameModeType requiredGameMode = GameModeType.Normal;

    /// <summary>None for any.</summary>
    public StageType requiredStage = StageType.None;

    /// <summary>Blank for any.</summary>
    public string requiredChapterId = "";
    public CampaignDifficulty requiredDifficulty = CampaignDifficulty.Normal;

    /// <summary>Whether the difficulty counts at all.</summary>
    public bool requireDifficulty;

    /// <summary>-1 for any.</summary>
    public int requiredStageIndex = -1,
        requiredFloorInStage = -1;
    public bool showOnce = true;

    public bool IsConfigured => !string.IsNullOrWhiteSpace(id) && !string.IsNullOrWhiteSpace(messageKey);
    public bool RequiresCampaignRoute =>
        !string.IsNullOrWhiteSpace(requiredChapterId) || requiredStageIndex >= 0 || requireDifficulty;

    public StageGuideDefinition Clone() => (StageGuideDefinition)MemberwiseClone();

    public string Fingerprint() =>
        string.Join(
            '|',
            id,
            messageKey,
            (int)displayKind,
            (int)requiredGameMode,
            (int)requiredStage,
            requiredChapterId,
            (int)requiredDifficulty,
            requireDifficulty ? 1 : 0,
            requiredStageIndex,
            requiredFloorInStage,
            showOnce ? 1 : 0
        );
}
