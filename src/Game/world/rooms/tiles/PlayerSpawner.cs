using Engine;

/// <summary>The hero begins here.</summary>
public sealed class PlayerSpawner : Component;
