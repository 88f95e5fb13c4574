namespace Server;

/// <summary>Mails, and what they hold. Each pays once, under whatever key it is asked for.</summary>
sealed class Mailbox
{
    const string Claimed = "claimed",
        Unclaimed = "unclaimed",
        NotThere = "ERR_MAIL_NOT_FOUND";

    /// <summary>How many letters that were thrown away are remembered, and for how many days.</summary>
    const int Remembered = 100;

    public List<Mail> mails = [];

    /// <summary>The account's letters, with all that have come since the last time.</summary>
    public static (Mailbox Box, List<string> Added) Open(Account account)
    {
        // A season that is over has sent its letter before anybody looks.
        RaidStanding.Of(account, RaidSeason.Now(account));
        Mailbox box = account.Get<Mailbox>();
        List<string> added = [];
        foreach (MailOffer offer in account.Content.All<MailOffer>())
        {
            if (!offer.isForAll || box.mails.Exists(mail => mail.id == offer.Name))
                continue;
            box.mails.Add(
                new()
                {
                    id = offer.Name,
                    receivedAt = account.NowMs,
                    expiresAt = EndOf(account, offer.days),
                }
            );
            PushQueue.TellOfLetter(account, offer.Name);
            added.Add(offer.Name);
        }
        box.TidyUp(account);
        return (box, added);
    }

    /// <summary>Whether a letter waits that hasn't been read, also one without gifts.</summary>
    public bool HasNews(Account account) => mails.Exists(mail => !mail.isClaimed && mail.IsThere(account));

    /// <summary>The edition changes as soon as a letter has come, was opened or has gone.</summary>
    public string Edition(Account account) =>
        $"{mails.Count} {mails.Count(static mail => mail.isClaimed)} {mails.Count(mail => !mail.IsThere(account))}";

    public static bool IsUnread(Account account, string id) =>
        account.Get<Mailbox>().mails.Exists(mail => mail.id == id && !mail.isClaimed && mail.IsThere(account));

    /// <summary>What an unread letter says, in that language or else as it is told to all others.</summary>
    /// <param name="language">See <see cref="GameLanguage.PlainNameOf"/>.</param>
    public static (string Title, string Text) WordsOf(Account account, string id, string language)
    {
        Mail found = account.Get<Mailbox>().mails.First(mail => mail.id == id);
        IReadOnlyList<MailText> texts = Contents(account, found).Texts;
        MailText text = texts.FirstOrDefault(text => GameLanguage.PlainNameOf(text.language) == language) ?? texts[0];
        Words words = Words.In(account.Content, language);
        return (words.Read(text.subject), words.Read(text.body));
    }

    /// <summary>Sends the letter of that name in the content, once to each account.</summary>
    /// <returns>False when it has come before.</returns>
    public static bool Send(Account account, string name)
    {
        MailOffer letter = account.Content.Get<MailOffer>(name);
        return Send(account, name, letter.texts, letter.gifts, letter.days);
    }

    /// <summary>Sends a letter to this player alone. Of each id there comes one, however often it is sent.</summary>
    /// <param name="texts">A key of the game's own texts is told in the player's language.</param>
    /// <param name="days">How long it lies there; 0 for ever.</param>
    /// <returns>False when it has come before.</returns>
    public static bool Send(Account account, string id, IEnumerable<MailText> texts, IEnumerable<Gift> gifts, int days)
    {
        List<Mail> mails = Open(account).Box.mails;
        if (mails.Exists(mail => mail.id == id))
            return false;
        mails.Add(
            new()
            {
                id = id,
                receivedAt = account.NowMs,
                expiresAt = EndOf(account, days),
                texts = [.. texts],
                gifts = [.. gifts],
            }
        );
        PushQueue.TellOfLetter(account, id);
        return true;
    }

    /// <summary>
    /// Takes back a letter that was sent too early. One that was claimed stays, and then it doesn't come again.
    /// </summary>
    public static void TakeBack(Account account, string id) =>
        account.Get<Mailbox>().mails.RemoveAll(mail => mail.id == id && !mail.isClaimed);

    [Function("mailListMailbox")]
    static MailListResponse List(Account account)
    {
        (Mailbox box, List<string> added) = Open(account);
        // When there are more letters than are kept, those are told that end first, and the others when there is room.
        HashSet<Mail> told =
        [
            .. box
                .mails.Where(mail => mail.IsThere(account))
                .OrderBy(static mail => mail.isClaimed)
                .ThenBy(static mail => mail.expiresAt == 0 ? long.MaxValue : mail.expiresAt)
                .Take(account.Economy.lettersKept),
        ];
        return new()
        {
            ok = true,
            entries = [.. box.mails.Where(told.Contains).Select(mail => Tell(account, mail))],
            addedMailIds = added,
        };
    }

    [Function("mailSyncGlobal")]
    static MailSyncResponse Sync(Account account) => new() { ok = true, addedMailIds = Open(account).Added };

