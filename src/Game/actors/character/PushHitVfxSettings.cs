using Engine;

/// <summary>The effect that is seen where somebody was pushed away.</summary>
[Folder("effects/settings")]
public sealed class PushHitVfxSettings : ContentRecord
{
    public required Template vfx;
}
