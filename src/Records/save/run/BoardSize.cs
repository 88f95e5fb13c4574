/// <summary>The two boards on which a hero's blessings lie.</summary>
public static class BoardSize
{
    /// <summary>Slots in a row.</summary>
    public const int Small = 3,
        Large = 4;

    /// <summary>Slots on the whole board.</summary>
    public const int SmallSlots = Small * Small,
        LargeSlots = Large * Large;

    /// <summary>Any other number in a save stands for the small board.</summary>
    public static int Of(int saved) => saved == Large ? Large : Small;
}
