using Engine;

/// <summary>The words after the description of a curse: for how many floors it still holds.</summary>
public static class KarmaDescriptionSuffix
{
    public const string DurationTextKey = "Karma_Choice_DurationFloors";

    /// <summary>The floor in play, and those that follow in this run.</summary>
    static int FloorsToCome
    {
        get
        {
            StageManager stage = StageManager.Instance;
            return stage.GetDisplayedTotalFloors() - stage.GetDisplayedCurrentFloor() + 1;
        }
    }

    /// <summary>
    /// Empty when no floors remain. All curses end with the run, so players wondered about more floors than that has.
    /// </summary>
    public static string Duration(int remainingFloors) =>
        remainingFloors < 1 ? ""
        : OutlastsRun(remainingFloors) ? Game.Of<Texts>().Get("cards.rest_of_run")
        : remainingFloors == 1 ? Game.Of<Texts>().Get("cards.this_floor")
        : Game.Of<Texts>().Format(DurationTextKey, remainingFloors);

    public static bool OutlastsRun(int remainingFloors) => remainingFloors >= FloorsToCome;

    public static string Compose(string? description, string duration) =>
        duration.Length == 0 ? description ?? ""
        : string.IsNullOrEmpty(description) ? $"({duration})"
        : $"{description.TrimEnd('\r', '\n')}\n({duration})";
}
