using Engine;

/// <summary>Introduces one part of the game.</summary>
public sealed class NewFeature : Component
{
    public required Box icon;
    public required Text title;

    /// <summary>Nobody is shown what can't be played yet.</summary>
    public bool isReady;
}
