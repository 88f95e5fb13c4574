/// <summary>
/// Draws one of several by their weights. A draw takes a single number, since saved runs depend on how many were drawn.
/// </summary>
public static class WeightedPick
{
    /// <summary>Null when nothing weighs anything, and then no number is drawn.</summary>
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
        // Rounding may leave a rest behind the last one that weighs something.
        return drawn;
    }

    /// <summary>Any of them when nothing weighs anything; null only for an empty list.</summary>
    public static T? PickByWeight<T>(this IChance chance, IReadOnlyList<T> from, Func<T, float> weightOf)
        where T : class => from.Count == 0 ? null : chance.TryPickByWeight(from, weightOf) ?? chance.Pick(from);
}
