namespace Engine;

/// <summary>
/// What the player can turn up and down by itself. Unfiltered effects stay clear when all others go dull.
/// </summary>
public enum SoundGroup
{
    Music,
    Effects,
    Interface,
    UnfilteredEffects,
}
