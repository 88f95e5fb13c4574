/// <summary>The run that is measured now.</summary>
sealed class MeasuredRun
{
    double? _bossSince;

    /// <summary>Null while nothing is measured.</summary>
    public CampaignStageRoute? Route { get; private set; }

    public int Hits { get; private set; }

    /// <summary>Hits beyond this number aren't counted. 0 when all are.</summary>
    public int MostHits { get; private set; }

    /// <summary>Null as long as the boss lives.</summary>
    public int? BossMilliseconds { get; private set; }

    public void Begin(CampaignStageRoute? route, int mostHits, int hits)
    {
        Route = route is { IsValid: true } ? CampaignProgressService.CloneRoute(route) : null;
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
