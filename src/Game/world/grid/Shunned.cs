/// <summary>
/// Why a hero who finds his way by himself walks around a cell. Where the player steers him there all the same,
/// <see cref="Taps"/> say whether he goes.
/// </summary>
enum Shunned
{
    No,

    /// <summary>A step there leads out of the room.</summary>
    AsWayOut,

    /// <summary>It hurts.</summary>
    AsTrap,

    /// <summary>A step there calls the next wave of foes, and the altars sleep again.</summary>
    AsCall,

    /// <summary>He would eat food that he doesn't need yet.</summary>
    AsFood,
}
