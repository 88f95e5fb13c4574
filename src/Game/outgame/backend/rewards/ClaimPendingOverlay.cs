using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Tells screens and others of the claims that the server hasn't answered yet. <see cref="RewardClaim"/> makes them,
/// and <see cref="PendingClaims"/> remembers them.
/// </summary>
public static partial class ClaimPendingOverlay
{
    internal const string StarGem = "StarGem";

    const string AccelerationTicket = "acceleration_ticket";

    /// <summary>What the server's answer means for a claim.</summary>
    public enum ReconcileOutcome
    {
        Committed = 0,

        /// <summary>
        /// The reward was paid before: either the answer to this claim was lost, or another device has claimed it.
        /// </summary>
        AlreadyDone = 1,
        Rejected = 2,

        /// <summary>The answer doesn't prove that the reward was paid, so the claim is sent again.</summary>
        Retry = 3,
    }

    /// <summary>A reward was claimed, paid or refused.</summary>
    public static event Action? OnChanged
    {
        add => Claims.Changed += value;
        remove => Claims.Changed -= value;
    }

    /// <summary>The server has paid for stars of the campaign. Gives the account's id and the number of gems.</summary>
    public static event Action<string, int>? OnCampaignStarRewardsGranted
    {
        add => Claims.StarRewardsGranted += value;
        remove => Claims.StarRewardsGranted -= value;
    }

    internal static PendingClaims Claims => Game.Own<PendingClaims>();

    /// <summary>Forgets all claims, because another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Claims.ForgetAccount();
}
