/// <summary>Where all chance comes from: a free source for what may vary, a seeded one for what must repeat.</summary>
public interface IChance
{
    /// <summary>A number from 0 to 1, both included.</summary>
    float Part();

    /// <summary>A number from 0 to below 1.</summary>
    double NextDouble();

    /// <summary>A whole number from `least` to below `below`. An empty range gives `least`.</summary>
    int Next(int least, int below);
}

public static class ChanceExtensions
{
    public static float Between(this IChance chance, float least, float most) => least + (most - least) * chance.Part();

    public static T Pick<T>(this IChance chance, IReadOnlyList<T> from) => from[chance.Next(0, from.Count)];

    /// <summary>Picks different elements, and no more than there are.</summary>
    public static List<T> PickSome<T>(this IChance chance, IReadOnlyList<T> from, int count)
    {
        List<T> left = [.. from],
            picked = [];
        while (picked.Count < count && left.Count > 0)
        {
            int at = chance.Next(0, left.Count);
            picked.Add(left[at]);
            left.RemoveAt(at);
        }
        return picked;
    }

    public static void Shuffle<T>(this IChance chance, IList<T> list)
    {
        for (int i = list.Count - 1; i > 0; i--)
        {
            int other = chance.Next(0, i + 1);
            (list[i], list[other]) = (list[other], list[i]);
        }
    }
}
