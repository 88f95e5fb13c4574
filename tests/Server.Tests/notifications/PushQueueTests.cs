/*
 * Checks the queue from which devices fetch their push messages. Ask sends a device's name, the
 * last message id that it has seen and its topics; Types reduces the answer to a line of message
 * types that can be compared. Each device has its own position in the queue, so a test lets a
 * device ask once to make it known before it causes any news. Days are passed by the account's
 * clock, since some messages come only with a new day.
 */
using Server;
using Xunit;

public sealed class PushQueueTests
{
    [Fact]
    public async Task A_message_comes_again_until_its_device_names_it()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("new_mail", Types(await Ask(account, "phone")));
        Assert.Equal("new_mail", Types(await Ask(account, "phone")));
        // Naming message 1 confirms it. The next call names none and still gets nothing, so the
        // server itself has to remember what the phone confirmed.
        Assert.Equal("", Types(await Ask(account, "phone", last: 1)));
        Assert.Equal("", Types(await Ask(account, "phone")));
    }

    [Fact]
    public async Task Each_device_hears_what_is_new_since_it_came()
    {
        await using OneAccount account = await OneAccount.Start();
        await Ask(account, "phone");
        await Ask(account, "phone", last: 1);
        // The laptop is new and is not told what was sent before it came. This first call also
        // makes it known, so that it hears of the letter below.
        Assert.Equal("", Types(await Ask(account, "laptop")));
        await SendLetter(account);
        account.WaitDays(1);
        List<PushMessage> news = await Ask(account, "phone");
        Assert.Equal("new_mail mailbox_changed shop_catalog_changed", Types(news));
        Assert.Equal(news.Count, news.Select(static push => push.data["eventId"]).Distinct().Count());
        // Without topics a message carries just its type and its event id, and no title.
        Assert.All(news, static push => Assert.Equal(2, push.data.Count));
        // Naming the last id confirms all messages before it too. That holds for the phone alone:
        // the laptop still gets the whole list.
        Assert.Equal("", Types(await Ask(account, "phone", news[^1].id)));
        Assert.Equal("new_mail mailbox_changed shop_catalog_changed", Types(await Ask(account, "laptop")));
    }

    /// <summary>
    /// The laptop stays away for two days. It must find one change of the shop instead of two, and
    /// no word of the letter, because that was claimed in the meantime.
    /// </summary>
    [Fact]
    public async Task Several_days_are_one_change_and_a_letter_read_elsewhere_is_no_news()
    {
        await using OneAccount account = await OneAccount.Start();
        foreach (string device in (string[])["phone", "laptop"])
            await Ask(account, device);
        await SendLetter(account);
        account.WaitDays(1);
        long last = (await Ask(account, "phone"))[^1].id;
        Assert.Empty(await Ask(account, "phone", last));
        await account.Ask<MailClaimAllResponse>(
            "gameMailClaimAll",
            new MailClaimAllRequest { mailIds = ["welcome", "pm_tutorial_clear_bundle_v2"], idempotencyKey = "2" }
        );
        account.WaitDays(1);
        // An id that is not in the phone's queue must not confirm anything, or 1000 would swallow
        // the news of the second day.
        Assert.Equal("mailbox_changed shop_catalog_changed", Types(await Ask(account, "laptop")));
        // The device names a message of another account.
        Assert.Equal("mailbox_changed shop_catalog_changed", Types(await Ask(account, "phone", last: 1000)));
    }

    /// <summary>
    /// Each row gives the topics, the title of the letter and that of the notice. An unknown
    /// language falls back to English for the letter and to no title for the notice; without topics
    /// neither has a title.
    /// </summary>
    [Theory]
    [InlineData("all_live country_kr lang_any lang_ko", "어서 와!", "소식")]
    [InlineData("lang_any lang_xx", "Welcome to the camp!", null)]
    [InlineData("", null, null)]
    public async Task Words_are_in_the_language_of_its_topics(string topics, string? letter, string? news)
    {
        Content content = SteadyContent.Read();
        Notice coming = content.All<Notice>().First();
        coming.title["ko"] = "소식";
        coming.from = "2026-01-02";
        content.Get<MailOffer>("welcome").texts =
        [
            new() { language = "en", subject = "letter.welcome" },
            // The letter of a raid's season names its languages so.
            new() { language = GameLanguage.Korean, subject = "어서 와!" },
        ];
        await using OneAccount account = await OneAccount.Start(content: content);
        // A missing title is read as null here, where the indexer would throw.
        Assert.Equal(letter, (await Ask(account, "a", topics: topics))[0].data.GetValueOrDefault("title"));
        account.WaitDays(1);
        // Naming message 1 clears the welcome letter away. The notice must be in the answer even
        // when no title is expected, as reading its data would throw otherwise.
        Assert.Equal(
            news,
            (await Ask(account, "a", 1, topics))
                .Find(static push => push.data["type"] == "notice_changed")
                .data.GetValueOrDefault("title")
        );
    }

    [Fact]
    public async Task Prizes_and_events_that_begin_are_told()
    {
        Content content = SteadyContent.Read();
        // The boards and events get the same one-day round, so that they begin together on the day
        // after the start, whatever the content says.
        foreach (
            Round round in content
                .All<PrizeBoard>()
                .Select(static board => board.round)
                .Concat(content.All<ServerEvent>().Select(static one => one.round))
        )
        {
            round.days = 1;
            round.first = 1;
            round.last = 1;
        }
        await using OneAccount account = await OneAccount.Start(content: content);
        await Ask(account, "a");
        account.WaitDays(1);
        Assert.Equal(
            "shop_catalog_changed gacha_config_changed generic_event_changed",
            Types(await Ask(account, "a", 1), calendar: true)
        );
    }

    /// <summary>The one that comes after the first lessons.</summary>
    static Task SendLetter(OneAccount account) =>
        account.Ask<MailGrantSelfResponse>(
            "mailGrantSelf",
            new MailGrantSelfRequest { reasonCode = "tutorial_clear_bundle", idempotencyKey = "1" }
        );

    /// <param name="calendar">Whether messages count that depend on the days that designers choose.</param>
    static string Types(List<PushMessage> told, bool calendar = false) =>
        string.Join(
            ' ',
            told.Select(static push => push.data["type"])
                .Where(type => calendar || type is "new_mail" or "mailbox_changed" or "shop_catalog_changed")
        );

    /// <summary>
    /// Left at 0, last confirms nothing. Removing empty entries matters for the default topics:
    /// splitting an empty text would otherwise send one topic without a name.
    /// </summary>
    static async Task<List<PushMessage>> Ask(OneAccount account, string device, long last = 0, string topics = "") =>
        (
            await account.Ask<PushReceiveResponse>(
                "pushReceive",
                new PushReceiveRequest
                {
                    deviceId = device,
                    lastId = last,
                    topics = [.. topics.Split(' ', StringSplitOptions.RemoveEmptyEntries)],
                }
            )
        ).messages;
}
