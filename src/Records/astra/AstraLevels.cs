/// <summary>
/// How far attack and health can be raised for star seeds. The game keeps to these rules, and the server enforces them.
/// </summary>
public static class AstraLevels
{
    public const int MostOfOne = 500,
        MostOfBoth = 2 * MostOfOne;

    /// <summary>At each multiple of this, one of the two has to wait until the other has caught up.</summary>
    public const int Together = 10;

    /// <summary>There is a gift after each so many levels, attack and health counted together.</summary>
    public const int ForGift = 20;

    /// <summary>The level that the other one needs before this one can go beyond its present level.</summary>
    public static int NeededOfOther(int level) => level - level % Together;
}
