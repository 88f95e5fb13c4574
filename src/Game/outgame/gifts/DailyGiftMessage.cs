using System.Globalization;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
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
            new Payload
            {
                seasonId = season,
                day = day,
                takenOn = DailyResetPolicy.DayKey(),
            }
        );

    /// <summary>Whether the player has taken the gift and the server hasn't said so yet, since whatever day.</summary>
    public static bool IsWaiting(string season, int day) =>
        DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Any(item =>
                item.type == QueueItemType.DailyGiftClaim
                && item.Payload<Payload>() is { } said
                && said.seasonId == season
                && said.day == day
            );

    public override ClaimVerdict Settle(QueueItem item, DailyClaimResponse answer, ReadTicket asked)
    {
        Payload said = item.Payload<Payload>() ?? new();
        string season = said.seasonId.Length > 0 ? said.seasonId : answer.seasonId;
        return Finish(item, VerdictOf(answer.ok, answer.idempotent), () =>
        {
            if (answer.ok)
                GiftSettlement.Pay(season, said.takenOn, answer);
            else
                Read(season);
            Game.Own<TakenGifts>().Answer(item.idempotencyKey, DailyService.Read(answer, season));
        });
    }

    /// <summary>Without a season it could never succeed.</summary>
    protected override Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct) =>
        said.seasonId.Length == 0 ? Task.FromResult(ExecuteResult.DeadLetter) : base.Send(item, said, ct);

    protected override Task<DailyClaimResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Daily.ClaimRewardAsync(
            new()
            {
                seasonId = said.seasonId,
                day = said.day,
                idempotencyKey = item.idempotencyKey,
                takenOn = said.takenOn,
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

    protected override void Reread(QueueItem item) => Read(item.Payload<Payload>()?.seasonId ?? "");

    /// <summary>Reads everything that a gift may have changed, since it may have been paid all the same.</summary>
    static void Read(string season) =>
        Try(async () =>
        {
            RecoverAuthority(ReplayRecoveryDomains);
            await DailyService.GetDailyGiftStatusAsync(season, forceRefresh: true);
        });
}
