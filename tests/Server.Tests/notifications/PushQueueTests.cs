using Server;
using Xunit;

public sealed class PushQueueTests
{
    [Fact]
    public async Task Each_device_hears_of_everything_until_it_has_got_it()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("new_mail", Types(await Ask(account, "a")));
        // The answer was lost, and comes again until the device names the message that it has got.
        Assert.Equal(("new_mail", ""), (Types(await Ask(account, "a")), Types(await Ask(account, "a", 1))));
        Assert.Equal(("", ""), (Types(await Ask(account, "a")), Types(await Ask(account, "b"))));

        await account.Ask<MailGrantSelfResponse>(
            "mailGrantSelf",
            new MailGrantSelfRequest { reasonCode = "tutorial_clear_bundle", idempotencyKey = "1" }
        );
        account.WaitDays(1);
        List<PushMessage> news = await Ask(account, "a");
        Assert.Equal("new_mail mailbox_changed shop_catalog_changed", Types(news));
        Assert.Equal(news.Count, news.Select(static push => push.data["eventId"]).Distinct().Count());
        Assert.All(news, static push => Assert.Equal(2, push.data.Count));
        Assert.Equal("", Types(await Ask(account, "a", news[^1].id)));

        // Several days are one change, and nobody needs to hear of a letter that was read elsewhere.
        await account.Ask<MailClaimAllResponse>(
            "gameMailClaimAll",
            new MailClaimAllRequest { mailIds = ["welcome", "pm_tutorial_clear_bundle_v2"], idempotencyKey = "2" }
        );
        account.WaitDays(1);
        Assert.Equal("mailbox_changed shop_catalog_changed", Types(await Ask(account, "b")));
        // The device names a message of another account.
        Assert.Equal("mailbox_changed shop_catalog_changed", Types(await Ask(account, "a", 1000)));
    }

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
        Assert.Equal(letter, (await Ask(account, "a", topics: topics))[0].data.GetValueOrDefault("title"));
        account.WaitDays(1);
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

    /// <param name="calendar">Whether messages count that depend on the days that designers choose.</param>
    static string Types(List<PushMessage> told, bool calendar = false) =>
        string.Join(
            ' ',
            told.Select(static push => push.data["type"])
                .Where(type => calendar || type is "new_mail" or "mailbox_changed" or "shop_catalog_changed")
        );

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
