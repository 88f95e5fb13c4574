/*
 * Replaces the offers, daily gifts and notices of the camp with answers that are random, late or
 * fail. The caller switches the mischief on with Begin and off with End, and calls Step between
 * the steps of the game. MayFail throws from event handlers and from most of the replaced calls,
 * while Step queues arrivals, opens popups or covers the screen. One source of chance and one
 * counter serve all of this, and IsOnPurpose tells these failures from real ones.
 */
using System.Collections;
using Engine;
using OutGame.IAP;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

/// <summary>
/// Stands in for all that an arrival in the camp asks: now and then it fails, is late or comes at the wrong moment.
/// </summary>
sealed class Trouble : ICampOffers, IDailyGifts, INoticeBoard
{
    /// <summary>
    /// Stands in each exception thrown here and is what IsOnPurpose looks for, so a real error
    /// mustn't contain it.
    /// </summary>
    const string Mark = "on purpose";

    readonly GameDriver _driver;
    readonly Random _chance;
    /// <summary>
    /// Governs failures and new disturbances. Delays and random answers go on when it is off.
    /// </summary>
    bool _isOn;
    /// <summary>
    /// The real time at which the cover laid by Step is to be lifted; 0 when there is none.
    /// </summary>
    double _coverEnds;

    public Trouble(GameDriver driver, Random chance)
    {
        _driver = driver;
        _chance = chance;
        Engine.Game game = driver.Game;
        game.Add<ICampOffers>(this);
        game.Add<IDailyGifts>(this);
        game.Add<INoticeBoard>(this);
        EventManager events = driver.Find<EventManager>();
        // The exception is thrown inside the event, so the game must cope with a listener that
        // fails.
        events.OnRoomEnter += _ => MayFail();
        events.OnRoomStart += _ => MayFail();
        events.OnPlayerSpawned += _ => MayFail();
    }

    public int Made { get; private set; }

    public static bool IsOnPurpose(string error) => error.Contains(Mark, StringComparison.Ordinal);

    public void Begin() => _isOn = true;

    public void End() => _isOn = false;

    /// <summary>Disturbs the game now and then, called between its steps.</summary>
    public void Step()
    {
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        // Stands before the look at _isOn, so that a cover laid shortly before End is still
        // lifted.
        if (_coverEnds > 0 && _driver.Game.Clock.IsRealOver(_coverEnds))
        {
            _coverEnds = 0;
            if (covers.IsCovered)
                covers.Uncover(TransitionType.Fade);
        }
        // Goes on for one roll in 400.
        if (!_isOn || _chance.Next(400) > 0)
            return;
        // Counted before the choice, so a cover that is left out below counts as well.
        Made++;
        switch (_chance.Next(4))
        {
            case 0:
                CampArrivalFlowManager.Step[] steps = Enum.GetValues<CampArrivalFlowManager.Step>();
                // The method itself is handed over, so its first chance to fail comes when the
                // game runs the routine.
                _driver.Find<CampArrivalFlowManager>().Enqueue(steps[_chance.Next(steps.Length)], Co_Late);
                break;
            case 1:
                _driver.Find<PopupCanvasManager>().OpenRewardPopup([new(ItemIDType.StarGem, 1)]);
                break;
            case 2:
                Popups.Get<GiveUpPopup>().Open(null, null);
                break;
            default:
                // Something else covers the screen, as a lost connection does.
                if (_coverEnds > 0 || covers.IsCovered)
                    break;
                covers.Cover(TransitionType.Fade);
                _coverEnds = _driver.Game.Clock.RealTime + _chance.NextDouble() * 2;
                break;
        }
    }

    public void MayFail()
    {
        // Fails one time in six while the mischief is on.
        if (!_isOn || _chance.Next(6) > 0)
            return;
        Made++;
        throw new InvalidOperationException(Mark);
    }

    /// <summary>
    /// May fail at its start, or after up to two seconds. Neither happens at the call, but as the
    /// routine is advanced.
    /// </summary>
    IEnumerator Co_Late()
    {
        MayFail();
        yield return Wait.RealSeconds((float)_chance.NextDouble() * 2);
        MayFail();
    }

    async Task LateAsync()
    {
        MayFail();
        // Waits up to three seconds on the clock of the game, not that of the machine. Both
        // failures end up in the task, so whoever awaits it sees them.
        await Task.Delay(TimeSpan.FromSeconds(_chance.NextDouble() * 3), _driver.Game.Clock);
        MayFail();
    }

    public bool HasCurrentCampArrival { get; private set; }
    /// <summary>
    /// Rolled anew at each reading, so two readings in a row may differ.
    /// </summary>
    public bool HasPendingCommerceWork => _chance.Next(2) == 0;
    public bool IsProgressionPolicy => true;

    public void BeginCampArrival() => HasCurrentCampArrival = true;

    public Task RefreshOnCampArrivalAsync() => LateAsync();

    public Task RefreshOfferStateForCurrentCampAsync() => LateAsync();

    public void BeginAutoPopupCatalogPrefetch() => MayFail();

    public void NotifyCommerceStateChanged() { }

    public void DeferAutoPopupForCurrentArrival(string reason) { }

    public IReadOnlyList<Candidate> CollectAutoPopupCandidates()
    {
        MayFail();
        // Half the time there is nothing to offer, otherwise a bundle and a package.
        return _chance.Next(2) == 0
            ? []
            :
            [
                Candidate.ForBundle("steps", LimitedPackageCampService.AutoPopupPresentation.StepUpBundle, [new()]),
                Candidate.ForPackage("one"),
            ];
    }

    public IReadOnlyList<string> CollectPostHeroPickUpAutoPopupPackageIds() => [];

    public bool CanPresentAutoPopup(Candidate candidate) => _chance.Next(3) > 0;

    public void PrepareAutoPopupOpen(string packageId) => MayFail();

    public IEnumerator Co_OpenPackageAndWaitUntilClosed(string packageId) => Co_Late();

    public IEnumerator Co_OpenStepUpBundleAndWaitUntilClosed(IReadOnlyList<PackageEntry> entries, string bundleKey) =>
        Co_Late();

    public void ClosePopup() { }

    bool IDailyGifts.IsOpen => false;
    public bool IsWelcomeOpen => false;

    public void OpenFromPreloadedStatus(DailyService.DailyGiftStatus status) => MayFail();

    public async Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback)
    {
        // The wait comes first, so the answer may arrive when the game has already moved on.
        await LateAsync();
        return _chance.Next(2) == 0;
    }

    public void Close() { }

    public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed() => Co_Late();

    public IEnumerator Co_ShowNoticesAndWaitUntilClosed() => Co_Late();
}
