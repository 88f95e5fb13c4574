namespace OutGame.Ads;

/// <summary>
/// Where advertisements come from. What it answers may come late, twice or never; what it has loaded, on any thread.
/// </summary>
public interface IAdNetwork
{
    void Initialize(Action ready);

    /// <param name="loaded">Told with one, or why there is none.</param>
    void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded);

    IBannerAd MakeBanner(AdRequest request, BannerPlace place);
}

/// <param name="IsNonPersonalized">It must not depend on who watches it.</param>
public sealed record AdRequest(AdFormat Format, string UnitId, bool IsNonPersonalized);
