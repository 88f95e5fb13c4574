using Engine;

/// <summary>Introduces one part of the game.</summary>
public sealed class NewFeature : Component
{
    public required Box icon;
    public required Text title;

    /// <summary>False for a part that can't be played yet, and so isn't introduced.</summary>
    public bool isReady;

    /// <summary>The chapter of the campaign to which a press leads; null for no way.</summary>
    public string? chapterId;
}
