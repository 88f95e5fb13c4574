namespace Server;

/// <summary>
/// A frame for the portrait, reduced to the rule for who may use it. The game reads more from the same file.
/// </summary>
[Folder("profile/frames", Many = true)]
public sealed class ProfileFrame : ContentRecord
{
    public ProfileFrameUnlockRule unlockRule;
}
