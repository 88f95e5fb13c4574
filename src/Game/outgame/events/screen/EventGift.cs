using OutGame.Backend;

/// <summary>
/// A gift that the player takes on the page of an event, as the server tells of it. The file of the page has a row for
/// each kind.
/// </summary>
/// <param name="Kind">One of <see cref="EventRewardKind"/>.</param>
/// <param name="IsOffered">Whether the event has this gift at all.</param>
/// <param name="IsEarned">Whether the player has done what it is given for.</param>
/// <param name="IsOnce">It is given once in the whole event, and not every day.</param>
public sealed record EventGift(
    string Kind,
    bool IsOffered,
    bool IsEarned,
    bool IsClaimable,
    bool IsClaimed,
    int Amount,
    bool IsOnce
)
{
    public static IReadOnlyList<EventGift> AllOf(GenericEventStatus status) =>
        [
            new(
                EventRewardKind.Login,
                IsOffered: status.loginEnabled,
                IsEarned: true,
                IsClaimable: status is { active: true, loginClaimable: true },
                IsClaimed: status.loginClaimed,
                Amount: status.loginAmount,
                IsOnce: false
            ),
            new(
                EventRewardKind.Participation,
                IsOffered: status.participationEnabled,
                IsEarned: status.participationClaimable || status.participated,
                IsClaimable: status is { active: true, participationClaimable: true },
                IsClaimed: status.participationClaimed,
                Amount: status.participationAmount,
                IsOnce: status.participationOncePerEvent
            ),
        ];
}
