using Engine;

/// <summary>A piece of the room, as it looks in the stage.</summary>
public sealed class ChapterTileSpawner : Component
{
    public required ThemedObjectType objectType;
}
