namespace Server;

/// <summary>Answers the game's requests about letters.</summary>
static class MailAnswers
{
    const string Claimed = "claimed",
        Unclaimed = "unclaimed",
        NotThere = "ERR_MAIL_NOT_FOUND",
        QueuedKey = "claim:mailSingle:";

    [Function("mailListMailbox")]
    static MailListResponse List(Account account)
    {
        (Mailbox box, List<string> added) = Mailbox.Open(account);
        // If there are more letters than allowed, those that expire first are shown, and the others as soon as there is
        // room.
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
    static MailSyncResponse Sync(Account account) => new() { ok = true, addedMailIds = Mailbox.Open(account).Added };

    /// <summary>Stores nothing: devices name their topics in each request for news.</summary>
    [Function("mailUpdateAudience")]
    static MailUpdateAudienceResponse SetAudience(Account account, MailUpdateAudienceRequest asked) =>
        new() { ok = true, topics = asked.topics };

    [Function("gameMailClaimMail")]
    static MailClaimResponse Claim(Account account, MailClaimRequest asked)
    {
        // The game lets only those claims wait in its queue that the player has made in time.
        bool isInTime = asked.idempotencyKey.StartsWith(QueuedKey, StringComparison.Ordinal);
        if (
            Mailbox.Open(account).Box.mails.Find(mail => mail.id == asked.mailId && mail.IsThere(account, isInTime))
            is not { } mail
        )
            return new() { mailId = asked.mailId, error = NotThere };
        // A letter that was already claimed, perhaps on another device, gives nothing more.
        return new()
        {
            ok = true,
            mailId = mail.id,
            idempotent = mail.isClaimed,
            rewards = Mailbox.Take(account, mail),
        };
    }

    /// <summary>Claims the letter with the rewards of a raid season, which is a letter like any other.</summary>
    [Function("borderBlockadeSettlementClaimMail")]
    static MailClaimResponse ClaimSettlement(Account account, MailClaimRequest asked) => Claim(account, asked);

    [Function("gameMailClaimAll")]
    static MailClaimAllResponse ClaimAll(Account account, MailClaimAllRequest asked)
    {
        List<Mail> taken = Mailbox
            .Open(account)
            .Box.mails.FindAll(mail => !mail.isClaimed && mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        return new()
        {
            ok = true,
            claimedMailIds = [.. taken.Select(static mail => mail.id)],
            rewards = [.. taken.SelectMany(mail => Mailbox.Take(account, mail))],
        };
    }

    [Function("mailDeleteMails")]
    static MailDeleteResponse Delete(Account account, MailDeleteRequest asked)
    {
        // Only claimed letters can be deleted, since the others still contain gifts.
        List<Mail> thrownAway = Mailbox
            .Open(account)
            .Box.mails.FindAll(mail => mail.isClaimed && mail.IsThere(account) && asked.mailIds.Contains(mail.id));
        foreach (Mail mail in thrownAway)
            mail.Throw();
        return new() { ok = true, deletedCount = thrownAway.Count };
    }

    static MailboxBackendEntry Tell(Account account, Mail mail)
    {
        (IReadOnlyList<MailText> texts, IReadOnlyList<Gift> gifts) = Mailbox.Contents(account, mail);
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
}
