using System.Globalization;
using Engine;

/// <summary>
/// What a run came to. Taken before the run is cleared away, which happens under the cover of its result.
/// </summary>
/// <param name="Floor">The one that was reached, from 1 on; 0 when nobody knows.</param>
/// <param name="Floors">How many there are; 0 when nobody knows.</param>
/// <param name="Hero">How he looked.</param>
/// <param name="Feller">Null when nobody has struck the hero down.</param>
/// <param name="Finds">What foes have dropped for events.</param>
public sealed record RunTally(
    int Floor,
    int Floors,
    int PlaySeconds,
    int Kills,
    int Gold,
    int Karma,
    Picture? Hero,
    Feller? Feller = null,
    IReadOnlyList<RewardPopup.RewardItemData>? Finds = null
)
{
    public static RunTally Capture()
    {
        GameManager game = GameManager.Instance;
        SaveLoadDataManager.RunRuntime run = SaveLoadDataManager.Instance.Runtime;
        StageManager stage = StageManager.Instance;
        return new(
            stage.GetDisplayedCurrentFloor(),
            stage.GetDisplayedTotalFloors(),
            game.PlayClock.Seconds,
            game.RunKills,
            run.inventory.gold,
            run.karmaLevelPoints,
            game.ActivePlayer?.Object.GetInChildren<Figure>(alsoInactive: true)?.picture,
            game.ActivePlayer?.Feller,
            EventFinds.Of(SaveLoadDataManager.Instance.ActiveRun.runId)
        );
    }

    /// <summary>Empty when nobody knows.</summary>
    public string WriteFloor(long floor) =>
        Floor < 1 ? "" : string.Create(CultureInfo.InvariantCulture, $"{floor} / {(Floors >= 1 ? Floors : Floor)}");
}
