using System.Globalization;
using Engine;

/// <summary>
/// What a run came to. Taken before the run is cleared away, which happens under the cover of its result.
/// </summary>
/// <param name="Floor">The one that was reached, from 1 on.</param>
/// <param name="Floors">How many there are.</param>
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

    public string WriteFloor(long floor) => string.Create(CultureInfo.InvariantCulture, $"{floor} / {Floors}");
}
