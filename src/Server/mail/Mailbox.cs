namespace Server;

/// <summary>Mails, and what they hold. Each pays once, under whatever key it is asked for.</summary>
sealed class Mailbox
{
    const string Claimed = "claimed", Unclaimed = "unclaimed", NotThere = "ERR_MAIL_NOT_FOUND";

    public List<Mail> mails = [];

    public static bool HasGifts(Account account) => Open(account).Box.mails.Exists(mail => !mail.isClaimed && mail.IsThere(account) && OfferOf(account, mail) is { gifts.Count: > 0 });

    [Function("mailListMailbox")]
    static MailListResponse List(Account account)
    {
        (Mailbox box, List<string> added) = Open(account);
        return new() { ok = true, entries = [.. box.mails.Where(mail => mail.IsThere(account)).Select(mail => Tell(account, mail)).OfType<MailboxBackendEntry>()], addedMailIds = added };
    }

    [Function("mailSyncGlobal")]
    static MailSyncResponse Sync(Account account) => new() { ok = true, addedMailIds = Open(account).Added };

    [Function("mailUpdateAudience")]
    static MailUpdateAudienceResponse SetAudience(Account account, MailUpdateAudienceRequest asked) => new() { ok = true, topics = asked.topics };

    [Function("gameMailClaimMail")]
    static MailClaimResponse Claim(Account account, MailClaimRequest asked)
    {
        if (Open(account).Box.mails.Find(mail => mail.id == asked.mailId && mail.IsThere(account)) is not { } mail) return new() { mailId = asked.mailId, error = NotThere };
        // Taken on another device, or by another button: it is done, and gives nothing more.
        return new() { ok = true, mailId = mail.id, idempotent = mail.isClaimed, rewards = Take(account, mail) };
    }

    [Function("gameMailClaimAll")]
    static MailClaimAllResponse ClaimAll(Account account, MailClaimAllRequest asked)
    {
        List<Mail> taken = Open(account).Box.mails.FindAll(mail => !mail.isClaimed && mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        return new() { ok = true, claimedMailIds = [.. taken.Select(static mail => mail.id)], rewards = [.. taken.SelectMany(mail => Take(account, mail))] };
    }

    [Function("mailDeleteMails")]
    static MailDeleteResponse Delete(Account account, MailDeleteRequest asked)
    {
        List<Mail> thrownAway = Open(account).Box.mails.FindAll(mail => mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        foreach (Mail mail in thrownAway) mail.isDeleted = true;
        return new() { ok = true, deletedCount = thrownAway.Count };
    }

    /// <summary>With whatever has come since the last time.</summary>
    static (Mailbox Box, List<string> Added) Open(Account account)
    {
        Mailbox box = account.Get<Mailbox>();
        List<string> added = [];
        foreach (MailOffer offer in account.Content.All<MailOffer>())
        {
            if (box.mails.Exists(mail => mail.id == offer.Name)) continue;
            box.mails.Add(new() { id = offer.Name, receivedAt = account.NowMs, expiresAt = offer.days > 0 ? account.NowMs + offer.days * GameDays.DayMs : 0 });
            added.Add(offer.Name);
        }
        return (box, added);
    }

    static List<MailGrantedRewardDto> Take(Account account, Mail mail)
    {
        if (mail.isClaimed) return [];
        mail.isClaimed = true;
        return [.. OfferOf(account, mail)?.gifts.Select(gift => Rewards.Give(account, gift)) ?? []];
    }

    /// <summary>Null for a mail that is no longer sent.</summary>
    static MailboxBackendEntry? Tell(Account account, Mail mail) => OfferOf(account, mail) is not { texts: [var first, ..] } offer ? null : new()
    {
        mailId = mail.id, origin = "global", sourceGlobalMailId = offer.Name, subject = first.subject, body = first.body, language = first.language,
        translations = [.. offer.texts.Select(static text => new MailTranslationBackendEntry { lang = text.language, subject = text.subject, body = text.body })],
        status = mail.isClaimed ? Claimed : Unclaimed, receivedAt = mail.receivedAt, expiresAt = mail.expiresAt,
        rewards = [.. offer.gifts.Select(static gift => new MailBackendRewardDto { type = "item", id = Rewards.NameOf(gift.item), count = gift.count })],
    };

    static MailOffer? OfferOf(Account account, Mail mail) => account.Content.All<MailOffer>().FirstOrDefault(offer => offer.Name == mail.id);
}
