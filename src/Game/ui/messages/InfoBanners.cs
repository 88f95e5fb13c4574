using Engine;

/// <summary>Panels that tell something for a while.</summary>
public sealed class InfoBanners : Component
{
    const float DungeonEntrySeconds = 3.5f;

    public required KarmaInfoPopupUI karmaInfoPopup, overPowerInfoPopup, boostInfoPopup;
    public required BlessingUnlockBannerUI blessingUnlockBanner;
    public Box? bossIntroPanel;

    bool _tellsDungeonEntry;

    /// <summary>One after the other, until the room is left.</summary>
    public void ShowDungeonEntry(bool showBoost, bool showOverPower)
    {
        HideDungeonEntry();
        _tellsDungeonEntry = true;
        if (showBoost) boostInfoPopup.Show(DungeonEntrySeconds, ShowNext);
        else ShowNext();

        void ShowNext()
        {
            if (_tellsDungeonEntry && showOverPower) overPowerInfoPopup.Show(DungeonEntrySeconds, () => _tellsDungeonEntry = false);
            else _tellsDungeonEntry = false;
        }
    }

    public void ShowBossIntro(bool show)
    {
        if (bossIntroPanel is not null) bossIntroPanel.Object.IsOn = show;
    }

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events) events.OnRoomExit += RoomLeft;
    }

    protected override void Disabled()
    {
        HideDungeonEntry();
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnRoomExit -= RoomLeft;
    }

    void RoomLeft(Room room) => HideDungeonEntry();

    void HideDungeonEntry()
    {
        if (!_tellsDungeonEntry) return;
        _tellsDungeonEntry = false;
        boostInfoPopup.HideImmediate();
        overPowerInfoPopup.HideImmediate();
    }
}
