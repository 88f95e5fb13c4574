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
    /// <summary>What the hero has picked up for the player's account, and the coins of events.</summary>
    public IReadOnlyList<RewardPopup.RewardItemData> Finds { get; init; } = [];

    public bool IsGivenUp { get; init; }
    public bool IsTimeOver { get; init; }

    public static RunTally Capture()
    {
        GameManager game = GameManager.Instance;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        SaveLoadDataManager.RunRuntime run = save.Runtime;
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
            Finds =
            [
                .. save.ActiveRun.finds.Select(static find => new RewardPopup.RewardItemData(
                    (ItemIDType)find.itemId,
                    find.quantity
                )),
            ],
            IsGivenUp = game.RunEnd.IsGivenUp,
            IsTimeOver = game.Defeat.IsTimeOver,
        };
    }

    public string WriteFloor(long floor) => string.Create(CultureInfo.InvariantCulture, $"{floor} / {Floors}");
}
