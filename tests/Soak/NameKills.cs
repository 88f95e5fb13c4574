/*
 * Plays kills + 1 lives of one device against one server, and cuts the power at the end of all but
 * the last, which compares the books. For a life that is cut, TryOne draws a number of steps, and
 * Ask and Wait use them up, so the power can go in the middle of a change. The counters outlive
 * the lives, so that the names given can be held against the wishes. The line is troubled after
 * the balance has been fetched, and not in the last life.
 */
using Engine;
using Server;

/// <summary>
/// Somebody gives himself one name after the other over a bad line, and the power goes at random moments. The first
/// name is free, and in the end each other one must have cost him once.
/// </summary>
sealed class NameKills(int kills, int seed)
{
    const int Gems = 10_000_000,
        LongestLifeSeconds = 30;

    readonly Findings _wrong = new();
    readonly Random _chance = new(seed);
    Economy _economy;
    Device _device;
    int _wishes,
        _confirmed,
        _cut;

    [Trial(
        "--name-kills",
        "cuts the power while somebody changes his name over a bad line, and looks whether each change was paid once"
    )]
    public static int Run(int kills = 5, int seed = 1) => new NameKills(kills, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        _economy = content.Get<Economy>(Economy.ResourceName);
        // Set before the server is made from this content, because Compare takes Gems as what the
        // account began with.
        _economy.newAccount["StarGem"] = Gems;
        var wall = new WallClock();
        using var server = new OwnServer(wall, content);
        _device = new Device(_chance, wall, server);
        for (int life = 0; life <= kills; life++)
            TryOne(life);
        Trials.Tell(
            new
            {
                kills,
                cut = _cut,
                wishes = _wishes,
                confirmed = _confirmed,
                wrong = _wrong.Count,
            }
        );
        // With 5 kills at least 5 / 2 = 2 lives must have come to their cut.
        return _wrong.Count == 0 && _cut >= kills / 2 ? 0 : 1;
    }

    void TryOne(int life)
    {
        _device.Live("ground", life + 1, driver =>
        {
            _device.Enter();
            driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
            if (life == kills)
            {
                Compare(driver);
                return;
            }
            Trouble(driver.Server, _chance);
            int left = _chance.Next(60, LongestLifeSeconds * Clock.StepsPerSecond);
            while (left > 0)
            {
                // He tries the same name until it is his.
                string name = $"name_{++_wishes}";
                // A name that the cut leaves open isn't tried again in the next life, since
                // _wishes goes on counting.
                do Ask(name, ref left);
                while (left > 0 && UserProfileService.Instance.Current?.displayName != name);
            }
            _cut++;
            _device.Cut();
        });

        void Ask(string name, ref int left)
        {
            NameEditSubPopup popup = Popups.Get<NameEditSubPopup>();
            // One that still closes can't be opened again.
            Wait(() => popup is { IsOpen: false, IsActive: true }, ref left);
            popup.Open();
            Wait(() => popup.canvasGroup.isLocked, ref left);
            popup.nicknameInput.Written = name;
            if (left > 0)
                popup.confirmButton.Press();
            Wait(() => popup is { IsOpen: true, confirmButton.isPressable: false }, ref left);
            NameEditConfirmPopup question = Popups.Get<NameEditConfirmPopup>();
            if (question.IsOpen && left > 0)
            {
                _confirmed++;
                question.confirmButton.Press().Watch("paying for a name");
                Wait(() => question.IsOpen, ref left);
            }
            // Some go on at once, some look at it first.
            for (int rest = _chance.Next(60); rest > 0 && left > 0; rest--, left--)
                _device.Step();
        }

        // The first step is free, each further one takes one off left. It ends at 0, or at -1 if
        // it came in as 0, so callers test left > 0 before they press.
        void Wait(Func<bool> lasts, ref int left)
        {
            _device.Step();
            while (lasts() && --left > 0)
                _device.Step();
        }
    }

    void Compare(GameDriver driver)
    {
        ProfileMineDto mine = driver.Ask(ct => UserProfileService.Instance.GetMineAsync(true, ct));
        int paid = Gems - _device.Balance("StarGem");
        // Four names must have cost three prices, so a retry that was paid twice shows here.
        _wrong.Expect(
            paid == (mine.displayNameChangeCount - 1) * _economy.displayNamePrice,
            $"{mine.displayNameChangeCount} names have cost {paid}"
        );
        // A wish may count once at most, however often its request was sent.
        _wrong.Expect(
            mine.displayNameChangeCount <= _wishes,
            $"{_wishes} names were wanted and {mine.displayNameChangeCount} given"
        );
        // With 5 kills that means two names or more, as 5 / 4 is 1.
        _wrong.Expect(mine.displayNameChangeCount > kills / 4, $"only {mine.displayNameChangeCount} names were given");
        _wrong.Expect(driver.Find<UserCurrencyManager>().StarGem == Gems - paid, "his purse shows something else");
    }

    static void Trouble(SteppedLine line, Random chance)
    {
        line.Troubled = ["profileUpdateDisplayName", "profileGetMine"];
        // One life in three on the average. The delay below is 0, 0.3 or 0.6 seconds.
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.3;
        line.LostAnswers = chance.Next(3);
        line.LostRequests = chance.Next(6) == 0 ? 1 : 0;
    }
}
