using Engine;

/// <summary>A thing of that kind, if the stage has one and chance allows it.</summary>
public sealed class ChapterGridFeatureSpawner : Component
{
    public required GridFeatureType gridFeatureType;
}
