using Engine;

/// <summary>The words after the description of a curse: for how many floors it still holds.</summary>
public static class KarmaDescriptionSuffix
{
    public const string DurationTextKey = "Karma_Choice_DurationFloors";

    /// <summary>Empty when no floors remain.</summary>
    public static string Duration(int remainingFloors) =>
        remainingFloors < 1 ? "" : Game.Of<Texts>().Format(DurationTextKey, remainingFloors);

    public static string Compose(string? description, string duration) =>
        duration.Length == 0 ? description ?? ""
        : string.IsNullOrEmpty(description) ? $"({duration})"
        : $"{description.TrimEnd('\r', '\n')}\n({duration})";
}
