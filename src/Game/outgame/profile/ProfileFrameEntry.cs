using Engine;

/// <summary>
/// A frame around a player's head. A second picture, named like the first with "-front", is the ledge over which he
/// looks.
/// </summary>
[Folder("profile/frames", Many = true)]
public sealed class ProfileFrameEntry : ContentRecord
{
    public required Picture sprite;
    public ProfileFrameUnlockRule unlockRule;

    /// <summary>The text that says how it is won. {0} is the season.</summary>
    public required TextRecord unlockConditionLocKey;

    /// <summary>The season of the frame; -1 for a frame that belongs to none.</summary>
    public int seasonNumber = -1;
}
