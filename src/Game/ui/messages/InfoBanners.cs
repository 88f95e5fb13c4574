using Engine;

/// <summary>Panels near the upper edge that tell something for a while.</summary>
public sealed class InfoBanners : Component
{
    const float DungeonEntrySeconds = 3.5f;

    /// <summary>How far the banners move down below the bar of a boss, or the clock and the damage of a raid.</summary>
    const float BossBarHeight = 122,
        RaidClockHeight = 196;

    public required KarmaInfoPopupUI karmaInfoPopup,
        overPowerInfoPopup,
        boostInfoPopup;
    public required BlessingUnlockBannerUI blessingUnlockBanner;
    public required Box bossIntroPanel;

    /// <summary>Holds all banners except that of a new blessing.</summary>
    public required Box told;
    public required Group toldGroup;

    /// <summary>Whether one is read where goals are told, too.</summary>
    public bool LieOverGoal => !WhenWide.IsWide(Game.Screens) && AreRead;

    /// <summary>
    /// Whether one tells of the run. The task of a mode stays longer, and other words may come with it.
    /// </summary>
    public bool AreRead => karmaInfoPopup.IsActive || overPowerInfoPopup.IsActive || boostInfoPopup.IsActive;

    /// <summary>Shows the banners one after the other. They end when the hero leaves the room.</summary>
    public void ShowDungeonEntry(bool showBoost, bool showOverPower)
    {
        HideDungeonEntry();
        if (showBoost)
            boostInfoPopup.Show(DungeonEntrySeconds, ShowNext);
        else
            ShowNext();

        void ShowNext()
        {
            if (showOverPower)
                overPowerInfoPopup.Show(DungeonEntrySeconds);
        }
    }

    public void ShowBossIntro(bool show) => bossIntroPanel.Object.IsOn = show;

    protected override void Enabled() => EventManager.Instance.OnRoomExit += RoomLeft;

    protected override void LateUpdate()
    {
        // The bar of a boss lies above the banners, and what counts in a raid below that bar. A wide window has the
        // banners beside the room.
        float above = FixedCanvasManager.InstanceOrNone switch
        {
            { raidClock.IsActive: true } => RaidClockHeight,
            { bossBar.IsActive: true } => BossBarHeight,
            _ => 0,
        };
        told.Shift = new(0, WhenWide.IsWide(Game.Screens) ? 0 : -above);
        // The banners would hide parts of a screen; only karma cards leave the upper edge free.
        toldGroup.alpha = UIManager.Instance.CurrentOpenPopup is null or KarmaSelectUI ? 1 : 0;
    }

    protected override void Disabled() => EventManager.Instance.OnRoomExit -= RoomLeft;

    void RoomLeft(Room room) => HideDungeonEntry();

    void HideDungeonEntry()
    {
        boostInfoPopup.HideImmediate();
        overPowerInfoPopup.HideImmediate();
    }
}
