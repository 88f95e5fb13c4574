/*
 * Simulates visits to the camp with random presses and collects what goes wrong. Try repeats one
 * cycle: Come moves the date on and hands out winnings, Press acts many times, Leave closes what
 * is open, and CompareWithServer checks the purse. The player, the hand that presses and this
 * class draw from one Random, so an added or dropped draw changes all that follows for a seed.
 * Findings gather in one list, which is told at the end.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A player comes on some days of a month, has won more each time, and presses whatever he finds around his camp. On a
/// good line nothing may ever stay open, or cost and bring anything else than he has read. What the server draws for
/// him is left to chance also with the same seed, so each finding names his last presses.
/// </summary>
sealed class CampMonth
{
    const int MostDaysAway = 4,
        StagesADay = 2,
        LastStage = 50;

    /// <summary>
    /// Most is an exclusive bound for the draw in Come: 15 gives 0 to 14.
    /// </summary>
    static readonly (string Currency, int Most)[] _gifts =
    [
        ("StarGem", 900),
        ("StarSeed", 900),
        ("CrystalStone", 15),
        ("PhantasmStone", 60),
        ("Grindstone", 600),
    ];

    readonly int _days,
        _presses,
        _seed;
    readonly Random _chance;
    readonly Findings _wrong = new();
    readonly Curiosity _hand;
    Regular _player;
    int _day = 1;

    CampMonth(int days, int presses, int seed)
    {
        (_days, _presses, _seed, _chance) = (days, presses, seed, new(seed));
        // The player doesn't exist yet, so the hand gets a function that looks him up when it
        // needs him. Try must set him before the first press.
        _hand = new(() => _player.Driver, _chance, _wrong, Describe);
    }

    [Trial(
        "--camp-month",
        "lets a player press anything around the camp on that many days of a month, and reports what must never be"
    )]
    public static int Play(int days = 12, int presses = 200, int seed = 1) => new CampMonth(days, presses, seed).Try();

    int Try()
    {
        using (_player = new(_chance, PlayerType.Warrior, _wrong, Describe))
            for (int visit = 0; visit < _days; visit++)
            {
                try
                {
                    Come();
                    for (int press = 0; press < _presses; press++)
                        Press();
                    Leave();
                    CompareWithServer();
                }
                catch (TimeoutException problem)
                {
                    // A wait that took too long ends only this visit, without the comparison. The
                    // next visit goes on with the same player.
                    _wrong.Add($"{problem.Message} ({Describe()})");
                }
            }
        return _wrong.Tell(
            new
            {
                days = _days,
                presses = _presses,
                seed = _seed,
                lastDay = _day,
                pressed = _hand.Kinds,
            }
        );
    }

    string Describe() => $"--camp-month {_days} {_presses} --seed {_seed} on day {_day}, after {_hand.Newest}";

    void Come()
    {
        // The upper bound is exclusive, so he stays away for one to three days.
        int away = _chance.Next(1, MostDaysAway);
        _day += away;
        // Progress follows the date, not the visits: day 12 gives stage 24, and from day 25 on it
        // stays at 50.
        _player.ClearTo(Math.Min(LastStage, _day * StagesADay));
        foreach ((string currency, int most) in _gifts)
            _player.Give(currency, _chance.Next(most));
        _player.ComeTomorrow(away);
        Watch.Vary(_player.Driver, _chance.Next(1000));
        ReadPurse();
    }

    void Press()
    {
        // The order matters: away from home nothing else is tried. An open popup is left in one of
        // eight presses, and in the free camp one of eight touches something. All other presses go
        // to the hand.
        if (!Whereabouts.IsHome)
            ComeHome();
        else if (UIManager.Instance.CurrentOpenPopup is not null && _chance.Next(8) == 0)
            Leave();
        else if (Whereabouts.IsFreeInCamp && _chance.Next(8) == 0)
            Touch();
        else
            _hand.Press();
    }

    /// <summary>Talks to somebody in the camp, or uses something there.</summary>
    void Touch()
    {
        var things = new List<Component>();
        _player.Game.CurrentRoom.Object.GetAllInChildren(things);
        IInteractable[] all = [.. things.OfType<IInteractable>()];
        if (all.Length > 0)
            all[_chance.Next(all.Length)].Interact(_player.Game.ActivePlayer);
        _player.Wait(1);
    }

    void Leave()
    {
        _hand.Leave();
        // Being away from home also ends the wait, since a press may have sent him off. The next
        // Press then brings him back.
        _player.Until(
            () =>
            {
                // Somebody may have something to say.
                if (_chance.Next(100) == 0)
                    _player.Driver.Tap(new(CanvasFit.Width / 2, CanvasFit.Height / 2));
                return Whereabouts.IsFreeInCamp || !Whereabouts.IsHome;
            },
            "the camp behind all that was open"
        );
    }

    /// <summary>He has set out for somewhere, looks around there, and gives up.</summary>
    void ComeHome()
    {
        _player.Wait(3);
        if (MoonFestivalPlayController.IsRunning)
            _player.Restart();
        _player.Until(
            () =>
            {
                // The else belongs to the inner if: an open popup is left first, and only a later
                // draw without one gives up the run.
                if (_chance.Next(100) == 0 && Whereabouts.IsInRun)
                    if (UIManager.Instance.CurrentOpenPopup is not null)
                        _hand.Leave();
                    else
                        _player.Game.GiveUpFromSettingsToKarmaShop();
                Results.Read(_player.Driver);
                return Whereabouts.IsHome;
            },
            $"the way home after {_hand.Newest}"
        );
    }

    void CompareWithServer()
    {
        _player.Wait(3);
        // Must be taken before ReadPurse, or the server's numbers would be compared with
        // themselves. Both calls of Owned have to name the same items, as a missing key throws.
        Dictionary<ItemIDType, int> here = PurseRules.Owned(ItemManager.Instance);
        ReadPurse();
        foreach ((ItemIDType item, int count) in PurseRules.Owned(ItemManager.Instance))
            _wrong.Expect(
                here[item] == count,
                $"Not so: the purse is the server's. He has {here[item]} {item}, and {count} there ({Describe()})"
            );
    }

    void ReadPurse() =>
        _player.Driver.Ask(async _ =>
        {
            await _player.Driver.Find<UserCurrencyManager>().InitializeCurrency();
            await _player.Driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true);
        });
}
