/// <summary>How fast players can dig in the hidden mine, and what there is to find.</summary>
public static class MineRules
{
    public const int MostPickaxes = 60,
        SecondsForPickaxe = 600;

    /// <summary>Bombs and the rock with the stone hold nothing else.</summary>
    public const int DropsOnFloor = 34;

    /// <summary>The reason that the game tells the server for what it has found in a rock.</summary>
    public const string Found = "HiddenMine_NormalRock";

    /// <summary>
    /// A sum that would be too large for a number stays at the largest one. A number below 0, as in a broken save,
    /// counts as 0.
    /// </summary>
    /// <param name="before">What the save says was found before.</param>
    public static int Sum(int before, int amount) => (int)Math.Min(int.MaxValue, Math.Max(0, before) + (long)amount);
}
