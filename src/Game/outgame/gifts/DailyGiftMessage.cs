using System.Globalization;
using OutGame.Analytics;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.DailyGiftClaimPayload;

/// <summary>
/// Claims the gift of a day once more, in case that the answer to <see cref="GiftClaim"/> is lost. It has the same key,
/// and shows the player nothing.
/// </summary>
sealed class DailyGiftMessage : ClaimMessage<Payload, DailyClaimResponse>
{
    /// <summary>Contains the current day, so the same gift has another key on each day.</summary>
    public static string KeyOf(string season, int day) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:dailyGift:{season}:{DailyResetPolicy.DayKey()}:{day}");

    public static QueueItem Of(string? uid, string season, int day) =>
        QueueItem.Of(
            uid,
            QueueItemType.DailyGiftClaim,
            KeyOf(season, day),
            new Payload { seasonId = season, day = day }
        );

    public override ClaimVerdict Settle(QueueItem item, DailyClaimResponse answer, ReadTicket asked) =>
        Settle(item, answer, settlement: null);

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        if (said.seasonId.Length == 0)
            return ExecuteResult.DeadLetter;
        var settlement = new GiftSettlement(said.seasonId);
        DailyClaimResponse answer = await Ask(item, said, ct);
        return Conclude(item, Settle(item, answer, settlement), ReportOf(said, answer));
    }

    protected override Task<DailyClaimResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Daily.ClaimRewardAsync(
            new()
            {
                seasonId = said.seasonId,
                day = said.day,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );

    protected override ClaimReport ReportOf(Payload said, DailyClaimResponse answer) =>
        new(
            RtRewardSource.Attendance,
            string.Create(CultureInfo.InvariantCulture, $"{said.seasonId}:{said.day}"),
            [
                .. answer.rewards.Select(static reward => new Entry(
                    reward.itemId,
                    reward.count,
                    Channel: "",
                    FinalCount: -1
                )),
            ]
        )
        {
            Resource = answer.deliveredToMail ? "delivered_to_mail" : null,
        };

    protected override void Reread(QueueItem item) => Read(SeasonOf(item));

    /// <param name="settlement">Made when the server was asked; null if that was just now.</param>
    static ClaimVerdict Settle(QueueItem item, DailyClaimResponse answer, GiftSettlement? settlement)
    {
        string season = SeasonOf(item) is { Length: > 0 } said ? said : answer.seasonId;
        return Finish(item, VerdictOf(answer.ok, answer.idempotent), () =>
        {
            if (answer.ok)
                (settlement ?? new(season)).Pay(answer);
            else
                Read(season);
        });
    }

    static string SeasonOf(QueueItem item) => item.Payload<Payload>()?.seasonId ?? "";

    /// <summary>Reads everything that a gift may have changed, since it may have been paid all the same.</summary>
    static void Read(string season) =>
        Try(async () =>
        {
            RecoverAuthority(ReplayRecoveryDomains);
            await DailyService.GetDailyGiftStatusAsync(season, forceRefresh: true);
        });
}
