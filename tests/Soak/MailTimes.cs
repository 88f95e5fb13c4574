/*
 * Puts a hundred letters straight into the preload cache of a game without a line, then opens the
 * mailbox through ShownGame and measures it. The cache must be filled before the popup opens, for
 * the popup takes its letters from there. Time, bytes at rest and the number of letters together
 * decide the exit code.
 */
using System.Text.Json;
using Engine;
using OutGame.Boot;

/// <summary>
/// What a full mailbox costs: the longest of its first steps, with the picture, and what a second leaves behind once it
/// is open.
/// </summary>
static class MailTimes
{
    const int Letters = 100;

    [Trial(
        "--mail-times",
        "measures how long 100 letters keep the game waiting when they are first opened, and what they leave "
            + "behind while they lie there"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn("somebody");
        driver.Server.IsCut = true;
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        long now = driver.Game.Clock.GetUtcNow().ToUnixTimeSeconds();
        // Letter 0 is made now and lasts one day, letter 99 is 99 seconds older and lasts a
        // hundred days. Numbers 4, 9, 14 and so on are claimed, which leaves 80 open and 20 taken.
        PreloadSessionCache.Instance.MailInbox =
        [
            .. Enumerable
                .Range(0, Letters)
                .Select(letter => new MailService.MailItem
                {
                    id = $"{letter}",
                    subject = "Mail_Tutorial_Rewards",
                    body = $"The {letter}th letter of a very long summer.",
                    createdAt = now - letter,
                    expiresAt = now + (letter + 1) * 86400,
                    claimed = letter % 5 == 4,
                    attachments =
                    [
                        new() { type = "StarGem", amount = 100 },
                        new() { type = "chocolate", amount = 2 },
                        new() { type = "goldenKey", amount = 1 },
                    ],
                }),
        ];
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double open = shown.Run(first: driver.Find<PopupCanvasManager>().OpenPostPopup);
        long atRest = shown.BytesASecond();
        // Counted in the popup itself, so that a mailbox that came up empty can't pass as a fast
        // one.
        int letters = Popups.Get<PostPopupUI>().Inbox.Count;
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    letters,
                    openMilliseconds = open,
                    bytesASecondAtRest = atRest,
                }
            )
        );
        // At rest not a single byte is allowed, and the longest step must stay under 30
        // milliseconds.
        return letters == Letters && open < 30 && atRest == 0 ? 0 : 1;
    }
}
