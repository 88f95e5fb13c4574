using Engine;

/// <summary>
/// All ten banners: the won ones in colour, the player's own with rays behind it, the next ones as shadows.
/// </summary>
public sealed class AchievementRanksPopupUI : PopupUI
{
    public required Box banners,
        points,
        glow;
    public Color shadow = Color.Parse("#6f5fa8");

    readonly List<Image> _banners = [];
    int _own;

    protected override void OnOpen()
    {
        if (_banners.Count == 0)
            banners.Object.GetAllInChildren(_banners, alsoInactive: true);
        var prices = new List<Text>();
        points.Object.GetAllInChildren(prices, alsoInactive: true);
        for (int i = 0; i < prices.Count; i++)
            prices[i].Value = AnimatedCurrencyDisplay.FormatNumber(i * AchievementRanks.Step);
        _own = AchievementNameplateRules.ComputeTierIndexFromScore(AchievementManager.Instance.Score);
        for (int i = 0; i < _banners.Count; i++)
            _banners[i].tint = i <= _own ? Color.White : shadow;
    }

    /// <summary>The rays follow their banner, which hangs elsewhere in a wide window.</summary>
    protected override void LateUpdate()
    {
        Box place = _banners[_own].Object.Need<Box>();
        glow.at = place.at;
        glow.size = place.size;
    }
}
