using Engine;

/// <summary>What scenery is made of, which is heard and seen when somebody knocks on it.</summary>
[Folder("rooms/materials")]
public sealed class Material : ContentRecord
{
    public required SoundClip sound;

    /// <summary>Such as dust or leaves, with the shield of a blocked blow.</summary>
    public required Template answer;
}
