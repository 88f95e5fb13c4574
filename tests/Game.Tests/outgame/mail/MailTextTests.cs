/*
 * Checks the words and the row of a letter in the mailbox. The first tests ask the mail service
 * for subject and body, which may come from a known id, a key of the game, a map of languages or
 * the letter's own translations. The later ones build a real row through Show and read its time
 * left, its shortened text and the places of its gifts. The language belongs to the running game,
 * which starts in English for each test and is switched by some of them.
 */
using Engine;
using Xunit;
using static MailService;

public sealed class MailTextTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A known id wins over the subject, which is why x is not shown. The daily ids need their
    /// small first letter, so Daily_default falls through to an empty subject. Keys must match in
    /// case too, or the text is shown as it came. A map without English gives what it has, and a
    /// brace that opens no map is left alone.
    /// </summary>
    [Theory]
    [InlineData("MEMBERSHIP_GOBLIN_7", "x", "Boost Membership (28 days)")]
    [InlineData("daily_2026_normal_03", "x", "Zeriz's Daily Supply")]
    [InlineData("daily_DEFAULT", "", "Zeriz's Daily Supply")]
    [InlineData("daily_dudi_welcome", "", "Welcome from Mukhyeon")]
    [InlineData("Daily_default", "", "No subject")]
    // A text of the game is found by its key, and by its English words with any apostrophe.
    [InlineData("a", "Mail_Tutorial_Rewards", "Training complete!")]
    [InlineData("a", "mail_tutorial_rewards", "mail_tutorial_rewards")]
    [InlineData("a", "  zeriz\u2019s daily supply ", "Zeriz's Daily Supply")]
    // A subject may hold many languages. Some were written by hand and are no proper JSON.
    [InlineData("a", """{"ko": "안녕", "en": "Thanks, hero: {you}!"}""", "Thanks, hero: {you}!")]
    [InlineData("a", """{"zh-TW": "甲"}""", "甲")]
    [InlineData("a", """{'ko': 안녕, "en": Hello}""", "Hello")]
    [InlineData("a", "{5} gems", "{5} gems")]
    [InlineData("a", "Hello", "Hello")]
    [InlineData("a", " ", " ")]
    public void A_subject_is_told_in_the_players_language(string id, string subject, string told) =>
        Assert.Equal(told, GetDisplayMailSubject(new MailItem { id = id, subject = subject }));

    [Fact]
    public void A_letter_brings_its_own_translations()
    {
        // The English translation has a subject and no body, so the two are chosen separately: the
        // subject is translated and the body stays Korean. The Japanese entry must not fill the
        // gap.
        var mail = new MailItem
        {
            id = "a",
            subject = "처음",
            body = "몸",
            language = "ko",
            translations = [new() { lang = "en-US", subject = "First" }, new() { lang = "ja", body = "x" }],
        };
        Assert.Equal(("First", "몸"), (GetDisplayMailSubject(mail), GetDisplayMailBody(mail)));
        Game.Of<Texts>().Language = "ko";
        Assert.Equal(("처음", "몸"), (GetDisplayMailSubject(mail), GetDisplayMailBody(mail)));
        // A known id supplies both texts, even when the letter itself carries neither.
        Assert.Equal(
            ("부스트 멤버십(28일)", "오늘도 힘차게 가볼까요?\n아참, 드릴 게 있어요!"),
            (
                GetDisplayMailSubject(new MailItem { id = "membership_goblin_1" }),
                GetDisplayMailBody(new MailItem { id = "membership_goblin_1" })
            )
        );
        // No letter at all gives the words for a missing subject and an empty body.
        Assert.Equal(("제목 없음", ""), (GetDisplayMailSubject(null), GetDisplayMailBody(null)));
    }

    /// <summary>
    /// A region falls back to its language, as en-US does to en, but the two kinds of Chinese are
    /// kept apart. Japanese is missing from the map and gets the Korean text, although there is an
    /// English one.
    /// </summary>
    [Theory]
    [InlineData("zh-TW", "甲")]
    [InlineData("zh-CN", "乙")]
    [InlineData("en-US", "A")]
    [InlineData("ja-JP", "가")]
    public void A_map_of_texts_is_read_in_the_players_language(string language, string told)
    {
        Game.Of<Texts>().Language = language;
        Assert.Equal(told, ParseLocalizedString("""{"zh-TW":"甲","zh-CN":"乙","en":"A","ko":"가"}""", "-"));
    }

    /// <summary>Old letters are recognised by their English title.</summary>
    [Fact]
    public void Each_known_title_has_an_english_text_of_its_own() =>
        Assert.Equal(
            KnownMailSubjectKeys.Count,
            KnownMailSubjectKeys
                .Select(key => _driver.Content.Get<TextRecord>(key).en.ToLowerInvariant())
                .Distinct()
                .Count()
        );

    /// <summary>
    /// Below an hour seconds are shown, above it the smallest unit is rounded up: 3 h and 1 s reads
    /// 3 h 1 min, and 53 h 10 min reads 2 d 6 h. After 61 seconds, 25 min 10 s has become 24 min 9
    /// s. Zero means that the letter does not expire and shows nothing.
    /// </summary>
    [Theory]
    [InlineData(0, "", "")]
    [InlineData(-5, "Expired", "Expired")]
    [InlineData(10, "10 s", "Expired")]
    [InlineData(25 * 60 + 10, "25 min 10 s", "24 min 9 s")]
    [InlineData(59 * 60 + 30, "59 min 30 s", "58 min 29 s")]
    [InlineData(3 * 3600, "3 h", "2 h 59 min")]
    [InlineData(3 * 3600 + 1, "3 h 1 min", "2 h 59 min")]
    [InlineData(23 * 3600 + 1800, "23 h 30 min", "23 h 29 min")]
    [InlineData(53 * 3600 + 600, "2 d 6 h", "2 d 6 h")]
    public void The_time_left_runs_on_while_the_game_stands_still(int seconds, string told, string afterAMinute)
    {
        // The game's clock is paused, so the row has to count down by time that runs on
        // regardless.
        Game.Current.Clock.Pause(this);
        MailItemUI row = Show(
            new() { expiresAt = seconds == 0 ? 0 : Game.Current.Clock.GetUtcNow().ToUnixTimeSeconds() + seconds }
        );
        Assert.Equal(told, Told());
        _driver.Run(61);
        Assert.Equal(afterAMinute, Told());

        string Told() => row.textExpireTime.Value.Replace("<sprite=icons/clock> ", "");
    }

    /// <summary>
    /// 50 characters fit. With 51, the first 47 and three dots make 50 again. In the last case the
    /// 47th character is the first half of an emoji, so the cut moves back to 46.
    /// </summary>
    [Theory]
    [InlineData(50, "", 50, "")]
    [InlineData(51, "", 47, "...")]
    // An emoji is two characters, and half of one would be unreadable.
    [InlineData(46, "😀😀😀", 46, "...")]
    public void A_long_text_is_cut(int letters, string more, int shown, string end) =>
        Assert.Equal(
            new string('a', shown) + end,
            Show(new() { body = new string('a', letters) + more }).textBody.Value
        );

    /// <summary>The row in the mailbox is the only place where a letter can be read.</summary>
    [Fact]
    public void Our_own_letters_can_be_read_to_their_end_in_each_language()
    {
        IReadOnlyList<Membership> memberships = UserCurrencyManager.Rules.memberships;
        // A membership without a daily letter adds nothing to the list.
        MailText[] letters =
        [
            .. _driver.Content.All<MailOffer>().SelectMany(static offer => offer.texts),
            .. memberships.SelectMany(static one => one.dailyLetter?.texts ?? []),
        ];
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            // Every one is a text of the game, so that it speaks the player's language.
            Assert.All(letters, letter =>
                Assert.NotEqual(
                    (letter.subject, letter.body),
                    (GetDisplayMailSubject(Of(letter)), GetDisplayMailBody(Of(letter)))
                )
            );
            // Three dots would mean that the row has cut the body.
            Assert.All(letters, letter => Assert.DoesNotContain("...", Show(Of(letter)).textBody.Value));
        }

        // The id is one without a text of its own, so the words must be found through the subject
        // and body.
        static MailItem Of(MailText letter) =>
            new()
            {
                id = "a",
                subject = letter.subject,
                body = letter.body,
                language = letter.language,
            };
    }

    [Theory]
    [InlineData(3)]
    [InlineData(7)]
    [InlineData(9)]
    public void Many_gifts_leave_the_words_their_room_and_a_cover_hides_neither(int count)
    {
        // The letter is already claimed, so that the cover lies over the row during the check.
        var mail = new MailItem
        {
            body = "Hello",
            claimed = true,
            attachments = [.. Enumerable.Repeat(new MailAttachment { type = "StarGem", amount = 12_000 }, count)],
        };
        MailItemUI row = Show(mail);
        Box letter = row.Object.Get<Box>(),
            words = row.textBody.Object.Get<Box>();
        // The height depends on the gifts and has to be set before the run, which lays out the row
        // with it.
        letter.size.Y = row.HeightOf(letter.size.Y, mail);
        _driver.Run(0.1f);
        List<RewardSlot> gifts = [];
        row.Object.GetAllInChildren(gifts);
        Assert.Equal((count, true, "x12,000"), (gifts.Count, row.coverObject.IsActive, gifts[0].amount.Value));
        Assert.True(words.AreaOnCanvas.Size.X > 400);
        Assert.All(gifts, gift =>
        {
            Area area = gift.Object.Get<Box>().AreaOnCanvas;
            Assert.False(area.Touches(words.AreaOnCanvas) || area.Touches(row.stamps.AreaOnCanvas));
            // Cutting a gift to the letter's area must change nothing, which proves that it lies
            // wholly inside.
            Assert.Equal(area, area.Cut(letter.AreaOnCanvas));
            // Smaller ones can't be read.
            Assert.Equal(gifts[0].Object.Get<Box>().size, area.Size);
        });
    }

    /// <summary>
    /// The row is copied into the popup canvas's safe area, so it gets real sizes there. Its
    /// callback does nothing, and the row stays until the game is disposed of.
    /// </summary>
    MailItemUI Show(MailItem mail)
    {
        SceneObject row = _driver
            .Content.Get<Template>("mail-row")
            .Copy(_driver.Find<PopupCanvasManager>().safeAreaGroup.Object);
        MailItemUI letter = row.Get<MailItemUI>();
        letter.SetMailData(mail, static _ => { });
        return letter;
    }
}
