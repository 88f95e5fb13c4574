using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Nine letters, a cut line, one tap that takes them all, and the power goes before the server has answered. In the end each gift
/// must be on the account once, and no letter may be open.
/// </summary>
static class MailKills
{
    const int Letters = 9;
    const string AllGifts = "400 20 3 3 3";

    [Trial("--mail-kills", "takes nine letters at once without a line, cuts the power before the server has answered, and counts the gifts")]
    public static int Run(int kills = 250)
    {
        const int MostCalls = 24, MostSteps = 2 * Clock.StepsPerSecond, PatienceSeconds = 120;
        var (chance, wall) = (new Random(7), new RestedClock());
        var server = new OwnServer(wall);
        (int players, int waiting, int wrong, int left) = (0, 0, 0, kills);
        while (left > 0)
        {
            players++;
            var files = new ForgetfulFiles();
            Play(files, driver =>
            {
                LetterBag.Earn(driver, server, Letters);
                driver.FinishSaving();
            });
            for (int inARow = chance.Next(1, 4); inARow > 0 && left > 0; inARow--, left--)
            {
                Play(files, driver =>
                {
                    PostPopupUI mailbox = Open(driver);
                    driver.Server.IsCut = true;
                    files.CallsLeft = chance.Next(1, MostCalls);
                    driver.Click(mailbox.claimAllButton);
                    int backAfter = chance.Next(MostSteps);
                    for (int step = 0; step < MostSteps && files.CallsLeft > 0; step++)
                    {
                        if (step == backAfter) (driver.Server.IsCut, driver.Server.LostAnswers, driver.Server.DelaySeconds) = (false, chance.Next(3), chance.Next(3) * 0.2);
                        Step(driver);
                    }
                    files.CallsLeft = 0;
                });
                files.Restart(chance);
            }
            Play(files, driver =>
            {
                waiting += DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count;
                PostPopupUI mailbox = Open(driver);
                if (mailbox.Inbox.Any(static mail => !mail.claimed)) driver.Click(mailbox.claimAllButton);
                for (int patience = PatienceSeconds * Clock.StepsPerSecond; patience > 0 && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count > 0; patience--) Step(driver);
                for (int step = 0; step < 2 * Clock.StepsPerSecond; step++) Step(driver);
                string gifts = LetterBag.Gifts(driver);
                int open = driver.Ask(static _ => MailService.GetInboxAsync(forceRefresh: true)).Count(static mail => !mail.claimed), shown = mailbox.Inbox.Count(static mail => !mail.claimed);
                if ((gifts, open, shown) == (AllGifts, 0, 0)) return;
                wrong++;
                Console.Error.WriteLine($"player {players} has {gifts}, and {open} letters are open, of which he sees {shown}");
            });
        }
        server.Dispose();
        Console.WriteLine(JsonSerializer.Serialize(new { kills, players, waiting, wrong }));
        return wrong == 0 ? 0 : 1;

        void Play(ForgetfulFiles files, Action<GameDriver> play)
        {
            GameDriver driver = GameDriver.Start("ground", seed: players, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                play(driver);
            }
            finally
            {
                driver.Log.Errors.Clear();
                try { driver.Dispose(); }
                // Of a disk without power.
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
            }
        }

        PostPopupUI Open(GameDriver driver)
        {
            PostPopupUI mailbox = Popups.Open<PostPopupUI>();
            driver.StepUntil(() => mailbox.Inbox.Count == Letters, maxSeconds: 20);
            driver.Run(0.5f);
            return mailbox;
        }

        void Step(GameDriver driver)
        {
            driver.Step();
            wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
        }
    }
}
