using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// Asks the server for the player's letters, and to claim, delete or send some. Without a network, methods that change
/// the mailbox don't throw, but report that nothing was done.
/// </summary>
public static partial class MailService
{
    const int GrantDays = 30;

    static MailInbox Inbox => Game.Own<MailInbox>();
    static MailSync Sync => Game.Own<MailSync>();

    /// <summary>The letters, the newest first. Each caller gets its own copies.</summary>
    /// <exception cref="BackendCallException">The server can't be reached, and no letters are known.</exception>
    /// <exception cref="BackendApiException">The server has refused, and no letters are known.</exception>
    public static async Task<List<MailItem>> GetInboxAsync(bool forceRefresh) =>
        [.. (await Inbox.Read(forceRefresh)).Select(static mail => mail.Copy())];

    /// <summary>Lets the server put new letters that go to all players into this mailbox.</summary>
    /// <returns>How many have come. Also 0 if that was done a moment ago, or could not be done.</returns>
    public static Task<int> SyncGlobalMailsAsync(bool forceRefresh) => Sync.Run(forceRefresh);

    /// <summary>Called when letters have come, gone or changed, so that they must be read again.</summary>
    public static void InvalidateInboxCachePublic()
    {
        InvalidateInboxCache();
        Sync.Invalidate();
    }

    /// <summary>Called when an answer says that the server has put letters into the mailbox.</summary>
    public static void OnMailWriteSignal(IReadOnlyCollection<string>? addedMailIds, bool? mailboxChanged)
    {
        if (addedMailIds is { Count: > 0 } || mailboxChanged == true)
            InvalidateInboxCachePublic();
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        InvalidateInboxCachePublic();
        FixedCanvasManager.InstanceOrNone?.SetPostRedDotVisible(false);
        Game.Own<MailClaims>().Forget();
    }

    /// <summary>Claims the gifts in a letter. The server pays them only once, however often this is called.</summary>
    public static async Task<ClaimResponse> ClaimAsync(string mailId)
    {
        var claim = new MailClaimRequest
        {
            mailId = mailId,
            // Claims of the queue have another key. Older releases have sent both, so neither may change: by it the
            // server finds a claim that it has paid, and whose answer was lost.
            idempotencyKey = string.IsNullOrWhiteSpace(mailId) ? Guid.NewGuid().ToString("N") : "claim:" + mailId,
        };
        ServerAnswer<MailClaimResponse> said = await BackendClient.Ask(
            BackendClients.Mail.ClaimMailAsync(claim, CancellationToken.None)
        );
        if (said.Said is not { } answer)
            return new() { mailId = mailId, reason = said.Problem?.Message };
        if (answer.ok)
        {
            InvalidateInboxCache();
            try
            {
                List<Entry> paid = From(answer.rewards);
                // The counts in a repeated answer are old. It only tells which ones to read.
                if (answer.idempotent || paid.Count > 0)
                    TakeOver(paid, said.Asked, answer.idempotent);
            }
            catch (Exception problem)
            {
                // The gifts were paid all the same, so this must not look like a failed claim.
                Log.Error($"[MailService] what a letter held could not be written, and is read anew: {problem}");
                RecoverAuthority(ReplayRecoveryDomains);
            }
        }
        return new()
        {
            ok = answer.ok,
            mailId = string.IsNullOrEmpty(answer.mailId) ? mailId : answer.mailId,
            rewards = SumOf(From(answer.rewards)),
            reason =
                answer.ok ? null
                : string.IsNullOrEmpty(answer.error) ? "fail"
                : answer.error,
        };
    }

    /// <returns>
    /// How many letters were deleted, which may be none if they were gone already. Null if the server has refused, or
    /// can't be reached.
    /// </returns>
    internal static async Task<int?> Delete(IReadOnlyList<string> mailIds)
    {
        ServerAnswer<MailDeleteResponse> told = await BackendClient.Ask(
            BackendClients.Mail.DeleteMailsAsync(new() { mailIds = [.. mailIds] }, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return null;
        if (answer.deletedCount > 0)
            InvalidateInboxCache();
        return answer.deletedCount;
    }

    /// <summary>
    /// Asks for the letter that rewards the player for the first lessons. Even after several calls it comes only once.
    /// </summary>
    /// <returns>The letter's id; empty if it could not be sent.</returns>
    public static async Task<string> SendTutorialClearRewardMailAsync()
    {
        MailGrantSelfResponse? answer = await Grant(
            new()
            {
                subject = MailTexts.FromReservation,
                body = MailTexts.FromReservation,
                reasonCode = EarnedMail.ForLessons,
                idempotencyKey = EarnedMail.LessonsLetter,
                // Only for servers that don't know this letter. Ours ignores this list and sends what mail/earned.json
                // says.
                rewards =
                [
                    new()
                    {
                        type = "currency",
                        id = "crystal_stone",
                        count = 10,
                    },
                    new()
                    {
                        type = "item",
                        id = "equipment_ticket_advanced",
                        count = 5,
                    },
                    new()
                    {
                        type = "item",
                        id = "ticket_sunny_beach_belpa",
                        count = 1,
                    },
                ],
            }
        );
        return answer?.mailId ?? "";
    }

    /// <summary>Asks for a letter that returns the keys for a special mode which has never begun.</summary>
    /// <param name="refundAttemptId">Must be the same for each try, so that the keys are returned only once.</param>
    public static async Task<bool> SendEventModeKeyRefundMailAsync(
        GameModeType mode,
        string keyType,
        int amount,
        int selectedLevel,
        string refundAttemptId
    )
    {
        if (string.IsNullOrWhiteSpace(keyType) || amount < 1)
            return false;
        string attempt = string.IsNullOrWhiteSpace(refundAttemptId)
            ? string.Create(
                CultureInfo.InvariantCulture,
                $"{Game.Current.Clock.GetUtcNow().UtcTicks}:{Guid.NewGuid():N}"
            )
            : refundAttemptId.Trim();
        MailGrantSelfResponse? answer = await Grant(
            new()
            {
                subject = MailTexts.KeysBack,
                body = MailTexts.KeysBackBody,
                rewards =
                [
                    new()
                    {
                        type = "currency",
                        id = keyType,
                        count = amount,
                    },
                ],
                reasonCode = EarnedMail.ForKeys,
                idempotencyKey = string.Create(
                    CultureInfo.InvariantCulture,
                    $"event_refund:{mode}:{keyType}:{amount}:{selectedLevel}:{attempt}"
                ),
            }
        );
        return !string.IsNullOrWhiteSpace(answer?.mailId);
    }

    /// <returns>Null if the server has refused, or can't be reached.</returns>
    static async Task<MailGrantSelfResponse?> Grant(MailGrantSelfRequest request)
    {
        request.expiresAfterDays = GrantDays;
        ServerAnswer<MailGrantSelfResponse> told = await BackendClient.Ask(
            BackendClients.Mail.GrantSelfAsync(request, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return null;
        OnMailWriteSignal(answer.addedMailIds, mailboxChanged: true);
        return answer;
    }

    /// <summary>Drops all known letters, also those in <see cref="PreloadSessionCache"/>.</summary>
    static void InvalidateInboxCache()
    {
        Inbox.Forget();
        PreloadSessionCache.Instance.ConsumeMailInbox();
    }
}
