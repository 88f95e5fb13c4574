using System.Collections;
using Engine;
using OutGame.IAP;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;
using Step = CampArrivalFlowManager.Step;

/// <summary>
/// Opens at most one offer of a package by itself when the hero arrives, after everything else. The server says which
/// one, but the player doesn't have to wait for a slow answer.
/// </summary>
public sealed class PackageSteps(GameManager game, InputHold hold, NewThings news)
{
    /// <summary>The longest wait since the server was asked, and since the player could notice the wait.</summary>
    const float LongestSyncSeconds = 4,
        LongestSeenSeconds = 1.25f;

    IReadOnlyList<Candidate> _candidates = [];

    /// <summary>What the server was asked while the camp was still covered; null when it is asked later.</summary>
    Sync? _early;
    bool _hasBegun,
        _wasTaught;

    /// <summary>Waits until an offer may open after a purchase.</summary>
    Routine? _return;

    static ICampOffers Offers => LimitedPackageCampService.Offers;
    static bool IsInCamp => SaveLoadDataManager.Instance.CurrentStage == StageType.Camp;

    /// <summary>Whether the server may be asked while the camp is still covered.</summary>
    static bool CanAskEarly =>
        SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone
        && SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone
        && !TutorialManager.Instance.IsRunningSequence;

    /// <summary>Called when another camp was built.</summary>
    public void ForgetCamp()
    {
        _hasBegun = false;
        _wasTaught = false;
    }

    public void ForgetCandidates()
    {
        _candidates = [];
        _early = null;
    }

    /// <summary>After a lesson no offer opens at this arrival.</summary>
    public void BlockByLesson()
    {
        _wasTaught = true;
        Offers.DeferAutoPopupForCurrentArrival("mandatory_tutorial");
    }

    /// <param name="isFirst">Whether nothing else was waiting to be shown when the hero arrived.</param>
    public void Prepare(bool isFirst)
    {
        Begin();
        if (isFirst && CanAskEarly)
            _early = Ask();
        Offers.BeginAutoPopupCatalogPrefetch();
    }

    /// <summary>Decides whether the hero is held until an offer was shown.</summary>
    public IEnumerator Co_CampEntryLimitedPackageStep()
    {
        Sync? early = _early;
        ForgetCandidates();
        try
        {
            if (early is null)
                Begin();
            Sync sync = early ?? Ask();
            double latest = Math.Min(sync.Start + LongestSyncSeconds, game.Clock.RealTime + LongestSeenSeconds);
            while (!sync.Task.IsCompleted && !game.Clock.IsRealOver(latest))
                yield return null;
            if (!sync.Task.IsCompleted)
            {
                Offers.DeferAutoPopupForCurrentArrival(
                    game.Clock.IsRealOver(sync.Start + LongestSyncSeconds)
                        ? "total_budget_exceeded"
                        : "visible_wait_budget_exceeded"
                );
                Outlast(sync.Task).Watch("offers of the camp");
                yield break;
            }
            if (sync.Task.Exception is { } problem)
                LogFailure(problem.GetBaseException());
            if (news.MayOpen)
                _candidates = [.. Offers.CollectAutoPopupCandidates()];
        }
        finally
        {
            if (_candidates.Count == 0)
                hold.Drop();
        }
    }

    public IEnumerator Co_CampEntryLimitedPackageAutoPopupStep()
    {
        try
        {
            yield return Co_ShowFirst(_candidates);
        }
        finally
        {
            ForgetCandidates();
            hold.Drop();
        }
    }

    /// <summary>Offers a package that fits the first summons, right after that lesson.</summary>
    public IEnumerator Co_PostHeroPickUpLimitedPackageAutoPopupStep()
    {
        Begin();
        Task refresh = Offers.RefreshOfferStateForCurrentCampAsync();
        yield return Wait.Ended(refresh, LongestSeenSeconds);
        if (!refresh.IsCompleted)
            Offers.DeferAutoPopupForCurrentArrival("post_hero_pickup_wait_budget_exceeded");
        if (refresh.IsCompletedSuccessfully)
            yield return Co_ShowFirst([
                .. Offers.CollectPostHeroPickUpAutoPopupPackageIds().Select(Candidate.ForPackage),
            ]);
        else
            Outlast(refresh).Watch("offers after the first summons");
    }

    /// <summary>
    /// Looks for an offer after a purchase or a change of equipment, once the player is back in the camp and nothing is
    /// open.
    /// </summary>
    public void QueueReturn()
    {
        if (IsInCamp && _return is not { HasEnded: false })
            _return = game.Run(Co_Return());
    }

    IEnumerator Co_Return()
    {
        CampArrivalFlowManager queue = CampArrivalFlowManager.Instance;
        yield return Wait.Until(() => queue.IsIdle);
        yield return Lull.Co_Await();
        if (IsInCamp && Offers.HasPendingCommerceWork)
            queue.Enqueue(Step.LimitedPackageAutoPopup, Co_OfferMore);
    }

    /// <summary>
    /// The server may take its time, since the hero can walk meanwhile. Only another arrival isn't kept waiting.
    /// </summary>
    IEnumerator Co_OfferMore()
    {
        Task refresh = Offers.RefreshOfferStateForCurrentCampAsync();
        yield return Wait.Until(() => refresh.IsCompleted || hold.IsHeld);
        if (refresh.IsCompletedSuccessfully && Offers.IsProgressionPolicy)
            yield return Co_ShowFirst(Offers.CollectAutoPopupCandidates());
    }

    /// <summary>Shows the first of the server's candidates that can be shown.</summary>
    IEnumerator Co_ShowFirst(IReadOnlyList<Candidate> candidates) =>
        news.Co_Show(new(() => OpenFirst(candidates)) { IsThere = () => candidates.Count > 0 });

    static IEnumerator? OpenFirst(IReadOnlyList<Candidate> candidates)
    {
        Candidate? first = candidates.FirstOrDefault(Offers.CanPresentAutoPopup);
        return first is null ? null : Offers.Co_Open(first);
    }

    void Begin()
    {
        if (!_hasBegun || !Offers.HasCurrentCampArrival)
            Offers.BeginCampArrival();
        _hasBegun = true;
        if (_wasTaught || TutorialManager.Instance.IsRunningSequence)
            BlockByLesson();
    }

    /// <summary>Waits for a late answer only to log its failure.</summary>
    static async Task Outlast(Task late)
    {
        try
        {
            await late;
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            LogFailure(problem);
        }
    }

    static void LogFailure(Exception why) =>
        Log.Warning($"[CampEntry] the offers could not be refreshed: {why.Message}");

    Sync Ask() => new(Offers.RefreshOnCampArrivalAsync(), game.Clock.RealTime);

    /// <param name="Start">The real time when the server was asked.</param>
    sealed record Sync(Task Task, double Start);
}
