using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static MailService;

/// <summary>Reads the letters from the server, and remembers them for a while.</summary>
sealed class MailInbox : IForgetsAnswers
{
    static readonly TimeSpan _freshFor = TimeSpan.FromSeconds(60);

    readonly ReadCache<List<MailItem>> _letters = new(_freshFor);
    readonly RewardSyncCoalescer _newReads;

    /// <summary>Why the last forced reading has failed.</summary>
    Exception? _problem;

    public MailInbox() => _newReads = new(ReadAnew, static () => AccountScopedCacheCoordinator.CurrentGeneration);

    /// <summary>
    /// Reads the letters. Callers that ask at the same time share one answer, which is used for a minute.
    /// </summary>
    /// <param name="isNew">
    /// Forces a new answer. However many callers do so, at most one reading runs and one more follows.
    /// </param>
    /// <returns>The last known letters if the server can't be reached.</returns>
    /// <exception cref="BackendCallException">The server can't be reached, and no letters are known.</exception>
    public async Task<List<MailItem>> Read(bool isNew)
    {
        try
        {
            if (isNew)
            {
                await _newReads.RequestAsync(silent: true);
                if (_problem is { } problem)
                    throw problem;
            }
            return await Ask(isNew: false);
        }
        catch (Exception problem) when (IsOfLine(problem) && _letters.Last() is { } known)
        {
            Log.Info($"[MailService] the letters are those of before: {problem.Message}");
            return known;
        }
    }

    public void Forget() => _letters.Invalidate();

    void IForgetsAnswers.ForgetAnswers() => InvalidateInboxCachePublic();

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    static bool IsOfLine(Exception problem) => problem is BackendCallException or BackendApiException;

    async Task ReadAnew(bool isSilent, int account)
    {
        _problem = null;
        try
        {
            await Ask(isNew: true);
        }
        catch (Exception problem) when (IsOfLine(problem))
        {
            _problem = problem;
        }
    }

    Task<List<MailItem>> Ask(bool isNew) => _letters.GetAsync(Fetch, isNew, CancellationToken.None);

    static async Task<List<MailItem>> Fetch()
    {
        MailListResponse answer = await BackendClients.Mail.ListMailboxAsync(CancellationToken.None);
        if (!answer.ok)
            throw new BackendCallException("mailListMailbox", 200, "The mailbox was not told.");
        return WithoutDoubles(answer.entries.Select(Read).OfType<MailItem>());
    }

    /// <summary>Null for a letter without an id, since it could not be claimed.</summary>
    static MailItem? Read(MailboxBackendEntry? entry)
    {
        if (string.IsNullOrWhiteSpace(entry?.mailId))
            return null;
        bool isClaimed = string.Equals(entry.status, "claimed", StringComparison.OrdinalIgnoreCase);
        long arrived = Seconds(entry.receivedAt);
        return new()
        {
            id = entry.mailId,
            subject = entry.subject,
            body = entry.body,
            language = entry.language,
            claimed = isClaimed,
            createdAt = arrived,
            claimedAt = isClaimed ? arrived : 0,
            expiresAt = Seconds(entry.expiresAt),
            templateId = string.IsNullOrEmpty(entry.sourceGlobalMailId) ? null : entry.sourceGlobalMailId,
            translations =
            [
                .. entry
                    .translations.Where(static text => !string.IsNullOrWhiteSpace(text.lang))
                    .Select(static text => new MailTranslation
                    {
                        lang = text.lang,
                        subject = text.subject,
                        body = text.body,
                    }),
            ],
            attachments =
            [
                .. entry
                    .rewards.Where(static gift => !string.IsNullOrWhiteSpace(gift.id) && gift.count > 0)
                    .Select(static gift => new MailAttachment { type = gift.id, amount = gift.count }),
            ],
        };

        static long Seconds(long milliseconds) => milliseconds > 0 ? milliseconds / 1000 : 0;
    }

    /// <summary>
    /// Removes letters with the same id, and puts the newest first. If one of two equal letters is claimed, that one is
    /// kept, since its gifts have been paid.
    /// </summary>
    static List<MailItem> WithoutDoubles(IEnumerable<MailItem> mails) =>
        [
            .. mails
                .GroupBy(static mail => mail.id)
                .Select(static same => same.MaxBy(static mail => (mail.claimed, mail.claimedAt, mail.createdAt)))
                .OfType<MailItem>()
                .OrderByDescending(static mail => mail.createdAt),
        ];
}
