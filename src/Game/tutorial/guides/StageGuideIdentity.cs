/// <summary>
/// The situation in which a guide began. If it has changed by the time the guide ends, the guide doesn't count as seen.
/// </summary>
public readonly record struct StageGuideIdentity(
    string GuideId,
    string Fingerprint,
    string OwnerUid,
    string RunId,
    GameModeType GameMode,
    StageType Stage,
    bool HasCampaignRoute,
    string ChapterId,
    CampaignDifficulty Difficulty,
    int StageIndex,
    int FloorInStage,
    object? SaveScope,
    object? ActiveRunScope
)
{
    public bool IsValid => !string.IsNullOrWhiteSpace(GuideId);

    /// <summary>
    /// Without a definition the result is the default value, whose GuideId is null, so it is
    /// invalid and matches nothing.
    /// </summary>
    public static StageGuideIdentity Capture(StageGuideDefinition? definition, in StageGuideContext context) =>
        definition is null ? default : Capture(definition.id, definition.Fingerprint(), context);

    /// <summary>
    /// Missing texts become empty ones, so that null and "" count as the same owner, run or chapter
    /// when two identities are compared.
    /// </summary>
    public static StageGuideIdentity Capture(string? guideId, string? fingerprint, in StageGuideContext context) =>
        new(
            guideId ?? "",
            fingerprint ?? "",
            context.ownerUid ?? "",
            context.runId ?? "",
            context.gameMode,
            context.stage,
            context.hasCampaignRoute,
            context.chapterId ?? "",
            context.difficulty,
            context.stageIndex,
            context.floorInStage,
            context.saveScope,
            context.activeRunScope
        );

    /// <summary>
    /// Two invalid identities don't match, even if they are equal. Otherwise every field must
    /// agree, the fingerprint included, so a guide whose text or conditions differ counts as
    /// another.
    /// </summary>
    public bool Matches(in StageGuideIdentity other) => IsValid && other.IsValid && Equals(other);
}
