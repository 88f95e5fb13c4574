using System.Security.Cryptography;

namespace Server;

/// <summary>Random choices that can't be predicted. They have nothing to do with the seeds of runs.</summary>
static class Dice
{
    const int Parts = 1_000_000_000;

    /// <summary>Picks one of these, with probabilities in proportion to their weights.</summary>
    public static T Pick<T>(IReadOnlyList<(T What, double Weight)> all)
    {
        double left = RandomNumberGenerator.GetInt32(Parts) * all.Sum(static one => one.Weight) / Parts;
        foreach ((T what, double weight) in all)
        {
            left -= weight;
            if (left < 0)
                return what;
        }
        // Rounding may leave a tiny rest.
        return all.Last(static one => one.Weight > 0).What;
    }

    public static T Any<T>(IReadOnlyList<T> all) => all[RandomNumberGenerator.GetInt32(all.Count)];
}
