using Engine;

/// <summary>All ten banners: those won in colour, the own one before its rays, the next ones as shadows.</summary>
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

    /// <summary>In a wide window they hang elsewhere.</summary>
    protected override void LateUpdate()
    {
        base.LateUpdate();
        if (_banners.Count > 0 && _banners[_own].Object.Get<Box>() is { } place)
        {
            glow.at = place.at;
            glow.size = place.size;
        }
    }
}
