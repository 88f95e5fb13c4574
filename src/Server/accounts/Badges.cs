namespace Server;

/// <summary>Tells the game which buttons of the camp need a badge.</summary>
static class Badges
{
    [Function("startupGetBadgeSummary")]
    static StartupBadgeSummaryResponse Summary(Account account, StartupBadgeSummaryRequest asked) =>
        new()
        {
            ok = true,
            mailHasClaimable = Mailbox.Open(account).Box.HasNews(account),
            generatedAt = account.NowMs,
        };
}
