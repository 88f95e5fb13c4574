namespace OutGame.Ads;

/// <summary>
/// The source of advertisements. Its answers may come late, twice or never, and those of <see cref="Load"/> on any
/// thread.
/// </summary>
public interface IAdNetwork
{
    /// <summary>The name under which reports say what its advertisements have earned.</summary>
    string Name => "admob";

    void Initialize(Action ready);

    /// <param name="loaded">Called with an advertisement, or with the reason why there is none.</param>
    void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded);

    IBannerAd MakeBanner(AdRequest request, BannerPlace place);
}

/// <param name="IsNonPersonalized">The choice must not depend on who watches.</param>
public sealed record AdRequest(AdFormat Format, string UnitId, bool IsNonPersonalized);
