public enum MoonCollectNoteState
{
    Pending,

    /// <summary>The foe is on its lane.</summary>
    Active,

    /// <summary>The foe was struck, or it is a heart that has reached the hero.</summary>
    Hit,
    Miss,
}
