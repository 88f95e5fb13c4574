namespace Server;

/// <summary>What waits for the player in the camp.</summary>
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
