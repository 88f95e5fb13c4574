using Engine;

/// <summary>A board of prizes, with the hero in its middle and the time that it still has.</summary>
public sealed class BannerOffer : Component
{
    public required Text title,
        timer;
    public required FigureImage hero;
    public required Button open;

    DimensionBannerData _banner = new();
    TimeLeft? _shown;

    public void Show(DimensionBannerData banner)
    {
        _banner = banner;
        _shown = null;
        // The server may have written it, and marks in it mean nothing.
        title.isPlain = true;
        if (
            banner.Hero is { } type
            && DataManager.Instance.PlayerDB.characterStringDatabase.GetEntry(type) is { } entry
        )
            title.Show(entry.displayName);
        else
            title.Value = banner.Name;
        hero.picture = banner.GetHeroData()?.GetDisplayIllustration();
        hero.Object.IsOn = hero.picture is not null;
        Update();
    }

    protected override void Created() =>
        open.Authored += () => PopupCanvasManager.Instance.OpenDimensionSummonPopup(_banner);

    protected override void Update()
    {
        TimeLeft left = _banner.GetTimeLeft();
        if (left == _shown)
            return;
        _shown = left;
        open.isPressable = !left.IsOver;
        _banner.TellTimeLeft(timer);
    }
}
