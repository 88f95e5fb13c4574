namespace Server;

/// <summary>
/// The player's letters. The gifts of each letter are given only once, whatever the key of the request.
/// <see cref="MailAnswers"/> shows them to the game.
/// </summary>
sealed class Mailbox
{
    /// <summary>How many deleted letters are remembered at least, and for how many days.</summary>
    const int Remembered = 100;

    public List<Mail> mails = [];

    /// <summary>Opens the mailbox and delivers the letters that are new since the last time.</summary>
    public static (Mailbox Box, List<string> Added) Open(Account account)
    {
        // Ends a raid season that is over, which may send a letter.
        RaidStanding.Of(account, RaidSeason.Now(account));
        Mailbox box = account.Get<Mailbox>();
        List<string> added = [];
        foreach (MailOffer offer in account.Content.All<MailOffer>())
            if (offer.isForAll && box.TryAdd(account, offer.Name, offer.days))
                added.Add(offer.Name);
        foreach (DailyLetter letter in Memberships.LettersOf(account))
            if (box.TryAdd(account, letter.id + account.Day, letter.days, letter.texts, letter.gifts))
                added.Add(letter.id + account.Day);
        box.TidyUp(account);
        return (box, added);
    }

    /// <summary>Whether there is an unclaimed letter, with or without gifts.</summary>
    public bool HasNews(Account account) => mails.Exists(mail => !mail.isClaimed && mail.IsThere(account));

    /// <summary>A text that changes whenever a letter arrives, is claimed or disappears.</summary>
    public string Edition(Account account) =>
        $"{mails.Count} {mails.Count(static mail => mail.isClaimed)} {mails.Count(mail => !mail.IsThere(account))}";

    public static bool IsUnread(Account account, string id) =>
        account.Get<Mailbox>().mails.Exists(mail => mail.id == id && !mail.isClaimed && mail.IsThere(account));

    /// <summary>The title and text of a letter in this language, or in the letter's first one.</summary>
    /// <param name="language">See <see cref="GameLanguage.PlainNameOf"/>.</param>
    public static (string Title, string Text) WordsOf(Account account, string id, string language)
    {
        Mail found = account.Get<Mailbox>().mails.First(mail => mail.id == id);
        IReadOnlyList<MailText> texts = Contents(account, found).Texts;
        MailText text = texts.FirstOrDefault(text => GameLanguage.PlainNameOf(text.language) == language) ?? texts[0];
        Words words = Words.In(account.Content, language);
        return (words.Read(text.subject), words.Read(text.body));
    }

    /// <summary>Sends a letter from the content, which each account receives only once.</summary>
    /// <returns>False when it has come before.</returns>
    public static bool Send(Account account, string name)
    {
        MailOffer letter = account.Content.Get<MailOffer>(name);
        return Send(account, name, letter.texts, letter.gifts, letter.days);
    }

    /// <summary>Sends a letter to this player alone. For each id only one is ever delivered.</summary>
    /// <param name="texts">The texts. Where they are keys of the game's own texts, the player reads those.</param>
    /// <param name="days">After how many days it expires; 0 for never.</param>
    /// <returns>False when it has come before.</returns>
    public static bool Send(
        Account account,
        string id,
        IEnumerable<MailText> texts,
        IEnumerable<Gift> gifts,
        int days
    ) => Open(account).Box.TryAdd(account, id, days, [.. texts], [.. gifts]);

    /// <summary>
    /// Takes back a letter that was sent too early. If it was claimed already it stays, and won't be delivered again.
    /// </summary>
    public static void TakeBack(Account account, string id) =>
        account.Get<Mailbox>().mails.RemoveAll(mail => mail.id == id && !mail.isClaimed);

    /// <summary>Claims a letter.</summary>
    /// <returns>The gifts that the player receives; none if the letter was claimed before.</returns>
    public static List<MailGrantedRewardDto> Take(Account account, Mail mail)
    {
        if (mail.isClaimed)
            return [];
        mail.isClaimed = true;
        mail.claimedAt = account.NowMs;
        return [.. Contents(account, mail).Gifts.Select(gift => Rewards.Give(account, gift))];
    }

    /// <summary>The texts and gifts of a letter. There is a text in at least one language.</summary>
    public static (IReadOnlyList<MailText> Texts, IReadOnlyList<Gift> Gifts) Contents(Account account, Mail mail)
    {
        if (!mail.IsForAll)
            return (mail.texts, mail.gifts!); // Both were stored when it was sent.
        MailOffer offer = account.Content.Get<MailOffer>(mail.id);
        return (offer.texts, offer.gifts);
    }

    /// <param name="texts">Left out, like the gifts, for a letter to everybody.</param>
    /// <returns>False if a letter with this id has come before.</returns>
    bool TryAdd(Account account, string id, int days, List<MailText>? texts = null, List<Gift>? gifts = null)
    {
        if (mails.Exists(mail => mail.id == id))
            return false;
        mails.Add(
            new()
            {
                id = id,
                receivedAt = account.NowMs,
                expiresAt = EndOf(account, days),
                texts = texts,
                gifts = gifts,
            }
        );
        PushQueue.TellOfLetter(account, id);
        return true;
    }

    /// <summary>
    /// Makes room for new letters. No letter with unclaimed gifts is removed before it has long expired.
    /// </summary>
    void TidyUp(Account account)
    {
        foreach (Mail mail in mails)
        {
            // Older versions didn't store this time.
            if (mail.isClaimed && mail.claimedAt == 0)
                mail.claimedAt = account.NowMs;
            if (!mail.isDeleted && mail.IsLongOver(account))
                mail.Throw();
        }
        DeleteClaimed(account);
        ForgetDeleted(account);
    }

    /// <summary>Deletes the oldest claimed letters if there are more letters than an account may keep.</summary>
    void DeleteClaimed(Account account)
    {
        int kept = mails.Count(mail => !mail.isDeleted && (mail.isClaimed || mail.IsThere(account)));
        List<Mail> oldest =
        [
            .. mails
                .Where(static mail => mail is { isClaimed: true, isDeleted: false })
                .OrderBy(static mail => mail.claimedAt)
                .Take(kept - account.Economy.lettersKept),
        ];
        foreach (Mail mail in oldest)
            mail.Throw();
    }

    /// <summary>
    /// Forgets deleted letters that can't be delivered again. The newest ones are remembered in any case, since the
    /// clock may be wrong.
    /// </summary>
    void ForgetDeleted(Account account)
    {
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
}
