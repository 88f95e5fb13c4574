/// <summary>What was measured so far in the run that is played.</summary>
sealed class MeasuredRun
{
    /// <summary>When the boss fight began, in game time.</summary>
    double? _bossSince;

    /// <summary>Null while nothing is measured.</summary>
    public CampaignStageRoute? Route { get; private set; }

    public int Hits { get; private set; }

    /// <summary>Counting stops at this number of hits; 0 for no limit.</summary>
    public int MostHits { get; private set; }

    /// <summary>How long the boss fight took; null until the boss is defeated.</summary>
    public int? BossMilliseconds { get; private set; }

    public void Begin(CampaignStageRoute? route, int mostHits, int hits)
    {
        Route = route is { IsValid: true } ? route.Copy() : null;
        MostHits = mostHits;
        Hits = Math.Clamp(hits, 0, mostHits > 0 ? mostHits : int.MaxValue);
        _bossSince = null;
        BossMilliseconds = null;
    }

    /// <summary>False when the hit isn't counted any more.</summary>
    public bool TryCountHit()
    {
        if (Route is null || (MostHits > 0 && Hits == MostHits))
            return false;
        Hits++;
        return true;
    }

    /// <summary>Only the first call of a fight counts.</summary>
    public void BeginBoss(double now)
    {
        if (Route is not null)
            _bossSince ??= now;
    }

    public void EndBoss(double now)
    {
        if (_bossSince is not { } since || BossMilliseconds is not null)
            return;
        BossMilliseconds = (int)MathF.Round((float)(now - since) * 1000);
    }
}
