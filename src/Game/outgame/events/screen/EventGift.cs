using OutGame.Backend;

/// <summary>
/// A gift that the player takes on the page of an event, as the server tells of it. The file of the page has a row for
/// each kind.
/// </summary>
/// <param name="IsOffered">Whether the event has this gift at all.</param>
/// <param name="IsEarned">Whether the player has done what it is given for.</param>
/// <param name="IsOnce">It is given once in the whole event, and not every day.</param>
public sealed record EventGift(bool IsOffered, bool IsEarned, bool IsClaimable, bool IsClaimed, int Amount, bool IsOnce)
{
    /// <param name="kind">One of <see cref="EventRewardKind"/>. Null for any other.</param>
    public static EventGift? Of(GenericEventStatus status, string kind) =>
        kind switch
        {
            EventRewardKind.Login => new(
                IsOffered: status.loginEnabled,
                IsEarned: true,
                IsClaimable: status.loginClaimable,
                IsClaimed: status.loginClaimed,
                Amount: status.loginAmount,
                IsOnce: false
            ),
            EventRewardKind.Participation => new(
                IsOffered: status.participationEnabled,
                IsEarned: status.participationClaimable || status.participated,
                IsClaimable: status.participationClaimable,
                IsClaimed: status.participationClaimed,
                Amount: status.participationAmount,
                IsOnce: status.participationOncePerEvent
            ),
            _ => null,
        };
}
