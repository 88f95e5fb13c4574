public enum StageGuideDisplayState
{
    Active = 0,

    /// <summary>The message has gone by itself.</summary>
    CompletedSelf = 1,

    /// <summary>The message was hidden or replaced by others, or never shown.</summary>
    Lost = 2,
}
