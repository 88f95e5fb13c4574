using System.Globalization;
using Engine;
using OutGame.IAP;
using Server;

/// <summary>
/// A player returns to the camp sixty times in a week, over a line that is cut, slow or late. At most one offer may
/// open in each return, none on a day on which he wanted no more, and nothing may hold the hero for long.
/// </summary>
sealed class OfferWeek(OfferCamp camp, Random chance)
{
    const int Returns = 60,
        StepsToBeFree = 2 * Clock.StepsPerSecond,
        StepsToRead = 200;
    const double LongestWaySeconds = 400,
        LongestHoldSeconds = 1.3;

    static readonly IReadOnlyList<string> _subjects =
    [
        "[offers]",
        "[store]",
        "[shop]",
        "[CampEntry]",
        "[summons]",
        "[LimitedPackage]",
    ];

    /// <summary>How many offers were opened on each day.</summary>
    readonly Tally _opened = new();
    int _tooMany,
        _unwanted,
        _doors;
    double _longestHold;

    /// <summary>The last day on which he wanted no more offers.</summary>
    string _refused = "";

    static IEnumerable<CampGuest> Doors =>
        Game.Own<CampGuestList>()
            .Present(DailyResetPolicy.NowUtcMs)
            .Where(static guest => guest.Subject == CampGuest.Kind.Offer);

    /// <summary>The player sees the camp, and can't walk yet.</summary>
    bool IsHeldInSight => camp.Play.Arrival.Hold.IsHeld && !camp.Driver.Find<TransitionCanvasManager>().IsCovered;

    string Today => camp.Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    [Trial(
        "--offer-week",
        "comes home sixty times in a week over a bad line, and checks what is offered and how long the hero is held"
    )]
    public static int Play(int seed = 1, bool closed = false)
    {
        using var camp = new OfferCamp(closed ? StoreMode.Closed : StoreMode.Trial);
        camp.Learn();
        camp.Driver.Log.Warnings.Clear();
        var week = new OfferWeek(camp, new(seed));
        for (int i = 0; i < Returns; i++)
            week.ComeHome();
        List<string> warnings =
        [
            .. camp
                .Driver.Log.Warnings.Where(static one =>
                    _subjects.Any(subject => one.StartsWith(subject, StringComparison.Ordinal))
                )
                .Distinct(),
        ];
        Trials.Tell(
            new
            {
                returns = Returns,
                seed,
                closed,
                opened = week._opened,
                twoInOne = week._tooMany,
                unwanted = week._unwanted,
                mostDoors = week._doors,
                longestHoldSeconds = Math.Round(week._longestHold, 2),
                warnings,
            }
        );
        bool isFine =
            week._tooMany + week._unwanted == 0
            && week._longestHold <= LongestHoldSeconds
            && (closed ? week._opened.Count + week._doors + warnings.Count == 0 : week._opened.Count > 0);
        return isFine ? 0 : 1;
    }

    void ComeHome()
    {
        Prepare();
        camp.Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        (int opened, double held) = Arrive();
        if (opened > 1)
            _tooMany++;
        _longestHold = Math.Max(_longestHold, held);
        _doors = Math.Max(_doors, Doors.Count());
        camp.Clock.Begin += TimeSpan.FromHours(7 * 24.0 / Returns);
    }

    /// <summary>Changes the line, and does things that make the camp offer something.</summary>
    void Prepare()
    {
        SteppedLine line = camp.Driver.Server;
        line.IsCut = chance.Next(6) == 0;
        line.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() * 6 : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.LostAnswers = chance.Next(8) == 0 ? 1 : 0;
        if (chance.Next(3) == 0)
            LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        if (chance.Next(10) == 0)
            LimitedPackageCampService.NotifyStepUpUsageDetailClosed(LimitedPackageCampService.ResolveAccountScopeUid());
        if (chance.Next(2) == 0)
            Fall();
    }

    /// <summary>Plays until he has been free for a while.</summary>
    /// <returns>How many offers have opened, and for how long he was held before the first.</returns>
    (int Opened, double HeldSeconds) Arrive()
    {
        GameDriver driver = camp.Driver;
        int opened = 0;
        double held = 0,
            end = driver.Game.Clock.RealTime + LongestWaySeconds;
        bool wasOpen = false;
        for (int free = 0; free < StepsToBeFree; free = Whereabouts.IsFreeInCamp ? free + 1 : 0)
        {
            driver.Step();
            bool isOpen = camp.Popup.IsOpen;
            if (isOpen && !wasOpen)
            {
                opened++;
                CountOpened();
            }
            // While he reads an offer he isn't waiting for anything.
            if (opened == 0 && IsHeldInSight)
                held += Clock.StepSeconds;
            if (isOpen && chance.Next(StepsToRead) == 0)
                Answer();
            wasOpen = isOpen;
            if (driver.Game.Clock.RealTime > end)
                throw new TimeoutException(
                    $"He doesn't come home: held={camp.Play.Arrival.Hold.IsHeld}, "
                        + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                );
        }
        return (opened, held);
    }

    void CountOpened()
    {
        _opened.Add(Today);
        if (Today == _refused)
            _unwanted++;
    }

    /// <summary>Starts a run and loses it, if satiety and connection allow that.</summary>
    void Fall()
    {
        GameDriver driver = camp.Driver;
        camp.Play.OnStageClear();
        for (
            int step = 0;
            step < 20 * Clock.StepsPerSecond
                && camp.Play is not { CurrentState: GameManager.GameState.InRun, onTransition: false };
            step++
        )
            driver.Step();
        if (camp.Play is not { CurrentState: GameManager.GameState.InRun, ActivePlayer: { } hero })
            return;
        hero.ForceKill();
        driver.Run(6);
        driver.Find<TransitionCanvasManager>().JustHideResultUI();
    }

    void Answer()
    {
        if (camp.Popup.notToday.IsActive && chance.Next(3) == 0)
        {
            camp.Popup.notToday.Press();
            _refused = Today;
        }
        camp.Popup.Close();
    }
}
