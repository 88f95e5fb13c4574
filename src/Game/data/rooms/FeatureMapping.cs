/// <summary>A thing to place in rooms, and the stages that have it.</summary>
public sealed class FeatureMapping
{
    public required string featurePrefab;
    public required StageTypeWithFlag spawnableChapters;
    public int weight = 1;
}
