using OutGame.Analytics;

namespace OutGame.Backend;

/// <summary>What the statistics hear of a claim that the server has paid or refused.</summary>
/// <param name="Source">One of <see cref="RtRewardSource"/>.</param>
public sealed record ClaimReport(string Source, string RewardId, List<RewardSettlement.Entry> Rewards)
{
    /// <summary>How many things were claimed. By default, the number of different rewards.</summary>
    public long? Claimed { get; init; }

    /// <summary>What was gained. By default, the main reward.</summary>
    public string? Resource { get; init; }

    public void Tell(string uid, bool isGranted)
    {
        // A refused claim has no rewards.
        RetentionTelemetry.TryPickPrimaryReward(
            isGranted ? Rewards.Select(static reward => ((string?)reward.ItemId, reward.Count)) : null,
            out string? main,
            out int amount,
            out int kinds
        );
        RetentionTelemetry.ReportReward(
            Source,
            RewardId,
            isGranted ? RtRewardPhase.Confirmed : RtRewardPhase.Rejected,
            Claimed ?? (kinds > 0 ? kinds : null),
            Resource ?? main,
            amount > 0 ? amount : null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.Session,
            uid
        );
    }
}
