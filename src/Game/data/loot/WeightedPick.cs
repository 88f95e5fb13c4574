/// <summary>
/// Draws one of several by their weights. Each draw takes exactly one random number, because saved runs depend on that.
/// </summary>
public static class WeightedPick
{
    /// <summary>Null when all weights are 0, and then no random number is taken.</summary>
    public static T? TryPickByWeight<T>(this IChance chance, IReadOnlyList<T> from, Func<T, float> weightOf)
        where T : class
    {
        float total = 0;
        foreach (T one in from)
            total += Math.Max(0, weightOf(one));
        if (total <= 0)
            return null;
        float rest = (float)(chance.NextDouble() * total);
        T? drawn = null;
        foreach (T one in from)
        {
            float weight = weightOf(one);
            if (weight <= 0)
                continue;
            drawn = one;
            rest -= weight;
            if (rest < 0)
                break;
        }
        // By rounding a little may be left at the end. Then it is the last one with a weight.
        return drawn;
    }

    /// <summary>Any of them when all weights are 0; null only for an empty list.</summary>
    public static T? PickByWeight<T>(this IChance chance, IReadOnlyList<T> from, Func<T, float> weightOf)
        where T : class => from.Count == 0 ? null : chance.TryPickByWeight(from, weightOf) ?? chance.Pick(from);
}
