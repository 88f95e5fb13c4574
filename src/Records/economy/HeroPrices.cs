/// <summary>What heroes cost, in fragments of their own. Those of many stars cost more.</summary>
public sealed class HeroPrices
{
    /// <summary>Each has its price, its text and its lamp.</summary>
    public const int MostBreakthroughs = 5;

    /// <summary>Heroes with more stars than this cost more.</summary>
    public int usualStars = 3;
    public int winning = 10,
        winningOfManyStars = 50;

    /// <summary>The price of the first breakthrough, the second and so on.</summary>
    public List<int> breakthroughs = [10, 30, 50, 50, 100],
        breakthroughsOfManyStars = [20, 30, 50, 50, 100];

    public List<LookTicket> tickets = [];

    public int OfWinning(int stars) => stars > usualStars ? winningOfManyStars : winning;

    /// <param name="level">How often he has broken through.</param>
    public int OfBreakthrough(int stars, int level)
    {
        List<int> prices = stars > usualStars ? breakthroughsOfManyStars : breakthroughs;
        return level >= 0 && level < prices.Count ? prices[level] : prices[^1];
    }
}
