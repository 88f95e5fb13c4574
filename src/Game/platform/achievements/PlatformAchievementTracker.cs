namespace OutGame.Platform;

/// <summary>
/// Knows which achievements the player has earned for the platform, and which of them it has already got. Another
/// account or another player there begins a new generation, and answers to requests of an older one are ignored.
/// </summary>
public sealed class PlatformAchievementTracker(IReadOnlyList<PlatformAchievementMapping> mappings, bool useGameCenter)
{
    const int MostAttempts = 3;
    const double RetrySeconds = 60;

    // In the order in which they were earned.
    readonly List<string> _eligible = [];
    readonly HashSet<string> _delivered = [];
    readonly Dictionary<string, int> _attempts = [];
    readonly Dictionary<string, double> _retryAt = [];
    string? _inFlight;

    public string? OwnerUid { get; private set; }

    /// <summary>Null until the platform has said who plays.</summary>
    public string? PlayerId { get; private set; }

    public int Generation { get; private set; }

    public void SetOwner(string? uid)
    {
        if (uid == OwnerUid)
            return;
        (OwnerUid, PlayerId) = (uid, null);
        _eligible.Clear();
        BeginGeneration();
    }

    public void SetPlayer(string? id)
    {
        if (id == PlayerId)
            return;
        PlayerId = id;
        BeginGeneration();
    }

    /// <param name="requestUid">Who played when the server was asked.</param>
    public void Observe(string? requestUid, string? currentUid, AchievementStateResponse response)
    {
        SetOwner(currentUid);
        if (string.IsNullOrEmpty(currentUid) || requestUid != currentUid || !response.ok)
            return;
        foreach (PlatformAchievementMapping row in mappings)
        {
            string id = useGameCenter ? row.gameCenterAchievementId : row.googleAchievementId;
            if (string.IsNullOrWhiteSpace(id) || row.Trigger is not { } trigger)
                continue;
            AchievementTierDefinitionFb? tier = response
                .definitionEntries.Find(entry => entry.triggerType == (int)trigger)
                ?.tiers.Find(tier => tier.tierOrder == row.tierOrder);
            AchievementProgressEntryFb? reached = response.progressEntries.Find(entry =>
                entry.triggerType == (int)trigger
            );
            if (tier is { targetValue: > 0 } && reached?.progress >= tier.targetValue && !_eligible.Contains(id))
                _eligible.Add(id);
        }
    }

    /// <summary>The next achievement to report; null when there is none for now.</summary>
    /// <param name="now">In seconds, like all times here.</param>
    public string? BeginNext(double now)
    {
        if (string.IsNullOrEmpty(OwnerUid) || string.IsNullOrEmpty(PlayerId) || _inFlight is not null)
            return null;
        _inFlight = _eligible.Find(id =>
            !_delivered.Contains(id)
            && _attempts.GetValueOrDefault(id) < MostAttempts
            && _retryAt.GetValueOrDefault(id) <= now
        );
        if (_inFlight is not null)
            _attempts[_inFlight] = _attempts.GetValueOrDefault(_inFlight) + 1;
        return _inFlight;
    }

    public void Complete(int generation, string? id, bool success, double now)
    {
        if (string.IsNullOrEmpty(id) || generation != Generation || id != _inFlight)
            return;
        if (success)
            _delivered.Add(id);
        else
            _retryAt[id] = now + RetrySeconds;
        _inFlight = null;
    }

    void BeginGeneration()
    {
        Generation++;
        _delivered.Clear();
        _attempts.Clear();
        _retryAt.Clear();
        _inFlight = null;
    }
}
