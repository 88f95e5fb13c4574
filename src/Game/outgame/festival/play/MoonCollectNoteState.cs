public enum MoonCollectNoteState
{
    Pending,

    /// <summary>On its lane.</summary>
    Active,

    /// <summary>Struck, or a heart that has reached the hero.</summary>
    Hit,
    Miss,
}
