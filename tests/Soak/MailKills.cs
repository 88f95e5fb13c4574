/*
 * Plays a chain of sessions for one player after another, on a server and a wall clock that they
 * share. A first session earns the letters, one to three more open the mailbox, claim with the
 * line cut and lose the power, and a last one claims what is still open and waits until everything
 * is told. The device outlives its sessions, so what one leaves behind meets the next. Findings
 * are gathered in one place and decide the exit code.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Nine letters, a cut line, one tap that takes them all, and the power goes before the server has answered. In the end
/// each gift must be on the account once, and no letter may be open.
/// </summary>
static class MailKills
{
    const int Letters = 9;
    /// <summary>
    /// Compared as text with what LetterBag.Gifts gives after the last session, so it must change
    /// together with Letters.
    /// </summary>
    const string AllGifts = "400 20 3 3 3";

    [Trial(
        "--mail-kills",
        "takes nine letters at once without a line, cuts the power before the server has answered, and counts the gifts"
    )]
    public static int Run(int kills = 5)
    {
        const int MostCalls = 24,
            MostSteps = 2 * Clock.StepsPerSecond,
            PatienceSeconds = 120;
        // The seed is fixed, so two runs draw the same numbers. Another draw put in between shifts
        // those after it.
        var (chance, wall, wrong) = (new Random(7), new WallClock(), new Findings());
        using var server = new OwnServer(wall);
        (int players, int waiting, int left) = (0, 0, kills);
        while (left > 0)
        {
            players++;
            var device = new Device(chance, wall, server);
            device.Play("ground", players, driver =>
            {
                device.Enter();
                LetterBag.Earn(driver, server, Letters);
                driver.FinishSaving();
            });
            // A player is killed one to three times in a row, but the kills of all players
            // together make up the number asked for. With 5 kills and draws of 3 and 3, the first
            // player takes 3 and the second 2.
            for (int inARow = chance.Next(1, 4); inARow > 0 && left > 0; inARow--, left--)
                device.Live("ground", players, driver =>
                {
                    device.Enter();
                    PostPopupUI mailbox = Open(driver);
                    driver.Server.IsCut = true;
                    // Set after the mailbox is open, so that the 1 to 23 calls are spent on the
                    // claim and not on the way in.
                    device.Files.CallsLeft = chance.Next(1, MostCalls);
                    driver.Click(mailbox.claimAllButton);
                    int backAfter = chance.Next(MostSteps);
                    // The line comes back at a random step within these two seconds, unless the
                    // power has gone before. Then up to two answers are still lost and the delay
                    // is 0, 0.2 or 0.4 seconds.
                    for (int step = 0; step < MostSteps && device.HasPower; step++)
                    {
                        if (step == backAfter)
                            (driver.Server.IsCut, driver.Server.LostAnswers, driver.Server.DelaySeconds) = (
                                false,
                                chance.Next(3),
                                chance.Next(3) * 0.2
                            );
                        device.Step();
                    }
                    device.Cut();
                });
            device.Play("ground", players, driver =>
            {
                device.Enter();
                // Read before anything new is claimed, so it counts what earlier sessions left in
                // the queue. It is reported but not judged.
                waiting += DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count;
                PostPopupUI mailbox = Open(driver);
                if (mailbox.Inbox.Any(static mail => !mail.claimed))
                    driver.Click(mailbox.claimAllButton);
                // Running out of patience is no finding by itself; the comparison below shows
                // whether something is missing.
                for (
                    int patience = PatienceSeconds * Clock.StepsPerSecond;
                    patience > 0 && !Device.HasToldAll;
                    patience--
                )
                    device.Step();
                device.Step(2 * Clock.StepsPerSecond);
                string gifts = LetterBag.Gifts(driver);
                // Asked anew from the server, while the other count comes from the list in the
                // popup, so a disagreement between the two is found as well.
                int open = driver
                        .Ask(static _ => MailService.GetInboxAsync(forceRefresh: true))
                        .Count(static mail => !mail.claimed),
                    shown = mailbox.Inbox.Count(static mail => !mail.claimed);
                wrong.Expect(
                    (gifts, open, shown) == (AllGifts, 0, 0),
                    $"player {players} has {gifts}, and {open} letters are open, of which he sees {shown}"
                );
            });
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    players,
                    waiting,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;

        PostPopupUI Open(GameDriver driver)
        {
            PostPopupUI mailbox = Popups.Open<PostPopupUI>();
            // Claimed letters must count here too, since the last session may find some of the
            // nine already taken.
            driver.StepUntil(() => mailbox.Inbox.Count == Letters, maxSeconds: 20);
            driver.Run(0.5f);
            return mailbox;
        }
    }
}
