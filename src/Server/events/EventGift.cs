namespace Server;

/// <summary>What an event gives once a day to whoever claims it.</summary>
/// <param name="Amount">0 when the event doesn't have it.</param>
/// <param name="PaidFor">
/// The key of the request that was rewarded. The same key again is a repetition, because its answer was lost; another
/// one comes from a second device and receives nothing.
/// </param>
/// <param name="Take">Notes that it was taken by the request with that key.</param>
sealed record EventGift(int Amount, bool IsEarned, bool IsTaken, string PaidFor, Action<string> Take)
{
    /// <param name="kind">One of <see cref="EventRewardKind"/>. Null for any other.</param>
    public static EventGift? Find(EventRound round, EventDay today, string kind) =>
        kind switch
        {
            EventRewardKind.Login => new(
                round.Event.giftADay,
                IsEarned: true,
                today.isGiftTaken,
                today.giftRequest,
                key => (today.isGiftTaken, today.giftRequest) = (true, key)
            ),
            EventRewardKind.Participation => new(
                round.Event.runADay,
                today.hasRun,
                today.isRunPaid,
                today.runRequest,
                key => (today.isRunPaid, today.runRequest) = (true, key)
            ),
            _ => null,
        };
}
