using Engine;

/// <summary>
/// Things of one kind that rooms can have, each with its weight, and the weight of a cell that stays free.
/// </summary>
public sealed class GridFeatureDatabase
{
    public List<FeatureMapping> features = [];
    public int emptyWeight;

    /// <summary>Null for a stage without a flag, to which no things can belong.</summary>
    public IReadOnlyList<WeightedFeature>? GetWeightedFeaturesForStage(StageType currentStage)
    {
        StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(currentStage);
        if (flag == StageTypeWithFlag.None)
            return null;
        return
        [
            .. features
                .Where(feature => (feature.spawnableChapters & flag) != 0)
                .Select(feature => new WeightedFeature(feature.Prefab, Math.Max(1, feature.weight))),
        ];
    }

    public List<Template> GetFeaturesForStage(StageType currentStage) =>
        [.. (GetWeightedFeaturesForStage(currentStage) ?? []).Select(feature => feature.prefab)];

    /// <summary>Null when the cell stays free.</summary>
    public Template? PickRandomForStage(StageType currentStage, IChance? generator = null)
    {
        if (GetWeightedFeaturesForStage(currentStage) is not { Count: > 0 } fitting)
            return null;
        int empty = Math.Max(0, emptyWeight);
        int total = empty + fitting.Sum(feature => feature.weight);
        int rest = (generator ?? Game.Of<IChance>()).Next(0, total) - empty;
        if (rest < 0)
            return null;
        int drawn = 0;
        for (; rest >= fitting[drawn].weight; drawn++)
            rest -= fitting[drawn].weight;
        return fitting[drawn].prefab;
    }
}

public readonly record struct WeightedFeature(Template prefab, int weight);
