using Engine;

/// <summary>A thing to place in rooms, and the stages that have it.</summary>
public sealed class FeatureMapping
{
    public required Template featurePrefab;
    public required StageTypeWithFlag spawnableChapters;
    public int weight = 1;
}

/// <summary>All things of one kind.</summary>
[Folder("stages/features")]
public sealed class FeatureDatabaseMapping : ContentRecord
{
    public required GridFeatureType type;
    public required GridFeatureDatabase database;
}
