/*
 * Checks which notices a game is told and which ones the public news page shows. Games ask for the
 * list through an account, while ReadPage fetches the HTML page as a browser would. The days come
 * from the content, which a test changes before it starts the server, and from the account's
 * clock, which it moves on afterwards.
 */
using Microsoft.AspNetCore.TestHost;
using Server;
using Xunit;

public sealed class NoticesTests
{
    [Fact]
    public async Task Games_hear_what_is_new_today_and_browsers_read_all_of_it()
    {
        await using OneAccount account = await OneAccount.Start();
        NoticeListResponse told = await account.Ask<NoticeListResponse>("noticeListActive");
        Assert.Equal(
            (true, "welcome-to-camp five-quests"),
            (told.ok, string.Join(' ', told.notices.Select(static notice => notice.noticeId)))
        );
        // The patterns on the two keys fail on null and on an empty text as well, so each notice
        // must bring texts that open with a brace.
        Assert.All(told.notices, notice =>
            Assert.True(
                notice.startAtMs > 0
                    && notice.endAtMs > account.Clock.GetUtcNow().ToUnixTimeMilliseconds()
                    && notice is { autoCloseDuration: 8, titleKey: ['{', ..], contentKey: ['{', ..] }
            )
        );
        Assert.Contains("<h2>Welcome to the camp</h2>", await ReadPage(account));
    }

    [Fact]
    public async Task The_page_keeps_what_is_over_and_hides_what_is_still_to_come()
    {
        Content content = SteadyContent.Read();
        // The clock starts on 2026-01-01: the first notice is already over and the second begins a
        // day later. The page must show the one that is over both times, and the other only after
        // the day has passed.
        content.Get<Notice>("welcome-to-camp").to = "2025-12-24";
        content.Get<Notice>("five-quests").from = "2026-01-02";
        await using OneAccount account = await OneAccount.Start(content: content);
        Assert.Equal((true, false), await Read());
        account.WaitDays(1);
        Assert.Equal((true, true), await Read());

        async Task<(bool, bool)> Read()
        {
            string page = await ReadPage(account);
            return (page.Contains("Welcome to the camp"), page.Contains("Five quests a day"));
        }
    }

    /// <summary>
    /// Both ends belong to the span: of the four days around it, the 24th and the 25th count.
    /// </summary>
    [Fact]
    public void A_notice_is_told_from_its_first_day_to_its_last()
    {
        var feast = new Notice
        {
            title = [],
            text = [],
            from = "2026-12-24",
            to = "2026-12-25",
        };
        Assert.Equal(
            [false, true, true, false],
            new[] { "2026-12-23", "2026-12-24", "2026-12-25", "2026-12-26" }.Select(feast.IsToldOn)
        );
    }

    [Fact]
    public async Task Nobody_is_welcomed_who_is_here_for_weeks()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        // Expected on day 0, day 7 and day 14: the welcome goes first, then the other one.
        string[] told = ["welcome-to-camp five-quests", "five-quests", ""];
        foreach (string expected in told)
        {
            NoticeListResponse news = await account.Ask<NoticeListResponse>("noticeListActive");
            Assert.Equal(expected, string.Join(' ', news.notices.Select(static notice => notice.noticeId)));
            account.WaitDays(7);
        }
    }

    /// <summary>
    /// Uses the in-memory client of the test host without signing in. English is asked for because
    /// the tests look for English titles, and a failing status throws instead of returning a page.
    /// </summary>
    static Task<string> ReadPage(OneAccount account) =>
        account.Server.Host.GetTestClient().GetStringAsync("/news?language=en", TestContext.Current.CancellationToken);
}
