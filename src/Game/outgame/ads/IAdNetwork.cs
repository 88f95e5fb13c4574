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

/// <summary>One that fills the screen. It is shown once.</summary>
public interface IFullScreenAd
{
    bool CanShow { get; }

    /// <summary>It can be seen just now.</summary>
    bool IsShowing { get; }

    /// <param name="viewer">Told in play, and never inside this call.</param>
    void Show(IAdViewer viewer);
    void Destroy();
}

/// <summary>A strip at the edge of the window.</summary>
public interface IBannerAd
{
    void Load(IAdViewer viewer);
    void Show();
    void Hide();
    void Destroy();
}

/// <summary>Is told what becomes of an advertisement, in whatever order.</summary>
public interface IAdViewer
{
    /// <summary>Only by a banner.</summary>
    void Loaded() { }
    void Opened();

    /// <summary>It was watched to its end.</summary>
    void Rewarded() { }
    void Closed();
    void Failed(string problem);
    void Paid(AdValue value);
}

/// <param name="Width">Null for the whole width, and a height that fits it.</param>
public readonly record struct BannerPlace(bool IsAtTop, int? Width, int Height);

/// <summary>What somebody has paid for showing it.</summary>
/// <param name="Precision">How sure that is.</param>
public sealed record AdValue(long Micros, string Currency, string Precision);
