using Engine;

/// <summary>
/// A player changes his name again and again over a bad line, and the power fails at random moments. The first name is
/// free, and each further one must have been paid once.
/// </summary>
sealed class NameKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Gems = 10_000_000,
        LongestLifeSeconds = 30;

    Economy _economy;
    int _wishes,
        _confirmed,
        _stepsLeft;

    [Trial(
        "--name-kills",
        "cuts the power while a player changes his name over a bad line, and checks that each change was paid once"
    )]
    public static int Run(int kills = 5, int seed = 1) => new NameKills(kills, seed).Try();

    protected override object Figures => new { wishes = _wishes, confirmed = _confirmed };

    protected override void Prepare(Content content)
    {
        _economy = content.Get<Economy>(Economy.ResourceName);
        _economy.newAccount["StarGem"] = Gems;
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    protected override void Play(GameDriver driver)
    {
        BadLine.Lose(driver.Server, Chance, "profileUpdateDisplayName", "profileGetMine");
        _stepsLeft = Chance.Next(60, LongestLifeSeconds * Clock.StepsPerSecond);
        while (_stepsLeft > 0)
        {
            // He tries the same name until it is his.
            string name = $"name_{++_wishes}";
            do Ask(name);
            while (_stepsLeft > 0 && UserProfileService.Instance.Current?.displayName != name);
        }
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        ProfileMineDto mine = driver.Ask(ct => UserProfileService.Instance.GetMineAsync(true, ct));
        int paid = Gems - Device.Balance("StarGem");
        Wrong.Expect(
            paid == (mine.displayNameChangeCount - 1) * _economy.displayNamePrice,
            $"{mine.displayNameChangeCount} names have cost {paid}"
        );
        Wrong.Expect(
            mine.displayNameChangeCount <= _wishes,
            $"{_wishes} names were wanted and {mine.displayNameChangeCount} given"
        );
        Wrong.Expect(mine.displayNameChangeCount > Kills / 4, $"only {mine.displayNameChangeCount} names were given");
        int shown = driver.Find<UserCurrencyManager>().StarGem;
        Wrong.Expect(shown == Gems - paid, $"his purse shows {shown} gems in place of {Gems - paid}");
    }

    void Ask(string name)
    {
        NameEditSubPopup popup = Popups.Get<NameEditSubPopup>();
        // A popup can't be opened again while it is still closing.
        WaitWhile(() => popup is { IsOpen: false, IsActive: true });
        popup.Open();
        WaitWhile(() => popup.canvasGroup.isLocked);
        popup.nicknameInput.Written = name;
        if (_stepsLeft > 0)
            popup.confirmButton.Press();
        WaitWhile(() => popup is { IsOpen: true, confirmButton.isPressable: false });
        NameEditConfirmPopup question = Popups.Get<NameEditConfirmPopup>();
        if (question.IsOpen && _stepsLeft > 0)
        {
            _confirmed++;
            question.confirmButton.Press().Watch("paying for a name");
            WaitWhile(() => question.IsOpen);
        }
        // Sometimes he goes on at once, sometimes he waits a moment.
        for (int rest = Chance.Next(60); rest > 0 && _stepsLeft > 0; rest--, _stepsLeft--)
            Device.Step();
    }

    /// <summary>Plays on while the condition is true, but no longer than he has power.</summary>
    void WaitWhile(Func<bool> lasts)
    {
        Device.Step();
        while (lasts() && --_stepsLeft > 0)
            Device.Step();
    }
}
