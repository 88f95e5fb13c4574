/*
 * Sets the camp up as if the player had got to a certain stage, with a key for each of five
 * points. Started first fills the guest list with samples of each kind used here and then shows
 * the last point. Show writes the progress into the loaded save and has the panel read it again.
 */
using Engine;

/// <summary>Shows the doors of the camp as players see them at several points of the game.</summary>
public sealed class CampDoors : Tryout
{
    const int Last = 9;

    static readonly IReadOnlyList<(Key Key, int Cleared)> _stages =
    [
        (Key.Digit1, -1),
        (Key.Digit2, 0),
        (Key.Digit3, 2),
        (Key.Digit4, 4),
        (Key.Digit5, Last),
    ];

    public required FixedCanvasManager hud;

    /// <summary>
    /// Looked up at first use and then kept, so hud must be set by then.
    /// </summary>
    CampPanelController Panel => field ??= hud.panels.campPanelRoot.Object.Need<CampPanelController>();

    /// <param name="stage">The highest stage that the player has cleared, counted from 0; -1 for none.</param>
    public void Show(int stage)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // The progress must be written before the unlocks and the panel are refreshed, or they
        // would still go by the former stage.
        save.Server.highestNormalStageCleared = stage;
        save.Server.RefreshEventModeUnlocks();
        save.Local.dailyAttendanceCampIconUnlocked = stage >= 0;
        hud.ForceCampPanelVisible();
        Panel.RefreshCampPanelVisibility();
        Panel.RequestAllPinRefresh();
    }

    protected override void Created()
    {
        for (int i = 0; i < _stages.Count; i++)
        {
            (Key key, int cleared) = _stages[i];
            // Each pass has its own copy of cleared, so each key keeps its own stage.
            On($"camp-{i}", key, () => Show(cleared));
        }
    }

    protected override void Started()
    {
        const long Hour = 3_600_000;
        // One reading serves all guests, so their ends keep exact distances. They are in
        // milliseconds: 30_000 is half a minute, and 5 * Hour is 18,000,000.
        long now = DailyResetPolicy.NowUtcMs;
        CampGuestList guests = Game.Own<CampGuestList>();
        guests.Set(CampGuest.Kind.Raid, [Guest(CampGuest.Kind.Raid, "Blockade", "icons/raid-coin", now + 30_000)]);
        guests.Set(
            CampGuest.Kind.Event,
            [Guest(CampGuest.Kind.Event, "Festival", "icons/moon-energy", 0) with { HasNews = true }]
        );
        guests.Set(CampGuest.Kind.Summon, [Guest(CampGuest.Kind.Summon, "Summon", "icons/summon", 0)]);
        guests.Set(
            CampGuest.Kind.Offer,
            [
                Guest(CampGuest.Kind.Offer, "", "icons/bag", now + 5 * Hour) with
                {
                    SilencedOn = DailyResetPolicy.DayKey(),
                },
                Guest(CampGuest.Kind.Offer, "", "icons/crystal-stone", now + 24 * Hour),
                Guest(CampGuest.Kind.Offer, "", "icons/present", now + Hour) with
                {
                    IsNew = true,
                },
            ]
        );
        Show(Last);
    }

    /// <summary>
    /// All these guests answer a click alike, with a sample message.
    /// </summary>
    static CampGuest Guest(CampGuest.Kind subject, string title, string icon, long endsAtUtcMs) =>
        new(subject, title, Game.Of<PictureBook>()[icon], endsAtUtcMs, static () =>
            PopupCanvasManager.Instance.ShowSystemMessage("playground.message", 1)
        );
}