    /// <summary>Keeps nothing: a device names its topics again whenever it asks for news.</summary>
    [Function("mailUpdateAudience")]
    static MailUpdateAudienceResponse SetAudience(Account account, MailUpdateAudienceRequest asked) =>
        new() { ok = true, topics = asked.topics };

    [Function("gameMailClaimMail")]
    static MailClaimResponse Claim(Account account, MailClaimRequest asked)
    {
        if (Open(account).Box.mails.Find(mail => mail.id == asked.mailId && mail.IsThere(account)) is not { } mail)
            return new() { mailId = asked.mailId, error = NotThere };
        // A letter that was taken on another device, or by another button, gives nothing more.
        return new()
        {
            ok = true,
            mailId = mail.id,
            idempotent = mail.isClaimed,
            rewards = Take(account, mail),
        };
    }

    /// <summary>A letter with what a raid season has brought is like any other.</summary>
    [Function("borderBlockadeSettlementClaimMail")]
    static MailClaimResponse ClaimSettlement(Account account, MailClaimRequest asked) => Claim(account, asked);

    [Function("gameMailClaimAll")]
    static MailClaimAllResponse ClaimAll(Account account, MailClaimAllRequest asked)
    {
        List<Mail> taken = Open(account)
            .Box.mails.FindAll(mail => !mail.isClaimed && mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        return new()
        {
            ok = true,
            claimedMailIds = [.. taken.Select(static mail => mail.id)],
            rewards = [.. taken.SelectMany(mail => Take(account, mail))],
        };
    }

    [Function("mailDeleteMails")]
    static MailDeleteResponse Delete(Account account, MailDeleteRequest asked)
    {
        // Letters that weren't claimed still hold something.
        List<Mail> thrownAway = Open(account)
            .Box.mails.FindAll(mail => mail.isClaimed && mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        foreach (Mail mail in thrownAway)
            mail.Throw();
        return new() { ok = true, deletedCount = thrownAway.Count };
    }

    /// <summary>Makes room for new letters. Only those go that hold nothing any more.</summary>
    void TidyUp(Account account)
    {
        foreach (Mail mail in mails)
        {
            // In an older mailbox the moment isn't known.
            if (mail.isClaimed && mail.claimedAt == 0)
                mail.claimedAt = account.NowMs;
            if (!mail.isDeleted && mail.IsLongOver(account))
                mail.Throw();
        }
        int tooMany =
            mails.Count(mail => !mail.isDeleted && (mail.isClaimed || mail.IsThere(account)))
            - account.Economy.lettersKept;
        if (tooMany > 0)
            foreach (
                Mail mail in mails
                    .Where(static mail => mail is { isClaimed: true, isDeleted: false })
                    .OrderBy(static mail => mail.claimedAt)
                    .Take(tooMany)
                    .ToList()
            )
                mail.Throw();
        // Letters are forgotten that nobody sends again. The last ones are remembered whatever the clock says.
        HashSet<Mail> forgotten =
        [
            .. mails
                .Where(static mail => mail.isDeleted)
                .SkipLast(Remembered)
                .Where(mail => mail.receivedAt < account.NowMs - Remembered * GameDays.DayMs)
                .Where(mail => account.Content.Find<MailOffer>(mail.id) is null),
        ];
        mails.RemoveAll(forgotten.Contains);
    }

    static long EndOf(Account account, int days) => days > 0 ? account.NowMs + days * GameDays.DayMs : 0;

    static List<MailGrantedRewardDto> Take(Account account, Mail mail)
    {
        if (mail.isClaimed)
            return [];
        mail.isClaimed = true;
        mail.claimedAt = account.NowMs;
        return [.. Contents(account, mail).Gifts.Select(gift => Rewards.Give(account, gift))];
    }

    static MailboxBackendEntry Tell(Account account, Mail mail)
    {
        (IReadOnlyList<MailText> texts, IReadOnlyList<Gift> gifts) = Contents(account, mail);
        return new()
        {
            mailId = mail.id,
            origin = mail.IsForAll ? "global" : "personal",
            sourceGlobalMailId = mail.IsForAll ? mail.id : "",
            subject = texts[0].subject,
            body = texts[0].body,
            language = texts[0].language,
            translations =
            [
                .. texts.Select(static text => new MailTranslationBackendEntry
                {
                    lang = text.language,
                    subject = text.subject,
                    body = text.body,
                }),
            ],
            status = mail.isClaimed ? Claimed : Unclaimed,
            receivedAt = mail.receivedAt,
            expiresAt = mail.expiresAt,
            rewards =
            [
                .. gifts.Select(static gift => new MailBackendRewardDto
                {
                    type = "item",
                    id = Rewards.NameOf(gift.item),
                    count = gift.count,
                }),
            ],
        };
    }

    /// <summary>What a letter that is there says and holds. It says something in one language at least.</summary>
    static (IReadOnlyList<MailText> Texts, IReadOnlyList<Gift> Gifts) Contents(Account account, Mail mail)
    {
        if (!mail.IsForAll)
            return (mail.texts, mail.gifts ?? []);
        MailOffer offer = account.Content.Get<MailOffer>(mail.id);
        return (offer.texts, offer.gifts);
    }
}
