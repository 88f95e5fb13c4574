using System.Globalization;
using Engine;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// Methods that change the mailbox. Without a network they don't throw, but report that nothing was done.
/// </summary>
public static partial class MailService
{
    const int GrantDays = 30;

    /// <summary>Claims the gifts in a letter. The server pays them only once, however often this is called.</summary>
    public static async Task<ClaimResponse> ClaimAsync(string mailId)
    {
        var claim = new MailClaimRequest
        {
            mailId = mailId,
            idempotencyKey = string.IsNullOrWhiteSpace(mailId) ? Guid.NewGuid().ToString("N") : "claim:" + mailId,
        };
        ServerAnswer<MailClaimResponse> said = await BackendClient.Ask(
            FirebaseMailBackendClient.Instance.ClaimMailAsync(claim, CancellationToken.None)
        );
        if (said.Said is not { } answer)
            return new() { mailId = mailId, reason = said.Problem?.Message };
        if (answer.ok)
        {
            InvalidateInboxCache();
            try
            {
                SettleDirectClaimRewards(answer, said.Asked);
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
            rewards = ConvertFirebaseRewards(answer.rewards),
            reason =
                answer.ok ? null
                : string.IsNullOrEmpty(answer.error) ? "fail"
                : answer.error,
        };
    }

    public static async Task<bool> DeleteMailAsync(string mailId) =>
        !string.IsNullOrWhiteSpace(mailId) && await DeleteMailsAsync([mailId]) > 0;

    /// <returns>How many letters were deleted.</returns>
    public static async Task<int> DeleteMailsAsync(IReadOnlyList<string> mailIds)
    {
        if (mailIds.Count == 0)
            return 0;
        ServerAnswer<MailDeleteResponse> told = await BackendClient.Ask(
            FirebaseMailBackendClient.Instance.DeleteMailsAsync(
                new() { mailIds = [.. mailIds] },
                CancellationToken.None
            )
        );
        if (told.Granted is not { } answer)
            return 0;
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
                subject = ReservationRewardMailSubjectKey,
                body = ReservationRewardMailSubjectKey,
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
                subject = EventKeyRefundMailSubjectKey,
                body = EventKeyRefundMailBodyKey,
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
            FirebaseMailBackendClient.Instance.GrantSelfAsync(request, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return null;
        OnMailWriteSignal(answer.addedMailIds, mailboxChanged: true);
        return answer;
    }
}
