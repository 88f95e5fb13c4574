/*
 * Keeps its own ledger of what the server grants and sells, and holds it against the gems and pass
 * levels that device and server report. Begin brings the purse and the list of passes up to date,
 * then Play opens one pass and presses at random under a planned power cut. Requests go through
 * Books, whose entries reach Note, and Note alone fills the ledger. Compare waits until the device
 * has settled and then reads that ledger, which grows over all lives, as do the count of cleared
 * stages and the shifts of the clock.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player buys points for a pass and takes its rewards over a bad line; the power fails at random moments, and
/// seasons end. Each level must be paid once on each side of the pass, and no unpaid one may seem taken.
/// </summary>
sealed class PassKills(int kills, int presses, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Gems is the balance that Compare starts its sum from. Prepare doesn't set it, so it must
    /// agree with what a new account is given.
    /// </summary>
    const int LongestLifeSeconds = 20,
        Gems = 300,
        Levels = 100,
        PointsForLevel = 2,
        MostStages = 50;
    const string Stages = "stage_clear_main_001",
        Claim = "gamePassClaimAll",
        Purchase = "passAddExp";

    static readonly string[] _refused = [Claim, Purchase, "gamePassGetDetail", "gamePassGetList"];

    /// <summary>What the server has paid, and how much of it again.</summary>
    readonly HashSet<(string Pass, string Side, int Level)> _paid = [];
    /// <summary>
    /// Note fills these from the server's answers, not from what the device shows, so they stay
    /// independent of the side being checked.
    /// </summary>
    int _paidTwice,
        _gems,
        _spent,
        _purchases;
    int _pressed,
        _stages;
    /// <summary>
    /// Begin sets this anew in each life, since the clock may have moved into another season in
    /// between.
    /// </summary>
    string _newest;

    [Trial(
        "--pass-kills",
        "cuts the power while a player buys points for a pass and takes its rewards over a bad line and many "
            + "seasons, and checks that each level is paid once"
    )]
    public static int Run(int kills = 5, int presses = 200, int seed = 1) => new PassKills(kills, presses, seed).Try();

    protected override object Figures =>
        new
        {
            pressed = _pressed,
            passes = _paid.Select(static paid => paid.Pass).Distinct().Count(),
            levelsPaid = _paid.Count,
            purchases = _purchases,
            paidTwice = _paidTwice,
        };

    /// <summary>
    /// Both goals must be met: enough cuts alone don't end the run while too few presses were made.
    /// </summary>
    protected override bool HasDoneEnough => Device.Cuts >= Kills && _pressed >= presses;

    /// <summary>
    /// True in lives 0, 5, 10 and so on, so answers left open by a cut can pile up over several
    /// lives before they are compared.
    /// </summary>
    protected override bool IsCompared => Life % 5 == 0;

    protected override void Prepare(Content content)
    {
        // Only the first rules with points are changed, and First throws if there are none. With 2
        // points for a level, a purchase of 1 to 3 points often completes one.
        PassRules season = content.All<PassRules>().First(static rules => rules.mode == PassMode.Xp);
        season.levels = Levels;
        season.needed = PointsForLevel;
    }

    protected override HttpMessageHandler WayTo(OwnServer server) => new Books(server, Note);

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        // This comes before ClearNextStage, which goes through a developer's call and already runs
        // in life 0.
        if (Life == 0)
            driver.Ask(_ => Server.MarkDeveloper(AuthRuntimeContext.Uid));
        Device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
        // Lives 0, 3, 6 and so on clear a stage until 50 calls have been made.
        if (Life % 3 == 0 && _stages < MostStages)
            ClearNextStage(driver);
        // The first pass of the list is taken as the newest; an empty list would throw here.
        _newest = driver.Ask(static _ => PassService.GetBattlePassListAsync(forceRefresh: true))[0].passId;
    }

    protected override void Play(GameDriver driver)
    {
        // One life in six uses the pass for stages, the others the newest one.
        UsePass(driver, Chance.Next(6) == 0 ? Stages : _newest);
        // In one life out of three the clock jumps by 1 to 19 days after play, so the next life
        // may begin in another season.
        if (Chance.Next(3) == 0)
            Wall.Begin += TimeSpan.FromDays(Chance.Next(1, 20));
    }

    protected override void Compare(GameDriver driver)
    {
        // Answers may still be on their way, and a comparison made too early would report
        // differences that are about to vanish.
        Device.Until(static () => ServerView.KnowsAll);
        Device.Step(600);
        Wrong.Expect(_paidTwice == 0, $"{_paidTwice} levels were paid again");
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        // For example, 300 gems at first, 40 paid as rewards and 6 spent on points must leave 334.
        int there = Device.Balance("StarGem"),
            told = Gems + _gems - _spent;
        Wrong.Expect(there == told, $"{there} gems on the server, and all that it has paid and sold comes to {told}");
        Wrong.Expect(
            (purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there),
            $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on "
                + "the server"
        );
        // Only these two passes are compared level by level; for those of earlier seasons the
        // count of double payments and the sum of gems still hold.
        foreach (string id in (string[])[_newest, Stages])
        {
            PassService.BattlePassDetail pass = driver.Ask(_ =>
                PassService.GetBattlePassDetailAsync(id, forceRefresh: true)
            );
            // The highest paid level stands for all below it, so this compares how far each side
            // has come. A side without any payment gives 0.
            int free = Highest(id, "free"),
                premium = Highest(id, "premium");
            Wrong.Expect(
                (pass.freeClaimedLevel, pass.premiumClaimedLevel) == (free, premium),
                $"{id}: {pass.freeClaimedLevel} and {pass.premiumClaimedLevel} are seen as taken, {free} and "
                    + $"{premium} were paid"
            );
        }
    }

    /// <summary>Clears one more stage, because one of the passes rewards stages.</summary>
    void ClearNextStage(GameDriver driver)
    {
        // The number is sent before it is raised, so the first call sends 0 and the second 1.
        driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(_stages, ct));
        driver.Ask(static _ => CampaignProgressService.RefreshAsync());
        _stages++;
    }

    /// <summary>Buys points and takes rewards until the power fails.</summary>
    void UsePass(GameDriver driver, string meant)
    {
        driver.Find<PopupCanvasManager>().OpenPassUIBattlePass(meant, openPurchaseConfirmBattlePass: false);
        Device.Step(60);
        PassUIBattlePassController pass = driver.Find<PassUIBattlePassController>();
        // The cut is planned only after the screen has been opened and given 60 steps, so that it
        // falls among the presses.
        Device.CutAt(Chance.Next(1, 300));
        Device.Use(LongestLifeSeconds, () =>
        {
            if (Chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, Chance, lost: 6, cut: 8, _refused);
            if (Chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                gifts.Close();
            if (Chance.Next(10) == 0)
                Press(pass);
        });
    }

    /// <summary>
    /// Rewards come first. Points are bought when there is nothing to take, or when taking is
    /// blocked by a busy gate, and only below the top level of a pass that runs on points.
    /// </summary>
    void Press(PassUIBattlePassController screen)
    {
        if (screen.Pass is not { } pass || screen.claimAllButton.IsWaiting)
            return;
        if (PassService.HasClaimablePassReward(pass) && !ClaimUiGate.IsBusy)
        {
            _pressed++;
            screen.claimAllButton.Press().Watch("taking rewards");
        }
        else if (pass.progressionMode == PassMode.Xp && PassService.GetReachedPassLevel(pass) < Levels)
        {
            PurchaseConfirmPopupPassPointController question = Popups.Get<PurchaseConfirmPopupPassPointUI>().Controller;
            // He may also press again for the same points, while it is unknown what became of the last press.
            if (!question.Object.IsOn)
                question.Open(pass, Chance.Next(1, 4));
            // Leaving before the count keeps _pressed to presses that were really made, which
            // matters because HasDoneEnough relies on it.
            if (question.confirmButton.IsWaiting)
                return;
            _pressed++;
            question.confirmButton.Press().Watch("buying points");
        }
    }

    /// <summary>
    /// DefaultIfEmpty supplies a 0 when nothing matches; without it Max would throw for a pass that
    /// has paid nothing yet.
    /// </summary>
    int Highest(string pass, string side) =>
        _paid
            .Where(paid => (paid.Pass, paid.Side) == (pass, side))
            .Select(static paid => paid.Level)
            .DefaultIfEmpty()
            .Max();

    /// <summary>
    /// Counts an answer only if it is ok and not marked idempotent, because a repeated answer to an
    /// old request moves no gems.
    /// </summary>
    void Note(Books.Entry entry)
    {
        if (entry.Function == Claim && entry.Told<PassClaimAllResponse>() is { ok: true, idempotent: false } granted)
        {
            _gems += granted
                .rewards.Where(static reward => reward.itemId == "StarGem")
                .Sum(static reward => reward.count);
            // Add returns false for a level already in the set. If level 7 of the free side is
            // granted in two separate answers, the second adds 1 to _paidTwice.
            _paidTwice += granted.claimedLevels.Count(level => !_paid.Add((granted.passId, level.track, level.level)));
        }
        if (entry.Function == Purchase && entry.Told<PassAddExpResponse>() is { ok: true, idempotent: false })
        {
            // The points asked for are counted as gems, one for one.
            _spent += entry.Asked<PassAddExpRequest>().points;
            _purchases++;
        }
    }
}
