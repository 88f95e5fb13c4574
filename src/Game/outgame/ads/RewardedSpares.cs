using System.Collections;
using Engine;
using OutGame.Backend;

namespace OutGame.Ads;

/// <summary>
/// Keeps one advertisement ready for each place, so that nobody waits. What can't be loaded is tried again, less and
/// less often.
/// </summary>
sealed class RewardedSpares(AdsManager ads)
{
    /// <summary>How long a loaded advertisement can be shown.</summary>
    const float FreshSeconds = 3000;

    /// <summary>The time between two advertisements when all are loaded.</summary>
    const float PauseSeconds = 1.5f;
    const float RestSeconds = 600;

    /// <summary>
    /// How long it waits after each failure in a row. After one more it waits for <see cref="RestSeconds"/>, and then
    /// counts anew.
    /// </summary>
    static readonly IReadOnlyList<float> _delays = [5, 30, 120, 300];

    readonly Dictionary<AdPlacement, Spare> _spares = Enum.GetValues<AdPlacement>()
        .ToDictionary(static placement => placement, static _ => new Spare());

    IEnumerable<AdPlacement> Places => ads.Manifest.PlacesOf(AdFormat.Rewarded);

    /// <summary>Loads one advertisement after the other.</summary>
    public void LoadAll() => ads.Run(Co_LoadAll());

    /// <summary>Called when the player comes back to the window.</summary>
    public void LoadMissing()
    {
        foreach (AdPlacement placement in Places)
            Load(placement);
    }

    public void Load(AdPlacement placement)
    {
        if (!ads.IsInitialized || !ads.IsAlive)
            return;
        Spare spare = _spares[placement];
        if (spare.Ad is not null && IsFresh(spare))
            return;
        Drop(spare);
        if (
            spare.IsLoading
            || spare.Retry is { HasEnded: false }
            || ads.GetAdUnitId(placement, AdFormat.Rewarded) is not { Length: > 0 } unit
        )
            return;
        // A try without a network counts too.
        spare.Tries++;
        if (NetConnectivity.IsInternetLikelyReachable)
            Load(placement, spare, unit).Watch("loading an advertisement");
        else
            RetryLater(placement);
    }

    /// <summary>Hands an advertisement over to the caller. Null when none is ready.</summary>
    public IFullScreenAd? Take(AdPlacement placement)
    {
        Spare spare = _spares[placement];
        if (spare.Ad is not { } ready)
            return null;
        if (IsFresh(spare) && AdLoads.CanShow(ready))
        {
            spare.Ad = null;
            return ready;
        }
        Drop(spare);
        RetryLater(placement);
        return null;
    }

    public void RetryLater(AdPlacement placement)
    {
        Spare spare = _spares[placement];
        if (!ads.IsAlive || spare.Retry is { HasEnded: false })
            return;
        bool mustRest = spare.Tries > _delays.Count;
        // Tries is 0 when a loaded advertisement has become too old.
        float delay = mustRest ? RestSeconds : _delays[Math.Max(0, spare.Tries - 1)];
        spare.Retry = ads.Run(Co_Retry(placement, spare, delay, mustRest));
    }

    /// <summary>An advertisement was loaded or shown.</summary>
    public void ForgetTries(AdPlacement placement)
    {
        Spare spare = _spares[placement];
        spare.Retry?.Stop();
        spare.Tries = 0;
    }

    public void Clear()
    {
        foreach (Spare spare in _spares.Values)
            Drop(spare);
    }

    bool IsFresh(Spare spare) => ads.Clock.RealTime - spare.LoadedAt < FreshSeconds;

    static void Drop(Spare spare)
    {
        AdLoads.Destroy(spare.Ad);
        spare.Ad = null;
    }

    async Task Load(AdPlacement placement, Spare spare, string unit)
    {
        spare.IsLoading = true;
        (IFullScreenAd? ad, string problem) = await AdLoads.Load(
            ads.Network,
            AdsManager.BuildAdRequest(AdFormat.Rewarded, unit)
        );
        spare.IsLoading = false;
        if (!ads.IsAlive)
            AdLoads.Destroy(ad);
        else if (ad is null)
        {
            Log.Warning($"[ads] none for {placement} at try {spare.Tries}: {problem}");
            RetryLater(placement);
        }
        else
        {
            ForgetTries(placement);
            spare.Ad = ad;
            spare.LoadedAt = ads.Clock.RealTime;
        }
    }

    IEnumerator Co_LoadAll()
    {
        foreach (AdPlacement placement in Places)
        {
            Load(placement);
            yield return Wait.RealSeconds(PauseSeconds);
        }
    }

    IEnumerator Co_Retry(AdPlacement placement, Spare spare, float delay, bool countsAnew)
    {
        yield return Wait.RealSeconds(delay);
        spare.Retry = null;
        if (countsAnew)
            spare.Tries = 0;
        Load(placement);
    }

    sealed class Spare
    {
        public IFullScreenAd? Ad;
        public double LoadedAt;
        public bool IsLoading;

        /// <summary>Counted since an advertisement was loaded.</summary>
        public int Tries;
        public Routine? Retry;
    }
}
