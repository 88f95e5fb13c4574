using Engine;

/// <summary>The camp with all of its doors, at any time of a player's way.</summary>
public sealed class CampDoors : Tryout
{
    static readonly IReadOnlyList<int> _cleared = [-1, 0, 2, 4, 9];

    public required FixedCanvasManager hud;

    CampPanelController Panel => field ??= hud.panels.campPanelRoot.Object.Need<CampPanelController>();

    /// <param name="stage">The highest that he has cleared, from 0; -1 for none.</param>
    public void Show(int stage)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.highestNormalStageCleared = stage;
        save.Server.RefreshEventModeUnlocks();
        save.Local.dailyAttendanceCampIconUnlocked = stage >= 0;
        hud.ForceCampPanelVisible();
        Panel.RefreshCampPanelVisibility();
        Panel.RequestAllPinRefresh();
    }

    protected override void Created()
    {
        Key[] keys = [Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5];
        for (int i = 0; i < keys.Length; i++)
        {
            int stage = _cleared[i];
            On($"camp-{i}", keys[i], () => Show(stage));
        }
    }

    protected override void Started()
    {
        const long Hour = 3_600_000;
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
        Show(_cleared[^1]);
    }

    static CampGuest Guest(CampGuest.Kind subject, string title, string icon, long endsAtUtcMs) =>
        new(subject, title, Game.Of<PictureBook>()[icon], endsAtUtcMs, static () =>
            PopupCanvasManager.Instance.ShowSystemMessage("playground.message", 1)
        );
}
