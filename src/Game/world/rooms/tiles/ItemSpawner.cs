using Engine;

/// <summary>An item lies here until it is taken.</summary>
public sealed class ItemSpawner : Component
{
    public required Item itemToSpawn;
}
