using Engine;

/// <summary>All things of one kind.</summary>
[Folder("stages/features")]
public sealed class FeatureDatabaseMapping : ContentRecord
{
    public required GridFeatureType type;
    public required GridFeatureDatabase database;
}
