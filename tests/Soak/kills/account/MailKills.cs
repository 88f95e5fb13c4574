/*
 * Lets each player earn his letters in an undisturbed game, then breaks off one to three games in
 * which he claims them all, and counts the gifts in a last game without a cut. TryOne runs these
 * games on one device, so what was saved before a cut is there for the next game. The server
 * serves all players, and _left is shared by Try and TryOne to count the kills down.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player takes nine letters at once without a connection, and the power fails before the server has answered. In the
/// end each gift must be on the account once, and no letter may be left.
/// </summary>
sealed class MailKills(int kills)
{
    /// <summary>
    /// MostCalls is an exclusive bound, so the cut is set to 1 to 23. MostSteps is two seconds of
    /// play, and PatienceSeconds limits the wait in TakeAndCount.
    /// </summary>
    const int MostCalls = 24,
        MostSteps = 2 * Clock.StepsPerSecond,
        PatienceSeconds = 120;

    readonly Random _chance = new(7);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    OwnServer _server;
    /// <summary>
    /// _waiting sums up the requests that were still queued when the last games began. It is
    /// reported and not checked.
    /// </summary>
    int _players,
        _waiting,
        _left;

    [Trial(
        "--mail-kills",
        "takes nine letters at once without a line, cuts the power before the server has answered, and counts the gifts"
    )]
    public static int Run(int kills = 5) => new MailKills(kills).Try();

    int Try()
    {
        using OwnServer server = _server = new(_wall);
        _left = kills;
        while (_left > 0)
            TryOne();
        return _wrong.Tell(
            new
            {
                kills,
                players = _players,
                waiting = _waiting,
            }
        );
    }

    PostPopupUI Open(GameDriver driver)
    {
        PostPopupUI mailbox = Popups.Open<PostPopupUI>();
        // Claiming before all letters have arrived would leave some out, so the inbox must be
        // complete first.
        driver.StepUntil(() => mailbox.Inbox.Count == LetterBag.AllLetters, maxSeconds: 20);
        driver.Run(0.5f);
        return mailbox;
    }

    void TryOne()
    {
        _players++;
        var device = new Device(_chance, _wall, _server);
        device.Play("ground", _players, driver =>
        {
            device.Enter();
            LetterBag.Earn(driver, _server);
            driver.FinishSaving();
        });
        // Several cuts in a row hit the same account, so a claim may be broken off again while it
        // is being repeated. The loop also ends when no kills are left.
        for (int inARow = _chance.Next(1, 4); inARow > 0 && _left > 0; inARow--, _left--)
            device.Live("ground", _players, driver => TakeAndBreakOff(driver, device));
        device.Play("ground", _players, driver => TakeAndCount(driver, device));
    }

    void TakeAndBreakOff(GameDriver driver, Device device)
    {
        device.Enter();
        PostPopupUI mailbox = Open(driver);
        // The line must be cut before the click, so that the claim has to wait on the device.
        driver.Server.IsCut = true;
        device.CutAt(_chance.Next(1, MostCalls));
        driver.Click(mailbox.claimAllButton);
        // The line comes back at a random step within the two seconds, if the power lasts until
        // then, and may still lose up to two answers.
        int backAfter = _chance.Next(MostSteps);
        for (int step = 0; step < MostSteps && device.HasPower; step++)
        {
            if (step == backAfter)
            {
                driver.Server.IsCut = false;
                driver.Server.LostAnswers = _chance.Next(3);
                driver.Server.DelaySeconds = _chance.Next(3) * 0.2;
            }
            device.Step();
        }
        // If the cut that was set above hasn't come by now, the power is taken here, so no game of
        // this kind ends in peace.
        device.Cut();
    }

    void TakeAndCount(GameDriver driver, Device device)
    {
        device.Enter();
        // Read before the mailbox is opened, while the queue is still close to what the last cut
        // has left.
        _waiting += DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count;
        PostPopupUI mailbox = Open(driver);
        // The earlier claims may have gone through already, and then there is nothing to press.
        if (mailbox.Inbox.Any(static mail => !mail.claimed))
            driver.Click(mailbox.claimAllButton);
        for (int patience = PatienceSeconds * Clock.StepsPerSecond; patience > 0 && !ServerView.KnowsAll; patience--)
            device.Step();
        device.Step(2 * Clock.StepsPerSecond);
        string gifts = LetterBag.Gifts(driver);
        int open = driver
                .Ask(static _ => MailService.GetInboxAsync(forceRefresh: true))
                .Count(static mail => !mail.claimed),
            shown = mailbox.Inbox.Count(static mail => !mail.claimed);
        // The count from the server and the one in the open mailbox are compared apart: a letter
        // could be settled there and still be shown here.
        _wrong.Expect(
            (gifts, open, shown) == (LetterBag.AllGifts, 0, 0),
            $"player {_players} has {gifts}, and {open} letters are open, of which he sees {shown}"
        );
    }
}
