public enum StageGuideDisplayState
{
    Active = 0,

    /// <summary>Its message went by itself.</summary>
    CompletedSelf = 1,

    /// <summary>Gone, replaced or never shown.</summary>
    Lost = 2,
}
