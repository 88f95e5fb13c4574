/// <summary>
/// Draws one of several by their weights. It always draws one number, since saved runs depend on how many were drawn.
/// </summary>
static class WeightedPick
{
    /// <summary>Null when nothing weighs anything.</summary>
    public static T? TryPickByWeight<T>(this IChance chance, IReadOnlyList<T> from, Func<T, float> weightOf)
        where T : class
    {
        float total = 0;
        foreach (T one in from)
            total += Math.Max(0, weightOf(one));
        if (total <= 0)
            return null;
        float rest = (float)(chance.NextDouble() * total);
        foreach (T one in from)
        {
            rest -= Math.Max(0, weightOf(one));
            if (rest < 0)
                return one;
        }
        return from[^1];
    }

    /// <summary>Any of them when nothing weighs anything; null only for an empty list.</summary>
    public static T? PickByWeight<T>(this IChance chance, IReadOnlyList<T> from, Func<T, float> weightOf)
        where T : class => from.Count == 0 ? null : chance.TryPickByWeight(from, weightOf) ?? chance.Pick(from);
}
