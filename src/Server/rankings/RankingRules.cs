using System.Numerics;

namespace Server;

/// <summary>
/// The invented travellers who fill the boards until there are enough players, and an upper limit for the strength of
/// heroes.
/// </summary>
[Folder("rankings")]
public sealed class RankingRules : ContentRecord, IChecked
{
    public const string ResourceName = "rules";

    /// <summary>The travellers, the weakest first.</summary>
    public List<Traveller> travellers = [];

    public Climb power = new();

    /// <summary>The travellers' scores in the raid, as a share of the boss's health on the lowest difficulty.</summary>
    public Climb raid = new();
    public int travellersALevel = 8;
    public int floorsALevel = 10;
    public int featsEach = 75;

    /// <summary>For each stat, the best value that any hero starts with.</summary>
    public StrongestHero strongestHero = new();
    public float strongestStone;

    public void Check(ContentCheck check)
    {
        const int LongestName = 12;
        check.That(travellers.TrueForAll(static one => one.name.Length is > 0 and <= LongestName), nameof(travellers));
        check.That(travellers.Count > 1, travellers.Count);
        check.That(travellersALevel > 0, travellersALevel);
        check.That(floorsALevel > 0, floorsALevel);
        if (!BigInteger.GreatestCommonDivisor(travellers.Count, Places.Stride).IsOne)
            check.Mistake(
                $"There may not be {travellers.Count} travellers: some would never make room for a player.",
                nameof(travellers)
            );
    }
}

public sealed class Traveller
{
    public string name = "";
    public PlayerType hero;
    public string frame = PlayerFace.FirstFrame;
}

/// <summary>Scores that grow by the same factor from each traveller to the next.</summary>
public sealed class Climb
{
    /// <summary>The weakest traveller's score.</summary>
    public double least;

    /// <summary>How many times as much the strongest traveller has.</summary>
    public double times = 1;

    public double At(int traveller, int count) => least * Math.Pow(times, traveller / (count - 1.0));
}

public sealed class StrongestHero
{
    public float attack,
        hp,
        criticalRate,
        criticalDamage;
}
