/// <summary>
/// How far attack and health are raised for star seeds. The game asks these rules first, and the server has the last
/// word.
/// </summary>
public static class AstraLevels
{
    public const int MostOfOne = 500,
        MostOfBoth = 2 * MostOfOne;

    /// <summary>After that many levels one of the two waits until the other has caught up.</summary>
    public const int Together = 10;

    /// <summary>A gift is reached after so many levels of both.</summary>
    public const int ForGift = 20;

    /// <summary>How high the other one has to be before this one goes on.</summary>
    public static int NeededOfOther(int level) => level - level % Together;
}
