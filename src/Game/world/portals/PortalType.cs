/// <summary>Where a portal leads.</summary>
public enum PortalType
{
    ToNextFloor = 0,
    ToNextStage = 1,

    /// <summary>To a secret room.</summary>
    ToSpecificFloor = 2,
    ToChapterSelect = 3,
}
