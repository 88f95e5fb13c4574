/*
 * Plays one account after another through days of gift calendars until enough power cuts and
 * enough claims have happened. Each day begins with an empty _today, may have a troubled or broken
 * claim, and ends with TakeWhatIsLeft on a good line and with Check. The server is wrapped in
 * Books, which hands its entries to Note; that is where _today, _gems and the count of double
 * payments come from. So the expected balance rests on what the server answered and not on what
 * the device believes.
 */
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Players take their daily gifts for sixty days each over a bad line, and now and then the power fails. At the end of
/// each day one gift of each season must have been paid, and the purse must show what the server counts.
/// </summary>
sealed class GiftKills(int kills, int claims, int seed)
{
    /// <summary>
    /// Gems is what an account owns before its first gift, and Check adds the noted gifts to it.
    /// Days is an upper limit: the last player stops as soon as kills and claims are reached.
    /// </summary>
    const int Days = 60,
        Gems = 300;

    /// <summary>How often a player takes gifts on a day, on average.</summary>
    const double ClaimsADay = 1.2;
    /// <summary>
    /// Names the function whose requests Trouble disturbs and whose entries Note reads.
    /// </summary>
    const string Claim = "dailyClaimReward";

    /// <summary>
    /// The device draws from this generator too, so another draw anywhere shifts all later choices
    /// of the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    readonly WallClock _wall = new();
    int _pressed,
        _players,
        _killed,
        _paid,
        _paidTwice;

    /// <summary>The gifts that the server has paid today, by season, and all gems that this player got.</summary>
    readonly HashSet<string> _today = [];
    /// <summary>
    /// Belongs to the current player and is set back in TryOne, unlike the counters above, which
    /// run through all players.
    /// </summary>
    int _gems;
    OwnServer _server;
    double _killsADay;

    [Trial(
        "--gift-kills",
        "lets players take a gift a day over a bad line, cuts the power, and checks that each is paid once "
            + "and none is lost"
    )]
    public static int Run(int kills = 5, int claims = 200, int seed = 1) => new GiftKills(kills, claims, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        using OwnServer server = _server = new(_wall, content);
        // Spreads the kills over the days that the claims are likely to take. With 5 kills and 200
        // claims it is 5 / 200 * 1.2 = 0.03, about one cut in 33 days. Math.Max keeps zero claims
        // from dividing by zero.
        _killsADay = (double)kills / Math.Max(1, claims) * ClaimsADay;
        while (_killed < kills || _pressed < claims)
            TryOne();
        _wrong.Expect(_paidTwice == 0, $"{_paidTwice} gifts were paid again");
        return _wrong.Tell(
            new
            {
                killed = _killed,
                pressed = _pressed,
                players = _players,
                paid = _paid,
                paidTwice = _paidTwice,
            }
        );
    }

    void TryOne()
    {
        _players++;
        _gems = 0;
        var device = new Device(_chance, _wall, new Books(_server, Note));
        // The variable changes after each power cut, since TakeAndBreakOff begins a new game on
        // the same device.
        GameDriver driver = Begin(device);
        try
        {
            for (int day = 0; day < Days && (_killed < kills || _pressed < claims); day++)
            {
                // Must be emptied before anything is taken, as Note reads a season that is already
                // in it as paid twice on one day.
                _today.Clear();
                // While kills are still due, a day brings a cut with the chance _killsADay. Of the
                // other days, two in three have a claim over the bad line, and the rest go
                // straight to the calm one.
                if (_killed < kills && _chance.NextDouble() < _killsADay)
                    driver = TakeAndBreakOff(device, driver);
                else if (_chance.Next(3) > 0)
                    Take(device, driver, isCalm: false);
                TakeWhatIsLeft(device, driver);
                Check(device, driver, $"player {_players}, day {day + 1}");
                _wall.Begin += TimeSpan.FromHours(24);
            }
        }
        finally
        {
            device.End();
        }
    }

    /// <returns>The next game on that device.</returns>
    GameDriver TakeAndBreakOff(Device device, GameDriver driver)
    {
        device.CutAt(_chance.Next(1, 12));
        try
        {
            Take(device, driver, isCalm: false);
        }
        catch (IOException) { } // The power is gone.
        // Reached whether the power failed during the claim or the claim ended first, so each call
        // counts as one kill.
        device.BreakOff();
        _killed++;
        return Begin(device);
    }

