using System.Diagnostics.CodeAnalysis;

/// <summary>The fight that is being prepared or played, from the entry to its result.</summary>
public sealed partial class BorderBlockadeService
{
    public void ClearPendingRun()
    {
        PendingRun = null;
        ClearPendingRaidBlessPlacements();
    }

    /// <summary>Adds the skins to the heroes of the party.</summary>
    public void SetPendingPartyMembers(IEnumerable<PartyMember?> members) =>
        PendingRun?.partyMembers = [
            .. members
                .OfType<PartyMember>()
                .Select(static member => new PartyMember
                {
                    playerType = member.playerType,
                    skinIndex = Math.Max(0, member.skinIndex),
                }),
        ];

    // Called by the fight.

    public void MarkPendingRunTimedOut() => PendingRun?.RunOutOfTime();

    /// <summary>Scores a fight that was won. False if the fight already has a score.</summary>
    public bool TryCapturePendingRunScore(long bossMaxHp, float timeRemainingSeconds, out ScoreResult? scoreResult)
    {
        scoreResult = null;
        if (bossMaxHp < 1 || PendingRun is not { config: not null, scoreResult: null } run)
            return false;
        run.Strike(bossMaxHp, bossMaxHp);
        scoreResult = RaidScore.OfVictory(run, bossMaxHp, timeRemainingSeconds);
        Runs.Finish(run, scoreResult, isWon: true);
        return true;
    }

    /// <summary>
    /// Scores a fight that was lost: the party has fallen, was too slow, or has given up. A score that it already has
    /// stays.
    /// </summary>
    public bool TryCapturePendingRunFailureScore(out ScoreResult? scoreResult)
    {
        if (PendingRun is { config: not null, scoreResult: null } run)
            Runs.Finish(run, RaidScore.OfDefeat(run), isWon: false);
        scoreResult = PendingRun?.scoreResult;
        return scoreResult is not null;
    }

    /// <summary>Sends the result. Null if the server doesn't answer in time: then it is kept and sent later.</summary>
    public Task<BorderBlockadeSubmitRunResponse?> SubmitPendingRunAsync(bool cleared) => Runs.Submit(cleared);

    // The board of blessings that the heroes share.

    public void SetPendingRaidBlessPlacements(IEnumerable<BorderBlockadeRaidBlessPlacement>? placements)
    {
        _lastLaid = [.. placements ?? []];
        PendingRun?.raidBlessPlacements = [.. _lastLaid];
    }

    public void ClearPendingRaidBlessPlacements() => SetPendingRaidBlessPlacements(null);

    /// <summary>Makes the game ask the player for the board as soon as the first hero stands at the border.</summary>
    public void RequestRaidBlessArrangeAfterDungeonEnter()
    {
        if (PendingRun is not { } run)
            return;
        ClearPendingRaidBlessPlacements();
        run.raidBlessArrangePending = true;
    }

    /// <summary>True once for each request.</summary>
    public bool TryConsumeRaidBlessArrangeAfterDungeonEnter([NotNullWhen(true)] out BorderBlockadeSeasonConfig? config)
    {
        config = null;
        if (PendingRun is not { raidBlessArrangePending: true, config: { } season } run)
            return false;
        run.raidBlessArrangePending = false;
        config = season;
        return true;
    }

    public sealed class PartyMember
    {
        public PlayerType playerType;
        public int skinIndex;
    }

    /// <summary>What a fight was worth.</summary>
    public sealed class ScoreResult
    {
        public long damage;
        public int timeLimitMilliseconds,
            clearTimeMilliseconds;
        public long timeBonus,
            finalScore;
        public bool isNewRecord;
    }
}
