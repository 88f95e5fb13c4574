using System.Globalization;
using Engine;

/// <summary>How far a run came, and how it ended.</summary>
/// <param name="Floor">The floor that was reached, from 1 on.</param>
/// <param name="Floors">How many floors there are.</param>
/// <param name="Feller">Who has struck the hero down; null for nobody.</param>
public sealed record RunTally(
    int Floor,
    int Floors,
    int PlaySeconds,
    int Kills,
    int Gold,
    int Karma,
    Feller? Feller = null
)
{
    /// <summary>What enemies have dropped for events.</summary>
    public IReadOnlyList<RewardPopup.RewardItemData> Finds { get; init; } = [];

    public bool IsGivenUp { get; init; }
    public bool IsTimeOver { get; init; }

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
            game.ActivePlayer?.Feller
        )
        {
            Finds = EventFinds.Of(SaveLoadDataManager.Instance.ActiveRun.runId),
            IsGivenUp = game.RunEnd.IsGivenUp,
            IsTimeOver = game.Defeat.IsTimeOver,
        };
    }

    public string WriteFloor(long floor) => string.Create(CultureInfo.InvariantCulture, $"{floor} / {Floors}");
}
