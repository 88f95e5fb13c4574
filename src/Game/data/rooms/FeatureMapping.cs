using Engine;

/// <summary>A thing to place in rooms, and the stages that have it.</summary>
public sealed class FeatureMapping : IChecked
{
    public required Template featurePrefab;

    /// <summary>Replaces the picture of the template, for things that differ in nothing else.</summary>
    public Picture? picture;
    public required StageTypeWithFlag spawnableChapters;
    public int weight = 1;

    public Template Prefab => picture is null ? featurePrefab : featurePrefab.With(picture);

    public void Check(ContentCheck check)
    {
        check.That(weight >= 1, weight);
        if (picture is not null && featurePrefab.Get<Sprite>() is null)
            check.Mistake($"{featurePrefab} shows no picture", nameof(picture));
    }
}
