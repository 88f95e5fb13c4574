using Engine;
using static PassService;

/// <summary>A pass in the list, with the time that is left of it.</summary>
public sealed class PassEnterSlot : Component
{
    public required Image bannerImage,
        filling,
        progressCurrencyIcon;
    public required Text titleText,
        seasonText,
        progressText,
        remainingTimeText;
    public required Box rewardPin,
        glow;

    Action<string> _tapped = null!; // Setup comes before anybody sees a row.
    string _passId = "";
    Picture? _points;

    EndClock EndClock => field ??= new(remainingTimeText);

    public void Setup(BattlePassListEntry pass, UiSpriteCatalog catalog, Action<string> tapped)
    {
        _passId = pass.passId;
        _tapped = tapped;
        bannerImage.picture = catalog.GetPassThumbnail(pass.thumbnailKey);
        PassWords.ShowTitle(titleText, pass);
        PassWords.ShowSeason(seasonText, pass);
        // Astra grows on after the last level of her first pass.
        int most = Math.Max(1, pass.maxLevel),
            level = Math.Min(pass.currentLevel, most);
        progressText.Show("UI_ProgressFraction_Name", level, most);
        filling.filled = (float)level / most;
        _points ??= progressCurrencyIcon.picture;
        progressCurrencyIcon.picture = PassKind.Of(pass).Icon ?? _points;
        glow.Object.IsOn = rewardPin.Object.IsOn = pass.hasClaimableReward;
        EndClock.Show(PassTimes.Read(pass.endDate)?.ToUnixTimeMilliseconds());
    }

    protected override void Created() => Object.Need<Button>().Authored += () => _tapped(_passId);

    /// <summary>After the last day of a season, the next one takes its place.</summary>
    protected override void Update()
    {
        if (EndClock.Look(Clock))
            Object.NeedInParents<PassEnterPopupsController>().RefreshFromServerThenRedraw();
    }
}
