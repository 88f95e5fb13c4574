/*
 * Shows information panels and banners through widgets held in nullable fields; a request whose
 * widget is null shows nothing. The dungeon entry notices form a chain: the boost panel gets
 * ShowNext as its callback, which starts the over-power panel, while _dungeonEntryInfoActive tells
 * whether the chain still counts. The border blockade panel can also be found by name below the
 * canvas.
 */
using Engine;

/// <summary>Panels that tell something for a while.</summary>
public partial class PopupCanvasManager
{
    const float DungeonEntrySeconds = 3.5f;

    public KarmaInfoPopupUI? karmaInfoPopup, overPowerInfoPopup, boostInfoPopup, borderBlockadeInfoPopup;
    public BlessingUnlockBannerUI? blessingUnlockBanner;
    public EventModeDescriptionPopupUI? eventModeDescriptionPopup;
    public Box? bossIntroPanel;

    bool _dungeonEntryInfoActive;

    public KarmaInfoPopupUI? GetKarmaInfoPopup() => karmaInfoPopup;

    public void ShowKarmaInfoMessage(float displaySeconds) => karmaInfoPopup?.Show(displaySeconds);
    public void ShowOverPowerInfoMessage(float displaySeconds) => overPowerInfoPopup?.Show(displaySeconds);

    /// <summary>One after the other, until the room is left.</summary>
    public void ShowDungeonEntryInfoMessages(bool showBoost, bool showOverPower)
    {
        // Ends a running chain first, so that its panels don't mix with the new ones; with both
        // flags false the call does just this.
        HideDungeonEntryInfo();
        if (!showBoost && !showOverPower) return;
        _dungeonEntryInfoActive = true;
        if (showBoost && boostInfoPopup is not null) boostInfoPopup.Show(DungeonEntrySeconds, ShowNext);
        else ShowNext();

        void ShowNext()
        {
            // A callback that comes after the chain was hidden ends here instead of bringing up
            // the second panel.
            if (!_dungeonEntryInfoActive) return;
            if (showOverPower && overPowerInfoPopup is not null) overPowerInfoPopup.Show(DungeonEntrySeconds, () => _dungeonEntryInfoActive = false);
            else _dungeonEntryInfoActive = false;
        }
    }

    public void ShowBorderBlockadeInfoMessage(float displaySeconds) => BorderInfo?.Show(displaySeconds);
    public void HideBorderBlockadeInfoMessage() => BorderInfo?.HideImmediate();

    public void ShowBlessingUnlockedBanner(Picture? blessingIcon, string unlockInfoKey, float displaySeconds, params object[] formatArgs)
    {
        if (HasUnlockBanner()) blessingUnlockBanner?.Show(blessingIcon, unlockInfoKey, displaySeconds, formatArgs);
    }

    public void ShowBlessingUnlockedBannerRawText(Picture? blessingIcon, string unlockInfoText, float displaySeconds)
    {
        if (HasUnlockBanner()) blessingUnlockBanner?.ShowRawText(blessingIcon, unlockInfoText, displaySeconds);
    }

    public void SetEventModeDescription(string? message) => eventModeDescriptionPopup?.SetMessage(message);

    public void ShowBossIntroUI(bool show)
    {
        if (bossIntroPanel is not null) bossIntroPanel.Object.IsOn = show;
    }

    /// <summary>
    /// Searched for at first use if the field is empty. A miss isn't kept, so the next use searches
    /// again.
    /// </summary>
    KarmaInfoPopupUI? BorderInfo => borderBlockadeInfoPopup ??= Object.FindBelow("BorderinfoPopup")?.Get<KarmaInfoPopupUI>();

    void HideDungeonEntryInfo()
    {
        // Outside a chain nothing is hidden, so a panel from ShowOverPowerInfoMessage stays.
        if (!_dungeonEntryInfoActive) return;
        // Cleared before the panels are hidden: should hiding run the boost callback, ShowNext
        // already finds the chain over.
        _dungeonEntryInfoActive = false;
        boostInfoPopup?.HideImmediate();
        overPowerInfoPopup?.HideImmediate();
    }

    bool HasUnlockBanner()
    {
        if (blessingUnlockBanner is null) Log.Warning("[PopupCanvasManager] blessingUnlockBanner(OpenBlessingPopup) 미할당 — 프리팹에서 PopupCanvasManager에 연결 필요.");
        return blessingUnlockBanner is not null;
    }
}