    /// <summary>
    /// Takes the gifts that are left on a good line. One that was refused can be taken again after a while.
    /// </summary>
    void TakeWhatIsLeft(Device device, GameDriver driver)
    {
        const int Tries = 3,
            SecondsBetween = 11;
        Take(device, driver, isCalm: true);
        // The first Take is try number one, so at most two more follow. The count comes from
        // _today, that is from the server's payments, and not from what the calendar shows.
        for (int tries = 1; tries < Tries && _today.Count < Seasons(driver); tries++)
        {
            device.Step(SecondsBetween * Clock.StepsPerSecond);
            Take(device, driver, isCalm: true);
        }
    }

    static int Seasons(GameDriver driver) => driver.Ask(BackendClients.Daily.GetOverviewAsync).seasons.Count;

    GameDriver Begin(Device device)
    {
        GameDriver driver = device.Begin("ground", _players);
        device.Enter();
        device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
        return driver;
    }

    /// <summary>Takes the gifts of both calendars.</summary>
    void Take(Device device, GameDriver driver, bool isCalm)
    {
        foreach (string season in (string[])[DailyAttendanceSeasonIds.Normal, DailyAttendanceSeasonIds.DudiWelcome])
            TakeFrom(season, device, driver, isCalm);
        if (isCalm)
            device.Until(static () => ServerView.KnowsAll);
    }

    void TakeFrom(string season, Device device, GameDriver driver, bool isCalm)
    {
        DailyGiftPopup board = Popups.Get<DailyGiftPopup>();
        // Clears the trouble that an earlier claim has left on the line, before new trouble may be
        // set.
        BadLine.Calm(driver.Server);
        if (!isCalm)
            Trouble(driver.Server);
        device.Finish(board.Controller.OpenForReview(season));
        device.Step(10);
        if (!board.IsOpen)
            return;
        bool isQuick = _chance.Next(2) == 0;
        // Counts a claim only when today's gift can be pressed. The taps below happen anyway, so a
        // gift that was already taken is tapped again as well.
        if (board.today.isPressable)
            _pressed++;
        // One or two taps: the second must not bring a second gift. The slot is the first one not
        // yet claimed: after three claimed days the index is 3, the fourth slot.
        for (int taps = _chance.Next(1, 3); taps > 0; taps--)
            if (isQuick)
                board.Controller.OnSkipButtonClicked();
            else
                board.Controller.OnSlotClicked(board.daySlots.TakeWhile(static day => day.IsClaimed()).Count());
        if (isCalm)
            device.Until(() => ServerView.KnowsAll && !board.IsInMotion);
        else
            device.Step(_chance.Next(1, 3 * Clock.StepsPerSecond));
        if (board.IsOpen)
            board.Close();
        device.Step(30);
        if (Popups.Get<RewardPopup>() is { IsOpen: true } reward)
            reward.Close();
        device.Step(30);
    }

    void Check(Device device, GameDriver driver, string when)
    {
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        device.Step(60);
        int there = device.Balance("StarGem");
        // Gives the device up to 600 steps to catch up with the server. If it doesn't, the
        // expectation below reports the difference.
        for (int steps = 0; steps < 600 && purse.StarGem != there; steps++)
            device.Step();
        int seasons = Seasons(driver);
        _wrong.Expect(_today.Count == seasons, $"{when}: {_today.Count} gifts of {seasons}");
        // Three numbers must agree with 300 plus the noted gifts: the server's balance, the
        // device's own and the one that is displayed.
        _wrong.Expect(
            (there, purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (Gems + _gems, there, there),
            $"{when}: {there} gems on the server, {purse.StarGem} on the device, {Gems + _gems} paid"
        );
    }

    /// <summary>Disturbs only the claims, so that the calendars still open at once.</summary>
    void Trouble(SteppedLine line)
    {
        line.Troubled = [Claim];
        line.IsDouble = _chance.Next(3) == 0;
        // Gives 0, 0.8, 1.6 or 2.4 seconds.
        line.DelaySeconds = _chance.Next(4) * 0.8;
        line.LostAnswers = _chance.Next(4) == 0 ? 1 : 0;
        line.LostRequests = _chance.Next(8) == 0 ? 1 : 0;
        line.IsRefusing = _chance.Next(8) == 0;
    }

    void Note(Books.Entry entry)
    {
        // An idempotent answer repeats an earlier payment and brings no new gems, so it is left
        // out, as is a refusal.
        if (entry.Function != Claim || entry.Told<DailyClaimResponse>() is not { ok: true, idempotent: false } granted)
            return;
        _paid++;
        // Add returns false when the season was already paid today. The gems are still added
        // below, so a double payment shows up here and not also as a wrong balance.
        if (!_today.Add(granted.seasonId))
            _paidTwice++;
        _gems += granted.rewards.Where(static reward => reward.itemId == "StarGem").Sum(static reward => reward.count);
    }
}
