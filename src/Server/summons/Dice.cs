using System.Security.Cryptography;

namespace Server;

/// <summary>Chance that nobody can foresee. It has nothing to do with the seeds of runs.</summary>
static class Dice
{
    const int Parts = 1_000_000_000;

    /// <summary>Draws one of them, each as often as its number says.</summary>
    public static T Pick<T>(IReadOnlyList<(T What, double Weight)> all)
    {
        double left = RandomNumberGenerator.GetInt32(Parts) * all.Sum(static one => one.Weight) / Parts;
        foreach ((T what, double weight) in all)
        {
            left -= weight;
            if (left < 0)
                return what;
        }
        // The last bits of the sum may be left over.
        return all.Last(static one => one.Weight > 0).What;
    }

    public static T Any<T>(IReadOnlyList<T> all) => all[RandomNumberGenerator.GetInt32(all.Count)];
}
