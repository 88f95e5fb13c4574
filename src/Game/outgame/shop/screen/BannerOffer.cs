/*
 * Show stores a banner and draws its name and hero, then Update, which Show also calls at once,
 * rewrites the countdown and the button's state only when the seconds left have changed.
 */
using Engine;
using OutGame.Backend;

/// <summary>A board of prizes, with the hero in its middle and the time that it still has.</summary>
public sealed class BannerOffer : Component
{
    public required Text title, timer;
    public required FigureImage hero;
    public required Button open;

    DimensionBannerData? _banner;
    /// <summary>
    /// The seconds written last; -1 can't equal a remaining time, which is never below zero, so the
    /// first Update after Show always writes.
    /// </summary>
    long _shown = -1;

    public void Show(DimensionBannerData banner)
    {
        (_banner, _shown) = (banner, -1);
        // The server has written it.
        title.isPlain = true;
        title.Value = banner.Name ?? "";
        PlayerData? shown = Enum.TryParse(banner.CharacterType, ignoreCase: true, out PlayerType type) ? DataManager.Instance?.PlayerDB?.GetPlayerByType(type) : null;
        hero.picture = shown?.GetDisplayIllustration() ?? shown?.GetFigure(0);
        hero.Object.IsOn = hero.picture is not null;
        Update();
    }

    protected override void Created() => open.Authored += () =>
    {
        if (_banner is { } banner && !banner.IsExpired()) PopupCanvasManager.InstanceOrNone?.OpenDimensionSummonPopup(banner);
    };

    protected override void Update()
    {
        if (_banner is not { } banner) return;
        // EndUtc counts in seconds, and a value below 1 means that the banner has no end.
        long left = banner.EndUtc < 1 ? long.MaxValue : Math.Max(0, banner.EndUtc - DailyResetPolicy.NowUtcMs / 1000);
        if (left == _shown) return;
        _shown = left;
        open.isPressable = left > 0;
        // With 3725 seconds left the text gets 1, 02 and 05.
        if (left == long.MaxValue) timer.Show("UI_AlwaysAvailable_Name");
        else if (left < 1) timer.Show("UI_Ended_Name");
        else timer.Show("UI_RemainingTime_Text", left / 3600, $"{left / 60 % 60:D2}", $"{left % 60:D2}");
    }
}
