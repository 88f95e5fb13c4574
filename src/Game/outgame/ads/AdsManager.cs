using Engine;

namespace OutGame.Ads;

/// <summary>
/// Shows all advertisements of the game. A player who watches one to its end gets what was promised, exactly once and
/// after it has closed. A failure is told once, too. Whoever gives something for one awaits <see cref="Earn"/>.
/// </summary>
public sealed class AdsManager : Singleton<AdsManager>
{
    const float StartSeconds = 5;

    /// <summary>Asks for test advertisements, which earn nothing.</summary>
    public bool useTestAds = true;

    readonly List<Action> _waiting = [];
    readonly HashSet<AdPlacement> _underWay = [];
    bool _isStarting;

    public AdsManager() => Spares = new(this);

    public bool IsInitialized { get; private set; }

    internal RewardedSpares Spares { get; }

    /// <summary>The game's own, unless another network was added to the game.</summary>
    internal IAdNetwork Network => Game.Find<IAdNetwork>() ?? Game.Own<PictureAds>();

    internal AdsManifest Manifest => Game.Of<Content>().Get<AdsManifest>(AdsManifest.ResourceName);

    /// <param name="onComplete">Called once advertisements can be shown, and never if that takes too long.</param>
    public void InitializeSdk(Action? onComplete)
    {
        if (IsInitialized)
        {
            onComplete?.Invoke();
            return;
        }
        if (onComplete is not null)
            _waiting.Add(onComplete);
        if (_isStarting)
            return;
        _isStarting = true;
        Network.Initialize(BecomeReady);
    }

    /// <summary>Forgets the callers that wait for the start. The next caller tries to start again.</summary>
    /// <param name="reason">For the log.</param>
    public void MarkInitializationTimedOut(string reason)
    {
        if (!_isStarting)
            return;
        Log.Warning($"[ads] they don't start ({reason}); {_waiting.Count} have waited");
        _isStarting = false;
        _waiting.Clear();
    }

    /// <summary>Prepares the advertisements beside the game, so that nobody waits for them later.</summary>
    public void Begin()
    {
        InitializeSdk(null);
        After(StartSeconds, () => MarkInitializationTimedOut("start of the game"));
    }

    /// <summary>Empty where there is none.</summary>
    public string GetAdUnitId(AdPlacement placement, AdFormat format) =>
        Manifest.GetAdUnitId(placement, format, useTestAds);

    public static AdRequest BuildAdRequest(AdFormat format, string unit) =>
        new(format, unit, AdsConsentState.IsNonPersonalizedAdsOnly);

    public void PrewarmCommonRewardedPlacements() => Spares.LoadAll();

    public void PreloadRewardedAd(AdPlacement placement) => Spares.Load(placement);

    /// <summary>
    /// True when the player has earned what is promised there: at once if he needs no advertisements, else when he has
    /// watched one to its end. If there is none, he has read that. While one is under way, another press changes
    /// nothing.
    /// </summary>
    /// <param name="failure">The key of what he reads when there is none.</param>
    public static async Task<bool> Earn(AdPlacement placement, string failure = "ad_load_failed")
    {
        if (ShopManager.Ads is not { } ads)
            return true;
        if (ads._underWay.Contains(placement))
            return false;
        // Several of these calls may come for one advertisement. Only the first one counts.
        var isEarned = new TaskCompletionSource<bool>();
        ads.ShowRewardedAd(
            placement,
            () => isEarned.TrySetResult(true),
            () =>
            {
                isEarned.TrySetResult(false);
                SystemMessages.Refuse(failure, SystemMessages.ShortSeconds);
            },
            () => isEarned.TrySetResult(false)
        );
        return await isEarned.Task;
    }

    /// <summary>Returns at once. Each place shows one advertisement at a time.</summary>
    /// <param name="onReward">
    /// Called only when the advertisement was watched to its end, and before <paramref name="onFullScreenClosed"/>.
    /// </param>
    /// <param name="onFailed">
    /// Called instead of the other two. When it is null, the player reads that there is no advertisement, unless one is
    /// under way there already.
    /// </param>
    public void ShowRewardedAd(AdPlacement placement, Action onReward, Action? onFailed, Action? onFullScreenClosed)
    {
        if (_underWay.Add(placement))
            new RewardedShow(this, placement, onReward, onFailed, onFullScreenClosed)
                .Begin()
                .Watch("showing an advertisement");
        else
        {
            Log.Warning($"[ads] an advertisement for {placement} is under way already");
            onFailed?.Invoke();
        }
    }

    internal void Free(AdPlacement placement) => _underWay.Remove(placement);

    /// <summary>False when that takes too long.</summary>
    internal async Task<bool> IsReadyInTime()
    {
        InitializeSdk(null);
        // Asked each step instead of waiting for a call, which a caller with less patience may have cancelled for all.
        double end = Clock.RealTime + AdLoads.PatienceSeconds;
        while (!IsInitialized && !Clock.IsRealOver(end))
            await Task.Yield();
        if (IsInitialized)
            return true;
        MarkInitializationTimedOut("somebody wants to watch one");
        return false;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Application.FocusGained += Spares.LoadMissing;
        Game.Application.Resumed += Spares.LoadMissing;
    }

    protected override void Destroyed()
    {
        Game.Application.FocusGained -= Spares.LoadMissing;
        Game.Application.Resumed -= Spares.LoadMissing;
        Spares.Clear();
        base.Destroyed();
    }

    /// <summary>The answer may come when nobody waits any more.</summary>
    void BecomeReady()
    {
        if (IsInitialized || !IsAlive)
            return;
        IsInitialized = true;
        _isStarting = false;
        Action[] waiting = [.. _waiting];
        _waiting.Clear();
        foreach (Action then in waiting)
            then();
        PrewarmCommonRewardedPlacements();
    }
}
