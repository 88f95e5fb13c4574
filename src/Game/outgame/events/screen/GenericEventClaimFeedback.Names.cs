namespace OutGame.Backend;

/// <content>Names that others use, and the game itself doesn't.</content>
public sealed partial class GenericEventClaimFeedback
{
    /// <summary>An event as the player sees it, who has a gift as soon as he has tapped it.</summary>
    /// <param name="authoritativeBalance">The balance without rewards that wait for the server.</param>
    public Display GetDisplay(string accountContext, GenericEventStatus status, long authoritativeBalance)
    {
        Attempt? attempt = GetPending(accountContext, status.eventId);
        return new(
            Math.Min(int.MaxValue, Math.Max(0, authoritativeBalance) + (attempt?.PreviewAmount ?? 0)),
            status.loginClaimed || attempt?.RewardKind == EventRewardKind.Login,
            status.participationClaimed || attempt?.RewardKind == EventRewardKind.Participation,
            attempt is not null
        );
    }

    public readonly record struct Display(long Balance, bool LoginClaimed, bool ParticipationClaimed, bool Pending);
}
