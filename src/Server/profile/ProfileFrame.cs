namespace Server;

/// <summary>A frame, as far as the server decides who may wear it. The game reads more from the same file.</summary>
[Folder("profile/frames", Many = true)]
public sealed class ProfileFrame : ContentRecord
{
    public ProfileFrameUnlockRule unlockRule;
}
